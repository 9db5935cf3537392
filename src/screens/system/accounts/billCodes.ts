/*
 * Titles the number codes found in bills and operating accounts, some with a tag type.
 * `accountRoles` draws its keys from two enums, whose numbers therefore must not coincide: the
 * later entry would replace the earlier.
 */
import { AbilityId, PartyKind } from '@/api/codes/system'
import type { CodeTable } from '@/core/codeTable'

/** Who can hold an operating account. */
export const accountRoles: CodeTable = {
  [PartyKind.platform]: { title: '系统', type: 'primary' },
  [PartyKind.agent]: { title: '代理', type: 'warning' },
  [PartyKind.merchant]: { title: '商户', type: 'success' },
  [PartyKind.member]: { title: '用户' },
  [PartyKind.rider]: { title: '配送员' },
  [AbilityId.sms]: { title: '短信业务' },
  [AbilityId.voice]: { title: '语音业务' },
}
/**
 * Only a bill's source can be 0, so that title is kept out of `accountRoles`.
 */
export const billSources: CodeTable = { 0: { title: '默认' }, ...accountRoles }

export const abilityBillTypes: CodeTable = {
  1: { title: '广告点击', type: 'success' },
  2: { title: '广告下单', type: 'danger' },
  3: { title: '曝光点击', type: 'danger' },
  4: { title: '曝光下单', type: 'danger' },
  5: { title: '竞争排名', type: 'danger' },
  6: { title: '竞争排名退回', type: 'danger' },
  7: { title: '充值推广金', type: 'danger' },
  8: { title: '后台充值', type: 'danger' },
  10: { title: '开放平台', type: 'danger' },
}
