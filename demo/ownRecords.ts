import { DelivererScope } from '@/api/codes/rider'
import { findMerchant, maySee } from './domains/merchants/merchantRecords'
import { many, number, Refusal, words, type Call, type Fields, type Row, type Table } from './kit'
import type { Records } from './platform'

/** The records that the requests name by `id`, `ids`, `list`, `activity_id` or `red_id`. Where a path stands twice, the first record of that id is meant. */
const named: Partial<Record<keyof Records, Set<string>>> = {
  activities: words(`
    advertise/notify merchant/activityLog merchant/copyMerchantChainActivity merchant/deliveryReduction
    merchant/disableActivity merchant/fullReduction merchant/fullSend merchant/newUser merchant/newUserPlatform
    merchant/pointCard merchant/redActivity merchant/score merchant/subsidy merchant/subsidyByPlatform
    merchant/vipDeliveryPlatform merchant/vipOrderMerchant merchant/vipOrderPlatform`),
  addresses: words('member/address member/addressList'),
  advertisements: words('advertise/advertise advertise/advertiseStatus'),
  appBinds: words('developer/appBind developer/appBindBase'),
  appraises: words('merchant/updateMerchantAppraiseStatus order/appraiseReply'),
  areas: words('agent/areaAgentId'),
  articleGroups: words('file/articleGroup'),
  articles: words('file/article'),
  attachFees: words('merchant/removeAttachFee merchant/updateAttachFee'),
  attrLibraries: words('merchant/createAttrLibrary merchant/removeAttrLibrary merchant/updateAttrLibrary'),
  banners: words('takeout/banner'),
  bargainPrices: words(`
    merchant/bargainPrice merchant/bargainPriceDetail merchant/copyMerchantChainActivity merchant/disableActivity
    merchant/goodsActivity merchant/setBannerBargainPriceGoods merchant/subsidyByPlatform`),
  cashierPayments: words('order/addOrder'),
  clerks: words(`
    merchant/fetchMerchantClerk merchant/removeMerchantClerk merchant/unbindMerchantClerk merchant/updateMerchantClerk
    merchant/updateMerchantClerkStatus`),
  cloudPrinters: words(`
    merchant/createCloudPrinter merchant/removeCloudPrinter merchant/unbindCloudPrinter merchant/updateCloudPrinter
    merchant/updateCloudPrinterStatus`),
  combos: words(`
    merchant/fetchActivitySetMeal merchant/removeActivitySetMeal merchant/updateActivitySetMeal
    merchant/updateActivitySetMealStatus`),
  couponPackageLogs: words('merchant/redComboLogStatus'),
  couponPackages: words('merchant/redCombo merchant/redComboByAdmin merchant/redComboStatus'),
  deliverers: words(`
    delivery/balance delivery/deliverer delivery/delivererAccount delivery/delivererIsRest delivery/delivererStatus`),
  delivererWithdrawals: words('delivery/checkWithdraw delivery/confirmWithdraw'),
  deliveryOrders: words('delivery/orderAward delivery/orderAwardList'),
  deliveryTeams: words(`
    delivery/ccBind delivery/ccUnBind delivery/kfwBind delivery/kfwUnBind delivery/team delivery/teamCity
    developer/appBindBase developer/appBind merchant/ccBind merchant/ccUnBind merchant/kfwBind merchant/kfwUnBind
    merchant/team merchant/teamCity`),
  diningTables: words(`
    merchant/clearTable merchant/startTable merchant/table merchant/tableList order/orderChangeTable`),
  diyPages: words('diy/diyPages'),
  fileGroups: words('file/fileGroup'),
  files: words('file/files'),
  floors: words('delivery/floor delivery/floorAreaId'),
  goods: words(`
    merchant/copyGoods merchant/fetchGoodsLevelList merchant/removeGoods merchant/unbindGoodsLibrary
    merchant/updateGoodsBase merchant/updateGoodsDetails merchant/updateGoodsList`),
  goodsApplies: words('merchant/checkGoodsApply merchant/updateGoodsApply'),
  goodsTypes: words(`
    merchant/createGoodsType merchant/fetchGoodsType merchant/removeGoodsType merchant/updateGoodsType`),
  hubs: words('delivery/hub delivery/hubStatus'),
  linkCodes: words('merchant/removeLinkCode merchant/updateLinkCode'),
  lockers: words('delivery/box delivery/boxDeviceInfo'),
  luckyDraws: words('merchant/luckyDraw merchant/luckyDrawStatus'),
  memberGroups: words('member/group'),
  memberLevels: words('member/level'),
  members: words(`
    member/balanceScore member/banMember member/banMerchantMember member/entityCode member/info member/member
    member/merchantMember`),
  merchantAccounts: words(`
    merchant/adjustMerchantBalance merchant/checkMerchantAccount merchant/checkMerchantAccountList
    merchant/clearMerchantBalance merchant/updateMerchantAccount`),
  merchantConfigs: words(`
    delivery/deliveryBalance merchant/removeMerchant merchant/restoreMerchant merchant/transferMerchantBalance
    merchant/withdrawSubMchBalance`),
  merchantInforms: words('merchant/removeMerchantInform merchant/updateMerchantInformStatus'),
  merchantWithdrawals: words('merchant/checkMerchantWithdraw merchant/confirmMerchantWithdraw'),
  orderBoxes: words('delivery/orderBox delivery/orderBoxBindDeliverer'),
  orders: words('order/printNum'),
  prizeRecords: words('merchant/luckyDrawLog'),
  promotions: words('config/promotion'),
  queues: words('merchant/queue'),
  redPacketLogs: words('merchant/banRedLog'),
  refunds: words('merchant/checkRefundOrderList'),
  storedValueRules: words('merchant/removeMemberRecharge merchant/updateMemberRecharge'),
  subsidySplits: words('merchant/activitySubsidy'),
  svAppBindings: words(`
    developer/appBindMerchantStatus merchant/appBind merchant/appBindDetail merchant/appBindStatus`),
  tableAreas: words('merchant/tableAreaType'),
  tableTypes: words('merchant/pullQueue merchant/pushQueue merchant/tableType'),
  teamMerchants: words('delivery/bindTeam delivery/merchantTeam merchant/bindMerchant merchant/bindTeam'),
  vipOrders: words('merchant/banVip'),
  vips: words('merchant/addMerchantVip'),
}
/** GETs that change what they name. */
const acting = words('merchant/ccUnBind merchant/disableActivity merchant/kfwUnBind')
/** Red packets and packages are handed to customers, also the platform's, which stay as they are. */
const handingOut = words('advertise/notify merchant/activityLog merchant/redComboByAdmin')

