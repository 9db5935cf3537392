/*
 * Builds the notification that carries a red packet to everybody. `byShop` chooses between the
 * codes 12 and 11, and the packet's owner is spread in last. `ownerOf` leaves out an id that is 0
 * or missing, so the body then has no such key, rather than an empty one.
 */
import type { CustomNotification } from '@/api/AdvertiseApi'
import type { RedPacket } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { NoticeReach } from '@/api/codes/reach'
import { PartyKind } from '@/api/codes/system'

type Owned = Pick<RedPacket, 'id' | 'area_id' | 'merchant_id'>

const allOfPlatform = 11
const allOfShop = 12

export const ownerOf = ({ area_id, merchant_id }: Owned) => ({
  ...(area_id ? { area_id } : {}),
  ...(merchant_id ? { merchant_id } : {}),
})

/** All users get their red packet through a notification that is never shown. */
export const issueToAll = (packet: Owned, byShop: boolean): CustomNotification => ({
  is_notify: Flag.off,
  red_id: packet.id,
  red_type: byShop ? allOfShop : allOfPlatform,
  select_type: NoticeReach.everybody,
  source: PartyKind.member,
  message: {
    title: '',
    keyword1: '',
    keyword2: '',
    keyword3: '',
    keyword4: '',
    keyword5: '',
    remark: '',
    app_id: '',
    to_mp: false,
  },
  ...ownerOf(packet),
})
