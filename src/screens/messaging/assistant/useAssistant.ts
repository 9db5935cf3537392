import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { normalizeConversationId } from '@/components/chat/chatIds'
import type { MessageOptions } from '@/components/chat/messageOptions'
import { takeShownDocument } from '@/components/chat/pageActions'
import { notifyError } from '@/core/notice'
import { store } from '@/store'
import { describe } from '../tools/log'
import { registerAIClientTools } from '../tools/registration'
import {
  getStreamMsgId,
  isAIClientToolMsg,
  isAIFrame,
  isAIInterrupt,
  isWholeAnswer,
  isStreamFrame,
  isStreaming,
  msgText,
  type ChatMsg,
} from '../conversation/messages'
import { endStreams, lastIndexOf, removeAIThinkingMsg, replaceMsg } from '../conversation/msgLists'
import type { ChatCache } from '../conversation/useChatCache'
import type { Conversation } from '../conversation/useConversation'
import { buildDisplayList, emptyBubble } from './replyLayout'
import * as requests from './requests'
import { useAIModel } from './useAIModel'

export type Assistant = ReturnType<typeof useAssistant>

const markdownInterval = 100
/** How long (ms) nothing may come after a dropped connection, until the reply counts as lost. */
const longestSilence = 30_000

interface Parts {
  conversation: Conversation
  cache: ChatCache
  options: Readonly<Ref<MessageOptions>>
  onStop: () => void
}

