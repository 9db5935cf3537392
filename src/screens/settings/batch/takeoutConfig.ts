import type { MerchantTakeoutConfig } from '@/api/records/merchantSettings'
import { wholeDay, withWeekList } from '@/components/periods/periods'
import type { RecordProblem } from '@/core/record'

export function takeoutForm(stored: MerchantTakeoutConfig): MerchantTakeoutConfig {
  const periods = stored.work_at?.length ? stored.work_at : [wholeDay()]
  return { ...stored, work_at: periods.map(withWeekList) }
}

const appliesHours = (form: MerchantTakeoutConfig) => !!form.keys?.includes('work_at')

/** A ticked setting goes to many shops with all its parts, or not at all. */
function missingPart(form: MerchantTakeoutConfig) {
  const applies = (field: string) => !!form.keys?.includes(field)
  if (applies('pick_up_address') && !(form.pick_up_address && Number(form.pick_up_lat) && Number(form.pick_up_lng)))
    return '请在地图上选择取餐点'
  if (applies('package_portion') && !form.package_portion) return '请选择商户包装费的收取方式'
  if (applies('platform_package_portion') && !form.platform_package_portion) return '请选择平台包装费的收取方式'
  return undefined
}

export function takeoutProblem(form: MerchantTakeoutConfig): RecordProblem | undefined {
  const share = Number(form.free_pay_platform)
  const missing = missingPart(form)
  if (missing) return { type: 'error', message: missing }
  if (share < 0 || share > 100) return { type: 'error', message: '百分比格式错误' }
  if (Number(form.virtual_sales_time) * 1000 > Date.now())
    return { type: 'error', title: 'fail', message: '时间不能大于当前时间' }
  return undefined
}

export const takeoutBody = (form: MerchantTakeoutConfig): MerchantTakeoutConfig => ({
  ...form,
  // Hours that aren't applied weren't checked either, so a valid stand-in travels.
  work_at: appliesHours(form) ? form.work_at : [withWeekList(wholeDay())],
  virtual_sales_time: Number(form.virtual_sales_time) || 0,
  pick_up_lat: Number(form.pick_up_lat) || 0,
  pick_up_lng: Number(form.pick_up_lng) || 0,
})
