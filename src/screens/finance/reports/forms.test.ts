/*
 * Checks which quarters are offered on given days and how the three forms turn rows into cells.
 * The rows are partial objects cast to the API types, and the cells are mostly compared with
 * toMatchObject, so a case fails only on the fields it lists.
 */
import { expect, test } from 'vitest'
import type { OperatorIdentity, OperatorIncome } from '@/api/ConfigApi'
import type { FilingContext } from './filingForm'
import { marketIdentityForm, taxIdentityForm } from './identityForms'
import { incomeForm } from './incomeForm'
import { quarterOptions, yearOptions } from './quarters'

// Months count from 0, so the second case is 15 February 2026: the last finished quarter is
// 2025-Q4. Years run newest first, the quarters inside a year in calendar order.
test.each([
  [new Date(2025, 1, 1), []],
  [new Date(2026, 1, 15), ['2025-Q3', '2025-Q4']],
  [new Date(2026, 4, 10), ['2026-Q1', '2025-Q3', '2025-Q4']],
  [new Date(2027, 7, 1), ['2027-Q1', '2027-Q2', '2026-Q1', '2026-Q2', '2026-Q3', '2026-Q4', '2025-Q3', '2025-Q4']],
])('the quarters offered on %s', (today, keys) =>
  expect(yearOptions(today).flatMap((year) => quarterOptions(year, today).map(({ key }) => key))).toEqual(keys),
)

/**
 * The quarter is there for the type: cellsOf reads it in none of the three forms.
 */
const context: FilingContext = {
  app: {},
  platformName: '平台',
  quarter: { year: 2025, quarterNum: 4 },
  appURL: 'https://m.example.com',
  pictureUrl: (key) => key ?? '',
}
/**
 * Registered unless a case overrides it. The code M000123 must lose its letter and zeros to give
 * the 123 in shopPage.
 */
const shop = { has_license: '是', name: '小店', store_unique_id: 'M000123' } as OperatorIdentity
const shopPage = 'https://m.example.com/#/pages/merchant/goodsList?merchant_id=123'

// The first name holds both 学院 and 公司, which pins that the company test runs first. The volumes 10
// and 10.5 pin that the limit itself is not marked.
test.each<[Partial<OperatorIdentity>, object]>([
  [
    {},
    { main_type: 3, site_url: shopPage, self_announce: '无', licfile_no: '无', bus_quota_ident: 0, bus_year_quota: 0 },
  ],
  [
    { name: '学院餐饮公司', year_quota: 10 },
    { main_type: 1, bus_quota_ident: 0 },
  ],
  [
    { name: '某大学', year_quota: 10.5 },
    { main_type: 5, bus_quota_ident: 1 },
  ],
  [
    { has_license: '否', name: '公司', personal_name: '张三' },
    { main_type: 4, ent_name: '张三', self_announce: shopPage },
  ],
  [
    { service_data: { 日常监督管理机构: '监管所' } },
    { licfile_name: '未采集', lic_org: '监管所', lic_content: '未采集' },
  ],
  [{ contract_start_date: '2024/3/5' }, { bus_sdate: '2024年3月5日', up_date: '2024年3月5日' }],
  [{ store_unique_id: 'none' }, { site_url: '', announce_url: '' }],
])('the market regulator reads %j', (fields, cells) =>
  expect(marketIdentityForm.cellsOf({ ...shop, ...fields }, context)).toMatchObject(cells),
)

test('the tax forms fill only the columns of a row’s licence group', () => {
  expect(taxIdentityForm.cellsOf({ ...shop, has_tax_obligation: true }, context).has_tax_obligation).toBe('')
  const person = { has_license: '否', name: '张三', id_type: '201', goods_total_income: 5 } as OperatorIncome
  const cells = incomeForm.cellsOf(person, context)
  expect(cells).toMatchObject({ name: '张三', id_type: '201 居民身份证', total_income: 0 })
  // The income of 5 belongs to the registered group, so it must not appear for an unregistered
  // person.
  expect([cells.title, cells.goods_total_income]).toEqual([undefined, undefined])
})
