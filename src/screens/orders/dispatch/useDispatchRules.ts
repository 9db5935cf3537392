import { fetchDeliveryOrderConfig, updateDeliveryOrderConfig, type DispatchConfig } from '@/api/ConfigApi'
import { useRecord } from '@/core/record'

/**
 * The stored rules. `usual` holds what counts where nobody decided yet. Beside the waiting orders, `refreshOrders`
 * follows a save.
 */
export const useDispatchRules = (usual: DispatchConfig, refreshOrders?: () => unknown) =>
  useRecord<DispatchConfig>(
    async () => {
      const { item } = (await fetchDeliveryOrderConfig()) ?? {}
      const missing = Object.entries(usual).filter(([field]) => !item?.[field as keyof DispatchConfig])
      return { item: { ...item, ...Object.fromEntries(missing) } }
    },
    async (item) => {
      await updateDeliveryOrderConfig({ item })
      refreshOrders?.()
    },
    { blank: () => ({}), main: !refreshOrders, done: '保存配置成功' },
  )
