import type { Clerk, ClerkRole } from '@/api/MerchantApi'
import type { CodeTable } from '@/core/codeTable'
import { store } from '@/store'
import { elMod, elPermission, elSource } from '@/store/access'

const scrmChannel = 10

/** The channels on which a clerk gets notices, in the order in which they are offered. */
export const notifyChannels = () =>
  [
    { key: 1, label: '微信消息' },
    { key: scrmChannel, label: 'SCRM' },
    { key: 3, label: 'APP推送' },
    { key: 6, label: '语音/短信' },
  ].filter(({ key }) => key !== scrmChannel || elMod(['scrm']))

export const clerkRoles: CodeTable = {
  superClerk: { title: '店长', type: 'danger' },
  mClerk: { title: '管理', type: 'warning' },
  clerk: { title: '店员', type: 'success' },
}

/** Who shuts himself out of the shop may leave nobody to let him in again. */
export const isOneself = ({ mobile }: Partial<Clerk>) =>
  elSource(['MERCHANT']) && !!mobile && mobile === store.state.admin.mobile
export const ownAccountStays = '不能停用自己的账号'

/** The roles that the signed-in user may give this clerk. A shop's own users can't make anybody a plain clerk again. */
export function roleChanges({ role, real_name }: Clerk) {
  const name = real_name ?? ''
  const maySet = elPermission(['SetClerkRole'])
  const mayDemote = elSource(['SYS', 'AGENT']) && (role === 'superClerk' || role === 'mClerk')
  const changes: { role: ClerkRole; title: string; question: string; isAllowed: boolean }[] = [
    { role: 'mClerk', title: '设为管理', question: `确定将${name}设置为管理吗？`, isAllowed: maySet },
    { role: 'superClerk', title: '设为店长', question: `原店长将会被替换为${name}`, isAllowed: maySet },
    { role: 'clerk', title: '设为店员', question: `确定将${name}设为店员吗？`, isAllowed: mayDemote },
  ]
  return changes.filter((change) => change.isAllowed && change.role !== role)
}
