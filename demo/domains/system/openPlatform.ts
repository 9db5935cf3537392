import type { InsurancePolicy, OpenAbility, OpenAppOrder, OpenAppProfile } from '@/api/OpenApi'
import { AbilityStatus, ServiceOrderStatus } from '@/api/codes/system'
import { now, number, page, Refusal, settings, Table, text, yuan, type Call, type Domain, type Fields } from '../../kit'
import type { Records } from '../../platform'
import { signUpload } from '../../storage'
import { town } from '../../town'
import { contractService, seedSignFlows } from '../content/contracts'
import { insurancesOf, isInsured } from '../delivery/deliveryNetwork'
import { building, packaging } from '../settings/clientApps'
import { hosting, isUpToDate, newest } from './hosting'
import { modules } from './mod'
import { dispatch, type Proxied } from './proxy'
import { seedVouchers, voucherService } from './vouchers'

declare module '../../platform' {
  interface Records {
    abilities: Table<OpenAbility>
    abilityOrders: Table<OpenAppOrder & { amount: number }>
    feedback: Table<{ id: number; created_at: number; content: string }>
  }
}

const day = 86400
const state = (call: Call, key: string): Fields => call.platform.settings.get(key) ?? {}

// The release and hosting service.

const releaseForShops: Proxied = {
  ...building,
  'POST /app/feedback': ({ records, input }) => {
    records.feedback.add({ created_at: now(), content: text(input.content) })
  },
}
const releaseService: Proxied = {
  'GET /app/userInfo': (call) => ({
    user: {
      id: 10286,
      names: '云岭青禾',
      mobile: '13800000001',
      channel: number(state(call, 'installation').channel) || 3,
      app_id: 'lumaro-demo',
      created_at: now() - 900 * day,
      balance: 1268.5,
      score: 320,
      status: 1,
      company: '云岭青禾网络科技有限公司',
      address: `${town.city}钟楼街18号`,
    },
  }),
  ...hosting,
  'GET /app/checkVersion': (call) => ({
    list: modules.map(({ keys }) => ({ keys, version: newest, update: !isUpToDate(call) })),
  }),
  'PUT /app/changeChannel': (call) => {
    call.platform.settings.set('installation', { ...state(call, 'installation'), channel: number(call.input.channel) })
  },
  ...packaging,
  'PUT /app/tabbar': () => undefined,
}

// The open platform: contracts, vouchers, paid abilities.

const openService: Proxied = {
  'GET /app/orderList': ({ records, input }) => {
    const { items, total } = page(
      [...records.abilityOrders.rows].reverse(),
      { page: input.page, limit: input.limit, start: input.startAt, end: input.endAt },
      'createdAt',
    )
    return { list: items, total }
  },
}

const profile = settings('open/app', {
  id: 1,
  appId: 'lumaro-demo',
  title: 'Lumaro外卖',
  thumb: '',
  status: 1,
  subjectInfo: {
    companyLicense: '',
    province: town.province,
    city: town.city,
    companyName: '云岭青禾网络科技有限公司',
  },
} satisfies OpenAppProfile)

const ability = (id: number, title: string, status: number, price: number, unit: string, code = 0): OpenAbility => ({
  id,
  code,
  title,
  status,
  signStatus: status === AbilityStatus.inForce,
  expireAt: status === AbilityStatus.inForce ? now() + 200 * day : 0,
  desc: `<p>${title}，按量计费</p>`,
  message: '',
  updatedAt: now() - id * day,
  price,
  unit,
  balance: status === AbilityStatus.inForce ? 86.4 : 0,
  ext: {
    balanceTimes: status === AbilityStatus.inForce ? 3000 : 0,
    srvTimes: status === AbilityStatus.inForce ? 2200 : 0,
    unit: '次',
  },
})
const offered = () => [
  ability(1, '泰康主险', 0, 2, '元/次', 1),
  ability(5, '亚太主险', 0, 1.8, '元/次', 1),
  ability(100, '抖音OEM', 0, 0, '元/年', 2),
]

/** The `code` of insurances. */
const insurance = 1
const alipay = 1
const otherAccount = 100
const abilityOrder = (aid: number, pid: number, amount: number, status: number, createdAt = now()) => ({
  orderNumber: `AB${createdAt}${aid}`,
  aid,
  pid,
  amount,
  price: amount,
  status,
  createdAt,
})

/** An order's money has arrived. */
export function payAbilityOrder(records: Records, { order }: { order: number }) {
  const paid = records.abilityOrders.get(order)
  const credited = records.abilities.get(paid.aid)
  if (paid.status !== ServiceOrderStatus.toPay) return
  paid.status = ServiceOrderStatus.completed
  credited.balance = yuan(number(credited.balance) + paid.amount)
  const times = credited.ext?.unit === '元' ? paid.amount : Math.floor(paid.amount / (number(credited.price) || 1))
  const { balanceTimes = 0, srvTimes = 0 } = credited.ext ?? {}
  credited.ext = {
    ...credited.ext,
    balanceTimes: balanceTimes + times,
    srvTimes: srvTimes + (credited.code === insurance ? 0 : times),
  }
}

