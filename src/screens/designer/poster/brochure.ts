/*
 * Tells the poster editor whether the open design is a brochure and whether it is the first page,
 * and lists the animations to choose from. Both flags follow the poster store.
 */
import { computed } from 'vue'
import { PosterType } from '@/api/codes/designer'
import { poster } from '../canvas/posterStore'

/**
 * A brochure's first page is recognised by this `sort` alone.
 */
export const firstPageSort = 99

export const isBrochure = computed(() => poster.dPage.types === PosterType.brochure)
export const isFirstPage = computed(() => isBrochure.value && poster.dPage.sort === firstPageSort)

export const animations = [
  { value: '', label: '静态' },
  { value: 'bg-move', label: '背景动态' },
  { value: 'animation-fade', label: '淡入' },
  { value: 'animation-scale-up', label: '放大' },
  { value: 'animation-scale-down', label: '缩小' },
  { value: 'animation-slide-top', label: '滑动(上向下)' },
  { value: 'animation-slide-bottom', label: '滑动(下向上)' },
  { value: 'animation-slide-left', label: '滑动(左向右)' },
  { value: 'animation-slide-right', label: '滑动(右向左)' },
  { value: 'animation-shake', label: '摇动' },
]
