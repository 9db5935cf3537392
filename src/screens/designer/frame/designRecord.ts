import { inject, provide, ref, type InjectionKey, type Ref } from 'vue'
import { useRoute, useRouter, type LocationQuery } from 'vue-router'
import { createDiyPages, fetchDiyPages, type DiyPage } from '@/api/DiyApi'
import { DiyChannel, DiyPageStatus, DiyPageType } from '@/api/codes/designer'
import { confirmBox } from '@/core/confirm'
import { replaceOwnQuery } from '@/core/keptScreen'
import { useStillHere } from '@/core/newest'
import { notifySuccess } from '@/core/notice'
import { useRecord } from '@/core/record'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError, requiredId } from '@/core/request'
import type { PageDesign } from '../shared/diyPage'
import { askWhichStays, isDesignAsSent, isSameDesign } from './otherWindow'

interface DesignRecordOptions<Design> {
  blank: () => Design
  /** Nothing where the stored texts can't be read. */
  fromStored: (page: DiyPage) => Design | undefined
  toStored: (design: Design) => Parameters<typeof createDiyPages>[0]
  done: string
  /** The list in which it stands. */
  list: string
  /** What stays in the address beside the id that a new design gets. */
  keptQuery?: LocationQuery
}

const designShopKey: InjectionKey<Ref<number | undefined>> = Symbol('shop of the design')
/** For a widget's editor: the shop whose own page is open. Only its goods may stand there. */
export const usePageShop = () =>
  queryInteger(useRoute().query.type) === DiyPageType.shop ? inject(designShopKey, undefined)?.value : undefined

export const queryInteger = (value: unknown) => Number.parseInt(String(value), 10) || undefined

export const designTexts = ({ data, layout }: PageDesign) => ({
  component: JSON.stringify(data),
  layout: JSON.stringify(layout),
  title: String(layout.title),
})

/** The design that the address names by `id`, or a new one of the shop `mid`. */
export function useDesignRecord<Design extends object = PageDesign>(options: DesignRecordOptions<Design>) {
  const { blank, fromStored, toStored, done, list, keptQuery } = options
  const router = useRouter()
  const route = useRoute()
  const { query } = route
  let id = queryInteger(query.id) ?? 0
  const shop = ref(queryInteger(query.mid))
  provide(designShopKey, shop)

  /** Tell what this window last read or saved, and what it has sent since: without an answer that may be stored, too. */
  let known: ((stored: string[]) => boolean)[] = []
  const textsOf = ({ component = '', layout = '' }: Partial<DiyPage>) => [component, layout]

  /** Customers see it, and so each save at once. */
  const isInUse = ref(false)
  async function fetchStored() {
    const stored = (await fetchDiyPages({ id }))?.item
    // Scenes aren't put to use: whoever has the link sees them.
    isInUse.value = stored?.status === DiyPageStatus.applied && stored.channel !== DiyChannel.scene
    return stored
  }

  async function read() {
    if (!id) return { item: blank() }
    const stored = await fetchStored()
    if (stored) known = [(now) => isSameDesign(now, textsOf(stored))]
    // The platform opens a shop's design without naming the shop, and the first save of a poster drops it.
    shop.value ??= stored?.merchant_id || undefined
    return { item: stored ? fromStored(stored) : undefined }
  }

  /** After a lost answer the design may exist already. */
  const { sendOnce } = createRepeatGuard('新建设计', list)
  const attempts: string[] = []
  const isStillHere = useStillHere()
  async function write(design: Design) {
    const page = toStored(design)
    if (id) await checkStored(page.title || '未命名')
    const isSent = (now: string[]) => isDesignAsSent(now, textsOf(page))
    known.push(isSent)
    const send = () => createDiyPages({ id, ...page, merchant_id: shop.value })
    const create = async () => requiredId((await send())?.id)
    const newId = id ? void (await send()) : await sendOnce([`${route.fullPath} ${page.title}`], create, attempts)
    known = [isSent]
    isInUse.value ||= !!page.publish
    notifySuccess(isInUse.value ? `${done}，顾客现在就能看到` : done)
    if (!newId) return
    id = newId
    if (isStillHere()) await replaceOwnQuery(router, { ...keptQuery, id })
  }

  async function checkStored(title: string) {
    const stored = await fetchStored()
    if (!stored) {
      if (!(await confirmBox(`“${title}”已被删除，要重新保存为一份新的吗？`, { closeOnHashChange: false })))
        throw new RequestError('The design is gone')
      id = 0
    } else if (!known.some((isKnown) => isKnown(textsOf(stored)))) await askWhichStays(title, state.startOver)
  }

  const state = useRecord<Design>(read, write, { blank, done: '', of: () => true, overwrites: true, again: false })
  /** For a design that was begun on an older state: its save asks. */
  const markOutdated = () => void (known = [])
  return { shop, isInUse, markOutdated, ...state }
}