/** The assistant's side of a window: whether it works, its streaming text, its requests, and stopping it. */
export function useAssistant({ conversation, cache, options, onStop }: Parts) {
  const { activeConversationId, isActive, isOwnAIConversation } = conversation
  const router = useRouter()
  const model = useAIModel(options)

  /** In milliseconds; 0 while the assistant rests. */
  const aiThinkingStartedAt = ref(0)
  const aiThinkingElapsedSeconds = ref(0)
  const isProcessing = computed(() => aiThinkingStartedAt.value > 0)
  /** The conversations whose prompt is out, and whose reply hasn't begun. */
  const pendingReplies = new Set<string>()
  const streamMarkdownTimers = new Map<string, ReturnType<typeof setTimeout>>()
  /** The conversations in which something may have been lost, until the assistant is heard again. */
  const silences = new Map<string, ReturnType<typeof setTimeout>>()
  /** The conversations whose open request may have been withdrawn during a cut. */
  const doubtfulRequests = new Set<string>()
  let unregisterAIClientTools: (() => void) | undefined

  function startAIThinking() {
    aiThinkingStartedAt.value ||= Date.now()
  }
  function stopAIThinking() {
    aiThinkingStartedAt.value = 0
  }
  watch(aiThinkingStartedAt, (startedAt, _, onCleanup) => {
    aiThinkingElapsedSeconds.value = 0
    if (!startedAt) return
    const ticker = setInterval(
      () => (aiThinkingElapsedSeconds.value = Math.round((Date.now() - startedAt) / 1000)),
      1000,
    )
    onCleanup(() => clearInterval(ticker))
  })

  /** A reply has ended. While a request waits for the user, the assistant goes on. */
  function endReply(id: string) {
    if (isActive(id) && !requests.hasOpenRequest(id)) stopAIThinking()
  }

  function finishAIProcessing(id: string) {
    pendingReplies.delete(id)
    requests.cancelWaitingRequests(id)
    cache.update(id, endStreams)
    if (isActive(id)) stopAIThinking()
  }

  /** The sender's fields of a bubble that stands for the assistant. */
  function partner() {
    const { targetName, targetThumb } = conversation.activeConversationInfo.value
    const record = conversation.activeConversation.value
    return {
      ...(record && { send_id: record.user_id, recv_id: record.owner_user_id }),
      sender_names: targetName,
      sender_avatar: targetThumb,
    }
  }

  /** A prompt is about to go out. Gives the fields that go with its text. */
  function beginPrompt(id: string, text: string, msgId: string) {
    requests.clearAIProcessingStopped(id)
    requests.notePrompt(id, text, msgId, options.value.editorAI?.contextId)
    takeShownDocument()
    endSilence(id)
    pendingReplies.add(id)
    return model.promptFields()
  }

  /** The prompt was acknowledged. A reply may have been quicker than that, and then nothing is waited for. */
  function awaitReply(id: string, sent: ChatMsg) {
    if (!pendingReplies.delete(id)) return
    const { send_time, session_type, group_id } = sent
    const thinking: ChatMsg = {
      ...(isActive(id) && partner()),
      ...emptyBubble,
      client_msg_id: `${sent.client_msg_id}_ai_thinking`,
      send_id: sent.recv_id ?? '',
      recv_id: sent.send_id,
      send_time,
      session_type,
      group_id,
    }
    cache.update(id, (list) => [...removeAIThinkingMsg(list), thinking])
    if (isActive(id)) startAIThinking()
  }

  function dropPrompt(id: string) {
    pendingReplies.delete(id)
    cache.update(id, removeAIThinkingMsg)
    if (isActive(id)) stopAIThinking()
  }

  function scheduleStreamMarkdown(id: string, frame: ChatMsg) {
    const streamId = getStreamMsgId(frame)
    if (streamMarkdownTimers.has(streamId)) return
    const isReply = (msg: ChatMsg) => isStreamFrame(msg) && getStreamMsgId(msg) === streamId
    const refresh = () => {
      streamMarkdownTimers.delete(streamId)
      cache.update(id, (list) => replaceMsg(list, isReply, (reply) => ({ ...reply, render_content: msgText(reply) })))
    }
    streamMarkdownTimers.set(streamId, setTimeout(refresh, markdownInterval))
  }

  /** The assistant is at work, also where what it writes goes into a document and not into the list. */
  function noteWork(id: string) {
    endSilence(id)
    if (isActive(id)) startAIThinking()
  }

  const toolContext = () => ({
    router,
    conversationId: activeConversationId.value,
    editorContextId: requests.promptedSelection(activeConversationId.value) ?? options.value.editorAI?.contextId,
  })

  /** Follows a message that has just been listed. Tools run only for the shown conversation. */
  function follow(id: string, msg: ChatMsg) {
    if (!isAIFrame(msg) && !isWholeAnswer(msg)) return
    pendingReplies.delete(id)
    endSilence(id)
    if (isAIInterrupt(msg)) return finishAIProcessing(id)
    if (isStreaming(msg)) scheduleStreamMarkdown(id, msg)
    requests.noteRequest(id, msg)
    // It may have broken off a reply that was still streaming.
    if (isWholeAnswer(msg)) cache.update(id, endStreams)
    if (isWholeAnswer(msg) || (isStreamFrame(msg) && msg.stream_done)) return endReply(id)
    noteWork(id)
    if (isActive(id) && isAIClientToolMsg(msg) && isOwnAIConversation.value)
      void requests.executeAIClientTool(msg, toolContext())
  }

  const endSilence = (id: string) => clearTimeout(silences.get(normalizeConversationId(id)))
  function beginSilence(id: string) {
    endSilence(id)
    silences.set(
      normalizeConversationId(id),
      setTimeout(() => !requests.hasOpenRequest(id) && finishAIProcessing(id), longestSilence),
    )
  }

  /** The newest page was read. If it ends with a reply, that came while the connection was down. */
  function catchUp(id: string, wasCut: boolean) {
    const { msgList } = cache
    const last = msgList.value[lastIndexOf(msgList.value, (msg) => !isAIFrame(msg))]
    endSilence(id)
    if (wasCut && requests.hasOpenRequest(id)) doubtfulRequests.add(normalizeConversationId(id))
    if (!last || requests.hasOpenRequest(id)) return
    if (isWholeAnswer(last)) {
      // The prompt's acknowledgement may be lost, too, and nothing is waited for then.
      pendingReplies.delete(id)
      cache.update(id, endStreams)
      endReply(id)
    } else if (wasCut && (isProcessing.value || pendingReplies.has(id))) beginSilence(id)
  }

  /** The window now shows this conversation, or none. */
  function enter(id: string) {
    stopAIThinking()
    unregisterAIClientTools?.()
    unregisterAIClientTools = undefined
    if (conversation.isAIConversation.value) model.loadAIModelList()
    if (!isOwnAIConversation.value) return
    void store.dispatch('im/setAIConversationId', id)
    unregisterAIClientTools = registerAIClientTools(id)
    if (cache.msgList.value.some((msg) => isStreaming(msg) || requests.isAwaitingApproval(msg))) startAIThinking()
  }

  function handleStopMessage() {
    const id = activeConversationId.value
    if (conversation.isAIConversation.value) {
      requests.markAIProcessingStopped(id)
      store.$ws
        .msgHandler({ conversation_id: id }, 3005)
        .catch((error: unknown) => notifyError(describe(error) || '停止失败'))
    }
    finishAIProcessing(id)
    onStop()
  }

  /** The oldest request that waits for the user. */
  const pendingAIApprovalMsg = computed(() =>
    isOwnAIConversation.value
      ? cache.msgList.value.find((msg) => msg.ai_control_frame && requests.isAwaitingApproval(msg))
      : undefined,
  )

  async function answerApproval(approved: boolean) {
    const request = pendingAIApprovalMsg.value
    if (!request) return
    const id = activeConversationId.value
    if (doubtfulRequests.delete(normalizeConversationId(id))) beginSilence(id)
    if (!isAIClientToolMsg(request)) await requests.sendAIConfirm(request, activeConversationId.value, approved)
    else if (approved) await requests.executeAIClientTool(request, toolContext(), true)
    else await requests.denyAIClientTool(request, activeConversationId.value)
  }

  onScopeDispose(() => {
    streamMarkdownTimers.forEach((timer) => clearTimeout(timer))
    silences.forEach((timer) => clearTimeout(timer))
    unregisterAIClientTools?.()
  })

  return {
    model,
    isProcessing,
    aiThinkingElapsedSeconds,
    /** A host that knows of work before the first frame can ask for the button. */
    showComposerStopButton: computed(() => isProcessing.value || options.value.showStopButton),
    displayMsgList: computed(() =>
      buildDisplayList(cache.msgList.value.map(requests.withControlStatus), requests.isAwaitingApproval, partner()),
    ),
    pendingAIApprovalMsg,
    answerApproval,
    beginPrompt,
    awaitReply,
    dropPrompt,
    noteWork,
    follow,
    catchUp,
    enter,
    handleStopMessage,
  }
}
