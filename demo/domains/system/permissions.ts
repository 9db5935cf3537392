import { permissionGroups, type PermissionCode, type PermissionGroup } from '@/core/permissionCodes'
import { modules } from './mod'

/** A permission code with its title; what stands below it can be granted on its own. */
export interface PowerNode {
  key: string
  title: string
  children?: PowerNode[]
  hidden?: boolean
  leaf?: string[]
}

const groups: readonly PermissionGroup[] = permissionGroups

const nodesOf = ({ codes }: PermissionGroup) =>
  Object.entries(codes).map(([key, entry]): PowerNode => {
    const [title = '', ...leaf] = [entry].flat()
    return { key, title, ...(leaf.length ? { leaf } : {}) }
  })

/** The code that opens a module. "agent" is left out: it also marks an agent himself, who manages roles. */
const moduleCodes = (moduleId: number) =>
  modules.filter(({ id, keys }) => id === moduleId && keys !== 'agent').map(({ keys }) => keys)

/** The pages of these groups stand in a menu that asks for a right of another group. */
const menuAbove: Partial<Record<string, PermissionCode[]>> = {
  用户等级: ['GetMemberList'],
  店员: ['GetMerchantList'],
  广告: ['GetTakeoutBaseConfig'],
  商户批量设置: ['GetTakeoutBaseConfig'],
}

const groupNodes = (moduleId: number) =>
  groups
    .filter(({ module }) => module === moduleId)
    .map((group, at): PowerNode => ({
      key: `group-${moduleId}-${at}`,
      title: group.title,
      leaf: [...moduleCodes(moduleId), ...(menuAbove[group.title] ?? [])],
      children: nodesOf(group),
    }))

/** The tree from which a role's permissions are chosen, by module id. Each group also opens its module and its menu. */
export const powerList = Object.fromEntries(modules.map(({ id }) => [id, { items: groupNodes(id) }]))

/** These codes as the role editor stores them: with the groups that they stand in, and what comes along with each. */
export const withGroups = (granted: string[]) => {
  const isGranted = ({ key, children }: PowerNode): boolean => granted.includes(key) || !!children?.some(isGranted)
  const groupsAround = Object.values(powerList).flatMap(({ items }) => items.filter(isGranted))
  const nodes = groupsAround.flatMap((group) => [group, ...(group.children ?? []).filter(isGranted)])
  return [...new Set([...granted, ...nodes.flatMap(({ key, leaf = [] }) => [key, ...leaf])])]
}

const codesIn = (chosen: readonly PermissionGroup[]) =>
  chosen.flatMap(nodesOf).flatMap(({ key, leaf = [] }) => [key, ...leaf])

/** What all areas have in common, or share out: only the platform changes it. */
const commonToAreas: readonly string[] = [
  'AddMerchantType',
  'UpdateMerchantType',
  'DelMerchantType',
  'AddMerchantTag',
  'UpdateMerchantTag',
  'DelMerchantTag',
  'BindMerchant',
  'MerchantBindAgent',
  'UpdateAreaAgentId',
  'UpdateOpenAppBindAreaList',
  'AddOpenAppType',
  'AddDeveloper',
  'UpdateDeveloper',
  'updateDeveloper',
  'disableDeveloper',
  'AddDistributor',
  'UpdateDistributor',
  'CheckDistributor',
  'DelDistributor',
  'AddDistributorLevel',
  'UpdateDistributorLevel',
  'DelDistributorLevel',
  'CheckDistributorBalanceOrderWithdraw',
  'UpdateMemberInviter',
  'AddWxKfAccount',
  'UpdateWxKfAccount',
  'DelWxKfAccount',
  'UpdateImConfig',
  'CreatePageNavigator',
  'UpdatePageNavigator',
  'DeletePageNavigator',
  'UpdateNotify',
  'UpdateTakeoutAudioConfig',
  'UpdateTakeoutShareConfig',
  'UpdateDeliveryBoxConfig',
  'AddReceiver',
  'DelCommonCache',
  // The keys for private numbers aren't shown to agents either.
  'GetAxnConfig',
  'UpdateAxnConfig',
] satisfies PermissionCode[]

/** The same, but in a shop's console they are the shop's own. */
export const commonOutsideShops: readonly string[] = [
  'CreateMemberLevel',
  'AlterMemberLevel',
  'DelMemberLevel',
  'AddMemberGroup',
  'AlterMemberGroup',
  'DelMemberGroup',
  'UpdateMerchantGrowScoreConfig',
  'AddInform',
  'AlterInformStatus',
  'DelInform',
  'CreatePageBanner',
  'UpdatePageBanner',
  'DeletePageBanner',
] satisfies PermissionCode[]

export const operatorPowers = ['takeout', 'store', 'scrm', 'sv', 'im', ...codesIn(groups)]
export const agentPowers = ['agent', ...operatorPowers.filter((code) => !commonToAreas.includes(code))]
export const shopPowers = ['takeout', 'store', 'im', ...codesIn(groups.filter(({ forShops }) => forShops))]
export const clerkPowers: string[] = [
  ...([
    'takeout',
    'GetOrderList',
    'OrderFilter',
    'GetOrderDetail',
    'SetOrderStatus',
    'RefundFilter',
  ] satisfies PermissionCode[]),
  ...codesIn(groups.filter(({ title, forShops }) => forShops && title === '商品')),
]
