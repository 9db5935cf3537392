/*
 * Holds the looks that red packets start with and readies stored colours for the editor's
 * controls. The style objects are partial sets of values meant to be merged into a form, as the
 * member packets do with `memberStyle`. `backgrounds` drives `initColor`: its keys decide which
 * fields are handled, and its solid colours replace empty ones before normalizing.
 */
import type { RedPacketValues } from '@/api/MarketingApi'
import { normalizeGradient, type Gradient } from '@/core/background'

export const plainStyle = {
  bg_color: 'linear-gradient(45deg, #FC6E26, #FF3938)',
  icon_bg_color: 'linear-gradient(45deg, #FEAD00, #FED000)',
  color: '#fff',
  price_color: '#fff',
  border_color: '#fff',
  pre_icon: '',
}
export const memberStyle = {
  bg_color: 'linear-gradient(90deg, #FFE1A4, #FFB848)',
  icon_bg_color: 'linear-gradient(125deg, #FFD88A, #FFAF32)',
  color: '#7A4B04',
  price_color: '#FE4518',
  border_color: '#7A4B04',
  pre_icon: 'assets/takeout/vip.png',
}
export const expandingStyle = { icon_bg_color: '#fff', pre_icon: 'assets/takeout/expand-icon.png' }
export const pageStyle = {
  page_bg_color: '#feac62',
  page_price_color: 'linear-gradient(180deg, #f86e51, #f6251b)',
  page_color: '#f6251b',
  page_btn_bg: 'linear-gradient(180deg, #fffad8, #fea354)',
  page_btn_color: '#f6251b',
  share_cover: '',
  share_poster: 0,
}

const pageImages: Record<number, string> = { 4: 'assets/takeout/redBg.png', 5: 'assets/takeout/firstRedBg.png' }
/**
 * A missing kind is looked up as 0, which has no entry, so it gets the shared image like other
 * unlisted kinds: 4 gives redBg.png, 7 gives shareRedBg.png.
 */
export const pageImageOf = (types?: number) => pageImages[types ?? 0] ?? 'assets/takeout/shareRedBg.png'

const white: Gradient = { angle: 45, colors: ['#fff', '#fff'] }
/** The fields that hold a colour or a gradient: the colour that an empty one gets, and where its gradient starts. */
export const backgrounds = {
  bg_color: { solid: '#ffd61f', gradient: white },
  icon_bg_color: { solid: '#ffb109', gradient: white },
  page_bg_color: { solid: '#feac62', gradient: { angle: 90, colors: ['#feac62', '#feac62'] } },
  page_price_color: { solid: '#f6251b', gradient: { angle: 180, colors: ['#f86e51', '#f6251b'] } },
  page_btn_bg: { solid: '#fea354', gradient: { angle: 180, colors: ['#fffad8', '#fea354'] } },
}
type Background = keyof typeof backgrounds

/** Fills empty backgrounds and rewrites gradients in the controls' notation. Only some kinds have a page of their own. */
export function initColor(values: RedPacketValues, hasPage: boolean): RedPacketValues {
  // Without a page, only `bg_color` and `icon_bg_color` remain; the page fields then pass through
  // as stored.
  const fields = (Object.keys(backgrounds) as Background[]).filter((field) => hasPage || !field.startsWith('page_'))
  // `||` rather than `??`, because an empty string also has to fall back.
  const filled = fields.map((field) => [field, normalizeGradient(values[field] || backgrounds[field].solid)])
  // The filled fields come last so that they win; `values` itself isn't changed.
  return { ...values, ...Object.fromEntries(filled) }
}
