import type { BatchScope } from '@/api/records/merchantSettings'
import type { CodeTable } from '@/core/codeTable'
import { useRecord, type RecordOptions } from '@/core/record'
import type { Reply } from '@/core/request'

export const MerchantBatchScope = {
  platformDelivery: 1,
  ownDelivery: 2,
  all: 3,
  merchants: 4,
  areas: 5,
  category: 6,
  tag: 7,
} as const

export const merchantBatchScopes: CodeTable = {
  [MerchantBatchScope.platformDelivery]: { title: '平台配送商户' },
  [MerchantBatchScope.ownDelivery]: { title: '自配送商户' },
  [MerchantBatchScope.all]: { title: '全部商户' },
  [MerchantBatchScope.merchants]: { title: '指定商户' },
  [MerchantBatchScope.areas]: { title: '指定区域' },
  [MerchantBatchScope.category]: { title: '指定商户主营分类' },
  [MerchantBatchScope.tag]: { title: '指定商户标签' },
}

/** The pickers start empty at every opening, whatever an earlier save left in the record. */
const withoutPicks = <Stored extends BatchScope>(record: Stored): Stored => ({
  ...record,
  merchant_ids: [],
  area_ids: [],
  bd_id: null,
  tag_id: null,
})

/** The picked merchants travel with every scope; the areas, the category and the tag only with their own. */
export function batchBody<Stored extends BatchScope>(form: Stored): Stored {
  const body = { ...form }
  if (form.select !== MerchantBatchScope.areas) delete body.area_ids
  if (form.select !== MerchantBatchScope.category) delete body.bd_id
  if (form.select !== MerchantBatchScope.tag) delete body.tag_id
  return body
}

/** What a batch still lacks to reach anybody. It can be saved all the same, since it may be meant only as the default. */
export function batchReminder(form: BatchScope, whole: boolean): string | undefined {
  if (!whole && !form.keys?.length) return '尚未勾选要同步的设置'
  if (!form.select) return '尚未选择同步范围'
  if (form.select === MerchantBatchScope.merchants && !form.merchant_ids?.length) return '尚未选择商户'
  if (form.select === MerchantBatchScope.category && !form.bd_id) return '尚未选择主营分类'
  if (form.select === MerchantBatchScope.tag && !form.tag_id) return '尚未选择商户标签'
  return undefined
}

/** Ticks or unticks fields that are applied together. No key appears twice. */
export function tickKeys(keys: readonly string[], fields: readonly string[], ticked: boolean): string[] {
  return ticked ? [...new Set([...keys, ...fields])] : keys.filter((key) => !fields.includes(key))
}

/** A `useRecord` for settings that are pushed to many merchants at once. BatchForm shows it. */
export function useBatchRecord<Stored extends BatchScope>(
  read: () => Reply<{ item?: Stored }>,
  write: (body: Stored) => Promise<unknown>,
  { toForm = (stored) => stored, ...options }: RecordOptions<Stored> = {},
) {
  return useRecord(read, (form) => write(batchBody(form)), {
    done: '保存配置成功',
    ...options,
    toForm: (stored) => toForm(withoutPicks(stored)),
  })
}
