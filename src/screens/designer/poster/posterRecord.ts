import type { DiyPage } from '@/api/DiyApi'
import { DiyChannel, PosterType } from '@/api/codes/designer'
import { blankPage, type PosterPage, type PosterWidget } from '../canvas/design'

/** `plain` is what the designer makes when it is opened without a kind. */

export interface PosterDesign {
  layout: PosterPage
  components: PosterWidget[]
}

export const blankPoster = (types: number): PosterDesign => ({
  layout: blankPage({
    name: '超级海报',
    type: 'poster',
    types,
    width: 750,
    height: types === PosterType.brochure ? 1624 : 1080,
  }),
  components: [],
})

/** Nothing for a record that holds no readable poster: saving over it would destroy it. */
export function readPoster({
  channel = DiyChannel.poster,
  types,
  layout,
  component,
}: DiyPage): PosterDesign | undefined {
  try {
    const page = JSON.parse(layout || '{}') as Partial<PosterPage> | null
    const components = (JSON.parse(component || '[]') as PosterWidget[] | null) ?? []
    if (channel !== DiyChannel.poster || !components.every(({ uuid }) => uuid)) return undefined
    return { layout: { ...blankPoster(types).layout, ...page, types }, components }
  } catch {
    return undefined
  }
}

export const posterFields = ({ layout, components }: PosterDesign) => ({
  types: layout.types,
  channel: DiyChannel.poster,
  component: JSON.stringify(components),
  layout: JSON.stringify(layout),
  title: layout.name,
  // Left out, the list would keep the old picture.
  thumb: layout.cover ?? '',
  sort: layout.sort ?? 0,
  group_id: layout.group_id ?? 0,
})
