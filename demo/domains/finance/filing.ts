import type { OperatorIdentity, OperatorIncome } from '@/api/ConfigApi'
import { FilingType } from '@/api/codes/money'
import { Dice, number, page, settings, yuan, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'

export const enterprise = {
  name: '云岭青禾网络科技有限公司',
  store_name: 'Lumaro外卖',
  unified_social_credit_code: '91530900MA6DEMO01X',
  contact_name: '方建国',
  contact_phone: '13800000007',
  business_data: {
    法人: '苏建明',
    地址: '云岭省青禾市钟楼街18号',
    区划代码: '530900',
    登记类型: '有限责任公司',
    成立日期: '2023年04月18日',
  },
}
const report = settings('config/finance', { id: 1, values: '' })

const Source = { agent: 2, merchant: 3, rider: 5 }
/** The platform opened then: earlier quarters have no rows. */
const opening = new Date(2025, 9, 1).getTime() / 1000
/** So many temporary riders worked in the opening quarter that its list is a long one. */
const temporaryRiders = 1001

type Operator = OperatorIdentity & { source: number }
const digits = (id: number, length: number) => String(id).padStart(length, '0')

const common = (code: string, name: string, mobile: string) => ({
  store_name: name,
  store_unique_id: code,
  address: '云岭省青禾市',
  settlement_bank_name1: '工商银行',
  account_name1: name,
  bank_or_payment_account1: `62220200000000${mobile.slice(-4)}`,
  contact_name: name,
  contact_phone: mobile,
  contract_start_date: '2025/10/1',
  contract_end_date: '2028/9/30',
  info_status_id: '新增',
})

const person = (source: number, code: string, name: string, mobile: string): Operator => ({
  ...common(code, name, mobile),
  source,
  has_license: '否',
  name: '',
  personal_name: name,
  id_type: '201',
  id_number: `53090019900101${code.slice(-4)}`,
  country_or_region: '中国',
  has_tax_obligation: source === Source.agent,
  taxpayer_type: '自然人',
})

function shop({ id, title, mobile = '', address, thumb }: Records['merchants']['rows'][number]): Operator {
  const isCompany = id % 4 === 1
  const authority = '青禾市市场监督管理局'
  return {
    ...common(`M${digits(id, 6)}`, title, mobile),
    source: Source.merchant,
    has_license: '是',
    name: isCompany ? `青禾${title}餐饮有限公司` : title,
    unified_social_credit_code: `92530900MA6D${digits(id, 5)}X`,
    id_type: '',
    id_number: '',
    country_or_region: '',
    address,
    year_quota: id * 2.5,
    business_license: thumb,
    business_data: {
      登记类型: isCompany ? '有限责任公司' : '个体工商户',
      登记机关: authority,
      成立日期: '2022年05月09日',
      地址: address,
      区划代码: '530900',
      经营范围: '餐饮服务',
    },
    ...(id % 3 && {
      service_license: thumb,
      service_data: {
        许可证编号: `JY2530900${digits(id, 7)}`,
        有效期至: '2027年05月08日',
        发证机关: authority,
        经营项目: '热食类食品制售',
      },
    }),
  }
}

function operators({ records, input }: Call): Operator[] {
  if (number(input.end_at) && number(input.end_at) <= opening) return []
  const helpers = Array.from({ length: number(input.start_at) === opening ? temporaryRiders : 0 }, (_, index) =>
    person(Source.rider, `T${digits(index + 1, 6)}`, `临时骑手${index + 1}`, `1370000${digits(index + 1, 4)}`),
  )
  return [
    ...records.merchants.rows.map(shop),
    ...records.deliverers.rows.map(({ id, names, mobile }) => person(Source.rider, `D${digits(id, 6)}`, names, mobile)),
    ...records.agents.rows.map(({ id, real_name, mobile }) =>
      person(Source.agent, `A${digits(id, 6)}`, real_name, mobile),
    ),
    ...helpers,
  ].filter(({ source }) => !number(input.source) || source === number(input.source))
}

/** Past quarters lie before the town's orders, so their figures are made up, the same at every reading. */
function incomeOf(operator: Operator, dice: Dice): OperatorIncome {
  const { has_license, id_type, country_or_region, store_name, store_unique_id, source } = operator
  const known = { has_license, id_type, country_or_region, store_name, store_unique_id, other_platform_net_income: 0 }
  const transaction_count = dice.whole(300, 2400)
  if (source === Source.merchant) {
    const total = yuan(transaction_count * (24 + dice.next() * 12))
    const refunds = yuan(total * dice.next() * 0.03)
    const sales = { goods_total_income: total, goods_refund_amount: refunds, goods_count_income: yuan(total - refunds) }
    const name = { name: operator.name, id_number: operator.unified_social_credit_code ?? '' }
    return { ...known, ...name, ...sales, platform_commission: yuan(total * 0.08), transaction_count }
  }
  const total = yuan(transaction_count * (3 + dice.next() * 2))
  const earned = {
    total_income: total,
    overseas_income: total,
    [source === Source.rider ? 'transport_service' : 'labor_remuneration']: total,
  }
  const name = { name: operator.personal_name ?? '', id_number: operator.id_number }
  return { ...known, ...name, ...earned, platform_commission: 0, transaction_count }
}

export const filing: Domain = {
  forAgentsAndPlatform: {
    'GET config/finance': (call) => ({ ...(report.read(call) as object), app: enterprise }),
    'PUT config/finance': report.write,
    'GET config/financeList': (call) => {
      const { types, start_at, page: pageNumber, limit } = call.input
      const isIncome = number(types) === FilingType.income
      const dice = new Dice(number(start_at))
      const rows = operators(call).map((operator) => (isIncome ? incomeOf(operator, dice) : operator))
      const { items, total } = page(rows, { page: pageNumber, limit })
      return { [isIncome ? 'balance_list' : 'info_list']: items, total, app: enterprise }
    },
    'GET config/refreshFinance': () => undefined,
  },
}
