/*
 * Converts a point card between its stored shape, where the looks are a JSON text in
 * `point_card.values`, and the form, where `rule` and `styles` stand side by side. `cardToForm`
 * opens a card and `cardBody` packs it again. The title is edited in the rule and goes out both on
 * the activity and in the rule block.
 */
import type { PointCard } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { newSchedule } from '../form/activityTerms'
import { parseStyles } from '../form/storedStyles'

export const pageColor = '#2e2c33'
export const cardColors = ['#e2b789', '#e8d7af']

/**
 * A function, so that each form edits a record of its own; loading passes the same defaults to
 * `parseStyles`.
 */
const newCardStyles = () => ({
  unit: '单',
  page_bg_color: pageColor,
  card_bg_color: 'linear-gradient(200deg, #e2b789, #e8d7af)',
  card_border_radius: 30,
  card_padding_tb: 50,
  card_padding_lr: 20,
  font_color: '#000',
  number_color: '#8a4b16',
  number_size: 50,
  title_font_size: 50,
  desc_font_size: 30,
  cell_cols: 3,
  cell_size: 100,
  cell_bg_color: '#d3ab7c',
  cell_img: 'assets/takeout/vip.png',
  cell_border_radius: 30,
  cell_active_bg_color: '#8a4b16',
  cell_active_img: 'assets/takeout/crown.png',
  cell_img_size: 45,
  article_color: '#f5ead3',
})
export type CardStyles = ReturnType<typeof newCardStyles>

export type CardRule = Omit<PointCard['point_card'], 'values'>
/** A point card as it is edited: its looks are held as a record, apart from the rule block. */
export type CardForm = Partial<Omit<PointCard, 'point_card'>> & { rule: CardRule; styles: CardStyles }

const newRule = (): CardRule => ({
  title: '',
  times: 12,
  use_num: 0,
  requirement: 1,
  requirement_child: 2,
  requirement_ids: [],
  bonus: { bonus_id: [], types: 1, balance: 0, score: 0, title: '', crowd: 1 },
})

export const newCard = (): CardForm => ({
  ...newSchedule(),
  title: '',
  crowd: 1,
  select: 2,
  scene: [1],
  is_join: Flag.off,
  is_merchant: Flag.off,
  rule: newRule(),
  styles: newCardStyles(),
})

export function cardToForm({ point_card, ...activity }: PointCard): CardForm {
  // A card without a rule block opens with the rule of a new one. Likewise a rule without a bonus
  // gets the new one below, as `rewardIdOf` reads `bonus.bonus_id` without a guard.
  const { values, ...rule } = point_card ?? { ...newRule(), values: '' }
  return {
    ...activity,
    rule: { ...rule, title: activity.title, bonus: rule.bonus ?? newRule().bonus },
    styles: parseStyles(values, newCardStyles()),
  }
}

/** The reward's red packet; 0 for none. The field holds a list until one was picked. */
export const rewardIdOf = ({ bonus }: CardRule) => Number([bonus.bonus_id].flat()[0]) || 0

/**
 * `activity` still holds the title from loading, so the rule's title must follow the spread to
 * replace it.
 */
export const cardBody = ({ rule, styles, ...activity }: CardForm) =>
  ({ ...activity, title: rule.title, point_card: { ...rule, values: JSON.stringify(styles) } }) as PointCard
