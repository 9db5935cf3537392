import { reactive, watch } from 'vue'
import { updateGoodsApply, type GoodsApply } from '@/api/MerchantApi'
import { useUnsavedInput } from '@/components/overlays/unsavedInput'
import type { ListState } from '@/core/list'
import { notifyError, notifySuccess } from '@/core/notice'
import { RequestError } from '@/core/request'

type Prices = Partial<Pick<GoodsApply, 'price' | 'purchase_price'>>
type RequestList = ListState<GoodsApply> & {
  latest: (row: GoodsApply) => Promise<GoodsApply>
  change: (row: GoodsApply, fields: Prices) => void
}

const isPrice = (value: unknown) => String(value ?? '') !== '' && Number(value) >= 0

/**
 * Correcting the prices of pending requests in their rows. In place of `useRowEditing`: the fields are always open, each
 * is stored when it is left, and an approval waits for that.
 */
export function usePriceCorrections(requests: RequestList) {
  const typed = reactive(new Map<number, Prices>())
  /** The requests whose typed prices were refused. */
  const refused = reactive(new Set<number>())
  const lastSaves = new Map<number, Promise<boolean>>()

  function discard({ id }: Pick<GoodsApply, 'id'>) {
    typed.delete(id)
    refused.delete(id)
  }
  watch(requests.pageTurns, () => refused.forEach((id) => discard({ id })))
  useUnsavedInput(() => refused.size > 0)

  async function send(row: GoodsApply): Promise<boolean> {
    const prices = typed.get(row.id)
    if (!prices) return true
    try {
      if (!Object.values(prices).every(isPrice)) {
        notifyError('商品定价或采购价需大于等于0')
        refused.add(row.id)
        return false
      }
      // An earlier save in the queue, or another window, may have changed the other price.
      await updateGoodsApply({ ...(await requests.latest(row)), ...prices })
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      refused.add(row.id)
      return false
    }
    requests.change(row, prices)
    if (typed.get(row.id) === prices) discard(row)
    notifySuccess('操作成功')
    return true
  }

  /** Stores what was typed, after the row's earlier saves. Resolves with whether the row now shows what is stored. */
  function save(row: GoodsApply): Promise<boolean> {
    const saved = Promise.resolve(lastSaves.get(row.id)).then(() => send(row))
    lastSaves.set(row.id, saved)
    return saved
  }

  return {
    shown: (row: GoodsApply) => ({ ...row, ...typed.get(row.id) }),
    enter: (row: GoodsApply, field: keyof Prices, value: unknown) =>
      void typed.set(row.id, { ...typed.get(row.id), [field]: value }),
    isRefused: (row: GoodsApply) => refused.has(row.id),
    /** Resolves when no save of the row is under way. */
    settled: (row: GoodsApply) => lastSaves.get(row.id),
    save,
    discard,
  }
}
