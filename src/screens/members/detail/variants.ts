/*
 * Brings a member and a shop's membership into the same shape, Profile, and gathers per variant
 * whatever else differs, so that the detail can work with either. A reader gives undefined when
 * its record doesn't arrive. For a member `id` and `uid` are the same number; for a membership
 * they name different things and must not be swapped.
 */
import {
  fetchMemberInfo,
  fetchMerchantMember,
  updateBalanceScore,
  updateMerchantMemberBalanceScore,
  type Member,
} from '@/api/MemberApi'
import { memberChatId, merchantMemberChatId } from '@/components/chat/ownParty'
import type { CodeEntry, CodeTable, IconEntry } from '@/core/codeTable'
import { dateRangeShortcuts, ledgerShortcuts } from '@/core/dateRange'
import { billPayTypes, memberBillTypes } from '../shared/codes'

export interface Profile {
  /** What changes of money, group and card name: the member, or the membership at a shop. */
  id: number
  /** What orders, bills and coupons name. */
  uid: number | undefined
  member: Member
}

async function readMember(id: number): Promise<Profile | undefined> {
  const member = (await fetchMemberInfo({ id }))?.user_info
  return member && { id, uid: id, member }
}

async function readMembership(id: number): Promise<Profile | undefined> {
  const membership = (await fetchMerchantMember({ id }))?.item
  // A membership without its user can't be shown and counts as not found.
  if (!membership?.user_info) return undefined
  const { user_id, group_id, entity_code, user_info } = membership
  // The group and the card name are spread last, so the membership's replace those of the user.
  return { id, uid: user_info.user_id ?? user_id, member: { ...user_info, group_id, entity_code } }
}

/**
 * Keeps the codes up to and including `last`, in a new table: with 5, code 5 stays and code 6
 * goes.
 */
const upTo = <Entry extends CodeEntry>(table: CodeTable<Entry>, last: number): CodeTable<Entry> =>
  Object.fromEntries(Object.entries(table).filter(([code]) => Number(code) <= last))

/**
 * The 5 here replaces one in `billPayTypes`, and it also remains in the shop's table, which ends
 * at 10.
 */
const payTypes: CodeTable<IconEntry> = { ...billPayTypes, 5: { title: '后台充值' } }

/** How the platform's detail of a member and a shop's detail of a membership differ. */
export const variants = {
  platform: {
    isShop: false,
    needs: 'GetMemberAllInfo' as const,
    read: readMember,
    changeMoney: updateBalanceScore,
    chatId: memberChatId,
    billKinds: memberBillTypes,
    payTypes,
    shortcuts: dateRangeShortcuts,
  },
  shop: {
    isShop: true,
    needs: 'GetMerchantMember' as const,
    read: readMembership,
    changeMoney: updateMerchantMemberBalanceScore,
    chatId: merchantMemberChatId,
    billKinds: upTo(memberBillTypes, 5),
    payTypes: upTo(payTypes, 10),
    shortcuts: ledgerShortcuts,
  },
}
export type Variant = (typeof variants)[keyof typeof variants]
