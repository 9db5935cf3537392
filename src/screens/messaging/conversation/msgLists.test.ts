/*
 * Checks how a chat's message list grows and merges, and how its rows and times are shown. Small
 * factories build messages, the list functions run on them, and the results are mostly compared as
 * short outlines of ids and text. Lists are frozen on the way in many cases, so a function that
 * changed its input would throw.
 */
import { expect, it } from 'vitest'
import { buildDisplayList, emptyBubble, getAIContentParts } from '../assistant/replyLayout'
import { formatMsgTime, msgText, normalizeMsgContent, type ChatMsg, type MsgContent } from './messages'
import { appendMsgToList, mergeNewestPage, prependPage, withUnsent, type MsgList } from './msgLists'

/**
 * Passing through `normalizeMsgContent` gives the fixtures the marks that real messages carry:
 * '[DONE]' becomes an empty text with `stream_done`. There is no `seq`, so a test that depends on
 * stored order adds one.
 */
const msg = (client_msg_id: string, content_type: number, content: MsgContent) =>
  normalizeMsgContent({ client_msg_id, content_type, content, send_id: '0:0:1', send_time: 1, session_type: 1 })
const text = (id: string) => msg(id, 101, { content: id })
/**
 * Pieces and the stored form share the id 'reply', which is what lets them merge into one entry.
 */
const piece = (content: string) => msg('reply', 10601, { content })
const stored = (content: string) => msg('reply', 106, { content })
const tool = (id: string, name = 'Read') => msg(id, 10602, { type: 'client_tool_request', call_id: id, tool: name })
const interrupt = msg('stop', 10602, { type: 'interrupt' })
const thinking: ChatMsg = { ...text('thinking'), ...emptyBubble }

const outline = (list: MsgList) => list.map((one) => `${one.client_msg_id}:${msgText(one)}`)
/**
 * Each intermediate list is frozen, the start included. The freeze is shallow: it guards the
 * array, not the messages in it.
 */
const append = (start: MsgList, ...incoming: ChatMsg[]) =>
  incoming.reduce((list, one) => appendMsgToList(Object.freeze(list), one), start)

it.each<[string, MsgList, ChatMsg[], string[]]>([
  ['a message delivered twice', [], [text('a'), text('a')], ['a:a']],
  ['pieces in the place of the bubble', [thinking], [piece('你'), piece('好'), piece('[DONE]')], ['reply:你好']],
  ['an end before any text', [thinking], [msg('reply', 10601, { type: 'done', content: 'x' })], []],
  ['an interrupt', [text('a'), thinking], [interrupt], ['a:a']],
  ['a request delivered twice', [], [tool('t'), tool('t')], ['t:']],
  ['the stored reply and a late piece', [], [piece('草'), tool('t'), stored('定稿'), piece('稿')], ['reply:定稿']],
])('lists %s', (_, start, incoming, expected) => {
  expect(outline(append(start, ...incoming))).toEqual(expected)
})

it('a history page takes the place of what was also received live', () => {
  // The live list holds b, half a reply and c. The page brings a, b and the whole reply, so only c
  // is left over from the live list and follows the page.
  const live = append([], text('b'), piece('一半'), text('c'))
  expect(outline(prependPage(live, [text('a'), text('b'), stored('全部')]))).toEqual([
    'a:a',
    'b:b',
    'reply:全部',
    'c:c',
  ])
})

it('the echo of an own message brings its number, and an open request outlives the reply stored before it', () => {
  const sent = { ...text('a'), server_msg_id: 's', loading: true }
  // The whole object is compared, because the echo replaces the entry: `loading` and the local
  // `server_msg_id` must both be gone.
  expect(append([sent], { ...text('a'), seq: 7 })).toEqual([{ ...text('a'), seq: 7 }])
  // A customer's message was stored just before it, and another one after it.
  const crossed = append([sent], { ...text('before'), seq: 6 }, { ...text('after'), seq: 8 }, { ...text('a'), seq: 7 })
  // Before the echo the list is a, before (6), after (8). Number 7 belongs behind 6, so a moves
  // from index 0 to between the two.
  expect(outline(crossed)).toEqual(['before:before', 'a:a', 'after:after'])

  // Both requests follow the text, but only the one that `isOpen` accepts survives the stored
  // reply.
  const list = append([], piece('先确认'), tool('done'), tool('waits'))
  const isOpen = ({ client_msg_id }: ChatMsg) => client_msg_id === 'waits'
  expect(outline(appendMsgToList(list, stored('先确认。'), isOpen))).toEqual(['reply:先确认。', 'waits:'])
})

