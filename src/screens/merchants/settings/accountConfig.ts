/*
 * Carries a shop's account settings from the back end to the form and back. `readConfig` merges
 * the answer into one record, `configToForm` fills its gaps with defaults, `configProblem` looks
 * for the first thing that prevents saving, and `configToSend` shapes what is stored. A brand
 * store, known by its `cps_mch_id`, is treated apart throughout: it is kept separate and needs no
 * pick-up commission.
 */
import { fetchMerchantAccountConfig, type MerchantAccountConfig } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { PurchaseMode } from '@/api/codes/merchant'
import { ShopRakeMethod } from '@/api/codes/money'
import { DeliveryMethod } from '@/api/codes/order'
import { emptyPeriod, withWeekList } from '@/components/periods/periods'
import { withAllGroups } from '@/components/rakes/promoterGroups'
import { hasLadderGap, shopRakes } from '@/components/rakes/rakeSchemes'
import { blankFurtherRakes, ladderProblem } from '@/components/rakes/shopCommissions'
import type { RecordProblem } from '@/core/record'

export const insideZonesOnly = 3
/** Where no minimum is set. */
const leastWithdrawal = 1

export const blankDelivery = () => ({
  deliver_type: 1,
  delivery_method: DeliveryMethod.platform,
  area_list: [],
  delivery_work_at: [],
})
export const blankConfig = (): MerchantAccountConfig => ({
  id: 0,
  rake_type: ShopRakeMethod.fixed,
  rake_percent_types: [],
  ...blankFurtherRakes(),
  ...blankDelivery(),
  is_purchase: PurchaseMode.ordinary,
  is_separate: Flag.off,
  withdraw_min: leastWithdrawal,
})

/** A shop whose settings were never stored has an answer without them: an empty record. */
export async function readConfig(id: number) {
  const answer = await fetchMerchantAccountConfig({ id })
  // The zones arrive beside the item and are moved into it. If `item` is missing, the spread adds
  // nothing and the record holds just the list of zones. Without any answer the empty answer
  // itself is returned.
  return answer && { item: { ...answer.item, area_list: answer.area_list ?? [] } as MerchantAccountConfig }
}

/**
 * Without stored hours there is one empty period, so the form has a row to fill in.
 */
export const deliveryHours = ({ delivery_work_at: hours }: MerchantAccountConfig) =>
  (hours?.length ? hours : [emptyPeriod()]).map(withWeekList)

/** A stored 0 counts as missing. */
export function configToForm(stored: MerchantAccountConfig, withPromoters: boolean): MerchantAccountConfig {
  // `Number` makes a minimum stored as the text "0" count as missing too. A brand store is
  // separate whatever was stored. `distribute_rake` is completed only when promoters are in use;
  // otherwise it stays as stored.
  return {
    ...stored,
    rake_type: stored.rake_type || ShopRakeMethod.fixed,
    withdraw_min: Number(stored.withdraw_min) ? stored.withdraw_min : leastWithdrawal,
    is_purchase: stored.is_purchase || PurchaseMode.ordinary,
    is_separate: stored.cps_mch_id ? Flag.on : stored.is_separate || Flag.off,
    delivery_work_at: deliveryHours(stored),
    pick_up_rake: { ...stored.pick_up_rake, rake_percent_types: stored.pick_up_rake?.rake_percent_types ?? [] },
    ...(withPromoters && { distribute_rake: withAllGroups(stored.distribute_rake) }),
  }
}

export interface ConfigProblem {
  section: 'commissionConfig' | 'deliveryZones'
  problem: RecordProblem
}

const refusal = (section: ConfigProblem['section'], message: string): ConfigProblem => ({
  section,
  problem: { type: 'error', message },
})

export const zonesProblem = ({ deliver_type, area_list }: MerchantAccountConfig) =>
  deliver_type === insideZonesOnly && !area_list?.length ? refusal('deliveryZones', '请设置区域') : undefined

/** The first reason why the settings can't be saved, and where it is mended. */
export function configProblem(config: MerchantAccountConfig): ConfigProblem | undefined {
  // A gap in the takeout ladder is to be reported before a missing pick-up method, so it suspends
  // the next check and `ladderProblem` then finds it. Gaps in the other ladders come after the
  // pick-up method.
  const hasTakeoutGap = hasLadderGap({ ...shopRakes.takeout, methodField: 'rake_type' }, config)
  if (!hasTakeoutGap && !config.pick_up_rake?.rake_method && !config.cps_mch_id)
    return refusal('commissionConfig', '请选择自取订单抽成方式')
  const problem = ladderProblem(config, config, 'rake_type')
  if (problem) return { section: 'commissionConfig', problem }

  return zonesProblem(config)
}

/** Only a shop with a brand store gets here without a pick-up method: it pays no commission on those orders. */
export function configToSend(
  { cps_mch_id, ...config }: MerchantAccountConfig,
  merchantId: number,
): MerchantAccountConfig {
  // Without a method a fixed commission of 0 is sent. The remaining pick-up fields are kept.
  const pickUp = config.pick_up_rake
  // `id` follows the spread, so the shop being edited replaces the 0 of a blank config. A
  // `cps_mch_id` of 0 is left out altogether.
  return {
    ...config,
    id: merchantId,
    pick_up_rake: pickUp?.rake_method ? pickUp : { ...pickUp, rake_method: ShopRakeMethod.fixed, rake_fix: 0 },
    ...(cps_mch_id ? { cps_mch_id } : {}),
  }
}
