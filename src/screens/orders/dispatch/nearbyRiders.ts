import { computed, reactive, ref, shallowRef } from 'vue'
import { fetchDelivererList, type DispatchRider, type DispatchRiderFilter } from '@/api/DeliveryApi'
import { DeliveryMethod } from '@/api/codes/order'
import { rowsIn } from '@/core/list'
import { useNewest } from '@/core/newest'
import { answerOrNotice, quietIf } from '@/core/request'
import { store } from '@/store'
import { chooseRiders, keepPlaces, nowhere, type ListedRider, type Point } from '../send/riders'
import { movesAny, untilCalm } from './knownOrders'

const limit = 30
/** Kilometres around the point that is looked at. */
const distance = 30
const shortestPause = 3000
const rest = { answered: 1000, refused: 200 }

/** The riders around a point, with their workload. `focused` is the one that stays listed in any state. */
export function useNearbyRiders(areaId: () => number | undefined, focused: () => number | undefined) {
  const settings = store.state.dispatch
  const listed = shallowRef<ListedRider[]>([])
  const mapped = shallowRef<ListedRider[]>([])
  const delivererListTotal = ref(0)
  /** Until shortly after the answer: the map, which moves to show the riders, doesn't ask for them again. */
  const loading = ref(false)
  const failed = ref(false)
  const filter = reactive({ delivererKeyword: '', delivererGender: 0 })
  /** The name that was looked up. What is typed may be another one by now. */
  const searched = ref('')
  /** Whom one looks for, wherever that is. */
  const wanted = () => ({ area_id: areaId() ?? 0, names: searched.value, gender: filter.delivererGender })
  const answered = shallowRef<ReturnType<typeof wanted>>()
  /** Others are looked for than those that were found: one of another area mustn't get an order. */
  const isStale = computed(() => JSON.stringify(wanted()) !== JSON.stringify(answered.value))
  const delivererList = computed(() => (isStale.value ? [] : listed.value))
  const { lat, lng } = settings.defaultAddress
  let origin: Point = { lat, lng }
  const reads = useNewest()
  let begun = -Infinity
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
    begun = performance.now()
    loading.value = true
    const asked = wanted()
    const query: DispatchRiderFilter = {
      ...origin,
      ...asked,
      page: 1,
      limit,
      distance,
      delivery_method: DeliveryMethod.platform,
      order_number: '',
      is_dispatch: true,
    }
    const question = JSON.stringify(query)
    const stays = () => question === shown || (isChoosing.value && !isAsked)
    let pause = rest.refused
    try {
      const answer = await answerOrNotice(quietIf(!isAsked && failed.value, ask(query)))
      const { showOfflineDeliverer } = settings
      const chosen = answer && chooseRiders(answer.items, answer.lost, { showOfflineDeliverer, focused: focused() })
      function arrange() {
        if (!chosen) return delivererList.value
        return stays() ? keepPlaces(delivererList.value, chosen.listed) : chosen.listed
      }
      // The notice of a failure moves what is below it, too.
      const isMoving = () => failed.value === !!answer || movesAny(delivererList.value, arrange())
      if (!isAsked && delivererList.value.length) await untilCalm('.rider-panel-list', () => isNewest() && isMoving())
      if (!isNewest()) return false
      failed.value = !answer
      if (!answer || !chosen) return false
      listed.value = arrange()
      if (!stays()) shown = question
      mapped.value = chosen.mapped
      delivererListTotal.value = answer.total
      answered.value = asked
      pause = rest.answered
      return true
    } finally {
      setTimeout(() => {
        if (isNewest()) loading.value = false
      }, pause)
    }
  }
  /** `force` is for what a person asks. A refresh is left out where it is switched off, and during or right after a read. */
  async function getDelivererList(force = false) {
    const mayAsk = !loading.value && settings.autoDelivererList && performance.now() - begun >= shortestPause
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
    isStale,
    failed,
    filter,
    searched,
    isChoosing,
    search,
    getDelivererList,
    reload,
    /** Those on the map, and those whose spare capacity it can show. */
    delivererMarkers: computed(() => (settings.showDeliverer && !isStale.value ? mapped.value : [])),
    mapped,
    getOrigin: () => origin,
    setOrigin: (point: Point) => {
      origin = { lat: point.lat, lng: point.lng }
    },
  }
}
