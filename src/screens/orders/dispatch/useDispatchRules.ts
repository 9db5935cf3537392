import { fetchDeliveryOrderConfig, updateDeliveryOrderConfig, type DispatchConfig } from '@/api/ConfigApi'
import { useRecord } from '@/core/record'
import { quietIf } from '@/core/request'

/**
 * The stored rules. `usual` holds what counts where nobody decided yet. Beside the waiting orders, `refreshOrders` follows a
 * save, and whoever may not read the rules hands out orders all the same.
 */
export const useDispatchRules = (usual: DispatchConfig, refreshOrders?: () => unknown) =>
  useRecord<DispatchConfig>(
    async () => {
      const { item } = (await quietIf(!!refreshOrders, fetchDeliveryOrderConfig())) ?? {}
      const missing = Object.entries(usual).filter(([field]) => !item?.[field as keyof DispatchConfig])
      return { item: { ...item, ...Object.fromEntries(missing) } }
    },
    async (item) => {
      await updateDeliveryOrderConfig({ item })
      refreshOrders?.()
    },
    { blank: () => ({}), done: '保存配置成功' },
  )
