import { onBeforeUnmount, onMounted, shallowRef } from 'vue'
import { fetchDelivererLoc } from '@/api/OrderApi'
import { RequestError } from '@/core/request'

export interface WayRider {
  id?: number
  name?: string
  avatar?: string
  mobile?: string
}

const pause = 10_000
/** One rider is followed at a time, whichever map asked last. */
let running: ReturnType<typeof setInterval> | undefined

/** Where a rider is, asked again and again while this component is shown. Without a rider nobody is asked. */
export function useRiderPosition(rider: WayRider | undefined, orderNumber: string) {
  const delivererData = shallowRef<WayRider>({ ...rider })
  const position = shallowRef<[number, number]>()
  let mine: ReturnType<typeof setInterval> | undefined
  let newest = 0

  async function ask(id: number) {
    const question = ++newest
    try {
      const { lat, lng, name, mobile } = (await fetchDelivererLoc({ id, order_number: orderNumber })) ?? {}
      if (question !== newest) return
      if (name && mobile) delivererData.value = { ...delivererData.value, name, mobile }
      if (Number(lat) && Number(lng)) position.value = [Number(lng), Number(lat)]
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    }
  }

  onMounted(() => {
    const id = rider?.id
    if (!id) return
    clearInterval(running)
    running = mine = setInterval(() => ask(id), pause)
    void ask(id)
  })
  onBeforeUnmount(() => {
    newest++
    clearInterval(mine)
  })
  return { delivererData, position }
}
