// @vitest-environment happy-dom
import { createApp, ref, shallowRef, type Component } from 'vue'
import { expect, it, vi } from 'vitest'
import { useAction } from '@/core/action'
import { useList } from '@/core/list'
import { useRead } from '@/core/read'
import { LostAnswer, RequestError } from '@/core/request'
import { installGlobals } from '../globals/globals'
import ReadResult from '../layout/ReadResult.vue'
import ListTable from './ListTable.vue'

interface Row {
  id: number
  status: number
}

it('a refusal shows the present state, and leaves ticks and unsearched filters alone', async () => {
  let stored: Row = { id: 1, status: 1 }
  // The answer is built from `stored` at the time of each call, so assigning a new row to it below
  // plays a change made elsewhere.
  const fetchRows = vi.fn(async (_query: object) => ({ items: [stored], total: 1 }))
  const ticked = shallowRef<Row[]>([])
  const error = ref<RequestError>()

  // Whatever `act` runs is refused with the error that `error` holds at that moment. The list, the
  // detail and the action share one component, as on a screen.
  const setup = () => ({
    ticked,
    list: useList(fetchRows, { keyword: '' }),
    detail: useRead(async () => stored),
    ...useAction(() => Promise.reject(error.value!)),
  })
  const template = `<ListTable v-model:ticked="ticked" :source="list" />
    <ReadResult v-slot="{ data }" :source="detail"><output>{{ data.status }}</output></ReadResult>`
  // Generic components have a type of their own.
  const components = { ListTable, ReadResult } as object as Record<string, Component>
  const app = createApp({ components, setup, template })
  installGlobals(app)
  const root = document.createElement('div')
  const { list, act } = app.mount(root) as unknown as ReturnType<typeof setup>
  await list.load()
  await vi.waitFor(() => expect(list.listLoading.value).toBe(false))
  // Ticked only after loading has ended, since the table empties its ticks when `listLoading`
  // turns true.
  ticked.value = [stored]

  list.listQuery.keyword = 'typed'
  stored = { id: 1, status: 2 }
  error.value = new RequestError('网络连接失败')
  await act()
  // The one call is that of `list.load()`. An error without a code sets off no new read, though
  // the stored row has changed by now.
  expect(fetchRows).toHaveBeenCalledOnce()

  error.value = new RequestError('该申请已处理', 50000)
  await act()
  // The tick was put on the object with status 1. It must now hold the row with status 2, matched
  // by its id.
  await vi.waitFor(() => expect(ticked.value).toEqual([stored]))
  await vi.waitFor(() => expect(root.querySelector('output')!.textContent).toBe('2'))
  // The keyword "typed" was entered but never searched for, so the new read still asks with the
  // empty one.
  expect(fetchRows).toHaveBeenLastCalledWith(expect.objectContaining({ keyword: '' }))

  // The change may have been made all the same.
  stored = { id: 1, status: 3 }
  error.value = new LostAnswer('没有收到结果')
  await act()
  await vi.waitFor(() => expect(root.querySelector('output')!.textContent).toBe('3'))

  app.unmount()
  await act()
  // Three calls: the first load, the coded refusal and the lost answer. The action after
  // unmounting adds none.
  expect(fetchRows).toHaveBeenCalledTimes(3)
})
