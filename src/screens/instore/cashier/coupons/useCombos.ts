/*
 * Takes set meals from a lookup or a pick to a verified order. A code, coupons handed over by
 * another caller, or a set meal picked from the shop's list fills one shared list; the user then
 * ticks goods in it, and submission checks the choice, sends it through `verify` and goes on to
 * the checkout. The form's `types` decides which request is built. Form, list, remaining card uses
 * and looked-up code belong together and are reset together, so new values must be set after the
 * reset.
 */
import { reactive, ref, watch } from 'vue'
import { fetchSetMeal, type ComboChoice, type ComboCoupon } from '@/api/OrderApi'
import { ComboType } from '@/api/codes/order'
import { rowsIn } from '@/core/list'
import { notifyInfo, notifyWarning } from '@/core/notice'
import { type PickedCombo } from '@/screens/marketing/shared/comboKinds'
import type { OrderState } from '../order/useOrder'
import type { CheckoutState } from '../pay/useCheckout'
import type { Session } from '../session'
import {
  customTitle,
  cutToTicked,
  isOptional,
  listCombo,
  missingGoods,
  tickGoods,
  usesLeft,
  usesOf,
  type ListedCombo,
} from './combos'
import { lookupKind, verify } from './verify'

/** The `types` of a set meal that is put together at the counter, without a coupon. */
export const atCounter = 99

/** Group-buy coupons and times cards by their code, and set meals from the shop's list. */
export function useCombos({ dialogs, guarded }: Session, order: OrderState, checkout: CheckoutState) {
  const mealComboForm = reactive({ set_meal_number: '', types: lookupKind.usual })
  const mealComboList = ref<ListedCombo[]>([])
  const mealComboLoading = ref(false)
  /** Of all cards of the lookup; only the first is listed. */
  const cardSums = reactive({ totalTimesCount: 0, totalTimesUsed: 0 })
  // Uses left by card number, in the order of the lookup. `usesOf` draws in that order: with 2 and
  // 5 left, 3 wanted uses become 2 from the first card and 1 from the second. It stays empty for
  // group-buy coupons, which then go out under their own number.
  let timesCardRemaining = new Map<string, number>()
  /** The code that the listed set meals were found by; the field may have been edited since. */
  let listedCode = ''

  // Also puts `types` back to the usual kind, so a caller that needs the old kind has to read it
  // first.
  function clear() {
    Object.assign(mealComboForm, { set_meal_number: '', types: lookupKind.usual })
    mealComboList.value = []
    timesCardRemaining = new Map()
    listedCode = ''
  }
  // The next customer must not be served with them.
  watch([order.servedGuest, () => order.served.order?.id], ([guest], [guestBefore, idBefore]) => {
    // An order that has just begun for the same guest changes the id from undefined to, say, 7,
    // and the list stays. A change from 7 to 8 or to undefined clears it.
    if (guest !== guestBefore || idBefore) clear()
  })

  // Needs at least one card. `showCoupons` has cleared the list before, so the early return leaves
  // it empty.
  function listCards(cards: ComboCoupon[]) {
    if (usesLeft(cards[0]!) <= 0) return notifyInfo('当前次卡次数已用完')
    timesCardRemaining = new Map(cards.map((card) => [card.set_meal_number, usesLeft(card)]))
    // Missing counts add 0. Cards with 4 of 10 and 0 of 5 uses taken give 15 in total and 4 used.
    cardSums.totalTimesCount = cards.reduce((sum, { times_count }) => sum + (times_count ?? 0), 0)
    cardSums.totalTimesUsed = cards.reduce((sum, { times_used }) => sum + (times_used ?? 0), 0)
    mealComboList.value = [listCombo({ ...cards[0]!, use_num: 1 }, true)]
  }

  /** Lists the group-buy coupons or times cards that a code has found. */
  function showCoupons(coupons: ComboCoupon[], code: string, types: number) {
    clear()
    Object.assign(mealComboForm, { set_meal_number: code, types })
    listedCode = code
    // The first coupon decides for the whole answer. Times cards merge into one entry, other
    // coupons get an entry each with the first one ticked.
    if (coupons[0]?.set_meal_type === ComboType.timesCard) listCards(coupons)
    else mealComboList.value = coupons.map((coupon, index) => listCombo(coupon, index === 0))
  }

  async function getMealComboInfo(code: string) {
    if (!code) return notifyInfo('请先扫码或输入券码')
    // Read before `clear` resets it. The counter's own kind means nothing to a lookup, so it
    // becomes the usual one.
    const types = mealComboForm.types === atCounter ? lookupKind.usual : mealComboForm.types
    clear()
    Object.assign(mealComboForm, { set_meal_number: code, types })
    mealComboLoading.value = true
    // The loading mark goes off after a failure too, and the error still reaches the caller.
    const coupons = rowsIn(await fetchSetMeal({ ...mealComboForm }).finally(() => (mealComboLoading.value = false)))
    if (!coupons.length) notifyWarning('没有找到该券码')
    else if (coupons[0]!.set_meal_type === ComboType.voucher) notifyInfo('当前为代金券，请在结算时核验')
    else showCoupons(coupons, code, types)
  }

  function handleClickMealComboItem(combo: ListedCombo, group: ComboChoice, index: number) {
    // Goods of a fixed group all come with the set meal, so a click on them changes nothing.
    if (!isOptional(group)) return
    const problem = tickGoods(group, index)
    if (problem) notifyWarning(problem)
    else combo.checked = true
  }

  async function handleSubmitMealCombo() {
    const isAtCounter = mealComboForm.types === atCounter
    // A set meal from the shop's list is listed unticked and has to be taken all the same.
    const combos = mealComboList.value.filter(({ checked }) => checked || isAtCounter)
    const [first] = combos
    if (!first) return notifyInfo('请选择套餐')
    const problem = combos.map(missingGoods).find(Boolean)
    if (problem) return notifyWarning(problem)
    // When this throws, the lines below don't run: the choice and the open dialogs stay for
    // another try.
    await verify(
      order,
      isAtCounter
        ? { set_meal_number: '', set_meal_id: first.id, set_meal: cutToTicked(first), set_meal_num: 1 }
        : {
            set_meal_number: listedCode,
            types: mealComboForm.types,
            set_meal_list: combos.flatMap((combo) => usesOf(combo, timesCardRemaining)),
          },
    )
    clear()
    dialogs.showMealComboDialog = dialogs.showMealComboSelector = false
    await checkout.finishCombos()
  }

  async function handleSelectSetMeal(combo: PickedCombo) {
    // A voucher has no goods to choose here, so it goes into the order at once, without the
    // dialog.
    if (combo.set_meal_type === ComboType.voucher) {
      const set_meal = { ...combo, set_meal_title: customTitle(combo.set_meal_title, combo) }
      await verify(order, { set_meal_id: combo.id, set_meal, set_meal_num: combo.set_meal_num })
    } else {
      clear()
      mealComboForm.types = atCounter
      mealComboList.value = [listCombo(combo, false)]
      dialogs.showMealComboDialog = true
    }
    dialogs.showMealComboSelector = false
  }

  return {
    mealComboForm,
    mealComboList,
    mealComboLoading,
    cardSums,
    clear,
    showCoupons,
    handleClickMealComboItem,
    getMealComboInfo: guarded(getMealComboInfo),
    handleSubmitMealCombo: guarded(handleSubmitMealCombo),
    handleSelectSetMeal: guarded(handleSelectSetMeal),
  }
}
export type CombosState = ReturnType<typeof useCombos>
