import { runPageAction } from '@/components/chat/pageActions'
import type { ImMessage } from '@/api/ImApi'
import { connectionCount } from '@/core/connection'
import { store } from '@/store'
import { logEvent } from '../tools/log'
import { isAIControlFrame, msgText, readMsg, type ChatMsg } from '../conversation/messages'

const articleActions = new Map([
  ['article_set_fields', 'article.set_fields'],
  ['article_draft_start', 'article.stream_draft_start'],
  ['article_draft_delta', 'article.stream_draft_delta'],
  ['article_draft_done', 'article.stream_draft_done'],
])

// One queue for the page: two windows may show the conversation, and the draft must be written once.
let aiArticleDraftQueue: Promise<unknown> = Promise.resolve()
const queued = new WeakSet<object>()

let startedUnder = 0
/** Pieces are lost while another chat is shown, the panel is closed or the connection dropped: the text has a gap then. */
function followsLostOne(entry: object) {
  if (startedUnder !== connectionCount.value) return true
  const list = Object.values(store.state.im.getMsgList).find((one: object[]) => one.includes(entry)) ?? []
  const isPiece = (one: ImMessage) => !!readMsg(one).content?.type?.startsWith('article_draft_')
  const earlier = list
    .slice(0, (list as object[]).indexOf(entry))
    .reverse()
    .find(isPiece)
  return !!earlier && !queued.has(earlier)
}

/** Hands an article frame to the open screen, after those before it. `entry` is the frame as the store holds it. */
export function handleAIArticleDraftFrame(frame: ChatMsg, entry: object = frame) {
  const type = frame.content?.type ?? ''
  const action = isAIControlFrame(frame) && articleActions.get(type)
  if (!action) return false
  if (queued.has(entry)) return true
  if (type === 'article_draft_start') startedUnder = connectionCount.value
  else if (type !== 'article_set_fields' && followsLostOne(entry)) {
    logEvent('article_draft_frame_failed', { type, error: 'an earlier piece is missing' }, 'warn')
    return true
  }
  queued.add(entry)
  const payload = { ...frame.content?.payload, ...(type === 'article_draft_delta' && { content: msgText(frame) }) }
  aiArticleDraftQueue = aiArticleDraftQueue
    .then(() => runPageAction(action, payload))
    .catch((error: unknown) => {
      // What follows a piece that wasn't written isn't written either.
      queued.delete(entry)
      logEvent('article_draft_frame_failed', { type, error }, 'warn')
    })
  return true
}
