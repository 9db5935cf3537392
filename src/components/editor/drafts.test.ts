// @vitest-environment happy-dom
import type { Editor } from 'tinymce'
import { createApp } from 'vue'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { choiceBox } from '@/core/confirm'
import { notifyWarning } from '@/core/notice'
import { store } from '@/store'
import { findDraft, knownDraft, ownDraftKey, removeDraft, setDraftAside, storeDraft } from './drafts'
import { useDrafts } from './useDrafts'

vi.mock('@/core/notice')
vi.mock('@/core/confirm', () => ({ choiceBox: vi.fn() }))
afterEach(() => {
  vi.restoreAllMocks()
})

const draft = { fields: { content: 'text' }, time: Date.now() }

it('a browser that forbids the storage keeps drafts for the page, and says so once', async () => {
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('denied', 'SecurityError')
  })
  for (const time of [1, draft.time]) storeDraft('article-1', { ...draft, time })
  expect(await findDraft('article-1')).toEqual(draft)
  expect(notifyWarning).toHaveBeenCalledOnce()
  removeDraft('article-1')
  expect(await findDraft('article-1')).toBeUndefined()
})

it('a draft belongs to the account that wrote it', async () => {
  const readAs = (id: number) => {
    store.state.admin.id = id
    return findDraft(ownDraftKey('article-1'))
  }
  await readAs(1)
  storeDraft(ownDraftKey('article-1'), draft)
  expect([await readAs(2), await readAs(1)]).toEqual([undefined, draft])
})

it('whoever finds a text that was still growing when its page went is told that it is incomplete', async () => {
  storeDraft('article-2', { ...draft, text: 'growing' })
  expect(knownDraft('article-2')?.text).toBe('growing')
  setDraftAside('article-2')
  expect((await findDraft('article-2'))?.text).toBe('cut')
})

