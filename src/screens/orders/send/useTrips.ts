import { computed, ref } from 'vue'
import { fetchDeliveryOrderListById, type DeliveryOrder } from '@/api/DeliveryApi'
import { useList } from '@/core/list'
import { RequestError } from '@/core/request'
import { carrierName, carrierOf, hasArrived, mayShare, refuseOtherCarrier } from '../shared/trip'
import type { SendJob } from './sendJob'

/** The trips of an order that is given away: which of them is meant, and who is shown as its carrier. */
export function useTrips({ orderNumber, carrier }: Pick<SendJob, 'orderNumber' | 'carrier'>) {
  /** Trips are refused for an order that isn't under way yet. It goes to a team by its transaction. */
  let wasRefused = false
  const readTrips = () =>
    fetchDeliveryOrderListById({ order_number: orderNumber! }).catch((error: unknown) => {
      wasRefused = error instanceof RequestError && !!error.code
      throw error
    })
  const {
    list: trips,
    load,
    latest,
    failed,
    listLoading,
  } = useList<DeliveryOrder>(readTrips, {}, { remembered: false })
  let reading: Promise<void> | undefined
  function read() {
    reading = load()
  }
  if (orderNumber) read()

  const pickedId = ref<number>()
  const isOneOfSeveral = computed(() => trips.value.length > 1)
  const chosenId = computed(() => (isOneOfSeveral.value ? pickedId.value : trips.value[0]?.id))
  const chosenTrip = () => trips.value.find(({ id }) => id === chosenId.value)

  /** Whom the user has seen as the carrier: on the chosen trip's card, or for a single trip where this was opened. */
  const shownCarrier = ref(carrier)
  function noteShownCarrier() {
    const trip = chosenTrip()
    if (trip && (isOneOfSeveral.value || shownCarrier.value === undefined)) shownCarrier.value = carrierOf(trip)
  }
  /** Somebody else may have given it away: another rider would lose it, or get the share that was meant for the first. */
  async function refuseUnseenCarrier() {
    const trip = chosenTrip()
    if (!trip) return
    const now = await latest(trip)
    const carrier = carrierOf(now)
    const isFreeStill = !carrier && !mayShare(shownCarrier.value)
    if (carrier === shownCarrier.value || isFreeStill) return
    shownCarrier.value = carrier
    throw refuseOtherCarrier(now)
  }

  return {
    trips,
    loading: listLoading,
    failed,
    wasRefused: () => wasRefused,
    read,
    whenRead: () => reading,
    isOneOfSeveral,
    chosenId,
    /** Who has the order now; several trips each show their own rider. */
    carrier: computed(() => (trips.value.length === 1 ? carrierName(trips.value[0]!) : '')),
    choose(trip: DeliveryOrder) {
      if (!hasArrived(trip)) pickedId.value = trip.id
    },
    /** Where nobody carries it, or nobody any more, there is no first rider to share with. */
    hasCarrier: computed(() => {
      if (!isOneOfSeveral.value) return mayShare(shownCarrier.value)
      const trip = chosenTrip()
      return !trip || mayShare(carrierOf(trip))
    }),
    noteShownCarrier,
    refuseUnseenCarrier,
  }
}
