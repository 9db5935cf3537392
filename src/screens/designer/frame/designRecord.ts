import { inject, onBeforeUnmount, provide, ref, type InjectionKey, type Ref } from 'vue'
import { useRoute, useRouter, type LocationQuery } from 'vue-router'
import { createDiyPages, fetchDiyPages, type DiyPage } from '@/api/DiyApi'
import { replaceOwnQuery } from '@/core/keptScreen'
import { useRecord } from '@/core/record'
import type { PageDesign } from '../shared/diyPage'

interface DesignRecordOptions<Design> {
  blank: () => Design
  /** Nothing where the stored texts can't be read. */
  fromStored: (page: DiyPage) => Design | undefined
  toStored: (design: Design) => Parameters<typeof createDiyPages>[0]
  done: string
  /** What stays in the address beside the id that a new design gets. */
  keptQuery?: LocationQuery
}

const designShopKey: InjectionKey<Ref<number | undefined>> = Symbol('shop of the design')
/** For a widget's editor: the shop whose page or poster is open, if it belongs to one. */
export const useDesignShop = () => inject(designShopKey, undefined)?.value

export const queryInteger = (value: unknown) => Number.parseInt(String(value), 10) || undefined

export const designTexts = ({ data, layout }: PageDesign) => ({
  component: JSON.stringify(data),
  layout: JSON.stringify(layout),
  title: String(layout.title),
})

/** The design that the address names by `id`, or a new one of the shop `mid`. */
export function useDesignRecord<Design extends object = PageDesign>(options: DesignRecordOptions<Design>) {
  const { blank, fromStored, toStored, done, keptQuery } = options
  const router = useRouter()
  const { query } = useRoute()
  let id = queryInteger(query.id) ?? 0
  const shop = ref(queryInteger(query.mid))
  provide(designShopKey, shop)

  async function read() {
    if (!id) return { item: blank() }
    const stored = (await fetchDiyPages({ id }))?.item
    // The platform opens a shop's design without naming the shop, and the first save of a poster drops it.
    shop.value ??= stored?.merchant_id || undefined
    return { item: stored ? fromStored(stored) : undefined }
  }

  let hasLeft = false
  onBeforeUnmount(() => (hasLeft = true))
  async function write(design: Design) {
    const saved = await createDiyPages({ id, ...toStored(design), merchant_id: shop.value })
    if (id || !saved?.id) return
    id = saved.id
    if (!hasLeft) await replaceOwnQuery(router, { ...keptQuery, id })
  }

  return { shop, ...useRecord<Design>(read, write, { blank, done, of: () => true, overwrites: true, again: false }) }
}
