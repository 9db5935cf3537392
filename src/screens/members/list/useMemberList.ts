import { shallowRef } from 'vue'
import { fetchMemberFilter, fetchMemberLevelList, fetchModMember, type Member, type MemberQuery } from '@/api/MemberApi'
import { fetchMerchantChain } from '@/api/MerchantApi'
import { amountToCell, useExport, type Column } from '@/core/export'
import { onShownAgain } from '@/core/keptScreen'
import { rowsIn, useList } from '@/core/list'
import { useRead } from '@/core/read'
import { parseTime } from '@/core/time'
import { store } from '@/store'
import { balanceLabel, scoreLabel } from '@/store/globalState'
import { readMemberGroups } from '../shared/memberGroups'

/** "platform" lists the members of the whole platform; "module" those of the current module, area or shop. */
export type MemberListKind = 'platform' | 'module'

const mostLevels = 50

/** A shop that was just entered is known a moment later. */
function isInChain(kind: MemberListKind) {
  const { merchantInfo } = store.state.merchant
  return kind === 'module' && !!merchantInfo && !!merchantInfo.chain_type
}

/** The shops of a chain share their head's levels. */
async function readLevels(kind: MemberListKind) {
  const chain = isInChain(kind) ? (await fetchMerchantChain())?.merchant_chain : undefined
  return rowsIn(await fetchMemberLevelList({ page: 1, limit: mostLevels, merchant_id: chain?.id }))
}

function exportColumns(kind: MemberListKind): Column<Member>[] {
  const bonus: Column<Member>[] = kind === 'platform' ? [['膨胀金', (row) => amountToCell(row.swell_balance)]] : []
  return [
    ['ID', 'id'],
    ['用户名', (row) => row.names || row.user_name],
    ['手机号', 'mobile'],
    ['注册时间', (row) => parseTime(row.register_at)],
    [balanceLabel.value, (row) => amountToCell(row.balance)],
    ...bonus,
    [scoreLabel.value, 'score'],
  ]
}

/** What both member lists read. MemberTable shows it. */
export function useMemberList(kind: MemberListKind) {
  const { app, merchant, agent } = store.state
  const isMainSystem = app.mod === 'sys'

  const filters: MemberQuery =
    kind === 'module' ? { merchant_id: merchant.merchantId || undefined, area_id: agent.areaId || undefined } : {}
  const members = useList(isMainSystem ? fetchMemberFilter : fetchModMember, filters)
  // First: what is read after it is only needed around its rows.
  void members.load()

  const levels = useRead(() => readLevels(kind), { of: () => (isInChain(kind) ? 'chain' : 'own') })
  const groups = useRead(readMemberGroups)
  onShownAgain(() => Promise.all([levels.load(), groups.load()]))
  const modules = useRead(() => store.dispatch('app/getModList'), { of: () => isMainSystem })

  const ticked = shallowRef<Member[]>([])

  const { exportList, exportingText } = useExport()
  const exportTicked = () => exportList({ title: '会员列表', rows: ticked.value, columns: exportColumns(kind) })

  return { kind, isMainSystem, members, ticked, levels, groups, modules, exportTicked, exportingText }
}

export type MemberListState = ReturnType<typeof useMemberList>
