import type { Clerk, ClerkRole } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { Gender } from '@/api/codes/member'
import { many, now, number, page, Refusal, remove, Table, text, type Call, type Domain, type Fields } from '../../kit'
import type { Records } from '../../platform'
import { mobileNumber, personName } from '../../town'
import { accountOf, briefMerchant, inAgentsAreas, merchantOf } from './merchantRecords'

/** `roles` by the id of the shop, `password` as a digest. */
interface StoredClerk extends Omit<Clerk, 'role' | 'merchant_list'> {
  roles: Record<number, ClerkRole>
  password?: string
}

declare module '../../platform' {
  interface Records {
    clerks: Table<StoredClerk>
  }
}

/** Who may withdraw a shop's money. */
export const ownerOf = (records: Records, merchantId: number) =>
  records.clerks.rows.find((clerk) => clerk.roles[merchantId] === 'superClerk')?.id ?? 0

/** Makes the clerk of this mobile number, or a new one, the shop's owner. */
export function addOwner({ clerks }: Records, merchantId: number, real_name: string, mobile: string) {
  const clerk =
    clerks.rows.find((one) => one.mobile === mobile) ??
    clerks.add({
      member_id: 0,
      names: mobile,
      nick_name: real_name,
      real_name,
      avatar: '',
      mobile,
      gender: Gender.unknown,
      status: 1,
      created_at: now(),
      roles: {},
    })
  clerk.roles[merchantId] = 'superClerk'
  return clerk
}

export function showClerk(records: Records, { roles, password: _, ...clerk }: StoredClerk, merchantId = 0): Clerk {
  const shops = Object.keys(roles).flatMap((id) => briefMerchant(records, Number(id)) ?? [])
  return { ...clerk, role: roles[merchantId] ?? '', merchant_list: shops.length ? shops : null }
}

const fields = ({ confirm: _, password, role: __, merchant_list: ___, id: ____, ...clerk }: Fields) =>
  ({ ...clerk, ...(password ? { password } : {}) }) as Partial<StoredClerk>

