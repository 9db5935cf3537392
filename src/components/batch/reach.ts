import { MerchantBatchScope } from '@/api/codes/reach'
import { codeEntry, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { elMod, elPermission, elSource } from '@/store/access'

/** Where a scope's picks stand, and what is told while there are none. */
const missingPicks = {
  merchant_ids: '请选择商户',
  area_ids: '请选择区域',
  bd_id: '请选择主营分类',
  tag_id: '请选择商户标签',
  delivery_ids: '请选择骑手',
  team_ids: '请选择团队',
}
export type PickField = keyof typeof missingPicks

/** Whom one save of a batch reaches. */
export interface ReachChoice {
  select?: number
  merchant_ids?: number[]
  area_ids?: number[]
  bd_id?: number | null
  tag_id?: number | null
  delivery_ids?: number[]
  team_ids?: number[]
}

export interface Scope extends CodeEntry {
  picks?: PickField
  /** Whose own terms a save replaces. */
  whom: string | ((picked: number) => string)
  /** Each one was picked, so a save asks only where it also writes what wasn't changed. */
  byName?: boolean
  /** Nothing picked means all of them, and this is told. */
  everybody?: string
  isOffered?: () => boolean
}
export type Scopes = CodeTable<Scope>

/** The scopes that this person may choose, in the order given or by code. */
export const offeredScopes = (scopes: Scopes, codes = Object.keys(scopes).map(Number)) =>
  codes.filter((code) => scopes[code]!.isOffered?.() ?? true)

/** How a batch chooses whom it reaches, and what follows from the choice. */
export interface Reach {
  scopes: Scopes
  /** Before anything is chosen. */
  nobody: () => ReachChoice
  isNobody: (choice: ReachChoice) => boolean
  /** What the choice still lacks to reach anybody. */
  problem: (choice: ReachChoice) => string | undefined
  /** The ids of those whom it reaches, where each was picked by name. */
  named: (choice: ReachChoice) => number[] | undefined
  /** `unchanged` is what a save also writes, though it wasn't changed here. */
  question: (choice: ReachChoice, unchanged?: readonly string[]) => string | undefined
  /** Leaves out what was picked for another scope. */
  body: <Form extends ReachChoice>(form: Form) => Form
}

const overwriteNotice = (whom: string) => `${whom}单独设置过的内容将被覆盖`
/** Asked before a save that replaces what was agreed with each of them. */
export const overwriteQuestion = (whom: string) => `${overwriteNotice(whom)}，确认提交吗？`

/**
 * `alwaysSent` are picks that travel with every scope. `nobody` is the scope that reaches nobody while nothing is picked: for
 * a back end that takes a missing one for everybody.
 */
export function createReach(scopes: Scopes, alwaysSent: readonly PickField[] = [], nobody?: number): Reach {
  const fields = Object.values(scopes).flatMap(({ picks }) => picks ?? [])
  const noPicks = () => Object.fromEntries(fields.map((field) => [field, field.endsWith('_ids') ? [] : null]))
  const scopeOf = ({ select }: ReachChoice) => codeEntry(scopes, select)
  function countPicks(choice: ReachChoice) {
    const { picks } = scopeOf(choice)!
    const picked = picks && choice[picks]
    return Array.isArray(picked) ? picked.length : Number(!!picked)
  }

  function problem(choice: ReachChoice) {
    const scope = scopeOf(choice)
    if (!scope) return '请选择同步范围'
    return scope.picks && !scope.everybody && !countPicks(choice) ? missingPicks[scope.picks] : undefined
  }
  function question(choice: ReachChoice, unchanged: readonly string[] = []) {
    if (problem(choice)) return undefined
    const { whom, byName, everybody } = scopeOf(choice)!
    if (byName && !unchanged.length) return undefined
    const picked = countPicks(choice)
    const notice = everybody && !picked ? everybody : overwriteNotice(typeof whom === 'string' ? whom : whom(picked))
    if (!unchanged.length) return `${notice}，确认提交吗？`
    return [`${notice}。本次没有修改的设置也将变为：`, ...unchanged, '确认提交吗？'].join('\n')
  }
  function named(choice: ReachChoice) {
    const { picks, byName } = scopeOf(choice) ?? {}
    return byName && picks ? (choice[picks] as number[]) : undefined
  }
  return {
    scopes,
    named,
    nobody: () => ({ select: undefined, ...noPicks() }),
    isNobody: ({ select }) => !select,
    problem,
    question,
    body<Form extends ReachChoice>(given: Form) {
      // Those who were picked before the scope was cleared aren't meant.
      const form = nobody && !given.select ? { ...given, ...noPicks(), select: nobody } : given
      const isSent = (field: string) =>
        !(field in missingPicks) || field === scopeOf(form)?.picks || alwaysSent.includes(field as PickField)
      return Object.fromEntries(Object.entries(form).filter(([field]) => isSent(field))) as Form
    },
  }
}

export const pickedShops = (shops: number) => `所选${shops}个商户`
/** The shops of the platform, or of an agent's area. */
export const shopReach = createReach(
  {
    [MerchantBatchScope.platformDelivery]: { title: '平台配送商户', whom: '平台配送商户' },
    [MerchantBatchScope.ownDelivery]: { title: '自配送商户', whom: '自配送商户' },
    [MerchantBatchScope.all]: { title: '全部商户', whom: '全部商户' },
    [MerchantBatchScope.merchants]: { title: '指定商户', picks: 'merchant_ids', whom: pickedShops, byName: true },
    [MerchantBatchScope.areas]: {
      title: '指定区域',
      picks: 'area_ids',
      whom: (areas) => `所选${areas}个区域的商户`,
      everybody: '未选择区域时，该设置将生效于所有区域',
      isOffered: () => elMod(['agent']) && elSource(['SYS']),
    },
    [MerchantBatchScope.category]: { title: '指定商户主营分类', picks: 'bd_id', whom: '该分类的商户' },
    [MerchantBatchScope.tag]: {
      title: '指定商户标签',
      picks: 'tag_id',
      whom: '该标签的商户',
      isOffered: () => elPermission(['GetMerchantTagList']),
    },
  },
  ['merchant_ids'],
  MerchantBatchScope.merchants,
)
