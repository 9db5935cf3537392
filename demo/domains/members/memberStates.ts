import { FloorLevel } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { MemberRechargeStatus } from '@/api/codes/member'
import { PayType } from '@/api/codes/money'
import { now } from '../../kit'
import type { Records } from '../../platform'
import { bookMember, bookScore, rechargeOf, type MemberRow, type Membership } from './memberRecords'

const hour = 3600

/** A recharge in each state: paid but not reported, never paid, failed, refunded, done. */
function seedRecharges(records: Records, holder: MemberRow | Membership, at: number) {
  const { paying, done, failed } = MemberRechargeStatus
  rechargeOf(records, holder, 30, { created_at: at - 30 * hour, status: paying })
  rechargeOf(records, holder, 50, { created_at: at - 5 * hour, status: failed }).remark = '支付超时'
  const refunded = rechargeOf(records, holder, 200, { created_at: at - 4 * hour, status: done })
  bookMember(records, holder, -200, {
    types: 5,
    pay_types: PayType.wechat,
    order_number: refunded.order_number,
    remark: '用户充值退款',
    created_at: at - 3 * hour,
  })
  refunded.status = MemberRechargeStatus.refunded
  rechargeOf(records, holder, 100, { created_at: at - 2 * hour, status: done })
  rechargeOf(records, holder, 20, { created_at: at - hour, status: paying })
}

/** Swaps places with membership 1, so that the first shop can open that address. */
function moveToFront({ memberships }: Records, membership: Membership) {
  const front = memberships.get(1)
  const displaced = { ...front, id: membership.id }
  Object.assign(front, membership, { id: front.id })
  Object.assign(membership, displaced)
  return front
}

/** A shop's member with something in every block of the detail. */
function seedRegular(records: Records, regular: Membership) {
  seedRecharges(records, regular, now() - 60)
  const order = records.orders.rows.find(
    (one) => one.uid === regular.user_id && one.merchant_id === regular.merchant_id,
  )
  bookScore(records, regular, 40, { source: 8, order_number: order?.order_number ?? '', remark: '消费积分' })
  bookScore(records, regular, -10, { source: 0, remark: '兑换小菜' })
  Object.assign(regular, { level_id: 5, group_id: 11, entity_code: '80020001' })
  records.members.get(499).inviter_id = regular.user_id
}

/** Some addresses of the first members lie in the buildings of building delivery. */
function seedFloorAddresses(records: Records) {
  const floors = records.floors.rows.filter((one) => one.level === FloorLevel.floor)
  for (const [index, floor] of floors.entries()) {
    const building = records.floors.get(floor.pid)
    const zone = records.floors.get(building.pid)
    Object.assign(records.addresses.rows[index * 3]!, {
      floor_id: floor.id,
      area_id: building.area_id,
      poi_address: `${zone.title} ${building.title} ${floor.title}`,
      address: `${floor.floor}0${1 + (index % 9)}室`,
      longitude: building.lng,
      latitude: building.lat,
    })
  }
}

/** What orders alone don't leave behind, so that the first member and the first shop show every state. */
export function seedMemberStates(records: Records) {
  const first = records.members.get(1)
  seedRecharges(records, first, now())
  const regular = records.memberships.rows.find((one) => one.merchant_id === 1)
  if (regular) seedRegular(records, moveToFront(records, regular))

  const gift = { types: 1, pay_types: 5, remark: '充值赠送', swell_balance: 5, created_at: now() - hour }
  bookMember(records, first, 10, gift)
  bookMember(records, first, -8, {
    types: 3,
    pay_types: PayType.balance,
    remark: '当面付',
    is_log: Flag.on,
    created_at: now() - 1800,
  })
  bookScore(records, first, 30, { source: 1, remark: '连续签到' })
  bookScore(records, first, -20, { source: 9, remark: '幸运大转盘' })
  Object.assign(first, { swell_balance: 5, entity_code: '80010001' })
  for (const id of [21, 22, 23]) records.members.get(id).inviter_id = first.id

  seedFloorAddresses(records)
}
