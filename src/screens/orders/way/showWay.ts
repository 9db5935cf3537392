import type { OpenMap } from '@/components/map/useMap'

const wide = 800
/** What stands over the map's edges, in pixels: top, bottom, left, right. */
const covered = { wide: [60, 60, 270, 240], narrow: [110, 90, 60, 80] }

/** Moves the map so that everybody on the way is seen beside what covers its edges. */
export function showWay({ map, closed }: OpenMap, immediately = false) {
  if (!closed) map.setFitView(undefined, immediately, map.getSize().width > wide ? covered.wide : covered.narrow)
}
