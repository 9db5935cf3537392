/*
 * Checks the commission wording for the rake types and for an account with a premium. A line's
 * parts are joined first, so a row can show the finished text.
 */
import { expect, test } from 'vitest'
import type { MerchantAccount } from '@/api/MerchantApi'
import { rakeLines } from './rakeLines'

// The first account also has a rake type and a minimum, yet only its premium is told. A minimum of
// "0.00" gives no line.
test.each<[Partial<MerchantAccount>, string[]]>([
  [{ cps_mch_id: 3, premium_percent: 5, rake_type: 1, rake_min: 1 }, ['溢价 5%']],
  [{ rake_type: 0, rake_max: 9 }, ['-', '至高 9元']],
  [{ rake_type: 1, rake_min: '0.00' }, ['固定金额', '固定金额 0元']],
  [{ rake_type: 2, rake_min: 1 }, ['阶梯抽成', '至低 1元']],
  [{ rake_type: 2, ladder_list: [{ price: 30, percent: 6 }] }, ['阶梯抽成', '满30元 抽成6%']],
  [{ rake_type: 3, rake_percent: 8, rake_percent_types: [1, 3] }, ['百分比抽成', '商品抽成 8%', '包装费抽成 8%']],
  [{ rake_type: 4, rake_goods_percent: 0, rake_delivery_percent: 2 }, ['百分比抽成', '配送费(商户自配送)抽成 2%']],
  [{ rake_type: 5, rake_pay_percent: 0 }, ['商户订单实付抽成']],
  [{ rake_type: 5, rake_pay_percent: 6 }, ['商户订单实付抽成', '百分比 6%']],
])('%j', (account, lines) => {
  expect(rakeLines(account).map((line) => line.join(''))).toEqual(lines)
})