export const openPlatform: Domain = {
  seed(records) {
    records.abilities = new Table([
      ability(40, '短信业务', 3, 0.035, '元/条'),
      ability(41, '语音业务', 3, 0.02, '元/次'),
      ability(50, '电子合同', 3, 1.5, '元/份'),
      ability(60, 'AI & API', 3, 0.01, '元/次'),
      {
        ...ability(70, 'CPS', 3, 0.1, '元/单'),
        ext: { transactionPrice: 1, balanceTimes: 500, srvTimes: 86.4, unit: '元' },
      },
      {
        ...ability(3, '华泰财险', 3, 2.5, '元/次', 1),
        balance: 125,
        ext: { balanceTimes: 50, srvTimes: 200, unit: '人' },
      },
      { ...ability(4, '华泰财险(校园)', 5, 1.5, '元/次', 1), message: '<p>合同已到期，续签后可继续投保。</p>' },
      ability(2, '平安主险', 1, 2.5, '元/次', 1),
      ability(20, '随行付', 2, 0, '元/笔', 2),
      { ...ability(30, '高德地图', 3, 0.002, '元/次'), signStatus: false, expireAt: now() - day },
      { ...ability(90, 'SSL证书', 4, 68, '元/年'), message: '<p>域名验证未通过，请重新签约。</p>' },
    ])
    records.abilityOrders = new Table<Records['abilityOrders']['rows'][number]>(
      [9, 12, 11, 10, 9, 8, 4, 3, 2, 1].map((status, index) =>
        abilityOrder(
          [40, 50, 3, 60][index % 4]!,
          [1, 3, 100][index % 3]!,
          100 * (1 + (index % 3) * 2),
          status,
          now() - (10 - index) * 2 * day,
        ),
      ),
    )
    seedSignFlows(records)
    seedVouchers(records)
    records.feedback = new Table()
  },
  alsoWithoutShop: {
    'POST system/cli': dispatch(releaseForShops, releaseService),
  },
  forEverybody: {
    'POST open/cli': dispatch({ ...contractService, ...voucherService }, openService),
  },
  forAgentsAndPlatform: {
    'GET system/updateLog': () => ({
      list: [
        { version: '3.8.0', date: '', hidden: true, content: ['1@内部测试'] },
        {
          version: newest,
          date: '2026-07-09',
          icon2: 'star',
          color: '#ff5500',
          content: ['1@收银台支持<b>挂单</b>', '2@修复群消息中 @所有人 不提醒的问题', '4@更新期间服务会短暂中断'],
        },
        {
          version: '3.6.2',
          date: '2026-05-28',
          icon2: 'check',
          color: '#13ce66',
          hidden: false,
          content: ['1@店内排队支持语音叫号', '3@订单列表加载更快', '2@修复部分机型无法打印的问题'],
        },
        {
          version: '3.6.0',
          date: '2026-04-16',
          icon2: 'check',
          color: '#1890ff',
          hidden: false,
          content: ['1@新增中转站配送', '4@升级后请重新核对抽成设置'],
        },
      ],
    }),
    'GET open/app': (call) => ({
      app: (profile.read(call) as { item: Fields }).item,
      abilityList: call.records.abilities.rows,
    }),
    'POST open/upload': ({ platform, input }) => signUpload(platform, text(input.filename)),
    'GET open/abilityList': ({ records }) => ({ list: offered().filter(({ id }) => !records.abilities.find(id)) }),
    'POST open/prePay': ({ input }) => {
      const fee = number(input.payType) === alipay ? yuan(number(input.balance) * 0.002) : 0
      return { payType: number(input.payType), price: yuan(number(input.balance) + fee), fee }
    },
    'POST open/pay': ({ platform, records, input }) => {
      const payType = number(input.payType)
      if (payType === otherAccount && !input.appId) throw new Refusal('请输入三方应用ID')
      const { id: aid } = records.abilities.get(input.abilityId)
      const { id: order } = records.abilityOrders.add(abilityOrder(aid, payType, number(input.balance), 1))
      if (payType === alipay) return { url: `${platform.origin}/demo/payment?order=${order}` }
      payAbilityOrder(records, { order })
    },
    'GET open/insuranceOrderList': (call) => {
      const { records, input } = call
      const all = insurancesOf(call).map((one): InsurancePolicy => ({
        id: one.id,
        orderNumber: one.order_number,
        transactionId: one.transaction_id,
        insuranceId: one.insurance_id,
        price: yuan(number(one.balance) + number(one.platform_balance)),
        ...(one.insurance_id
          ? { status: 9, insuranceRemark: `https://insurer.example.com/policies/${one.insurance_id}.pdf` }
          : isInsured(one)
            ? { status: 3, insuranceRemark: '' }
            : { status: 11, insuranceRemark: '被保人年龄不在承保范围内' }),
        realName: records.deliverers.find(one.did)?.names ?? '',
        idCard: `530900********${String(1000 + one.did)}`,
        createdAt: one.start_at,
        insuranceStartAt: one.start_at,
        insuranceEndAt: one.end_at,
      }))
      const { items, total } = page(all.reverse(), input, 'createdAt')
      return { list: items, total }
    },
  },
  forPlatform: {
    'POST open/app': profile.write,
    'PUT open/app': profile.write,
    'POST open/ability': ({ records, input }) => {
      const wanted = offered().find((one) => one.id === number(input.id))
      if (!wanted) throw new Refusal('能力不存在')
      return { ability: records.abilities.find(wanted.id) ?? records.abilities.add({ ...wanted, status: 1 }) }
    },
    'PUT open/ability': ({ records, input }) => ({
      ability: Object.assign(records.abilities.get(input.id), {
        status: 3,
        signStatus: true,
        expireAt: now() + 365 * day,
        updatedAt: now(),
      }),
    }),
  },
}
