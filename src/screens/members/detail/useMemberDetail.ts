/*
 * Sets up the reads of one member and derives from them what the detail needs. The profile comes
 * first: at a shop it yields the `uid` that the groups, the level and the red packets are read by,
 * while on the platform the given id is that already. The level also waits for the profile's
 * `level_id` in both cases.
 */
import { computed } from 'vue'
import { fetchOrderConfig } from '@/api/ConfigApi'
import { fetchMemberLevel, fetchRedMemberNum } from '@/api/MemberApi'
import { Flag } from '@/api/codes/flag'
import { onShownAgain } from '@/core/keptScreen'
import type { PermissionCode } from '@/core/permissionCodes'
import { useRead } from '@/core/read'
import { store } from '@/store'
import { elPermission, elSource } from '@/store/access'
import { readMemberGroups } from '../shared/memberGroups'
import type { Variant } from './variants'

/** The reads of a member's detail, each under its own right. At a shop they wait for the membership. */
export function useMemberDetail(variant: Variant, id: number) {
  const { isShop } = variant
  const orderConfig = useRead(fetchOrderConfig, { of: () => isShop && id })
  // On the platform always true. At a shop it stays false until the configuration is there, then
  // needs either the system's account or the shop's switch.
  const allowMinusBalance = computed(() => {
    const config = orderConfig.data.value
    return !isShop || (!!config && (elSource(['SYS']) || config.item?.is_merchant_member_balance === Flag.on))
  })

  const profile = useRead(() => variant.read(id), { of: () => elPermission([variant.needs]) && id, main: true })

  // At a shop `id` names the membership, not the user, so this is undefined until the profile is
  // read.
  const uid = computed(() => (isShop ? profile.data.value?.uid : id))
  // The reads below use `uid.value!` and rely on this check having passed.
  const permitted = (code: PermissionCode) => !!uid.value && elPermission([code])

  const groups = useRead(readMemberGroups, { of: () => permitted('GetGroupList') })
  const level = useRead(
    () =>
      fetchMemberLevel({ member_id: uid.value!, merchant_id: isShop ? store.state.merchant.merchantId : undefined }),
    { of: () => permitted('GetMemberLevel') && profile.data.value?.member.level_id },
  )
  const redPackets = useRead(
    async () => {
      // An empty answer is passed on as it is instead of as 0. A missing count adds nothing: 2 and
      // undefined make 2.
      const held = await fetchRedMemberNum({ uid: uid.value! })
      return held && (held.merchant_red_num ?? 0) + (held.platform_red_num ?? 0)
    },
    { of: () => permitted('GetMemberRedActivityNum') },
  )
  // The level is left out here; its read hangs on the `level_id` of the profile, which is read
  // again.
  for (const read of [profile, groups, redPackets]) onShownAgain(read.load)

  return { variant, uid, profile, groups, level, redPackets, allowMinusBalance }
}

export type MemberDetailState = ReturnType<typeof useMemberDetail>
