/*
 * Holds the switches of the dispatch map and the point where maps begin. Changes pass through one
 * action and one mutation, which ignores a key that the state lacks, so a new setting needs an
 * initial value here. Only `defaultAddress` is treated specially on the way: it may be marked as a
 * person's choice.
 */
import { defineModule, setField } from './define'

/** `source` tells where the point came from: "default", "ip" or, chosen by a person, "frontend". */
export interface DefaultAddress {
  lat: number | string
  lng: number | string
  source?: string
  address?: string
}

export interface DispatchState {
  showMap: boolean
  showDeliverer: boolean
  autoSetFitView: boolean
  autoDelivererList: boolean
  showOrderPanel: boolean
  showOrderLine: boolean
  showOrderReceive: boolean
  showOfflineDeliverer: boolean
  showPathPlanning: boolean
  showHeatmapDeliverer: boolean
  /** 2: an assignment is forced; 1: the rider may refuse it. */
  couldRefuse: number
  viewMode: '2D' | '3D'
  defaultAddress: DefaultAddress
}

/**
 * `Number('')` and `Number(null)` are both 0, so without the first two checks an empty field would
 * pass as a point on the equator or the prime meridian.
 */
const isFinitePoint = ({ lat, lng }: DefaultAddress) =>
  [lat, lng].every((value) => value !== '' && value !== null && Number.isFinite(Number(value)))

/** What the dispatch map shows, and where maps begin. */
export const dispatch = defineModule({
  state: (): DispatchState => ({
    showMap: true,
    showDeliverer: true,
    autoSetFitView: true,
    autoDelivererList: true,
    showOrderPanel: true,
    showOrderLine: true,
    showOrderReceive: true,
    showOfflineDeliverer: true,
    showPathPlanning: true,
    showHeatmapDeliverer: false,
    couldRefuse: 2,
    viewMode: '3D',
    defaultAddress: { lat: 26.443786, lng: 106.67347, source: 'default' },
  }),
  mutations: { SET_DISPATCH_SETTING: (state, change: { key: string; value: unknown }) => setField(state, change) },
  actions: {
    setDispatchSetting(
      { commit },
      { key, value }: { [K in keyof DispatchState]: { key: K; value: DispatchState[K] } }[keyof DispatchState],
    ): void {
      // A point that names its source keeps it. `{ lat: '26.4', lng: 106.6 }` gets "frontend",
      // while one with an empty `lat` is stored unmarked.
      const chosen = key === 'defaultAddress' && value && !value.source && isFinitePoint(value)
      commit('SET_DISPATCH_SETTING', { key, value: chosen ? { ...value, source: 'frontend' } : value })
    },
  },
})