/** A shop changes only those who work there. */
export const clerks: Domain = {
  seed(records, dice) {
    records.clerks = new Table([], ({ roles }) => Object.keys(roles).map((merchant_id) => ({ merchant_id })))
    const add = (real_name: string, mobile: string, roles: StoredClerk['roles']) => {
      const id = records.clerks.rows.length + 1
      const member = records.members.rows[(id * 7) % records.members.rows.length]
      records.clerks.add({
        id,
        member_id: member?.id ?? 0,
        names: `clerk${1000 + id}`,
        nick_name: real_name.slice(0, 1) + '师傅',
        real_name,
        avatar: `demo/avatar-${String(((id + 1) % 40) + 1).padStart(2, '0')}.webp`,
        mobile,
        gender: dice.whole(1, 2),
        status: id % 17 === 0 ? Flag.off : Flag.on,
        notify_channel: id % 3 ? [1, 3] : [1],
        sync_scrm: 2,
        wx_work_id: '',
        h5_wx_openid: id % 4 ? `oH5${String(id).padStart(6, '0')}` : '',
        mp_wx_openid: `oMp${String(id).padStart(6, '0')}`,
        cid: id % 2 ? `app${id}` : '',
        ali_account: mobile,
        bank_code: 1002,
        bank_account: `62220200000000${mobile.slice(-4)}`,
        created_at: now() - dice.whole(10, 700) * 86400,
        roles,
      })
    }
    add('林晓峰', '13800000003', { 1: 'superClerk', 2: 'superClerk', 3: 'superClerk' })
    add('周雨桐', '13800000004', { 1: 'clerk' })
    for (const { id } of records.merchants.rows) {
      if (id > 3) add(personName(dice), mobileNumber(dice), { [id]: 'superClerk' })
      if (id <= 12) add(personName(dice), mobileNumber(dice), { [id]: 'mClerk' })
      if (id <= 6) add(personName(dice), mobileNumber(dice), { [id]: 'clerk' })
    }
    add('许文静', '13800000088', {})
    for (const account of records.merchantAccounts.rows) account.clerk_id = ownerOf(records, account.merchant_id)
    // Owners of shops in town apply for further ones; the platform added the other applications itself.
    for (const [index, id] of [102, 103, 104].entries()) accountOf(records, id).clerk_id = 3 + index * 3
  },

  alsoWithoutShop: {
    'GET merchant/fetchWechatBindCode': ({ platform, input, account }) => {
      if (!account.roles.includes('admin')) throw new Refusal('请联系平台管理员处理')
      const code = `${platform.origin}/bind?scene=${encodeURIComponent(text(input.scene))}`
      return { code, url: code, user_id: '' }
    },
  },
  forEverybody: {
    'GET merchant/fetchClerkList': (call) => {
      const { records, input, source } = call
      const isInSight = ({ roles }: StoredClerk) =>
        source !== 'AGENT' || Object.keys(roles).some((shop) => inAgentsAreas(call, shop))
      const { is_find, ...query } = input
      if (text(is_find) !== 'true')
        return page(
          records.clerks.rows.filter(isInSight).map((clerk) => showClerk(records, clerk)),
          query,
        )
      const { items, total } = page(records.members.rows, { ...query, status: '' })
      return {
        items: items.map(({ id, user_name, real_name, mobile, gender, avatar, cid, h5_wx_openid, mp_wx_openid }) => ({
          id,
          nick_name: user_name,
          real_name,
          mobile,
          gender,
          avatar,
          cid,
          h5_wx_openid,
          mp_wx_openid,
        })),
        total,
      }
    },
    'GET merchant/fetchMerchantClerkList': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      return page(
        call.records.clerks.rows.filter((clerk) => clerk.roles[id]).map((clerk) => showClerk(call.records, clerk, id)),
        call.input,
      )
    },
    'GET merchant/fetchMerchantClerk': (call) => ({
      item: showClerk(call.records, call.readable('clerks', call.input.id), call.merchantId),
    }),
    'POST merchant/createMerchantClerk': ({ records, input, merchantId }) => {
      const member = records.members.get(input.member_id)
      const known = records.clerks.rows.find((clerk) => clerk.member_id === member.id)
      if (known && (!merchantId || known.roles[merchantId])) throw new Refusal('该用户已经是店员')
      // He works in another shop, too.
      if (known) return void (known.roles[merchantId] = 'clerk')
      const { real_name, avatar, mobile, gender, user_name } = member
      records.clerks.add({
        nick_name: user_name,
        real_name,
        avatar,
        gender,
        status: 1,
        ...fields(input),
        names: text(input.names) || user_name,
        mobile: text(input.mobile) || mobile,
        member_id: member.id,
        roles: merchantId ? { [merchantId]: 'clerk' } : {},
        created_at: now(),
      })
    },
    'PUT merchant/updateMerchantClerk': (call) => {
      Object.assign(call.own('clerks', call.input.id), fields(call.input))
    },
    'PUT merchant/updateMerchantClerkStatus': (call) => {
      const status = number(call.input.status)
      for (const id of many(call.input.ids ?? call.input.id)) call.own('clerks', id).status = status
    },
    'DELETE merchant/unbindMerchantClerk': (call) => {
      const { id } = merchantOf(call, call.input.merchant_id)
      for (const clerk of many(call.input.ids)) delete call.own('clerks', clerk).roles[id]
    },
    'PUT merchant/setClerkRole': setRole,
  },
  forAgentsAndPlatform: {
    'DELETE merchant/removeMerchantClerk': remove('clerks'),
  },
}

/** A shop has one owner: a new one replaces the former. */
function setRole(call: Call) {
  const { records, input } = call
  const { id } = merchantOf(call, call.merchantId)
  const clerk = records.clerks.get(number(input.clerk_id))
  const role = text(input.role) as ClerkRole
  if (!clerk.roles[id] || !['clerk', 'mClerk', 'superClerk'].includes(role)) throw new Refusal('店员不存在')
  if (role === 'superClerk')
    for (const other of records.clerks.rows) if (other.roles[id] === role) other.roles[id] = 'clerk'
  clerk.roles[id] = role
}
