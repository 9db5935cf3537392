/*
 * Prepares a shop's takeout settings for a batch form, then checks the form, words its fees and
 * builds the body to send. Ticks decide what counts: a setting that isn't ticked is neither
 * checked nor worded. takeoutProblem belongs before takeoutBody, which reports nothing and turns
 * unusable numbers into 0.
 */
import type { MerchantTakeoutConfig } from '@/api/records/merchantSettings'
import { isTicked, type Terms } from '@/components/batch/batch'
import { wholeDay, withWeekList } from '@/components/periods/periods'
import { codeTitle, type CodeTable } from '@/core/codeTable'
import { decimal, type Amount } from '@/core/money'
import type { RecordProblem } from '@/core/record'

export function takeoutForm(stored: MerchantTakeoutConfig): MerchantTakeoutConfig {
  // An empty list counts as unset, so the form has at least one period to edit.
  const periods = stored.work_at?.length ? stored.work_at : [wholeDay()]
  return { ...stored, work_at: periods.map(withWeekList) }
}

export const packagePortions: CodeTable = { 1: { title: '按商品份数收取' }, 2: { title: '按订单收取' } }
/**
 * A fee of '2.00' with portion 2 gives '2元' and '按订单收取'.
 */
const packageTerms = (fee: Amount, portion?: number) => [`${decimal(fee)}元`, codeTitle(packagePortions, portion)]

/** The fees that are written with their way of charging. */
export const takeoutTerms = (form: MerchantTakeoutConfig): Terms => ({
  ...(isTicked(form, 'package_portion') && { 商户包装费: packageTerms(form.package_fee, form.package_portion) }),
  ...(isTicked(form, 'platform_package_portion') && {
    平台包装费: packageTerms(form.platform_package_fee, form.platform_package_portion),
  }),
})

/** A ticked setting goes to many shops with all its parts, or not at all. */
function missingPart(form: MerchantTakeoutConfig) {
  // A coordinate of 0 counts as not chosen, which agrees with takeoutBody sending 0 for an unset
  // one.
  if (
    isTicked(form, 'pick_up_address') &&
    !(form.pick_up_address && Number(form.pick_up_lat) && Number(form.pick_up_lng))
  )
    return '请在地图上选择取餐点'
  if (isTicked(form, 'package_portion') && !form.package_portion) return '请选择商户包装费的收取方式'
  if (isTicked(form, 'platform_package_portion') && !form.platform_package_portion) return '请选择平台包装费的收取方式'
  return undefined
}

export function takeoutProblem(form: MerchantTakeoutConfig): RecordProblem | undefined {
  const share = Number(form.free_pay_platform)
  const missing = missingPart(form)
  if (missing) return { type: 'error', message: missing }
  // Both ends are allowed: 0 and 100 pass, 100.01 and -1 don't.
  if (isTicked(form, 'free_pay_platform') && (share < 0 || share > 100))
    return { type: 'error', message: '百分比格式错误' }
  // The form holds seconds and Date.now() gives milliseconds, hence the factor. The present moment
  // still passes.
  if (isTicked(form, 'virtual_sales_time') && Number(form.virtual_sales_time) * 1000 > Date.now())
    return { type: 'error', title: 'fail', message: '时间不能大于当前时间' }
  return undefined
}

/**
 * Builds a new object and leaves the form as it was. The ticks in `keys` travel along with the
 * spread.
 */
export const takeoutBody = (form: MerchantTakeoutConfig): MerchantTakeoutConfig => ({
  ...form,
  // Hours that aren't applied weren't checked either, so a valid stand-in travels.
  work_at: isTicked(form, 'work_at') ? form.work_at : [withWeekList(wholeDay())],
  virtual_sales_time: Number(form.virtual_sales_time) || 0,
  pick_up_lat: Number(form.pick_up_lat) || 0,
  pick_up_lng: Number(form.pick_up_lng) || 0,
})
