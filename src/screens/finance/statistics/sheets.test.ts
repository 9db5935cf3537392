/*
 * Pins down the export sheets: which columns each reader gets, in which order, and what their
 * cells hold. The first table compares complete header rows, the second checks the number of
 * columns and one telling stretch of neighbours for further variants. The last test runs a sparse
 * row through two sheets to check conversion, rounding and empty cells.
 */
import { expect, test } from 'vitest'
import type { Column } from '@/core/export'
import { dayPeriod } from './days'
import type { FigureRow } from './figures'
import {
  merchantBusinessSheet,
  merchantDailySheet,
  merchantFinanceSheet,
  platformBusinessSheet,
  platformFinanceSheet,
} from './sheets'

const as = (source: string, hasMembership = false) => ({ source, hasMembership })
/**
 * Joined into one text, the titles show their order too, so a moved column fails the comparison.
 */
const headers = (columns: Column<FigureRow>[]) => columns.map(([title]) => title).join(' ')
/**
 * Resolves both kinds of cell, a function of the row or the name of a field. Titles become keys,
 * so of two columns with the same title only the last would be seen.
 */
const cells = (columns: Column<FigureRow>[], row: FigureRow) =>
  Object.fromEntries(columns.map(([title, cell]) => [title, typeof cell === 'function' ? cell(row, 0) : row[cell]]))

/**
 * Neither query sets `is_sum`, so the daily sheet starts with the shop columns. They differ in the
 * date column, which `perShop` drops.
 */
const perDay = { is_chain: 1, is_group: 0 }
const perShop = { is_chain: 1, is_group: 1 }

test.each([
  [
    platformFinanceSheet(as('SYS')),
    '账期 区域信息 营业总额 商户营业额 平台收入 代理收入 附加服务平台收入 附加服务配送收入 用户实付 商户收入 总店收入 交易手续费 当日完结 已结算 第三方结算 附加服务商户收入 有效订单量 退单数 退单金额 部分退款金额 支付人数 餐盒费 平台配送收入 平台配送支出 包装费 配送费金额 平台配送单量 配送费收入 配送费支出 活动订单数 活动订单实付 活动新客数 平台补贴 代理补贴 补贴 商户配送户收入 商户配送户支出 配送员收入 聚合配送单量 小费',
  ],
  [
    merchantFinanceSheet(as('AGENT'), {}),
    '账期 商户ID 商户名称 营业总额 平台收入 代理收入 商户营业额 用户实付 商户收入 总店收入 交易手续费 当日完结 已结算 第三方结算 附加服务商户收入 附加小费平台承担 附加小费商户承担 有效订单量 退单数 退单金额 部分退款金额 支付人数 餐盒费 平台配送收入 平台配送支出 包装费 配送费金额 平台配送单量 配送费收入 配送费支出 商品成本价 活动订单数 活动订单实付 活动新客数 平台补贴 代理补贴 补贴 附加服务费 商户配送户收入 商户配送户支出 配送员收入 聚合配送单量 小费',
  ],
  [
    merchantDailySheet(as('MERCHANT'), { is_chain: 1, is_sum: 1 }),
    '账期 营业额 用户实付 总店收入 平台服务费 商户收入 交易手续费 当日完结 已结算 第三方结算 有效订单量 退单数 退单金额 部分退款金额 支付人数 餐盒费 包装费 配送费金额 配送费收入 配送费支出 商品成本价 平台配送单量 活动订单数 活动订单实付 活动新客数 补贴 附加服务费 聚合配送收入 聚合配送支出 聚合配送单量',
  ],
  [
    merchantDailySheet(as('SYS'), {}),
    '账期 营业额 用户实付 总店收入 平台收入 代理收入 商户收入 交易手续费 当日完结 已结算 第三方结算 有效订单量 退单数 退单金额 部分退款金额 支付人数 餐盒费 包装费 配送费金额 平台配送收入 平台配送支出 配送费收入 配送费支出 商品成本价 平台配送单量 活动订单数 活动订单实付 活动新客数 平台补贴 代理补贴 补贴 附加服务费 聚合配送收入 聚合配送支出 聚合配送单量',
  ],
  [
    merchantDailySheet(as('SYS'), perDay),
    '商户ID 商户名称 账期 营业额 平台收入 代理收入 用户实付 总店收入 商户收入 交易手续费 当日完结 已结算 第三方结算 有效订单量 退单数 退单金额 部分退款金额 支付人数 餐盒费 平台配送收入 平台配送支出 包装费 配送费金额 配送费收入 配送费支出 商品成本价 平台配送单量 活动订单数 平台补贴 代理补贴 活动订单实付 活动新客数 补贴 附加服务费 聚合配送收入 聚合配送支出 聚合配送单量',
  ],
  [
    merchantDailySheet(as('AGENT'), perShop),
    '商户ID 商户名称 营业额 用户实付 平台收入 代理收入 总店收入 商户收入 交易手续费 当日完结 已结算 第三方结算 有效订单量 退单数 退单金额 部分退款金额 支付人数 餐盒费 包装费 平台配送收入 平台配送支出 配送费金额 配送费收入 配送费支出 商品成本价 平台配送单量 活动订单数 活动订单实付 平台补贴 代理补贴 活动新客数 补贴 附加服务费 聚合配送收入 聚合配送支出 聚合配送单量',
  ],
  [
    platformBusinessSheet(as('SYS')),
    '订单类型 区域信息 营业总额 商户营业额 平台收入 代理收入 用户实付 商户收入 当日完结 已结算 第三方结算 有效订单量 退单数 退单金额 支付人数 账期',
  ],
  [
    merchantBusinessSheet(as('MERCHANT'), { is_sum: 1 }),
    '订单类型 账期 平台服务费 营业总额 商户营业额 用户实付 总店收入 商户收入 当日完结 已结算 第三方结算 有效订单量 退单数 退单金额 支付人数',
  ],
])('the columns of sheet %#', (columns, expected) => expect(headers(columns)).toBe(expected))

