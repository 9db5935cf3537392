import { computed, reactive } from 'vue'
import { fetchMerchantChain } from '@/api/MerchantApi'
import { useRead } from '@/core/read'
import { store } from '@/store'

/** This shop; every branch in rows of its own; the chain as a whole; the one chosen branch. */
export type ChainType = 'own' | 'branches' | 'total' | 'branch'

interface ChainOptions {
  /** The list can show each branch apart: adds "门店", by day or by shop. "门店总计" then sends `is_sum`. */
  perBranch?: boolean
  /** Off on a twin screen that belongs to no shop. */
  enabled?: boolean
}

/** The state of a ChainScope: whose figures the head of a chain looks at. Add `query()` to the request. */
export function useChainScope({ perBranch = false, enabled = true }: ChainOptions = {}) {
  const { merchantInfo, merchantId } = store.state.merchant
  const id = (merchantInfo && merchantInfo.id) || merchantId
  const chain = useRead(() => fetchMerchantChain({ id }), { of: () => enabled && id })

  const scope = reactive({
    isChain: computed(() => 'merchant_list' in (chain.data.value ?? {})),
    chainType: 'own' as ChainType,
    curMerchant: undefined as { id: number; title: string } | undefined,
    /** With "branches": 0 a row for each branch and day, 1 for each branch over the period. */
    isGroup: 0,
  })

  function query(): { is_chain?: number; is_group?: number; is_sum?: number; merchant_id?: number } {
    const queries = {
      own: {},
      branches: { is_chain: 1, is_group: scope.isGroup },
      total: { is_chain: 1, ...(perBranch && { is_sum: 1 }) },
      branch: { is_chain: 1, merchant_id: scope.curMerchant?.id },
    }
    return queries[scope.chainType]
  }

  return Object.assign(scope, { perBranch, query })
}

export type ChainScopeState = ReturnType<typeof useChainScope>