const numbered = (...seqs: number[]) => seqs.map((seq) => ({ ...text(`m${seq}`), seq }))
const unsent = { ...text('unsent'), error: 'offline' }
it.each<[string, MsgList, number[], string]>([
  ['what came meanwhile', [...numbered(1, 2), unsent, ...numbered(5)], [2, 3, 4], 'm1 m2 m3 m4 unsent m5'],
  ['too much for one page', [...numbered(1, 2), unsent], [30, 31], 'm30 m31 unsent'],
  ['nothing', numbered(1, 2, 3), [2, 3], 'm1 m2 m3'],
])('the newest page after a drop: %s', (_, list, page, expected) => {
  // In the first case the page starts at m2, which is listed, so m1 stays in front and the rest is
  // merged. In the second, m30 isn't listed: m1 and m2 are dropped rather than leave a silent gap,
  // and the unsent message stays.
  const merged = mergeNewestPage(Object.freeze(list), numbered(...page))
  expect(merged.map(({ client_msg_id }) => client_msg_id).join(' ')).toBe(expected)
})

it('what was sent is listed as it stands now; what was taken back is gone', () => {
  const [a, b, c] = [text('a'), text('b'), text('c')]
  const list = [{ ...a, loading: true }, { ...b, error: 'offline' }, ...numbered(3), { ...c, loading: true }]
  // Four fates: a is now refused and c has arrived, so both are updated in place; d is still
  // loading and is added at the end; e is settled and unlisted, so it is left out. The failed b is
  // absent here and disappears.
  const now = [{ ...a, error: 'refused' }, { ...c, server_msg_id: 's' }, { ...text('d'), loading: true }, text('e')]
  expect(withUnsent(list, now)).toEqual([now[0], ...numbered(3), now[1], now[2]])
})

it('tool lines stand where the text stood, like ones together, and waiting ones nowhere', () => {
  // Requests a, b and c come after two characters of text, and 'waits' after four. The two Read
  // requests share one line, whose key has the first id and the count 2.
  const frames = [piece('先读'), tool('a'), tool('b'), tool('c', 'LS'), piece('再说'), tool('waits'), piece('[DONE]')]
  const rows = buildDisplayList(append([thinking], ...frames), (request) => request.client_msg_id === 'waits')
  expect(rows.flatMap(getAIContentParts).map((part) => (part.type === 'tool' ? part.key : part.content))).toEqual([
    '先读',
    'tool-Read-a-2',
    'tool-LS-c',
    '再说',
  ])
})

it('requests without a reply get a bubble of their own, where they came', () => {
  const rows = buildDisplayList([text('a'), tool('t'), text('b')], () => false)
  expect(rows.map((row) => row.client_msg_id)).toEqual(['a', 't_ai_tool_bubble', 'b'])
  expect(getAIContentParts(thinking)).toEqual([{ type: 'content', content: '正在思考...' }])
})

it.each([
  [new Date(2024, 5, 1, 9, 5), '09:05'],
  [new Date(2024, 2, 7, 9, 5), '03-07 09:05'],
  [new Date(2023, 2, 7, 9, 5), '2023-03-07 09:05'],
  [new Date(0), ''],
])('tells %s as "%s"', (time, words) => {
  // Both dates are built in local time, so the result doesn't depend on the machine's time zone.
  // Months count from 0, which makes the fixed present 1 June 2024. The epoch gives 0 seconds,
  // which counts as no time.
  expect(formatMsgTime(time.getTime() / 1000, new Date(2024, 5, 1, 12))).toBe(words)
})