// The daily sheet for a merchant has 32 columns per day: two for the shop, the date, 28 figures
// and the service fee. Per shop the date goes, which leaves 31.
test.each([
  [platformFinanceSheet(as('AGENT')), 40, '退单金额 平台配送收入 平台配送支出 部分退款金额 支付人数 餐盒费 包装费'],
  [platformFinanceSheet(as('MERCHANT', true)), 34, '聚合配送单量 下单同时开通会员金额 下单同时开通会员数量 小费'],
  [merchantFinanceSheet(as('MERCHANT'), {}), 37, '营业总额 商户营业额'],
  [merchantDailySheet(as('MERCHANT'), perDay), 32, '商户名称 账期 营业额 平台服务费 用户实付 总店收入 商户收入'],
  [merchantDailySheet(as('MERCHANT'), perShop), 31, '商户名称 营业额 用户实付 平台服务费 总店收入 商户收入'],
])('variant %# differs where it should', (columns, count, part) => {
  // The count catches a column lost or added outside the stretch that the next line looks at.
  expect(columns).toHaveLength(count)
  expect(headers(columns)).toContain(part)
})

test('cells: composites in decimals, texts as numbers, the period of a grouped row', () => {
  const row: FigureRow = {
    time: '2026-01-09',
    pay_price: '12.50',
    red_platform: 0.1,
    full_send_agent: 0.2,
    attach_delivery_fee: 1.005,
  }
  // With `is_group` on, the date cell must show this period and ignore the row's own `time`.
  const query = { is_group: 1, start_at: dayPeriod('2026-01-02')!.start_at, end_at: dayPeriod('2026-01-09')!.end_at }
  expect(cells(merchantFinanceSheet(as('SYS'), query), row)).toMatchObject({
    账期: '2026.01.02-2026.01.09',
    商户ID: '-',
    用户实付: 12.5,
    补贴: 0.3,
    代理补贴: 0.2,
    附加服务费: 1.01,
    小费: undefined,
  })
  // `platform_price` is the one amount of this sheet that stays empty when missing; its neighbour
  // `agent_price` becomes 0.
  expect(cells(platformBusinessSheet(as('SYS')), row)).toMatchObject({ 平台收入: undefined, 代理收入: 0, 退单数: 0 })
})