describe('windows', () => {
  /** Of all windows: the last page of one has none left. */
  const listeners: (() => void)[] = []
  const leave = () => listeners.splice(0).forEach((listener) => listener())
  /** As the browser's on a busy computer: a lock is held until its window is gone, and whoever waits for one gives up. */
  function openWindows(hasLocks = true) {
    const held = new Set<string>()
    const request = vi.fn(async (name: string, { ifAvailable }: LockOptions, run?: (lock: unknown) => unknown) => {
      if (!run) return held.add(name)
      if (!ifAvailable) throw new DOMException('The lock was not given up in time.', 'TimeoutError')
      return run(held.has(name) ? null : { name })
    })
    vi.stubGlobal('navigator', { locks: hasLocks ? { request } : undefined })
    const channels: BroadcastChannel[] = []
    class Channel extends BroadcastChannel {
      constructor(name: string) {
        super(name)
        channels.push(this)
      }
    }
    vi.stubGlobal('BroadcastChannel', Channel)
    vi.stubGlobal('addEventListener', (_: string, listener: () => void) => listeners.push(listener))
    return {
      request,
      async open() {
        vi.resetModules()
        const known = new Set(held)
        const drafts = await import('./drafts')
        const own = [...held].filter((name) => !known.has(name))
        const ownChannels = channels.splice(0)
        return {
          ...drafts,
          close() {
            own.forEach((name) => held.delete(name))
            ownChannels.forEach((channel) => channel.close())
          },
        }
      },
    }
  }
  const text = (content: string, time = Date.now()) => ({ fields: { content }, time })
  beforeEach(() => {
    localStorage.clear()
    listeners.length = 0
  })
  afterEach(() => vi.unstubAllGlobals())

  const ways = [
    ['over https', true],
    ['over http, without locks', false],
  ] as const
  it.each(ways)('%s each has its own draft, and finds it again with what stood there before', async (_, hasLocks) => {
    const windows = openWindows(hasLocks)
    const [one, other] = [await windows.open(), await windows.open()]
    one.storeDraft('article-1', text('typed'))
    expect(await other.findDraft('article-1')).toBeUndefined()
    other.storeDraft('article-1', text('elsewhere'))
    one.addStep('article-1', [text('by the assistant')])
    one.close()
    const reloaded = await windows.open()
    expect((await reloaded.findDraft('article-1'))?.fields.content).toBe('by the assistant')
    expect(reloaded.formerDraft('article-1')?.fields.content).toBe('typed')
    reloaded.removeDraft('article-1')
    expect(await reloaded.findDraft('article-1')).toBeUndefined()
    expect(other.knownDraft('article-1')?.fields.content).toBe('elsewhere')
    other.close()
    expect((await reloaded.findDraft('article-1'))?.fields.content).toBe('elsewhere')
  })

  it.each(ways)('%s a window still has its text, however often it was loaded anew', async (_, hasLocks) => {
    const windows = openWindows(hasLocks)
    let reloaded = await windows.open()
    reloaded.storeDraft('article-1', text('typed'))
    for (const _time of ['once', 'twice']) {
      leave()
      reloaded.close()
      reloaded = await windows.open()
    }
    const other = await windows.open()
    expect(await other.findDraft('article-1')).toBeUndefined()
    expect((await reloaded.findDraft('article-1'))?.fields.content).toBe('typed')
  })

  it('a text that has stood there for days is still there after a reload, though others clear up', async () => {
    const windows = openWindows()
    const [window, other] = [await windows.open(), await windows.open()]
    for (const content of ['typed', 'by the assistant']) window.addStep('article-1', [text(content, 1)])
    await other.findDraft('article-1')
    expect(localStorage).toHaveLength(0)
    listeners.length = 2
    leave()
    window.close()
    const reloaded = await windows.open()
    expect((await reloaded.findDraft('article-1'))?.fields.content).toBe('by the assistant')
    expect(reloaded.formerDraft('article-1')?.fields.content).toBe('typed')
  })

  it('several other windows take no longer to answer than one, and a closed one needs none of them', async () => {
    const windows = openWindows()
    for (const [at, content] of ['oldest', 'older'].entries())
      (await windows.open()).storeDraft('article-create-1', text(content, Date.now() - 10 + at))
    const asking = await windows.open()
    const stopWaiting: (() => void)[] = []
    const answer = windows.request.getMockImplementation()!
    windows.request.mockImplementation((name, options, run) =>
      !run || options.ifAvailable
        ? answer(name, options, run)
        : new Promise((_, reject) => stopWaiting.push(() => reject())),
    )
    const found = asking.findDraft('article-create-1')
    await vi.waitFor(() => expect(stopWaiting).toHaveLength(2))
    stopWaiting.forEach((stop) => stop())
    expect(await found).toBeUndefined()

    const closed = await windows.open()
    closed.storeDraft('article-create-1', text('newest'))
    closed.close()
    expect((await asking.findDraft('article-create-1'))?.fields.content).toBe('newest')
  })

  it('new documents of one folder stay apart, the last one comes first, and saving one leaves the others', async () => {
    const kind = 'article-create-1'
    const windows = openWindows()
    const window = await windows.open()
    const close = [0, 1, 2].map((at) => {
      const key = window.newDraftKey(kind)
      window.storeDraft(key, text(`${at}`, Date.now() + at))
      return window.holdDraftKey(() => key)
    })
    for (const one of close) one()
    const last = window.newDraftKey(kind)
    leave()
    window.close()
    const reloaded = await windows.open()
    expect(reloaded.newDraftKey(kind)).toBe(last)
    for (const expected of ['2', '1', '0', undefined]) {
      const key = reloaded.newDraftKey(kind)
      expect((await reloaded.findDraft(key))?.fields.content).toBe(expected)
      expect(reloaded.formerDraft(key)).toBeUndefined()
      reloaded.removeDraft(key)
    }
  })

  it('a new document is the same one until it is saved or given up, also after a reload', async () => {
    const windows = openWindows()
    const window = await windows.open()
    const key = window.newDraftKey('article-create-1')
    expect(window.newDraftKey('article-create-2')).not.toBe(key)
    window.storeDraft(key, text('typed'))
    window.removeDraft(key)
    leave()
    window.close()
    const reloaded = await windows.open()
    expect(reloaded.newDraftKey('article-create-1')).toBe(key)
    reloaded.endDraftKey(key)
    expect(reloaded.newDraftKey('article-create-1')).not.toBe(key)
  })

  it('a text that was left without a name of its own is found', async () => {
    const windows = openWindows()
    const window = await windows.open()
    window.storeDraft('article-create-1', text('typed'))
    leave()
    window.close()
    const reloaded = await windows.open()
    expect((await reloaded.findDraft(reloaded.newDraftKey('article-create-1')))?.fields.content).toBe('typed')
  })

  it('where the storage is full, the oldest texts give way to what is typed now', async () => {
    const windows = openWindows()
    const window = await windows.open()
    const room = 1000
    const put = Storage.prototype.setItem
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, name: string, value: string) {
      const others = Object.keys(this).filter((one) => one !== name)
      const used = others.reduce((sum, one) => sum + this.getItem(one)!.length, value.length)
      if (used > room) throw new DOMException('full', 'QuotaExceededError')
      put.call(this, name, value)
    })
    for (const [at, content] of ['a', 'b', 'c'].entries())
      window.addStep('article-1', [text(content.repeat(300), Date.now() - 100 + at)])
    window.storeDraft('article-1', text('typed'.repeat(50)))
    window.storeDraft('article-2', text('x'.repeat(2000)))
    window.close()
    const reloaded = await windows.open()
    expect((await reloaded.findDraft('article-1'))?.fields.content).toBe('typed'.repeat(50))
    expect(reloaded.formerDraft('article-1')?.fields.content).toBe('b'.repeat(300))
  })
})

