// @vitest-environment happy-dom
import { nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { confirmBox } from './confirm'
import { notifyError, notifyWarning } from './notice'
import { useNewRecord, useRecord } from './record'
import { LostAnswer, RequestError, requestHooks } from './request'

vi.mock('./notice', () => ({
  notifySuccess: vi.fn(),
  notifyInfo: vi.fn(),
  notifyWarning: vi.fn(),
  notifyError: vi.fn(),
}))
vi.mock('./confirm', () => ({ confirmBox: vi.fn(async () => false) }))

interface Shop {
  id: number
  title: string
  own?: string
}
const blank = (): Shop => ({ id: 0, title: '' })

function shops() {
  const id = ref(1)
  const answers: { give: (shop?: Shop) => Promise<void>; refuse: () => Promise<void> }[] = []
  const write = vi.fn<(shop: Shop) => Promise<void>>().mockResolvedValue()
  const read = () =>
    new Promise<{ item?: Shop }>((resolve, reject) => {
      answers.push({
        give: async (item) => {
          resolve({ item })
          await nextTick()
          await nextTick()
        },
        refuse: async () => {
          reject(new RequestError('502'))
          await nextTick()
          await nextTick()
        },
      })
    })
  return { id, answers, write, state: useRecord(read, write, { blank, of: () => id.value }) }
}

it('saves nothing before it was read, nor after a failed reading', async () => {
  const { answers, write, state } = shops()
  expect(await state.save()).toBe(false)
  await answers[0]!.refuse()
  expect([await state.save(), state.failed.value]).toEqual([false, true])
  void state.load()
  await answers[1]!.give({ id: 1, title: '川味小馆', own: 'kept' })
  state.record.value.title = '川味'
  const saving = state.save()
  await answers[2]!.give({ id: 1, title: '川味小馆', own: 'kept' })
  expect(await saving).toBe(true)
  expect(write.mock.calls).toEqual([[{ id: 1, title: '川味', own: 'kept' }]])
  // The form stands, though it couldn't be read after the save.
  await answers[3]!.refuse()
  expect([state.ready.value, state.failed.value, state.canSave.value]).toEqual([true, false, true])
})

it('never saves one record as another', async () => {
  const { id, answers, write, state } = shops()
  await answers[0]!.give({ id: 1, title: 'one' })
  id.value = 2
  // In the very moment of the change.
  expect(await state.save()).toBe(false)
  id.value = 3
  await answers[2]!.give({ id: 3, title: 'three' })
  await answers[1]!.give({ id: 2, title: 'two' })
  expect(state.record.value.title).toBe('three')
  id.value = 4
  await answers[3]!.give()
  expect([await state.save(), state.failed.value]).toEqual([false, true])
  id.value = 0
  // Its screen is shown again.
  void state.load()
  expect([state.loading.value, state.failed.value, answers.length, write.mock.calls]).toEqual([false, false, 4, []])
})

it('sends a copy, so that typing on changes nothing', async () => {
  const { answers, write, state } = shops()
  const stored = { id: 1, title: 'one' }
  await answers[0]!.give(stored)
  const saving = state.save()
  state.record.value.title = 'typed on'
  await answers[1]!.give(stored)
  await saving
  expect([write.mock.calls[0]![0].title, stored.title]).toEqual(['one', 'one'])
})

it('shows the first problem of its check and sends nothing until there is none', async () => {
  const write = vi.fn().mockResolvedValue(undefined)
  const { record, load, save } = useRecord<Shop>(async () => ({}), write, {
    blank,
    check({ title, own }) {
      if (!title) return '请输入名称'
      if (!own) return { message: '请选择店主', type: 'error', title: '失败' }
    },
  })
  await load()
  expect(await save()).toBe(false)
  expect(notifyWarning).toHaveBeenCalledExactlyOnceWith('请输入名称')
  record.value.title = '川味'
  expect(await save()).toBe(false)
  expect(notifyError).toHaveBeenCalledExactlyOnceWith('请选择店主', '失败')
  expect(write).not.toHaveBeenCalled()
  record.value.own = '陈'
  expect(await save()).toBe(true)
})

it('counts as changed until what was typed is saved', async () => {
  const { answers, state } = shops()
  await answers[0]!.give({ id: 1, title: 'one' })
  expect(state.changed.value).toBe(false)
  state.record.value.title = 'two'
  const saving = state.save()
  state.record.value.title = 'typed on'
  await answers[1]!.give({ id: 1, title: 'one' })
  await saving
  expect(state.changed.value).toBe(true)
  state.record.value.title = 'two'
  expect(state.changed.value).toBe(false)
})

it('reads again what another action has changed, and keeps what is typed', async () => {
  let stored = { title: '', is_auth: 0 }
  const { record, load, changed } = useRecord(async () => ({ item: { ...stored } }), vi.fn())
  await load()
  record.value.title = '一'
  stored = { title: '', is_auth: 1 }
  await load()
  expect([record.value, changed.value]).toEqual([{ title: '一', is_auth: 1 }, true])
})

it('puts back nothing of another window when its rows could not be joined with what is typed', async () => {
  let stored = { title: '', tiers: [{ price: 10 }] }
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write)
  await load()
  record.value.tiers[0]!.price = 20
  stored = { title: '新', tiers: [{ price: 35 }] }
  expect([await save(), write.mock.calls, record.value]).toEqual([false, [], stored])
  vi.mocked(notifyWarning).mockClear()
  record.value.tiers[0]!.price = 20
  stored = { title: '新', tiers: [{ price: 40 }] }
  await load()
  expect(record.value).toEqual(stored)
  expect(notifyWarning).toHaveBeenCalledOnce()
})

