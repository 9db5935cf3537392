import {
  getStreamMsgId,
  isAIControlFrame,
  isAIFrame,
  isAIInterrupt,
  isAIVisibleControlFrame,
  isSameMsg,
  isStoredReply,
  isStreamFrame,
  isStreaming,
  isUnsettled,
  msgText,
  type ChatMsg,
} from './messages'

export type MsgList = readonly ChatMsg[]

/** Searches from the end, where the streaming reply is: a frame costs little also in a long conversation. */
export function lastIndexOf(list: MsgList, fits: (msg: ChatMsg) => boolean) {
  let index = list.length - 1
  while (index >= 0 && !fits(list[index]!)) index--
  return index
}

export function replaceAt<Item>(list: readonly Item[], index: number, item: Item) {
  const copy = list.slice()
  copy[index] = item
  return copy
}

export const removeAIThinkingMsg = (list: MsgList): MsgList =>
  list.some((msg) => msg.ai_thinking_placeholder) ? list.filter((msg) => !msg.ai_thinking_placeholder) : list

/** Nothing in the list waits for more text afterwards. */
export const endStreams = (list: MsgList): MsgList =>
  list.some(isStreaming)
    ? removeAIThinkingMsg(list).map((msg) => (isStreaming(msg) ? { ...msg, stream_done: true } : msg))
    : list

/** A request stands where the text of the streaming reply stood when it came; before any text, at the start. */
function withAIClientToolInsertOffset(list: MsgList, request: ChatMsg): ChatMsg {
  const last = list[lastIndexOf(list, (msg) => !isAIControlFrame(msg))]
  const isReply = last && (isStreamFrame(last) || isStoredReply(last))
  return { ...request, ai_content_offset: isReply ? msgText(last).length : 0 }
}

function appendControlFrame(list: MsgList, frame: ChatMsg): MsgList {
  if (isAIInterrupt(frame)) return endStreams(list)
  if (!isAIVisibleControlFrame(frame)) return removeAIThinkingMsg(list)
  const id = getStreamMsgId(frame)
  if (id && list.some((msg) => isAIControlFrame(msg) && getStreamMsgId(msg) === id)) return list
  return [...list, { ...withAIClientToolInsertOffset(list, frame), stream_done: true }]
}

function mergeFrame(reply: ChatMsg, frame: ChatMsg): ChatMsg {
  // A piece that comes after the stored form is already part of it.
  if (!isStreamFrame(reply)) return reply
  const text = frame.stream_done ? msgText(reply) : msgText(reply) + msgText(frame)
  return {
    ...reply,
    ...frame,
    content: { ...reply.content, ...frame.content, content: text },
    render_content: reply.render_content || text,
  }
}

function appendNew(list: MsgList, msg: ChatMsg): MsgList {
  if (msg.stream_done) return removeAIThinkingMsg(list)
  const entry = isStreamFrame(msg) ? { ...msg, render_content: msgText(msg) } : msg
  const bubble = list.findIndex((listed) => listed.ai_thinking_placeholder)
  return bubble < 0
    ? [...list, entry]
    : replaceAt(list, bubble, { ...list[bubble], ...entry, ai_thinking_placeholder: false })
}

/** The list with one more message or frame in it. The given list is never changed. An open request waits for the user. */
export function appendMsgToList(
  list: MsgList,
  msg: ChatMsg,
  isOpenRequest: (request: ChatMsg) => boolean = () => false,
): MsgList {
  if (isAIControlFrame(msg)) return appendControlFrame(list, msg)
  if (isStoredReply(msg)) {
    if (list.some((listed) => isStoredReply(listed) && isSameMsg(listed, msg))) return list
    list = list.filter((listed) => !isAIVisibleControlFrame(listed) || isOpenRequest(listed))
  }
  const index = lastIndexOf(list, (listed) => !isAIControlFrame(listed) && isSameMsg(listed, msg))
  const listed = list[index]
  if (!listed) return appendNew(list, msg)
  if (isStreamFrame(msg)) return replaceAt(list, index, mergeFrame(listed, msg))
  // The stored form of a reply, or the echo of an own message: only that one has a `seq`.
  return isStreamFrame(listed) || (msg.seq && !listed.seq) ? placeStored(list, index, msg) : list
}

/** It stands where it was sent, but after those that the back end had before it. */
function placeStored(list: MsgList, index: number, msg: ChatMsg): MsgList {
  const before = lastIndexOf(list, ({ seq }) => !!seq && seq < (msg.seq ?? 0))
  if (before < index) return replaceAt(list, index, msg)
  return [...list.slice(0, index), ...list.slice(index + 1, before + 1), msg, ...list.slice(before + 1)]
}

/** The list with what was sent as it stands now. What failed and is `unsent` no longer was taken back, or comes as stored. */
export function withUnsent(list: MsgList, unsent: MsgList): MsgList {
  const now = (msg: ChatMsg) => (msg.seq ? undefined : unsent.find((one) => isSameMsg(one, msg)))
  const missing = unsent.filter((msg) => isUnsettled(msg) && !list.some((listed) => isSameMsg(listed, msg)))
  const listed = list.flatMap((msg) => now(msg) ?? (isUnsettled(msg) ? [] : msg))
  return [...listed, ...missing]
}

/** Puts a history page before the list. Of a message in both, a live frame is kept, and otherwise the stored one. */
export function prependPage(list: MsgList, page: MsgList): MsgList {
  const older = endStreams(page.reduce<MsgList>((before, msg) => appendMsgToList(before, msg), [])).filter(
    (msg) => !isAIFrame(msg) || !list.some((listed) => isSameMsg(listed, msg)),
  )
  return [...older, ...list.filter((listed) => !older.some((msg) => isSameMsg(listed, msg)))]
}

/**
 * Puts the newest page into a list that may lack messages at its end. Where the page doesn't reach back to the list,
 * only what it can't have stays: newer messages, and those that weren't stored.
 */
export function mergeNewestPage(list: MsgList, page: MsgList): MsgList {
  const start = list.findIndex((listed) => !!page[0] && isSameMsg(listed, page[0]))
  if (start >= 0) return [...list.slice(0, start), ...prependPage(list.slice(start), page)]
  const newest = page.at(-1)?.seq ?? 0
  return prependPage(
    list.filter(({ seq }) => !seq || seq > newest),
    page,
  )
}