type Named = Row & Fields
/** Whose riders are meant: a shop's, an area's or a team's. */
function riderOwner({ types, team_id }: Fields, { deliveryTeams }: Records): Fields {
  if (number(types) === DelivererScope.merchant) return { merchant_id: number(team_id) }
  return { area_id: number(types) === DelivererScope.team ? deliveryTeams.find(team_id)?.area_id : number(team_id) }
}
const ofRiderOwner = words(`
  delivery/bindDeliverer delivery/bindPlatformDeliverer delivery/deliverer delivery/delivererAreaStatus
  delivery/deliverers delivery/delivererTeam`)

/** To whom a record belongs, where it doesn't say so itself by `merchant_id`, `area_id` or `agent_id`. */
const holders: Partial<Record<keyof Records, (row: Named, records: Records) => Fields[]>> = {
  advertisements: ({ shop_id, area_id }) => [{ merchant_id: shop_id, area_id }],
  addresses: ({ uid }, records) => holders.members!(records.members.get(uid) as unknown as Named, records),
  areas: ({ id }) => [{ area_id: id }],
  cashierPayments: ({ order_id }, { orders }) => [{ ...orders.get(order_id) }],
  clerks: ({ roles }) => Object.keys(roles as object).map((merchant_id) => ({ merchant_id })),
  deliverers: ({ id }, records) =>
    records.delivererBindings.rows
      .filter((one) => one.deliverer_id === id)
      .map((binding) => riderOwner({ ...binding }, records)),
  delivererWithdrawals: ({ did }, records) => holders.deliverers!({ id: number(did) }, records),
  members: ({ id, area_id }, { memberships }) => [
    { area_id },
    ...memberships.rows.filter(({ user_id }) => user_id === id).map(({ merchant_id }) => ({ merchant_id })),
  ],
  merchantConfigs: ({ id }) => [{ merchant_id: id }],
  prizeRecords: ({ lucky_id }, { luckyDraws }) => [{ ...luckyDraws.find(lucky_id) }],
  queues: ({ id }, { tableTypes }) => [{ ...tableTypes.get(id) }],
  refunds: ({ order_id }, { orders }) => [{ ...orders.get(order_id) }],
}

const isHeld = ({ merchant_id, area_id, agent_id }: Fields) => Boolean(merchant_id || area_id || agent_id)
function isOwn(call: Call, { merchant_id, area_id, agent_id }: Fields) {
  const { source, account, records } = call
  const shop = findMerchant(records, merchant_id)
  if (shop) return maySee(shop, call)
  return (
    source === 'AGENT' && (account.area_ids.includes(number(area_id)) || (agent_id && agent_id === account.agent_id))
  )
}

/** Shops and agents reach only their own records, and read the platform's besides. */
export function refuseOthers(call: Call, method: string, path: string) {
  const { records, input, merchantId } = call
  const item = (input.item ?? {}) as Fields
  const shops = [input.merchant_id, input.merchant_ids, item.merchant_id, path.startsWith('member/') ? 0 : input.mid]
  const areas = call.source === 'AGENT' ? [input.area_id, input.area_ids, item.area_id] : []
  const holdersNamed = [
    ...shops.flatMap(many).map((merchant_id) => ({ merchant_id: number(merchant_id) })),
    ...areas.flatMap(many).map((area_id) => ({ area_id: number(area_id) })),
    ...many(input.goods_id).map((id) => ({ merchant_id: records.goods.find(id)?.merchant_id })),
    ...(ofRiderOwner.has(path) ? [riderOwner(input, records)] : []),
  ]
  if (holdersNamed.some((one) => isHeld(one) && !isOwn(call, one))) throw new Refusal('没有权限')

  const tables = (Object.keys(named) as (keyof Records)[]).filter(
    // In a shop, the id is that of a membership, which is guarded where it is found.
    (name) => named[name]!.has(path) && !(name === 'members' && merchantId),
  )
  const isRead = (method === 'GET' && !acting.has(path)) || handingOut.has(path)
  for (const id of [input.id, input.ids, input.list, input.activity_id, item.id, item.red_id].flatMap(many)) {
    const name = tables.find((one) => (records[one] as Table<Row>).find(id))
    // Whoever looks for a rider finds those of all areas, too.
    if (!name || (isRead && name === 'deliverers')) continue
    const row = (records[name] as Table<Named>).get(id)
    const held = (holders[name]?.(row, records) ?? [row]).filter(isHeld)
    if (!held.length && !isRead) throw new Refusal('由平台管理，不能修改')
    if (held.length && !held.some((one) => isOwn(call, one))) throw new Refusal('没有权限')
  }
}