it('gives the form its blank list or inner record where the stored one is null', async () => {
  const blankZone = () => ({ points: [] as number[], fees: { base: 0 }, sort: 1 })
  const item = { points: null, fees: null, sort: null } as never
  const { record, load } = useRecord(async () => ({ item }), vi.fn(), { blank: blankZone })
  await load()
  expect(record.value).toEqual({ points: [], fees: { base: 0 }, sort: null })
})

it('keeps what another window saved in other fields, also in inner records and rows', async () => {
  let stored = { title: '微信', account: { number: 1, key: 'old' }, channels: [{ id: 4, on: 1, text: '' }] }
  const read = async () => ({ item: structuredClone(stored) })
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, save } = useRecord(read, write)
  await load()
  stored = { title: '微信支付', account: { number: 2, key: 'old' }, channels: [{ id: 4, on: 2, text: '' }] }
  record.value.account.key = 'new'
  record.value.channels[0]!.text = '模板'
  await save()
  expect(stored).toEqual({
    title: '微信支付',
    account: { number: 2, key: 'new' },
    channels: [{ id: 4, on: 2, text: '模板' }],
  })
})

it('keeps what is typed while a save is under way', async () => {
  let stored = { title: '', desc: '' }
  let answer = () => {}
  const write = vi.fn(
    (record: typeof stored) =>
      new Promise<void>((resolve) => {
        stored = record
        answer = resolve
      }),
  )
  const { record, load, save, changed } = useRecord(async () => ({ item: stored }), write)
  await load()
  record.value.title = '一'
  const saving = save()
  record.value.desc = '二'
  await vi.waitFor(() => expect(write).toHaveBeenCalled())
  answer()
  await saving
  await nextTick()
  expect([record.value, changed.value]).toEqual([{ title: '一', desc: '二' }, true])
})

it('keeps what is typed during a save beside what another window changed in the same inner record', async () => {
  let stored = { account: { number: 1, key: '' } }
  const write = async (record: typeof stored) => void (stored = record)
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write)
  await load()
  stored.account.number = 2
  record.value.account.key = 'a'
  const saving = save()
  record.value.account.key = 'ab'
  await saving
  await vi.waitFor(() => expect(record.value.account).toEqual({ number: 2, key: 'ab' }))
})

