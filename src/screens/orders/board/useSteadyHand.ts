import { sleep } from '@/core/tools'

const rest = 500
const longestWait = 3000
const look = 80

/** Tells when the pointer has left an area, or neither moves nor clicks there: nothing slips away from under somebody who aims, or clicks twice. In milliseconds. */
export function useSteadyHand() {
  let movedAt = -rest
  async function handRests() {
    const since = performance.now()
    while (performance.now() - movedAt < rest && performance.now() - since < longestWait) await sleep(look)
  }
  return {
    handRests,
    handMoves: () => {
      movedAt = performance.now()
    },
    handLeaves: () => {
      movedAt = -rest
    },
  }
}
