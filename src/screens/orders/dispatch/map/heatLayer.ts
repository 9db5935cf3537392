/*
 * Keeps a heat map of the riders' spare capacity in step with the open map, the mapped riders and
 * the setting that shows it.
 */
import { watch, type ShallowRef } from 'vue'
import type { HeatMap } from '@/components/map/mapService'
import type { OpenMap } from '@/components/map/useMap'
import { spareCapacity } from '../../send/riders'
import type { Dispatch } from '../useDispatch'

const look = { radius: 300, '3d': { heightBezier: [0.4, 0.2, 0.4, 0.8], gridSize: 3, heightScale: 5 } }
const max = 30

/** Where riders could carry more. */
export function useHeatLayer(open: ShallowRef<OpenMap | undefined>, { settings, riders: { mapped } }: Dispatch) {
  let heat: HeatMap | undefined
  // The layer is created when first wanted and then kept: switching it off hands it an empty data
  // set.
  watch([open, mapped, () => settings.showHeatmapDeliverer], ([shown, riders, wanted]) => {
    if (!shown || (!heat && !wanted)) return
    heat ??= new shown.service.HeatMap(shown.map, look)
    heat.setDataSet({ data: wanted ? spareCapacity(riders) : [], max })
  })
}
