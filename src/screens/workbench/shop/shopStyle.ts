/*
 * Completes a shop's stored styles for editing and builds the header button for a chosen label.
 * The completed form always has a button and a layout, so code that uses it need not check for
 * them.
 */
import type { MerchantStyles } from '@/api/MerchantApi'
import { formatGradient, isGradient, normalizeGradient } from '@/core/background'

export type StyleForm = MerchantStyles & Required<Pick<MerchantStyles, 'btn' | 'layout'>>

const defaultBackground = formatGradient({ angle: 45, colors: ['#fed000', '#fead00'] })

/** Fills the gaps, and keeps the fields that other screens edit. */
export function styleForm(styles: MerchantStyles): StyleForm {
  // Only gradients are kept; a plain colour or a missing background gives way to the default one.
  const background = styles.layout?.navBackground ?? ''
  return {
    ...styles,
    thumb_mode: styles.thumb_mode ?? '',
    btn: styles.btn ?? { label: '', link: '', icon: '' },
    layout: {
      ...styles.layout,
      navBackground: isGradient(background) ? normalizeGradient(background) : defaultBackground,
    },
  }
}

/**
 * Each label must match a case in headerButton exactly, or its button is created without a link or
 * icon.
 */
export const presetLabels = ['套餐', '会员', '客服']

/** The header button of a kind. A label without a preset starts with no link. */
export function headerButton(label: string, merchant_id: number): StyleForm['btn'] {
  // The link is stored as JSON text, not as an object, so whoever reads it has to parse it.
  const button = (icon: string, link: object) => ({ label, icon, link: JSON.stringify(link) })
  switch (label) {
    case '套餐':
      return button('gouwu', {
        type: 'mealCombo',
        title: '套餐',
        path: 'pages/activity/mealCombo',
        data: { merchant_id },
      })
    case '会员':
      return button('erweima1', {
        type: 'memberCode',
        title: '会员码',
        path: 'pages/auth/memberCode',
        data: { merchant_id },
      })
    case '客服':
      // For this type `path` carries the shop's numeric id in place of a page path.
      return button('liaotian', {
        type: 'kf',
        title: '客服对话',
        path: merchant_id,
        data: { types: 2, scene: 'default' },
      })
    default:
      return { label, link: '', icon: '' }
  }
}
