import axios from 'axios'
import { environment } from '@/core/environment'
import { store } from '@/store'

/** Where maps begin until somebody chose a point or one was found. */
export const builtInPoint = { lat: 26.443786, lng: 106.67347 }
function isUnchosen() {
  const { lat, lng } = store.state.dispatch.defaultAddress
  return lat === builtInPoint.lat && lng === builtInPoint.lng
}

/** Maps that open from now on begin near the user instead of at the built-in point. Without an answer they go on beginning there. */
export async function moveDefaultPoint(): Promise<void> {
  if (!isUnchosen() || !environment.ipPosition) return
  try {
    const { data } = await axios.get<{ latitude?: string; longitude?: string }>(environment.ipPosition, {
      timeout: 10_000,
    })
    const point = { lat: Number.parseFloat(data?.latitude ?? ''), lng: Number.parseFloat(data?.longitude ?? '') }
    if (isUnchosen() && Number.isFinite(point.lat) && Number.isFinite(point.lng))
      void store.dispatch('dispatch/setDispatchSetting', { key: 'defaultAddress', value: { ...point, source: 'ip' } })
  } catch {
    // The point stays.
  }
}