it('a draft undoes what others have written since only after a question', async () => {
  let text = '<p>旧</p>'
  let drafts!: ReturnType<typeof useDrafts>
  const editor = { isDirty: () => true, setDirty() {}, undoManager: { reset() {} } } as unknown as Editor
  const setup = () => {
    drafts = useDrafts(
      () => editor,
      () => text,
      () => 'article-5',
      () => {},
    )
    return () => null
  }
  const app = createApp({ setup })
  app.mount(document.createElement('div'))
  const open = async (stored: string) => {
    text = stored
    drafts.begin()
    await findDraft('article-5')
    return drafts.restore((draft) => (text = draft))
  }
  drafts.begin()
  for (const [typed, kept] of [
    ['<p>我</p>', '<p>我</p>'],
    ['<p>旧</p>', undefined],
    ['<p>我的</p>', '<p>我的</p>'],
  ]) {
    text = typed!
    drafts.storeChanges()
    expect(knownDraft('article-5')?.fields.content).toBe(kept)
  }

  expect(await open('<p>旧</p>')).toBe('<p>我的</p>')
  for (const [answer, shown] of [
    ['close', '<p>别人的</p>'],
    ['confirm', '<p>我的</p>'],
  ] as const) {
    vi.mocked(choiceBox).mockResolvedValueOnce(answer)
    expect(await open('<p>别人的</p>')).toBeUndefined()
    await vi.waitFor(() => expect(text).toBe(shown))
  }
  expect(await open('<p>别人的</p>')).toBe('<p>我的</p>')

  vi.mocked(choiceBox).mockResolvedValueOnce('cancel')
  await open('<p>更新的</p>')
  await vi.waitFor(() => expect(knownDraft('article-5')).toBeUndefined())
  expect(await open('<p>更新的</p>')).toBeUndefined()
  expect(choiceBox).toHaveBeenCalledTimes(3)
  app.unmount()
})
