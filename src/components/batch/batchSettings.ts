import type { BatchScope } from '@/api/records/merchantSettings'
import { MerchantBatchScope } from '@/api/codes/reach'
import type { CodeTable } from '@/core/codeTable'
import { useRecord, type RecordOptions, type RecordState } from '@/core/record'
import type { Reply } from '@/core/request'
import { overwriteQuestion, useReach } from './reach'

export const merchantBatchScopes: CodeTable = {
  [MerchantBatchScope.platformDelivery]: { title: '平台配送商户' },
  [MerchantBatchScope.ownDelivery]: { title: '自配送商户' },
  [MerchantBatchScope.all]: { title: '全部商户' },
  [MerchantBatchScope.merchants]: { title: '指定商户' },
  [MerchantBatchScope.areas]: { title: '指定区域' },
  [MerchantBatchScope.category]: { title: '指定商户主营分类' },
  [MerchantBatchScope.tag]: { title: '指定商户标签' },
}

export type BatchReach = Pick<BatchScope, 'select' | 'merchant_ids' | 'area_ids' | 'bd_id' | 'tag_id'>
const noReach = (): BatchReach => ({ select: undefined, merchant_ids: [], area_ids: [], bd_id: null, tag_id: null })

/** What is ticked and was never filled in travels as null. Left out of the body, it would stay as it is at everybody. */
export const withEmptyTicked = <Form extends { keys?: string[] | null }>(form: Form): Form => ({
  ...form,
  ...Object.fromEntries((form.keys ?? []).map((key) => [key, Reflect.get(form, key) ?? null])),
})

/** The picked merchants travel with every scope; the areas, the category and the tag only with their own. */
export function batchBody<Stored extends BatchScope>(form: Stored): Stored {
  const body = withEmptyTicked(form)
  if (form.select !== MerchantBatchScope.areas) delete body.area_ids
  if (form.select !== MerchantBatchScope.category) delete body.bd_id
  if (form.select !== MerchantBatchScope.tag) delete body.tag_id
  return body
}

export const noKeysReminder = '尚未勾选要同步的设置'
export const noScopeReminder = '尚未选择同步范围'

/** What a batch still lacks to reach anybody. It can be saved all the same, since it may be meant only as the default. */
export function batchReminder(form: BatchScope, whole: boolean): string | undefined {
  if (!whole && !form.keys?.length) return noKeysReminder
  if (!form.select) return noScopeReminder
  if (form.select === MerchantBatchScope.merchants && !form.merchant_ids?.length) return '尚未选择商户'
  if (form.select === MerchantBatchScope.category && !form.bd_id) return '尚未选择主营分类'
  if (form.select === MerchantBatchScope.tag && !form.tag_id) return '尚未选择商户标签'
  return undefined
}

const overwritten: Record<number, string> = {
  [MerchantBatchScope.platformDelivery]: '平台配送商户',
  [MerchantBatchScope.ownDelivery]: '自配送商户',
  [MerchantBatchScope.all]: '全部商户',
  [MerchantBatchScope.areas]: '所选区域的商户',
  [MerchantBatchScope.category]: '该分类的商户',
  [MerchantBatchScope.tag]: '该标签的商户',
}

/** What BatchForm shows. */
export interface BatchState<Stored extends BatchScope> extends RecordState<Stored> {
  reach: ReturnType<typeof useReach<BatchReach>>
}

/** Asked before a save that reaches more merchants than were picked one by one. */
export function batchQuestion(form: BatchScope, whole: boolean): string | undefined {
  if (form.select === MerchantBatchScope.areas && !form.area_ids?.length)
    return '未选择区域时，该设置将生效于所有区域，确认提交吗？'
  if (batchReminder(form, whole)) return undefined
  const whom = overwritten[form.select!]
  return whom && overwriteQuestion(whom)
}

const scopeFields = ['select', 'keys', 'is_default', 'merchant_ids', 'area_ids', 'bd_id', 'tag_id'] as const

/** For `asShown`: whom a batch reaches and what is ticked travel as they are shown, not as an earlier batch left them. */
export const shownInBatch = ({ keys }: BatchScope) => [...scopeFields, ...(keys ?? [])]

/** Ticks or unticks fields that are applied together. No key appears twice. */
export function tickKeys(keys: readonly string[], fields: readonly string[], ticked: boolean): string[] {
  return ticked ? [...new Set([...keys, ...fields])] : keys.filter((key) => !fields.includes(key))
}

/**
 * A `useRecord` for settings that are pushed to many merchants at once. BatchForm shows it. One without ticks `showsFirst`
 * what another window has saved.
 */
export function useBatchRecord<Stored extends BatchScope>(
  read: () => Reply<{ item?: Stored }>,
  write: (body: Stored) => Promise<unknown>,
  { check, ...options }: RecordOptions<Stored> = {},
): BatchState<Stored> {
  const reach = useReach(noReach)
  const withReach = (form: Stored): Stored => ({ ...form, ...reach.sent() })
  const state = useRecord(read, (form) => write(batchBody(withReach(form))), {
    done: '保存配置成功',
    again: false,
    asShown: shownInBatch,
    ...options,
    check: check && ((form) => check(withReach(form))),
  })
  return { ...reach.usedUpBy(state), reach }
}
