/*
 * Gives a list screen its rows, a second read of the designs in use, and the actions on both.
 * Loading starts as soon as the function runs, with no separate call. Writes go to the server
 * first; publishing then rereads both lists, while deleting drops the row locally.
 */
import { shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import {
  fetchDiyPagesList,
  fetchDiyPagesListByStatus,
  removeDiyPages,
  updateDiyPages,
  type DiyPageRow,
} from '@/api/DiyApi'
import { onShownAgain } from '@/core/keptScreen'
import { rowsIn, useList } from '@/core/list'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { useRead } from '@/core/read'
import { store } from '@/store'
import { loadAppURL } from '@/store/appLinks'
import { shopKind } from './designKinds'

interface DesignListOptions {
  noun: '页面' | '海报' | '场景'
  /** Pages send none. */
  channel?: number
  designer: string
  /** Scenes have neither kinds nor a state. */
  hasKinds: boolean
}

/** What the lists of pages, posters and scenes do alike. */
export function useDesignList({ noun, channel, designer, hasKinds }: DesignListOptions) {
  // Vue Router resolves this by injection, so `useDesignList` has to be called during a
  // component's setup.
  const router = useRouter()
  const { merchantId } = store.state.merchant
  // May be true with no `merchantId`, when the app itself runs for a merchant; hence the `||
  // undefined` on `mid` below.
  const inShop = !!merchantId || store.state.app.source === 'MERCHANT'

  const designs = useList(({ keyword, ...query }) => fetchDiyPagesList({ ...query, keyword: keyword || undefined }), {
    channel,
    types: inShop && hasKinds ? shopKind : undefined,
    keyword: '',
  })
  const inUse = useRead(async () => rowsIn(await fetchDiyPagesListByStatus(channel ? { channel } : undefined)), {
    of: () => hasKinds,
  })
  onShownAgain(inUse.load)
  const reload = () => Promise.all([designs.reload(), inUse.load()])

  /** Without an id, for a new design. */
  function openDesigner(id?: number, type?: number) {
    // A missing `type` counts as a wrong one, so in a shop even `openDesigner(5)` only warns when
    // the list has kinds.
    if (inShop && hasKinds && type !== shopKind) return notifyWarning(`在商户中只能编辑商户${noun}`)
    void router.push({ path: designer, query: { id, type, mid: (inShop && merchantId) || undefined } })
  }

  async function publishPage({ id }: DiyPageRow, status = 1) {
    await updateDiyPages({ id, status })
    notifySuccess('修改成功')
    await reload()
  }

  async function deletePage(row: DiyPageRow) {
    // When the server refuses, this throws and the row stays in the list.
    await removeDiyPages({ id: row.id })
    designs.takeOut(row)
    notifySuccess('删除成功')
  }

  void designs.load()
  void loadAppURL()
  return {
    noun,
    inShop,
    merchantId,
    designs,
    inUse,
    reload,
    openDesigner,
    publishPage,
    deletePage,
    /** The row in the copy drawer. */
    curPage: shallowRef<DiyPageRow>(),
    titleOf: ({ title }: Pick<DiyPageRow, 'title'>) => title || `未命名${noun}`,
  }
}

export type DesignList = ReturnType<typeof useDesignList>