it('shows what was saved elsewhere, and sends nothing, where both changed the same row', async () => {
  const tiers = (price: number, sort: number) => ({ title: '', tiers: [{ price, sort }] })
  let stored = tiers(10, 1)
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write)
  await load()
  stored = tiers(35, 1)
  Object.assign(record.value, { ...tiers(10, 2), title: '新' })
  expect(await save()).toBe(false)
  expect([write.mock.calls, record.value]).toEqual([[], { ...tiers(35, 1), title: '新' }])
  expect(await save()).toBe(true)
  expect(stored).toEqual({ ...tiers(35, 1), title: '新' })
})

it('what is written to others is shown first where another window has changed it', async () => {
  let stored = { fee: 1, cap: 1, title: 'a' }
  const write = vi.fn().mockResolvedValue(undefined)
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write, {
    applies: ({ fee, cap }) => [fee, cap],
  })
  await load()
  record.value.fee = 5
  stored = { fee: 3, cap: 1, title: 'b' }
  expect(await save()).toBe(true)
  expect(write).toHaveBeenLastCalledWith({ fee: 5, cap: 1, title: 'b' })
  await load()
  record.value.fee = 5
  stored = { fee: 3, cap: 2, title: 'b' }
  expect([await save(), record.value, await save()]).toEqual([false, { fee: 5, cap: 2, title: 'b' }, true])
  expect(write).toHaveBeenCalledTimes(2)
  // An amount as text is no news, nor is null in place of nothing.
  await load()
  stored = { fee: '3.00', cap: 2, title: 'b', note: null } as never
  expect(await save()).toBe(true)
})

it('sends all of a form that only adds, also the second time', async () => {
  const write = vi.fn().mockResolvedValue(undefined)
  const { record, load, save } = useRecord<Shop>(async () => ({}), write, { blank, again: false })
  await load()
  record.value.title = '川味'
  expect([await save(), await save()]).toEqual([true, true])
  expect(write.mock.calls).toEqual([[{ id: 0, title: '川味' }], [{ id: 0, title: '川味' }]])
})

it('saves also while the record is read anew, and then shows what was saved', async () => {
  let stored = { title: '', sort: 1 }
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, startOver, save, changed } = useRecord(async () => ({ item: { ...stored } }), write)
  await load()
  record.value.title = '一'
  const saving = save()
  await Promise.all([startOver(), saving])
  await vi.waitFor(() => expect([record.value, changed.value]).toEqual([{ title: '一', sort: 1 }, false]))
  expect(write).toHaveBeenCalledExactlyOnceWith({ title: '一', sort: 1 })
})

it('a choice that was cleared is sent as empty, one that was never made not at all', async () => {
  interface Config {
    level?: number
    area?: number
    title: string
  }
  const write = vi.fn().mockResolvedValue(undefined)
  const read = async () => ({ item: { level: 2, title: '' } as Config })
  const { record, load, save } = useRecord<Config>(read, write)
  await load()
  Object.assign(record.value, { level: undefined, area: undefined })
  await save()
  expect(JSON.stringify(write.mock.lastCall![0])).toBe('{"level":null,"title":""}')
})

it('a save whose answer was lost counts where it is found stored', async () => {
  let stored = { title: '一', sort: 1, prizes: [{ id: 1, name: 'a' }] }
  let lastId = 1
  const giveIds = (record: typeof stored) => record.prizes.map((prize) => ({ ...prize, id: prize.id || ++lastId }))
  const write = vi.fn(async (record: typeof stored) => void (stored = { ...record, prizes: giveIds(record) }))
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write)
  await load()
  record.value.title = '二'
  record.value.prizes.push({ id: 0, name: 'b' })
  write.mockImplementationOnce(async (sent) => {
    stored = { ...sent, prizes: giveIds(sent) }
    throw new LostAnswer('')
  })
  expect(await save()).toBe(false)
  stored.sort = 2
  stored.prizes.unshift({ id: 3, name: 'of another window' })
  record.value.title = '一'
  record.value.prizes[1]!.name = 'c'
  // This one never arrives.
  write.mockRejectedValueOnce(new LostAnswer(''))
  expect([await save(), await save()]).toEqual([false, true])
  const prizes = [
    { id: 3, name: 'of another window' },
    { id: 1, name: 'a' },
    { id: 2, name: 'c' },
  ]
  expect(stored).toEqual({ title: '一', sort: 2, prizes })
})

