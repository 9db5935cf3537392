/*
 * Holds the title and colours of each marketing tag, and tests or flips its code; any code but
 * `GoodsTag.on`, undefined included, counts as unset.
 */
import { GoodsTag } from '@/api/codes/goods'

export const marketingTags = [
  { field: 'is_recommend', title: '推荐', type: 'warning', color: '#ffba00' },
  { field: 'is_hot', title: '热销', type: 'danger', color: '#ff4949' },
  { field: 'is_new', title: '新品', type: 'success', color: '#13ce66' },
] as const

export const isTagSet = (code: number | undefined) => code === GoodsTag.on
export const toggledTag = (code: number | undefined) => (isTagSet(code) ? GoodsTag.off : GoodsTag.on)
