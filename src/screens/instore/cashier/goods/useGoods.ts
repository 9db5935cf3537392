import { ref, watch } from 'vue'
import { fetchGoodsTypeList } from '@/api/MerchantApi'
import {
  fetchGoodsDetailByBarCode,
  fetchGoodsListByOrder,
  fetchGoodsSku,
  type CashierGoods,
  type GoodsSkuInfo,
} from '@/api/StoreApi'
import { isWeighed } from '@/components/codes/orderedQuantity'
import { useAction } from '@/core/action'
import { rowsIn, useList } from '@/core/list'
import { round } from '@/core/money'
import { createNewest } from '@/core/newest'
import { notifyError, notifyWarning, untilClosed } from '@/core/notice'
import { useRead } from '@/core/read'
import { answerOrNotice } from '@/core/request'
import { store } from '@/store'
import { mergeLine, newKey, returnedFrom, withSpecifications, type CartLine } from '../cart/cartLines'
import type { CartState } from '../cart/useCart'
import type { Customer } from '../customer'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import {
  firstChoice,
  goodsFormValidator,
  hasAddOns,
  lineOfChoice,
  needsAddOns,
  needsChoice,
  repriced,
  scannedChoice,
  type GoodsChoice,
} from './goodsChoice'
import { isSoldOut } from './goodsTexts'

const onSale = 1
const goodsPerPage = 24
const mostCategories = 100
/** A goods' least quantity and its steps are for online orders and for a touch: each scan is one piece. */
const pieceByPiece = { start_num: 1, unit_num: 1 }

