import type { AbilityAccount, AbilityAccountLog, AbilityBill } from '@/api/ModApi'
import { BalanceChangeType } from '@/api/codes/money'
import { PromotionBillType } from '@/api/codes/promotion'
import { AbilityId, PartyKind } from '@/api/codes/system'
import { change, Dice, list, now, number, page, Refusal, Table, text, yuan, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { areaOfCall, bookArea } from '../agents/agentRecords'
import { bill } from '../marketing/promotion'
import { book, briefMerchant, merchantOf } from '../merchants/merchantRecords'

type Account = Omit<AbilityAccount, 'item' | 'balance'> & { balance: number }
type Bill = Omit<AbilityBill, 'item' | 'area'> & { id: number }
declare module '../../platform' {
  interface Records {
    abilityAccounts: Table<Account>
    abilityLogs: Table<AbilityAccountLog & { account_id: number; after_balance: number }>
    abilityBills: Table<Bill>
  }
}

/** Whose account it is. An agent has one for each of his areas. */
function holder(records: Records, { source, user_id }: { source: number; user_id: number }) {
  if (source === PartyKind.agent) {
    const area = records.areas.find(user_id)
    return area && { id: area.id, title: area.title, thumb: area.thumb }
  }
  if (source === PartyKind.merchant) return briefMerchant(records, user_id)
  const rider = source === PartyKind.rider ? records.deliverers.find(user_id) : undefined
  return rider
    ? { id: rider.id, title: rider.names, thumb: rider.avatar, mobile: rider.mobile }
    : { id: 1, title: '平台', thumb: '' }
}

const accountOf = (records: Records, source: number, user_id: number) =>
  records.abilityAccounts.rows.find((one) => one.source === source && one.user_id === user_id) ??
  records.abilityAccounts.add({ source, user_id, balance: 0, status: 1, created_at: now(), values: { ability: {} } })

/** A shop has one operating account, for abilities and for promotion. */
export const operatingAccountOf = (records: Records, shopId: number) => accountOf(records, PartyKind.merchant, shopId)

export const areaOperatingAccountOf = (records: Records, areaId: number) => accountOf(records, PartyKind.agent, areaId)

export function move(records: Records, account: Account, amount: number, remark: string, created_at = now()) {
  if (account.balance + amount < 0) throw new Refusal('运营账户余额不足')
  account.balance = yuan(account.balance + amount)
  records.abilityLogs.add({
    account_id: account.id,
    order_number: `YY${created_at}${account.id}`,
    created_at,
    source: account.source,
    balance: amount,
    after_balance: account.balance,
    remark,
  })
}

function bills(call: Call) {
  const { is_sum, ...query } = call.input
  const rows = page(call.records.abilityBills.rows, { ...query, all: 1 }, 'analysis_at').items.reverse()
  if (!number(is_sum))
    return page(
      rows.map((row) => ({ ...row, item: holder(call.records, row), area: call.records.areas.find(row.area_id) })),
      { page: query.page, limit: query.limit },
    )
  const days = new Map<number, Bill>()
  for (const row of rows) {
    const analysis_at = new Date(row.analysis_at * 1000).setHours(0, 0, 0, 0) / 1000
    const sum = days.get(analysis_at) ?? {
      ...row,
      analysis_at,
      balance: 0,
      platform_balance: 0,
      agent_balance: 0,
      num: 0,
    }
    days.set(analysis_at, {
      ...sum,
      balance: yuan(number(sum.balance) + number(row.balance)),
      platform_balance: yuan(number(sum.platform_balance) + number(row.platform_balance)),
      agent_balance: yuan(number(sum.agent_balance) + number(row.agent_balance)),
      num: sum.num + row.num,
    })
  }
  return page([...days.values()], { page: query.page, limit: query.limit })
}

export const abilities: Domain = {
  seed(records) {
    const dice = new Dice(60)
    const purposes: Record<number, string> = {
      [AbilityId.sms]: '短信业务',
      [AbilityId.voice]: '语音业务',
      [AbilityId.ai]: 'AI & API',
    }
    records.abilityAccounts = new Table()
    records.abilityLogs = new Table()
    records.abilityBills = new Table()
    const start = now() - 30 * 86400
    const accounts = [
      [PartyKind.platform, 1],
      [PartyKind.agent, 1],
      [PartyKind.agent, 2],
      [PartyKind.agent, 3],
      ...records.merchants.rows.slice(0, 8).map(({ id }) => [PartyKind.merchant, id]),
      [PartyKind.rider, 1],
      [PartyKind.rider, 2],
    ].map(([source, id]) => accountOf(records, source!, id!))
    for (const account of accounts)
      move(records, account, account.source === PartyKind.platform ? 300 : 50, '充值', start)
    accounts[1]!.values = { ability: { [AbilityId.sms]: 15, [AbilityId.contracts]: -1, [AbilityId.ai]: -2 } }
    accounts[4]!.values = { ability: { [AbilityId.ai]: 20 } }
    for (let at = start + 86400; at < now(); at += dice.whole(4000, 12000)) {
      const account = dice.of(accounts)
      const aid = dice.of([AbilityId.sms, AbilityId.sms, AbilityId.voice, AbilityId.ai])
      const num = dice.whole(1, 12)
      const cost = yuan(num * (aid === AbilityId.sms ? 0.035 : 0.02))
      if (account.balance < cost) continue
      move(records, account, -cost, purposes[aid]!, at)
      const area_id =
        account.source === PartyKind.agent
          ? account.user_id
          : (records.merchants.find(account.source === PartyKind.merchant ? account.user_id : 0)?.area_id ?? 0)
      records.abilityBills.add({
        analysis_at: at,
        account_id: account.id,
        source: account.source,
        user_id: account.user_id,
        aid,
        area_id,
        types: 10,
        balance: cost,
        platform_balance: yuan(cost * 0.2),
        agent_balance: 0,
        num,
      })
    }
  },
  forEverybody: {
    'POST mod/rechargeAbility': (call) => {
      const amount = number(call.input.balance)
      if (!(amount > 0)) throw new Refusal('请输入金额')
      if (call.merchantId) {
        const { id } = merchantOf(call, call.merchantId)
        book(call.records, id, -amount, { types: 21, remark: '转入运营账户' })
        return bill(call.records, id, amount, {
          types: PromotionBillType.transfer,
          promotion_type: 0,
          remark: '商户余额转入',
        })
      }
      const area = areaOfCall(call)
      if (number(area.mod_list?.[0]?.balance) < amount) throw new Refusal('余额不足')
      bookArea(call.records, area, -amount, { types: 0, source: 2, remark: '转入运营账户' })
      move(call.records, areaOperatingAccountOf(call.records, area.id), amount, '代理余额转入')
    },
  },
  forAgentsAndPlatform: {
    'GET mod/abilityAccountList': list('abilityAccounts', {
      show: (row, { records }) => ({ ...row, item: holder(records, row as unknown as Account) }),
    }),
    'GET mod/abilityAccount': ({ records, input }) => {
      const account = accountOf(records, number(input.source), number(input.user_id))
      return { ...account, item: account }
    },
    'GET mod/abilityBalanceLogList': list('abilityLogs', { newestFirst: true }),
    'GET mod/abilityStatistics': bills,
    'GET mod/refreshAbilityStatistics': () => undefined,
    'GET mod/migration': () => undefined,
    'GET mod/nerithMigration': () => undefined,
    'GET mod/zvMigration': () => undefined,
  },
  forPlatform: {
    'PUT mod/abilityAccount': change('abilityAccounts', 'status', 'values'),
    'PUT mod/abilityBalance': ({ records, input }) => {
      const account = number(input.id)
        ? records.abilityAccounts.get(input.id)
        : accountOf(records, number(input.source), number(input.user_id))
      const wish = number(input.balance)
      move(
        records,
        account,
        number(input.types) === BalanceChangeType.add
          ? wish
          : number(input.types) === BalanceChangeType.subtract
            ? -wish
            : yuan(wish - account.balance),
        text(input.remark) || '后台调整',
      )
    },
  },
}