it('a new record whose answer was lost is added again only after a question', async () => {
  const write = vi.fn(async () => {}).mockRejectedValueOnce(new LostAnswer(''))
  const rider = useNewRecord(() => ({ mobile: '', password: '' }), write)
  await vi.waitFor(() => expect(rider.ready.value).toBe(true))
  Object.assign(rider.record.value, { mobile: '13800000001', password: 'secret' })
  expect([await rider.save(), await rider.save()]).toEqual([false, false])
  expect([write.mock.calls.length, vi.mocked(confirmBox).mock.calls.length]).toEqual([1, 1])
  // Correcting it makes it no other rider.
  rider.record.value.mobile = '13800000002'
  expect([await rider.save(), write.mock.calls.length]).toEqual([false, 1])
  vi.mocked(confirmBox).mockResolvedValueOnce(true)
  expect([await rider.save(), write.mock.calls.length]).toEqual([true, 2])
})

it('another person typed into the form of a lost answer is added without a question', async () => {
  const write = vi.fn(async () => {}).mockRejectedValueOnce(new LostAnswer(''))
  const rider = useNewRecord(() => ({ mobile: '', name: '', types: 1 }), write)
  await vi.waitFor(() => expect(rider.ready.value).toBe(true))
  Object.assign(rider.record.value, { mobile: '13800000003', name: '林小禾' })
  expect(await rider.save()).toBe(false)
  vi.mocked(confirmBox).mockClear()
  Object.assign(rider.record.value, { mobile: '13800000004' })
  expect(await rider.save()).toBe(false)
  Object.assign(rider.record.value, { name: '周大山' })
  expect([await rider.save(), write.mock.calls.length]).toEqual([true, 2])
  expect(confirmBox).toHaveBeenCalledOnce()
})

it('whoever was asked before a repetition, and looked first, is asked again', async () => {
  const write = vi.fn(async () => {}).mockRejectedValueOnce(new LostAnswer(''))
  // As in a drawer, a new row begins with what its list gives it.
  const { record, load, save } = useRecord(async () => ({ item: { title: '', shop: 7 } }), write, {
    acts: () => '开店',
  })
  await load()
  record.value.title = '川味'
  expect(await save()).toBe(false)
  vi.mocked(confirmBox).mockClear()
  record.value.title = '川味小馆'
  expect([await save(), await save(), write.mock.calls.length]).toEqual([false, false, 1])
  expect(confirmBox).toHaveBeenCalledTimes(2)
})

it('a save whose answer was lost takes back nothing that another window had saved before it', async () => {
  let stored = { title: '一', sort: 1, prizes: [{ id: 1 }] }
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write)
  await load()
  stored = { ...stored, sort: 2, prizes: [{ id: 1 }, { id: 2 }] }
  record.value.title = '二'
  write.mockImplementationOnce(async (sent) => {
    stored = sent
    throw new LostAnswer('')
  })
  expect(await save()).toBe(false)
  record.value.title = '三'
  expect(await save()).toBe(true)
  expect(stored).toEqual({ title: '三', sort: 2, prizes: [{ id: 1 }, { id: 2 }] })
})

it("takes its own rich text for nobody else's, though it was stored in another form", async () => {
  let stored = { text: '<p>旧</p>' }
  const write = async ({ text }: typeof stored) => {
    stored = { text: text.replaceAll('div', 'section') }
    // Meanwhile somebody types on.
    record.value.text = '<div><p>更新</p></div>'
  }
  const { record, load, save } = useRecord(async () => ({ item: { ...stored } }), write)
  await load()
  vi.mocked(confirmBox).mockClear()
  record.value.text = '<div><p>新</p></div>'
  expect([await save(), await save(), vi.mocked(confirmBox).mock.calls.length]).toEqual([true, true, 0])
  expect(stored.text).toContain('更新')
})