/** The goods side, and the ways from it into the cart: a touch, the goods dialog, a barcode. */
export function useGoods(
  { merchantId, dialogs, isOpen }: Session,
  customer: Customer,
  order: OrderState,
  cart: CartState,
) {
  const goodsTypeList = useRead(async () => rowsIn(await fetchGoodsTypeList({ page: 1, limit: mostCategories })))
  const curGoodsTypeId = ref(0)

  /** Prices depend on the kind of order and on the member. */
  const pricing = () => ({
    types: order.orderType.value,
    member_id:
      (order.isPartyTable.value && order.tableInfo.value?.member_id) || order.joined.value?.member?.id || undefined,
  })
  const goodsList = useList(
    (query) => fetchGoodsListByOrder({ ...query, ...pricing(), merchant_id: order.served.order?.merchant?.id }),
    { status: onSale, keyword: '' },
    {
      remembered: false,
      extraQuery: () => ({ type_id: curGoodsTypeId.value, id: merchantId }),
    },
  )
  goodsList.listQuery.limit = goodsPerPage
  void goodsList.load()
  watch(curGoodsTypeId, goodsList.search)
  /** Paying for them changes no stock. */
  const orderedGoods = () =>
    order.served.order?.goods?.map(({ goods_id, goods_count, refund_num }) => [goods_id, goods_count, refund_num])
  /** What prices and stock depend on. An order and its table are read together, and the goods once after both. */
  const basis = () => JSON.stringify([pricing(), order.served.order?.id, orderedGoods()])
  let readFor = basis()
  watch([basis, order.isReading], ([now, isReading]) => {
    if (isReading || now === readFor) return
    readFor = now
    void goodsList.reload()
  })

  /** The next customer is not shown what the last one looked for. */
  function showAll() {
    const { keyword, page } = goodsList.listQuery
    if (!keyword && !curGoodsTypeId.value && page === 1) return
    goodsList.listQuery.keyword = ''
    curGoodsTypeId.value = 0
    void goodsList.search()
  }

  const takesGoods = () => isOpen() && !order.isCompleted.value

  function addToCart(goods: GoodsSkuInfo, choice: GoodsChoice) {
    const line = lineOfChoice(goods, choice)
    const lines = customer.lines
    cart.setLines(hasAddOns(goods) ? [line, ...lines] : mergeLine(lines, line, goods.item.unit_num || 1))
  }

  /** Nothing after a refusal, or when no goods are taken any more. */
  async function readGoods(id: number, steps?: typeof pieceByPiece) {
    const goods = await answerOrNotice(fetchGoodsSku({ id, ...pricing() }))
    return goods?.item && takesGoods() ? { ...goods, item: { ...goods.item, ...steps } } : undefined
  }

  const repricings = createNewest()
  async function priceCart() {
    const isNewest = repricings.begin()
    const ids = new Set(customer.lines.map(({ id }) => id))
    const goods = new Map(await Promise.all([...ids].map(async (id) => [id, await readGoods(id)] as const)))
    const priced = (line: CartLine) => repriced(line, goods.get(line.id))
    if (isNewest() && takesGoods()) cart.setLines(customer.lines.map(priced))
    return true
  }
  // What was chosen to be eaten here may cost something else to go, or at the table to which it was taken. What comes back from
  // an order was perhaps ordered at another price.
  watch(
    () => JSON.stringify([pricing(), customer.await_id, returnedFrom(customer.lines)?.id]),
    () => customer.lines.length && cart.takeIn(priceCart()),
    { immediate: true },
  )
  // The shop has changed a price since: the cart tells the same one as the goods beside it.
  watch(goodsList.list, (rows) => {
    const prices = new Map(rows.map(({ id, price }) => [id, round(price)]))
    const isOutdated = ({ id, sku_id, price }: CartLine) => !sku_id && (prices.get(id) ?? round(price)) !== round(price)
    if (customer.lines.some(isOutdated)) void cart.takeIn(priceCart())
  })

  /** Resolves with whether the goods came: into the cart, or into the dialog for a choice. */
  async function addTouched({ id }: Pick<CashierGoods, 'id'>, steps?: typeof pieceByPiece): Promise<boolean> {
    const goods = takesGoods() && (await readGoods(id, steps))
    if (!goods) return false
    if (isSoldOut(goods.item)) {
      notifyWarning('当前商品已售罄')
      return false
    }
    if (needsChoice(goods)) cart.choose({ goods, choice: firstChoice(goods), isLabelled: false })
    else addToCart(goods, firstChoice(goods))
    return true
  }

  const { act: confirmGoods } = useAction(() => {
    const [open] = cart.choices.value
    // The dialog fades out after the first click.
    if (!open || !dialogs.showGoodsDialog || !takesGoods()) return
    const { goods, choice } = open
    const problem = isSoldOut(goods.item) ? '当前商品已售罄' : goodsFormValidator(goods, choice)
    if (problem) return notifyWarning(problem)
    addToCart(goods, choice)
    dialogs.showGoodsDialog = false
    // Not every scale says so when it is emptied, and the next customer would pay for this weight.
    if (isWeighed(goods.item)) store.commit('merchant/SET_SCALE_VALUE', 0)
  })

  /** By goods, whether add-ons must be chosen: a code doesn't tell, and scanning has to be quick. */
  const askingForAddOns = new Map<number, boolean>()

  /** Amid quick scans nobody looks up, and the thing would leave unpaid. */
  function leaveOut(message = '刚扫的商品没有计入，请重新扫描') {
    notifyError(message, undefined, untilClosed)
    return false
  }

  async function addScanned(bar_code: string): Promise<boolean> {
    if (!takesGoods()) {
      if (order.isCompleted.value) notifyWarning('订单已完成，不能再加商品')
      return false
    }
    const found = await answerOrNotice(
      fetchGoodsDetailByBarCode({ bar_code, types: order.orderType.value }).then((answer) => answer ?? {}),
    )
    if (!found || !takesGoods()) return leaveOut()
    const { item, sku_item: sku, weight } = found
    if (!item) return leaveOut('商品条形码错误，请重新扫描')
    // Such a code names no price: the rest is chosen in the dialog.
    if ((item.is_type === withSpecifications && !sku) || (isWeighed(item) && !weight))
      return (await addTouched(item, pieceByPiece)) || leaveOut()
    if (askingForAddOns.get(item.id) ?? true) {
      const goods = await readGoods(item.id, pieceByPiece)
      if (!goods) return leaveOut()
      askingForAddOns.set(item.id, needsAddOns(goods))
      if (needsAddOns(goods)) {
        cart.choose({ goods, choice: scannedChoice(goods, sku?.id, weight), isLabelled: !!weight })
        return true
      }
    }
    const line: CartLine = {
      ...item,
      ...pieceByPiece,
      ...(sku && { weight: sku.weight, standard: sku.standard, price: sku.price, sku_id: sku.id }),
      cart_key: newKey(),
      goods_count: 1,
      goods_weight: weight,
    }
    const lines = customer.lines
    cart.setLines(weight ? [line, ...lines] : mergeLine(lines, line, 1))
    return true
  }

  return {
    goodsTypeList,
    curGoodsTypeId,
    goodsList,
    showAll,
    handleClickGoodsItem: (goods: Pick<CashierGoods, 'id'>) => cart.takeIn(addTouched(goods)),
    confirmGoods,
    addByBarcode: (code: string) => cart.takeIn(addScanned(code)),
  }
}
export type GoodsState = ReturnType<typeof useGoods>
