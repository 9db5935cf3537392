import { onBeforeUnmount, onMounted, shallowRef } from 'vue'
import { fetchDelivererLoc } from '@/api/OrderApi'
import { useNewest } from '@/core/newest'
import { quietIf, RequestError } from '@/core/request'

export interface WayRider {
  id?: number
  name?: string
  avatar?: string
  mobile?: string
}

const pause = 10_000
interface Follower {
  start: () => void
  stop: () => void
}
/** One rider is followed at a time: that of the map on top. Those below go on when it closes. */
const followers: Follower[] = []

/** Where a rider is, asked again and again while this component is shown. Without a rider nobody is asked. */
export function useRiderPosition(rider: WayRider | undefined, orderNumber: string) {
  const delivererData = shallowRef<WayRider>({ ...rider })
  const position = shallowRef<[number, number]>()
  let timer: ReturnType<typeof setInterval> | undefined
  const questions = useNewest()
  let hasFailed = false

  async function ask(id: number) {
    const isNewest = questions.begin()
    try {
      const answer = await quietIf(hasFailed, fetchDelivererLoc({ id, order_number: orderNumber }))
      hasFailed = false
      if (!isNewest()) return
      const { lat, lng, name, mobile } = answer ?? {}
      if (name && mobile) delivererData.value = { ...delivererData.value, name, mobile }
      if (Number(lat) && Number(lng)) position.value = [Number(lng), Number(lat)]
    } catch (error) {
      hasFailed = true
      if (!(error instanceof RequestError)) throw error
    }
  }

  const follower: Follower = {
    start() {
      const id = rider!.id!
      timer = setInterval(() => ask(id), pause)
      void ask(id)
    },
    stop: () => clearInterval(timer),
  }
  onMounted(() => {
    if (!rider?.id) return
    followers.at(-1)?.stop()
    followers.push(follower)
    follower.start()
  })
  onBeforeUnmount(() => {
    follower.stop()
    const place = followers.indexOf(follower)
    if (place < 0) return
    const wasOnTop = place === followers.length - 1
    followers.splice(place, 1)
    if (wasOnTop) followers.at(-1)?.start()
  })
  return { delivererData, position }
}