it("replaces another person's layout of the same words only after a question", async () => {
  let stored = { text: '<p>菜单 价格</p>' }
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, save } = useRecord(async () => ({ item: { ...stored } }), write)
  await load()
  vi.mocked(confirmBox).mockClear()
  for (const layout of ['<h1>菜单</h1><p>价格</p>', '<ul><li>菜单</li><li>价格</li></ul>']) {
    record.value.text = '<p>菜单 价格 电话</p>'
    stored = { text: layout }
    expect([await save(), stored.text]).toEqual([false, layout])
    vi.mocked(confirmBox).mockResolvedValueOnce(true)
    expect([await save(), stored.text]).toEqual([true, '<p>菜单 价格 电话</p>'])
    record.value.text = stored.text = '<p>菜单 价格</p>'
    await load()
  }
  expect(confirmBox).toHaveBeenCalledTimes(4)
})

it.each(['record', 'shop'])('a save is given up when another %s is chosen while it reads', async (what) => {
  const chosen = ref({ record: 1, shop: 1 })
  requestHooks.contextHeaders = () => ({ 'Merchant-ID': String(chosen.value.shop) })
  const answers: (() => void)[] = []
  const read = () => new Promise<object>((give) => answers.push(() => give({ item: { title: '' } })))
  const write = vi.fn()
  const state = useRecord(read, write, { of: () => chosen.value.record })
  answers[0]!()
  await vi.waitFor(() => expect(state.ready.value).toBe(true))
  const saving = state.save()
  chosen.value = { ...chosen.value, [what]: 2 }
  answers[1]!()
  expect(await saving).toBe(false)
  expect(write).not.toHaveBeenCalled()
})

it('sends a changed layout again whose first save never arrived', async () => {
  let stored = { text: '<p>菜单</p>' }
  const write = vi.fn(async (record: typeof stored) => void (stored = record))
  const { record, load, save } = useRecord(async () => ({ item: { ...stored } }), write)
  await load()
  record.value.text = '<p><strong>菜单</strong></p>'
  write.mockRejectedValueOnce(new LostAnswer(''))
  expect(await save()).toBe(false)
  await load()
  expect([await save(), stored.text]).toEqual([true, '<p><strong>菜单</strong></p>'])
})

it('replaces a rich text that was changed elsewhere too only after a question, and keeps what is saved during that', async () => {
  let stored = { title: '', form: { sort: 1, text: '<p>旧</p>' } }
  const write = vi.fn(async (record: typeof stored) => void (stored = structuredClone(record)))
  const { record, load, save } = useRecord(async () => ({ item: structuredClone(stored) }), write)
  await load()
  vi.mocked(confirmBox).mockClear()
  stored.form.text = '<p>别人</p>'
  record.value.title = '我'
  expect([await save(), record.value.form.text]).toEqual([true, '<p>别人</p>'])
  record.value.form.text = '<p>我</p>'
  expect([await save(), vi.mocked(confirmBox).mock.calls.length]).toEqual([true, 0])

  record.value.form.text = '<p>我又写</p>'
  stored.form.text = '<p>别人又写</p>'
  // Its screen is shown again.
  await load()
  for (const asked of [1, 2]) {
    expect([await save(), vi.mocked(confirmBox).mock.calls.length]).toEqual([false, asked])
    expect([record.value.form.text, stored.form.text]).toEqual(['<p>我又写</p>', '<p>别人又写</p>'])
  }
  vi.mocked(confirmBox).mockImplementationOnce(async () => !!(stored.form.sort = 5))
  expect([await save(), stored]).toEqual([true, { title: '我', form: { sort: 5, text: '<p>我又写</p>' } }])
  record.value.form.text = '<p>我还写</p>'
  expect([await save(), vi.mocked(confirmBox).mock.calls.length]).toEqual([true, 3])
})
