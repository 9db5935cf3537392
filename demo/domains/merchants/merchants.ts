import type { Merchant, MerchantTag, MerchantType } from '@/api/MerchantApi'
import { AreaPointKind, FloorLevel } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import {
  BanStatus,
  ChainKind,
  DisplayStatus,
  MerchantAccountStatus,
  MerchantStatus,
  OpenStatus,
  PurchaseMode,
} from '@/api/codes/merchant'
import { RakeBase, ShopRakeMethod } from '@/api/codes/money'
import {
  change,
  Dice,
  item,
  list,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  save,
  Table,
  text,
  withoutSignIn,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { isOwnShop } from '../../rights'
import { addressIn, areas, mobileNumber, town } from '../../town'
import { areaOfCall } from '../agents/agentRecords'
import { addOwner } from './clerks'
import { accountOf, isOfType, merchantOf, openAccount, showMerchant } from './merchantRecords'
import { shopTypes, townShops } from './townShops'

const shopPicture = (id: number) => `demo/shop-${String(id).padStart(2, '0')}.webp`
/** What kind of business a top-level category is: dining, quick retail. */
const kinds: Record<string, number> = { 美食: 1, 饮品甜点: 1, 超市便利: 2, 鲜花医药: 2 }

function merchantList(call: Call) {
  const { input, records } = call
  const {
    type,
    second_type,
    types,
    status,
    is_platform,
    ignore_id,
    del_status,
    tag_title,
    sort_by,
    sort_mode,
    ...query
  } = input
  const rows = (number(del_status) === Flag.on ? records.removedMerchants : records.merchants).rows
    .filter((row) => isOwnShop(call, row) && row.id !== number(ignore_id) && (!number(is_platform) || !row.area_id))
    .map((row) => showMerchant(records, row))
    .filter((row) => isOfType(row, type, second_type, types) && (row.tag?.title ?? '').includes(text(tag_title)))
  // Shops asked for by their ids come all at once.
  return page(
    rows,
    {
      ...query,
      is_all: query.ids && !query.limit ? 1 : 0,
      status: number(status) === MerchantStatus.any ? '' : status,
      ...(sort_by ? { [`sort_${text(sort_by)}`]: sort_mode } : {}),
    },
    'create_time',
  )
}

/** A new shop waits among the applications. */
function apply(records: Records, merchant: Partial<Merchant>) {
  const added = records.applicants.add({
    title: '',
    thumb: '',
    mobile: '',
    status: MerchantStatus.normal,
    open_status: OpenStatus.closed,
    ban_status: BanStatus.onShelf,
    display_status: DisplayStatus.shown,
    sort: 0,
    types: 0,
    is_purchase: PurchaseMode.ordinary,
    first_type_id: 0,
    area_id: 0,
    province: town.province,
    city: town.city,
    address: '',
    lat: town.lat,
    lng: town.lng,
    work_at: [{ s: '09:00', e: '21:00', week_list: [] }],
    chain_type: ChainKind.none,
    pid: 0,
    create_time: now(),
    ...merchant,
    id: merchant.id ?? 0,
  })
  openAccount(records, added, MerchantAccountStatus.pending)
  return added
}

/** Somebody applies in the merchant app. The mobile number becomes the owner's account. */
export function applyForShop(records: Records, { title, mobile, owner, area_id = 1 }: Fields) {
  if (!text(title) || !text(mobile)) throw new Refusal('请填写商户名称和手机号')
  const { address, lat, lng } = addressIn(new Dice(records.merchantAccounts.rows.length), number(area_id))
  const { id } = apply(records, {
    title: text(title),
    mobile: text(mobile),
    types: 1,
    first_type_id: records.merchantTypes.rows[0]!.id,
    area_id: number(area_id),
    address,
    lat,
    lng,
  })
  accountOf(records, id).clerk_id = addOwner(records, id, text(owner) || text(title), text(mobile)).id
  return { id }
}

/** The head shop of a chain and its branches. */
function chainOf(call: Call) {
  const { records, input } = call
  const shop = merchantOf(call)
  const head = shop.pid ? records.merchants.get(shop.pid) : shop
  if (!head.chain_type) return { merchant: showMerchant(records, head), total: 0 }
  const { id: _, ...query } = input
  const { items, total } = page(
    records.merchants.rows.filter((row) => row.pid === head.id).map((row) => showMerchant(records, row)),
    { ...query, is_all: query.limit ? 0 : 1 },
    'create_time',
  )
  return {
    merchant: showMerchant(records, head),
    merchant_list: items,
    total,
    merchant_chain: showMerchant(records, head),
  }
}

function bindChain(call: Call) {
  const { records, input } = call
  const head = merchantOf(call, input.pid ?? call.merchantId)
  if (head.pid) throw new Refusal('分店不能作为总店')
  const branches = many(input.merchant_ids)
    .map((id) => records.merchants.get(id))
    .filter((shop) => shop !== head)
  const branchesOf = ({ id }: Merchant) => records.merchants.rows.filter((row) => row.pid === id)
  if (branches.some((shop) => branchesOf(shop).length)) throw new Refusal('请先解绑该店铺的分店')
  const count = branchesOf(head).filter((shop) => !branches.includes(shop)).length
  if (head.chain_num && count + branches.length > head.chain_num) throw new Refusal(`连锁店铺最多${head.chain_num}家`)
  head.chain_type ||= ChainKind.ownStore
  for (const branch of branches)
    Object.assign(branch, { pid: head.id, chain_type: branch.chain_type || ChainKind.franchise })
}

const each = (call: Call, ids: unknown, fields: Partial<Merchant>) => {
  for (const id of many(ids)) Object.assign(merchantOf(call, id), fields)
}

const joined = new Set(['first_type', 'second_type', 'area', 'tag', 'edit', 'merchant_id', 'type_id', 'type_assist_id'])
/** What of a sent shop is the shop's own; the rest was joined to it. */
function ownFields({ type_id, type_assist_id, ...sent }: Fields): Fields {
  const fields = Object.fromEntries(Object.entries(sent).filter(([key]) => !joined.has(key)))
  return {
    ...fields,
    ...(type_id ? { first_type_id: number(type_id) } : {}),
    ...(type_assist_id ? { second_type_id: number(type_assist_id) } : {}),
  }
}

function typeTree({ records, input }: Call) {
  const { type: _, level: __, ...query } = input
  const fits = (type: MerchantType) => !number(input.status) || type.status === number(input.status)
  const children = (id: number) => records.merchantTypes.rows.filter((type) => type.pid === id && fits(type))
  return page(
    children(number(input.pid)).map((type) => ({
      ...type,
      ...(children(type.id).length ? { list: children(type.id) } : {}),
    })),
    { ...query, pid: '' },
  )
}

export const merchants: Domain = {
  seed(records, dice) {
    records.merchantTypes = new Table()
    for (const [title, below] of Object.entries(shopTypes)) {
      const { id } = records.merchantTypes.add({
        pid: 0,
        title,
        thumb: '',
        images: [],
        sort: 0,
        status: 1,
        initial: records.merchantTypes.rows.length ? 0 : 1,
      })
      for (const one of below)
        records.merchantTypes.add({ pid: id, title: one, thumb: '', images: [], sort: 0, status: 1 })
    }
    records.merchantTags = new Table<MerchantTag>([
      {
        title: '新店',
        bg_color: '#13ce66',
        color: '#fff',
        score: 60,
        effective_time: 720,
        types: 1,
        initial: 1,
        status: 1,
      },
      {
        title: '品牌',
        bg_color: 'linear-gradient(45deg, #fed000, #fead00)',
        color: '#5c3a00',
        score: 80,
        effective_time: 0,
        types: 0,
        status: 1,
      },
      { title: '人气王', bg_color: '#ff6b4a', color: '#fff', score: 90, effective_time: 168, types: 0, status: 1 },
    ])
    for (const name of [
      'applicants',
      'merchantAccounts',
      'merchantLogs',
      'merchantDeliveryLogs',
      'merchantWithdrawals',
      'merchantRecharges',
    ] as const)
      Object.assign(records, { [name]: new Table() })
    records.removedMerchants = new Table([], ({ id }) => [{ merchant_id: id }])
    records.merchantConfigs = new Table([], ({ id }) => [{ merchant_id: id }])
    records.merchants = new Table(
      townShops.map((shop, index): Merchant => {
        const id = index + 1
        const type = records.merchantTypes.rows.find((one) => one.title === shop.type)!
        const parent = records.merchantTypes.get(type.pid)
        const place = addressIn(dice, shop.area)
        type.thumb ||= shopPicture(id)
        parent.thumb ||= shopPicture(id)
        const score = () => dice.whole(42, 50) / 10
        return {
          id,
          title: shop.title,
          thumb: shopPicture(id),
          mobile: mobileNumber(dice),
          status: id === 24 ? MerchantStatus.disabled : MerchantStatus.normal,
          open_status: [21, 24, 29].includes(id) ? OpenStatus.closed : OpenStatus.open,
          ban_status: id === 29 ? BanStatus.forcedOff : BanStatus.onShelf,
          remark: id === 29 ? '营业执照已过期，请更新后联系平台' : '',
          display_status: DisplayStatus.shown,
          sort: Math.max(0, 100 - id * 3),
          types: kinds[parent.title]!,
          is_purchase: id === 3 ? PurchaseMode.supplier : PurchaseMode.ordinary,
          first_type_id: type.id,
          second_type_id: 0,
          province: town.province,
          city: town.city,
          district: areas[shop.area - 1]!.title,
          address: place.address.replace(place.quarter, ''),
          lat: place.lat,
          lng: place.lng,
          area_id: shop.area,
          work_at: shop.hours.split(',').map((hours) => ({ s: hours.slice(0, 5), e: hours.slice(6), week_list: [] })),
          chain_type: id === 1 || id === 4 ? ChainKind.ownStore : id === 5 ? ChainKind.franchise : ChainKind.none,
          pid: id === 4 || id === 5 ? 1 : 0,
          chain_num: id === 1 ? 10 : 0,
          styles:
            parent.title === '超市便利'
              ? { dining_label: '备货', delivery_label: '配送', deliverer_label: '配送员', pick_label: '取货' }
              : {},
          complex_score: score(),
          merchant_score: score(),
          goods_score: score(),
          delivery_score: score(),
          seller_said: shop.said,
          license_no:
            id === 26 ? '' : `9153090${dice.whole(0, 9)}MA6${String(dice.whole(0, 9999999)).padStart(7, '0')}`,
          license_time: id === 29 ? now() - 20 * 86400 : id === 26 ? 0 : now() + dice.whole(200, 3000) * 86400,
          food_safety_level: dice.whole(1, 3),
          business_license: '',
          food_service_license: '',
          live_player: id % 5 === 2 ? 'assets/ui/login.mp4' : '',
          lazy_loading: 1,
          tag_id: id === 1 ? 2 : id === 2 || id === 30 ? 3 : id === 28 ? 1 : 0,
          create_time: now() - dice.whole(60, 900) * 86400,
          update_time: now(),
        }
      }),
      ({ id }) => [{ merchant_id: id }],
    )
    Object.assign(records.merchants.get(22), { license_time: 0, display_status: DisplayStatus.hidden })
    records.merchants.get(5).chain_rake = {
      takeout_rake: { rake_method: ShopRakeMethod.percentage, rake_percent: 2, rake_percent_types: [RakeBase.goods] },
      store_rake: { rake_method: ShopRakeMethod.ladder, rake_balance: [{ price: 50, percent: 1 }] },
    }
    records.merchants.get(23).license_no = ''
    records.merchants.get(25).license_time = now() - 3 * 86400
    records.merchantTypes.add({ pid: 0, title: '生活服务', thumb: '', images: [], sort: 0, status: Flag.off })
    for (const merchant of records.merchants.rows) openAccount(records, merchant, MerchantAccountStatus.approved)
    const typeId = (title: string) => records.merchantTypes.rows.find((type) => type.title === title)!.id
    for (const [index, [title, type]] of (
      [
        ['山城酸辣粉', '粉面馆'],
        ['晚风糖水', '甜品烘焙'],
        ['一禾轻食', '西餐日料'],
        ['渔家小灶', '快餐简餐'],
      ] as const
    ).entries()) {
      const place = addressIn(dice, 1 + (index % 3))
      apply(records, {
        id: 101 + index,
        title,
        thumb: shopPicture(20 + index),
        mobile: mobileNumber(dice),
        first_type_id: typeId(type),
        area_id: 1 + (index % 3),
        address: place.address.replace(place.quarter, ''),
        lat: place.lat,
        lng: place.lng,
        district: areas[index % 3]!.title,
        create_time: now() - (index + 1) * 23000,
      })
    }
    for (const [index, title] of ['老街豆花', '阿福烤串'].entries()) {
      const closed = { id: 91 + index, title, tag_id: 0, area_id: index, update_time: now() - (index + 2) * 190000 }
      openAccount(
        records,
        records.removedMerchants.add({ ...records.merchants.get(10 + index), ...closed }),
        MerchantAccountStatus.approved,
      )
    }
  },

  alsoWithoutShop: {
    'GET merchant/fetchAccountMerchantList': ({ records, account }) => ({
      items: account.merchant_ids
        .flatMap((id) => records.merchants.find(id) ?? [])
        .map((shop) => showMerchant(records, shop)),
    }),
    'POST merchant/sendMerchantSmsCode': withoutSignIn(() => undefined),

    'GET merchant/fetchMerchantChain': chainOf,
  },
  forEverybody: {
    'GET merchant/fetchMerchantList': merchantList,
    'GET merchant/fetchMerchantDetail': (call) => ({ item: showMerchant(call.records, merchantOf(call)) }),
    'GET merchant/fetchMerchantInfo': (call) => ({ item: showMerchant(call.records, merchantOf(call)) }),
    'PUT merchant/updateMerchant': (call) => {
      Object.assign(merchantOf(call), ownFields(call.input), { update_time: now() })
    },
    'PUT merchant/updateMerchantInfo': (call) => {
      Object.assign(merchantOf(call), ownFields(call.input), { update_time: now() })
    },
    'PUT merchant/updateMerchantOpenStatus': (call) => {
      merchantOf(call, call.input.merchant_id).open_status = number(call.input.open_status)
    },
    'PUT merchant/updateMerchantOpenStatusList': (call) =>
      each(call, call.input.ids, { open_status: number(call.input.status) }),
    'PUT merchant/updateMerchantStyle': (call) => {
      merchantOf(call, call.merchantId).styles = call.input.styles as Merchant['styles']
    },

    'GET merchant/fetchMerchantTypeList': typeTree,
    'GET merchant/fetchMerchantType': item('merchantTypes'),
    'GET merchant/fetchMerchantTagList': list('merchantTags'),
    'GET merchant/fetchMerchantTag': item('merchantTags'),
    'POST merchant/bindMerchantChain': bindChain,
    'DELETE merchant/unbindMerchantChain': (call) =>
      each(call, call.input.merchant_ids, { pid: 0, chain_type: ChainKind.none }),
    'PUT merchant/updateMerchantChainConfig': (call) => {
      const { merchant_id, chain_type, chain_num, chain_rake, is_chain_balance, store_chain_rake } = call.input
      const settings = { chain_type, chain_num, chain_rake, is_chain_balance, store_chain_rake }
      const given = Object.entries(settings).filter(([, value]) => value !== undefined)
      Object.assign(merchantOf(call, merchant_id), Object.fromEntries(given))
    },
    'PUT merchant/updateChainMerchantList': (call) => {
      const { keys, is_all, ids, ...sent } = call.input
      const fields = Object.fromEntries(
        many(keys)
          .map(text)
          .filter((key) => key in sent)
          .map((key) => [key, sent[key]]),
      )
      each(
        call,
        number(is_all) === Flag.off
          ? call.records.merchants.rows.filter((shop) => shop.pid === call.merchantId).map((shop) => shop.id)
          : ids,
        fields,
      )
    },
  },
  forAgentsAndPlatform: {
    'POST merchant/createMerchant': (call) => {
      const { records, source } = call
      const { clerk_id, ...shop } = call.input
      const ofArea = source === 'AGENT' ? { area_id: areaOfCall(call).id } : {}
      const { id } = apply(records, { ...ownFields(shop), ...ofArea, id: 0 })
      const owner = records.clerks.find(clerk_id)
      if (owner) accountOf(records, id).clerk_id = addOwner(records, id, owner.real_name, owner.mobile).id
    },
    'DELETE merchant/removeMerchant': ({ own, records, input }) => {
      if (number(input.types) === Flag.on) return records.removedMerchants.remove(own('removedMerchants', input.id).id)
      const merchant = own('merchants', input.id)
      records.merchants.remove(merchant.id)
      records.removedMerchants.add({ ...merchant, update_time: now() })
    },
    'POST merchant/restoreMerchant': ({ own, records, input }) => {
      const merchant = own('removedMerchants', input.id)
      records.removedMerchants.remove(merchant.id)
      records.merchants.add(merchant)
    },
    'POST merchant/copyMerchant': (call) => {
      const { title, area_id, ...merchant } = merchantOf(call)
      apply(call.records, {
        ...merchant,
        id: 0,
        create_time: now(),
        title: `${title}（复制）`,
        area_id: number(call.input.area_id) || area_id,
        pid: 0,
        chain_type: ChainKind.none,
      })
    },
    'POST merchant/banMerchant': (call) =>
      each(call, call.input.ids, { status: number(call.input.ban ?? call.input.status) }),
    'POST merchant/bindMerchantTag': (call) =>
      each(call, call.input.ids, { tag_id: call.records.merchantTags.get(call.input.tag_id).id }),
    'DELETE merchant/unbindMerchantTag': (call) => each(call, call.input.ids, { tag_id: 0 }),

    'GET merchant/fetchAreaBaseItems': ({ records, input }) => {
      const places =
        number(input.types) === AreaPointKind.shops
          ? records.merchants.rows
          : records.floors.rows.filter((floor) => floor.level === FloorLevel.building)
      const points = places
        .filter((place) => !number(input.area_id) || place.area_id === number(input.area_id))
        .map((place) => ({
          id: place.id,
          title: place.title,
          thumb: 'thumb' in place ? place.thumb : '',
          lng: number(place.lng),
          lat: number(place.lat),
        }))
      return { list: points.filter(ring(input)) }
    },
  },
  forPlatform: {
    'POST merchant/createMerchantType': save('merchantTypes'),
    'PUT merchant/updateMerchantType': change('merchantTypes', 'pid', 'title', 'thumb', 'images', 'sort', 'status'),
    'DELETE merchant/removeMerchantType': ({ records, input }) => {
      const type = records.merchantTypes.get(input.id)
      if (type.initial === Flag.on) throw new Refusal('初始分类不可删除')
      records.merchantTypes.remove([
        type.id,
        ...records.merchantTypes.rows.filter((one) => one.pid === type.id).map((one) => one.id),
      ])
    },
    'POST merchant/createMerchantTag': save('merchantTags', () => ({ status: 1 })),
    'PUT merchant/updateMerchantTag': save('merchantTags'),
    'DELETE merchant/removeMerchantTag': remove('merchantTags'),
  },
}

/** Whether a point lies in the polygon that came as "area[0][lng]" and so on; without one every point does. */
function ring(input: Fields) {
  const corners: { lng: number; lat: number }[] = []
  for (let index = 0; `area[${index}][lng]` in input; index++)
    corners.push({ lng: number(input[`area[${index}][lng]`]), lat: number(input[`area[${index}][lat]`]) })
  return ({ lng, lat }: { lng: number; lat: number }) =>
    !corners.length ||
    corners.filter((a, index) => {
      const b = corners[(index + 1) % corners.length]!
      return a.lat > lat !== b.lat > lat && lng < ((b.lng - a.lng) * (lat - a.lat)) / (b.lat - a.lat) + a.lng
    }).length %
      2 ===
      1
}
