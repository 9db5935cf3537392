import type { CpsOrder, InsurancePolicy, OpenAbility, OpenAppOrder, OpenAppProfile } from '@/api/OpenApi'
import type { ServerContainer, ServerImage } from '@/api/SystemCliApi'
import {
  many,
  now,
  number,
  page,
  Refusal,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import { signUpload } from '../../storage'
import { town } from '../../town'
import { contractService, seedSignFlows } from '../content/contracts'
import { logOperation } from './accounts'
import { modules } from './mod'
import { dispatch, type Proxied } from './proxy'

declare module '../../platform' {
  interface Records {
    abilities: Table<OpenAbility>
    abilityOrders: Table<OpenAppOrder>
    cpsOrders: Table<CpsOrder>
    feedback: Table<{ id: number; created_at: number; content: string }>
  }
}

const day = 86400
const newest = '3.7.0'
const state = (call: Call, key: string): Fields => call.platform.settings.get(key) ?? {}
const version = (call: Call) => text(state(call, 'installation').version) || modules[0]!.version

// The release and hosting service.

const container = (name: string, State = 'running'): ServerContainer => ({
  Id: `c-${name}`,
  Image: `lumaro/${name}:3.6.2`,
  ImageID: `i-${name}`,
  State,
  Status: State === 'running' ? 'Up 12 days' : 'Exited (0) 2 hours ago',
  Created: now() - 12 * day,
})
const containers = [
  ...['api', 'member', 'merchant', 'order', 'delivery', 'takeout', 'notificator'].map((name) => container(name)),
  container('migration', 'exited'),
]
const images = (call: Call): ServerImage[] =>
  [
    ...containers.map(({ Image, ImageID }) => ({ Id: ImageID, RepoTags: [Image], Size: 86_000_000 })),
    { Id: 'i-old', RepoTags: ['lumaro/api:3.5.9'], Size: 85_000_000 },
  ].filter(({ Id }) => !state(call, 'removedImages')[Id])
const asset = (call: Call) => ({
  id: 1,
  ip: '10.20.0.11',
  health: true,
  docker: {
    Containers: containers.length,
    ContainersRunning: containers.filter((one) => one.State === 'running').length,
    Images: images(call).length,
    OperatingSystem: 'Debian GNU/Linux 12',
    Architecture: 'x86_64',
    ServerVersion: '27.3.1',
    NCPU: 8,
    MemTotal: 16_600_000_000,
  },
})

const releaseService: Proxied = {
  'GET /app/userInfo': (call) => ({
    user: {
      id: 100286,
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
  'GET /app/userAssetsList': (call) => ({ list: [asset(call)] }),
  'GET /app/userAssets': (call) => ({ assets: asset(call), containers, images: images(call) }),
  'GET /app/statusContainer': ({ input }) => {
    const load = text(input.container_id).length
    return {
      cpu_stats: { online_cpus: 8, system_cpu_usage: 1e12, cpu_usage: { total_usage: load * 4e9 } },
      memory_stats: { usage: load * 24_000_000, limit: 2_147_483_648 },
      networks: { eth0: { tx_bytes: load * 91_000_000, rx_bytes: load * 64_000_000 } },
    }
  },
  'GET /app/logsContainer': ({ input }) => ({
    logs: Array.from(
      { length: 30 },
      (_, at) =>
        `${new Date((now() - (30 - at) * 47) * 1000).toISOString()} INFO ${text(input.container_id).slice(2)} request served in ${8 + ((at * 7) % 40)}ms`,
    ).join('\n'),
  }),
  'POST /app/restartContainer': (call) => logOperation(call, `重启服务 ${text(call.input.container_id)}`, 2),
  'DELETE /app/image': (call) => {
    call.platform.settings.set('removedImages', { ...state(call, 'removedImages'), [text(call.input.image_id)]: true })
  },
  'GET /app/checkVersion': (call) => ({
    list: modules.map(({ keys }) => ({ keys, version: newest, update: version(call) !== newest })),
  }),
  'POST /app/changeVersion': (call) => {
    call.platform.settings.set('installation', { ...state(call, 'installation'), version: newest })
    logOperation(call, `更新系统至 v${newest}`, 2)
  },
  'PUT /app/changeChannel': (call) => {
    call.platform.settings.set('installation', { ...state(call, 'installation'), channel: number(call.input.channel) })
  },
  'GET /app/androidKeyInfo': (call) => {
    const info = state(call, `androidKey:${text(call.input.channel)}`).info
    if (!info) throw new Refusal('该应用还没有签名')
    return { info }
  },
  'POST /app/androidKey': (call) => {
    const { channel, owner, department, enterprise, city, province } = call.input
    const info = `CN=${text(owner)}, OU=${text(department)}, O=${text(enterprise)}, L=${text(city)}, ST=${text(province)}, C=CN`
    call.platform.settings.set(`androidKey:${text(channel)}`, { info })
    return { content: info }
  },
  'PUT /app/appInfo': () => undefined,
  'GET /app/latestVersion': () => ({ version: newest }),
  'GET /app/bundleStatus': ({ input }) => ({
    status: 1,
    content: `[${text(input.keys)}] v${text(input.version)}\n编译完成`,
  }),
  'PUT /app/tabbar': () => undefined,
  'POST /app/feedback': ({ records, input }) => {
    records.feedback.add({ created_at: now(), content: text(input.content) })
  },
}

// The open platform: contracts, vouchers, paid abilities.

const brands = [
  [1, '肯德基', 'kfc.png'],
  [2, '麦当劳', 'mcdonalds.png'],
  [6, '瑞幸咖啡', 'luckin-coffee.jpg'],
  [9, '霸王茶姬', 'chagee.png'],
  [11, '塔斯汀', 'tastien.png'],
] as const
const kinds: Record<number, [title: string, goods: [string, number][]][]> = {
  101: [
    [
      '话费快充',
      [
        ['30元话费', 29.7],
        ['50元话费', 49.5],
        ['100元话费', 99],
      ],
    ],
  ],
  102: [
    [
      '话费慢充',
      [
        ['100元话费（72小时内到账）', 95.5],
        ['200元话费（72小时内到账）', 191],
      ],
    ],
  ],
  100: [
    [
      '影音会员',
      [
        ['视频会员月卡', 18.8],
        ['音乐会员月卡', 11],
      ],
    ],
    ['出行', [['打车券20元', 17.5]]],
  ],
}
const cpsMerchants = (brand: number) =>
  (brand >= 100
    ? [{ id: brand, title: { 100: '卡券商城', 101: '话费快充', 102: '话费慢充' }[brand] ?? '', brand }]
    : [1, 2, 3].map((nth) => ({
        id: brand * 10 + nth,
        title: `${brands.find(([key]) => key === brand)?.[1] ?? '门店'}（${['钟楼店', '学府路店', '科创园店'][nth - 1]}）`,
        brand,
      }))
  ).map((one) => ({
    ...one,
    work_at: '[{"s":"07:00","e":"23:00"}]',
    address: `${town.city}钟楼街${one.id}号`,
    dist: (one.id % 10) * 620,
    lat: town.lat,
    lng: town.lng,
  }))
const cpsGoods = (merchantId: number) =>
  (
    kinds[merchantId] ??
    ([
      [
        '人气套餐',
        [
          ['单人套餐', 26.9],
          ['双人套餐', 49.9],
        ] as [string, number][],
      ],
    ] as const)
  ).map(([title, goods], group) => ({
    id: merchantId * 10 + group,
    title,
    goods: goods.map(([name, price], at) => ({
      id: merchantId * 100 + group * 10 + at,
      title: name,
      thumb: '',
      price,
      inventory: 999,
      limit: 0,
      types: merchantId,
    })),
  }))
const goodsOf = (merchantId: unknown, id: unknown) =>
  cpsGoods(number(merchantId))
    .flatMap(({ goods }) => goods)
    .find((one) => one.id === number(id))

const outsideServices: Proxied = {
  ...contractService,

  'GET /cps/brand': () => ({ data: brands.map(([key, label, img]) => ({ key, label, img: `assets/other/${img}` })) }),
  'GET /cps/merchantList': ({ input }) => {
    const { items, total } = page(cpsMerchants(number(input.brand)), {
      keyword: input.keyword,
      page: input.page,
      limit: input.limit,
    })
    return { list: items, total }
  },
  'GET /cps/merchant': ({ input }) => ({
    info: cpsMerchants(number(input.id) >= 100 ? number(input.id) : Math.floor(number(input.id) / 10)).find(
      (one) => one.id === number(input.id),
    ),
  }),
  'GET /cps/goodsList': ({ input }) => ({ list: cpsGoods(number(input.id)) }),
  'GET /cps/goodsDetail': ({ input }) => {
    const goods = goodsOf(input.merchant_id, input.id)
    if (!goods) throw new Refusal('商品不存在')
    return {
      info: { id: goods.id, price: goods.price, content: '', describe: '下单后自动充值，请核对账号。' },
      attach_list: [],
    }
  },
  'POST /cps/prepareOrder': () => ({ is_enough: true, order_number: `CPS${Date.now()}${'0'.repeat(6)}` }),
  'POST /cps/order': ({ records, input }) => {
    const price = number(goodsOf(input.id, many(input.goods_ids)[0])?.price)
    records.cpsOrders.add({
      created_at: now(),
      order_number: text(input.order_number),
      transaction_id: `T${Date.now()}`,
      pay_price: price,
      order_price: yuan(price * 0.99),
      refund_price: 0,
      status: 8,
      merchant: { id: number(input.id), brand: number(input.id) },
      remark: text(input.remark),
    })
  },
  'GET /cps/orderList': ({ records, input }) => {
    const { items, total } = page(
      records.cpsOrders.rows
        .filter((one) => !number(input.brand) || one.merchant.brand === number(input.brand))
        .reverse(),
      {
        keyword: input.keyword,
        status: input.status,
        page: input.page,
        limit: input.limit,
        start: input.startAt,
        end: input.endAt,
      },
    )
    return { list: items, total }
  },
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
  signStatus: status === 3,
  expireAt: status === 3 ? now() + 200 * day : 0,
  desc: `<p>${title}，按量计费</p>`,
  message: '',
  updatedAt: now() - id * day,
  price,
  unit,
  balance: status === 3 ? 86.4 : 0,
  ext: { balanceTimes: status === 3 ? 3000 : 0, srvTimes: status === 3 ? 2200 : 0, unit: '次' },
})
const offered = () => [
  ability(2, '平安主险', 0, 2.5, '元/次', 1),
  ability(20, '随行付', 0, 0, '元/笔'),
  ability(30, '高德地图', 0, 0.002, '元/次'),
  ability(90, 'SSL证书', 0, 68, '元/年'),
]

export const openPlatform: Domain = {
  seed(records) {
    records.abilities = new Table([
      ability(40, '短信业务', 3, 0.035, '元/条'),
      ability(41, '语音业务', 3, 0.02, '元/次'),
      ability(50, '电子合同', 3, 1.5, '元/份'),
      ability(60, 'AI & API', 3, 0.01, '元/次'),
      ability(70, 'CPS', 1, 0, '元/单'),
    ])
    records.abilityOrders = new Table<OpenAppOrder>(
      [1, 2, 3].map((id) => ({
        id,
        orderNumber: `AB${now() - id * 9 * day}`,
        title: ['短信业务', '电子合同', '语音业务'][id - 1]!,
        price: id * 100,
        status: 9,
        createdAt: now() - (4 - id) * 9 * day,
      })),
    )
    seedSignFlows(records)
    records.cpsOrders = new Table()
    records.feedback = new Table()
  },
  endpoints: {
    'POST system/cli': dispatch(releaseService),
    'POST open/cli': dispatch(outsideServices),
    'GET system/updateLog': () => ({
      list: [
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
    'POST open/app': profile.write,
    'PUT open/app': profile.write,
    'POST open/upload': ({ platform, input }) => signUpload(platform, text(input.filename)),
    'GET open/abilityList': ({ records }) => ({ list: offered().filter(({ id }) => !records.abilities.find(id)) }),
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
    'POST open/prePay': ({ input }) => {
      const fee = number(input.payType) === 1 ? yuan(number(input.balance) * 0.002) : 0
      return { payType: number(input.payType), price: yuan(number(input.balance) + fee), fee }
    },
    'POST open/pay': ({ records, input }) => {
      const paid = records.abilities.find(input.abilityId)
      if (paid) paid.balance = yuan(number(paid.balance) + number(input.balance))
      records.abilityOrders.add({
        orderNumber: `AB${Date.now()}`,
        title: paid?.title ?? '应用',
        price: number(input.balance),
        status: 9,
        createdAt: now(),
      })
    },
    'GET open/insuranceOrderList': ({ platform, records, input }) => {
      const all = records.insurances.rows.map((one): InsurancePolicy => ({
        id: one.id,
        orderNumber: one.order_number,
        transactionId: one.transaction_id,
        insuranceId: one.insurance_id,
        price: yuan(number(one.balance) + number(one.platform_balance)),
        status: 9,
        insuranceRemark: `${platform.origin}/storage/demo/policy.pdf`,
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
}
