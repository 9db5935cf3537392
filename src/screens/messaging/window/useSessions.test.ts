// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { fetchImConversationListBySorted } from '@/api/ImApi'
import { RequestError, responseCodes } from '@/core/request'
import { forgetUnsent, unsentKeeper, unsentMsgsOf } from './pageMemory'
import { useSessions } from './useSessions'

vi.mock('@/api/ImApi')
let scope = effectScope()
// Stopping the scope ends the watcher in `useSessions`; left running, it could answer a failure
// recorded by a later test with a reading of its own.
afterEach(() => scope.stop())

/**
 * The owner is 1:0:0, so a message sent by a `4:0:` id is news and counts as unread.
 */
const chat = (customer: number, seq = 1, unread_count = 0) =>
  ({ conversation_id: `si_1:0:0_4:0:${customer}`, owner_user_id: '1:0:0', msg_info: { seq }, unread_count }) as never

/** The list of a user who has one chat open; the test answers each reading. */
async function openList(...rows: never[]) {
  const open = { id: '' }
  const isOpen = (id: string) => id === open.id
  // The nth reading puts its answer at index n - 1, so a test decides when each one ends and what
  // it brings.
  const answers: ((rows: never[]) => Promise<void>)[] = []
  vi.mocked(fetchImConversationListBySorted).mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push(async (conversation_elems) => {
          resolve({ conversation_elems } as never)
          // The timer lets the promise callbacks of the reading run first, so the list has changed
          // before the test looks at it.
          await new Promise((done) => setTimeout(done))
        })
      }),
  )
  scope = effectScope()
  // One check stands for both active and in view, so an open chat keeps its row and also has its
  // unread count cleared.
  const sessions = scope.run(() => useSessions(isOpen, isOpen, () => true))!
  void sessions.fetchSessionList()
  await answers[0]!(rows)
  const listed = () =>
    sessions.sessionList.value.map((row) => `${row.conversation_id.split(':').at(-1)} ${row.unread_count}`)
  const say = (customer: number, by: string, seq: number) =>
    sessions.updateSessionItem(`si_1:0:0_4:0:${customer}`, { send_id: by, seq, client_msg_id: String(seq) } as never)
  return { open, answers, sessions, listed, say }
}

it('a talk that has no row is looked for once for each of its people', async () => {
  const { answers, say } = await openList(chat(1))
  for (const seq of [1, 2, 3, 4]) {
    say(2, seq % 2 ? '4:0:2' : '3:0:1', seq)
    await answers.at(-1)!([chat(1)])
  }
  // The opening reading and one for each writer: messages 1 and 2 ask, while 3 and 4 find their
  // writer noted already.
  expect(answers).toHaveLength(3)
})

it('a list that may not be read is not asked for by each piece of a reply', async () => {
  const { say } = await openList()
  vi.mocked(fetchImConversationListBySorted)
    .mockClear()
    .mockRejectedValue(new RequestError('', responseCodes.forbidden))
  for (const seq of [1, 2, 3]) {
    say(2, '4:0:2', seq)
    await new Promise((done) => setTimeout(done))
  }
  // The writer is noted before the reading starts, so its failure doesn't make messages 2 and 3
  // ask again.
  expect(fetchImConversationListBySorted).toHaveBeenCalledOnce()
})

it('what comes while the list is read is neither lost nor counted as read', async () => {
  const { answers, sessions, listed, say } = await openList(chat(1, 5, 1))
  say(2, '4:0:2', 1)
  // This clears up to `seq` 5, a number fixed at the call. Played again on an answer with `seq` 6
  // and 2 unread, it leaves 1; message 6 then adds nothing, being no newer than the row.
  sessions.clearSessionUnread('si_1:0:0_4:0:1')
  say(1, '4:0:1', 6)
  say(3, '4:0:3', 1)
  expect(listed()).toEqual(['1 1'])
  await answers[1]!([chat(1, 6, 2), chat(2, 1, 1)])
  expect(listed()).toEqual(['1 1', '2 1'])
  // The lookup for chat 3 had to wait for the running reading, and starts this third one when it
  // is played again.
  await answers[2]!([chat(1, 6, 1), chat(2, 1, 1), chat(3, 1, 1)])
  expect(listed()).toEqual(['1 1', '2 1', '3 1'])
})

it('a hidden chat is listed while it is open, and when a message has failed in it', async () => {
  const { open, answers, sessions, listed } = await openList(chat(1), chat(2))
  open.id = 'si_1:0:0_4:0:2'
  void sessions.fetchSessionList()
  await answers[1]!([chat(1)])
  expect(listed()).toEqual(['1 0', '2 0'])
  const failed = { client_msg_id: 'a', error: '没有响应' } as never
  unsentKeeper('si_1:0:0_4:0:3', chat(3, 1, 4))(failed)
  // The watcher runs only with the next tick, so the third reading doesn't exist before it.
  await nextTick()
  await answers[2]!([chat(1)])
  // The failed chat comes in at the top with its 4 unread set to 0, and the open one goes back to
  // index 1.
  expect(listed()).toEqual(['3 0', '1 0', '2 0'])
  forgetUnsent(failed)
})

it('a message that the list names has arrived, and stays in its chat', async () => {
  const { answers, sessions } = await openList(chat(1))
  unsentKeeper('si_1:0:0_4:0:1', chat(1))({ client_msg_id: 'b', loading: true } as never)
  void sessions.fetchSessionList()
  await answers[1]!([{ conversation_id: 'si_1:0:0_4:0:1', msg_info: { client_msg_id: 'b' } } as never])
  expect(unsentMsgsOf('si_1:0:0_4:0:1')).toMatchObject([{ client_msg_id: 'b', loading: false }])
})
