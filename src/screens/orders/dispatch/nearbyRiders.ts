import { computed, reactive, ref, shallowRef } from 'vue'
import { fetchDelivererList, type DispatchRider, type DispatchRiderFilter } from '@/api/DeliveryApi'
import { DeliveryMethod } from '@/api/codes/order'
import { rowsIn } from '@/core/list'
import { useNewest } from '@/core/newest'
import { quietIf, RequestError } from '@/core/request'
import { store } from '@/store'
import { chooseRiders, keepPlaces, nowhere, type ListedRider, type Point } from '../send/riders'

const limit = 30
/** Kilometres around the point that is looked at. */
const distance = 30
const shortestPause = 3000
const rest = { answered: 1000, refused: 200 }

/** The riders around a point, with their workload. `focused` is the one that stays listed in any state. */
export function useNearbyRiders(areaId: () => number | undefined, focused: () => number | undefined) {
  const settings = store.state.dispatch
  const delivererList = shallowRef<ListedRider[]>([])
  const mapped = shallowRef<ListedRider[]>([])
  const delivererListTotal = ref(0)
  /** Until shortly after the answer: the map, which moves to show the riders, doesn't ask for them again. */
  const loading = ref(false)
  const failed = ref(false)
  const filter = reactive({ delivererKeyword: '', delivererGender: 0 })
  /** The name that was looked up. What is typed may be another one by now. */
  const searched = ref('')
  const { lat, lng } = settings.defaultAddress
  let origin: Point = { lat, lng }
  const reads = useNewest()
  let begun = 0
  let shown = ''
  /** Somebody is choosing a rider: his list isn't sorted anew under his hand. */
  const isChoosing = ref(false)

  async function ask(query: DispatchRiderFilter) {
    const { items = [], total = 0 } = (await fetchDelivererList(query)) ?? {}
    let lost: DispatchRider[] = []
    if (settings.showOfflineDeliverer)
      lost = rowsIn(await fetchDelivererList({ ...query, ...nowhere, limit: 10, distance: 1 }))
    return { items, lost, total }
  }

  /** Resolves with whether there is a new answer. */
  async function read(isAsked: boolean): Promise<boolean> {
    const isNewest = reads.begin()
    begun = Date.now()
    loading.value = true
    const query: DispatchRiderFilter = {
      ...origin,
      page: 1,
      limit,
      distance,
      delivery_method: DeliveryMethod.platform,
      area_id: areaId() ?? 0,
      order_number: '',
      names: searched.value,
      gender: filter.delivererGender,
      is_dispatch: true,
    }
    let pause = rest.refused
    try {
      const { items, lost, total } = await quietIf(!isAsked && failed.value, () => ask(query))
      if (!isNewest()) return false
      const chosen = chooseRiders(items, lost, {
        showOfflineDeliverer: settings.showOfflineDeliverer,
        focused: focused(),
      })
      const question = JSON.stringify(query)
      const stays = question === shown || (isChoosing.value && !isAsked)
      delivererList.value = stays ? keepPlaces(delivererList.value, chosen.listed) : chosen.listed
      if (!stays) shown = question
      mapped.value = chosen.mapped
      delivererListTotal.value = total
      failed.value = false
      pause = rest.answered
      return true
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      if (isNewest()) failed.value = true
      return false
    } finally {
      setTimeout(() => {
        if (isNewest()) loading.value = false
      }, pause)
    }
  }
  /** `force` is for what a person asks. A refresh is left out where it is switched off, and during or right after a read. */
  async function getDelivererList(force = false) {
    const mayAsk = !loading.value && settings.autoDelivererList && Date.now() - begun >= shortestPause
    return (force || mayAsk) && read(force)
  }
  function search() {
    searched.value = filter.delivererKeyword
    return getDelivererList(true)
  }
  /** After a change made here: at once, and nobody loses his place under the pointer. */
  const reload = () => read(false)

  return {
    delivererList,
    delivererListTotal,
    loading,
    failed,
    filter,
    searched,
    isChoosing,
    search,
    getDelivererList,
    reload,
    /** Those on the map, and those whose spare capacity it can show. */
    delivererMarkers: computed(() => (settings.showDeliverer ? mapped.value : [])),
    mapped,
    getOrigin: () => origin,
    setOrigin: (point: Point) => {
      origin = { lat: point.lat, lng: point.lng }
    },
  }
}
