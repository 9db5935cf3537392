import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import type { MessageOptions } from '@/components/chat/messageOptions'
import { isBegunHere } from '@/components/chat/ownParty'
import { notifyError } from '@/core/notice'
import { store } from '@/store'
import { describe } from '../tools/log'
import { isStreamFrame, msgText, type ChatMsg } from '../conversation/messages'
import { endStreams, lastIndexOf, removeAIThinkingMsg, replaceAt, type MsgList } from '../conversation/msgLists'
import type { ChatCache } from '../conversation/useChatCache'
import type { Conversation } from '../conversation/useConversation'
import { buildDisplayList, emptyBubble } from './replyLayout'
import * as tasks from './tasks'
import { useAIModel } from './useAIModel'

export type Assistant = ReturnType<typeof useAssistant>

const markdownInterval = 100

interface Parts {
  conversation: Conversation
  cache: ChatCache
  options: Readonly<Ref<MessageOptions>>
  /** The user has the window before him, and not another screen. */
  isOpen: Readonly<Ref<boolean>>
  onStop: () => void
}

/** The text gathered so far becomes the one that is drawn. */
function drawGathered(list: MsgList) {
  const index = lastIndexOf(list, isStreamFrame)
  const reply = list[index]
  return reply && reply.render_content !== msgText(reply)
    ? replaceAt(list, index, { ...reply, render_content: msgText(reply) })
    : list
}

/** What a chat window shows of the assistant's work, and how its user answers. */
export function useAssistant({ conversation, cache, options, isOpen, onStop }: Parts) {
  const { activeConversationId, isActive, isOwnAIConversation } = conversation
  const model = useAIModel(options)

  const isProcessing = computed(() => tasks.isWorking(activeConversationId.value))
  const aiThinkingElapsedSeconds = ref(0)
  watch(
    () => isProcessing.value && tasks.taskOf(activeConversationId.value)!.startedAt,
    (startedAt, _, onCleanup) => {
      if (!startedAt) return
      const tell = () => (aiThinkingElapsedSeconds.value = Math.round((Date.now() - startedAt) / 1000))
      tell()
      const ticker = setInterval(tell, 1000)
      onCleanup(() => clearInterval(ticker))
    },
    { immediate: true },
  )
  // Whatever ended the work, nothing in the list waits for more text. Its last pieces may be listed a moment later.
  watch([cache.msgList, isProcessing], () => {
    if (!isProcessing.value) cache.update(activeConversationId.value, endStreams)
  })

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
    tasks.ask(id, text, msgId, options.value.editorAI?.contextId)
    return model.promptFields()
  }

  /** The prompt was acknowledged. A reply may have been quicker than that, and then nothing is waited for. */
  function awaitReply(id: string, sent: ChatMsg) {
    if (tasks.taskOf(id)?.state !== 'asked') return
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
  }

  let drawing: ReturnType<typeof setTimeout> | undefined
  /** A streaming reply was listed. Drawing Markdown takes a while, so a burst of pieces is drawn once. */
  function drawSoon() {
    drawing ??= setTimeout(() => {
      drawing = undefined
      cache.updateAll(drawGathered)
    }, markdownInterval)
  }

  /** The window now shows this conversation, or none. */
  function enter(id: string) {
    if (conversation.isAIConversation.value) model.loadAIModelList()
    // A notice may show another shop's conversation. The present one's stays the last.
    if (isOwnAIConversation.value && isBegunHere(id)) void store.dispatch('im/setAIConversationId', id)
  }
  const shown = computed(() => (isOpen.value && !options.value.conversationUserId ? activeConversationId.value : ''))
  const leave = tasks.showConversation(shown, useRouter())

  function handleStopMessage() {
    const id = activeConversationId.value
    if (conversation.isAIConversation.value) {
      tasks.stop(id)
      store.$ws
        .msgHandler({ conversation_id: id }, 3005)
        .catch((error: unknown) => notifyError(describe(error) || '停止失败'))
    }
    onStop()
  }

  const pendingAIApprovalMsg = computed(() =>
    isOwnAIConversation.value ? tasks.waitingRequest(activeConversationId.value) : undefined,
  )
  function answerApproval(isAllowed: boolean) {
    if (pendingAIApprovalMsg.value) tasks.answer(pendingAIApprovalMsg.value, isAllowed)
  }

  onScopeDispose(() => {
    clearTimeout(drawing)
    leave()
  })

  return {
    model,
    isProcessing,
    aiThinkingElapsedSeconds,
    /** A host that knows of work before the first frame can ask for the button. */
    showComposerStopButton: computed(() => isProcessing.value || options.value.showStopButton),
    displayMsgList: computed(() =>
      buildDisplayList(
        (cache.shown.value?.msgList ?? []).map(tasks.withControlStatus),
        tasks.isAwaitingApproval,
        partner(),
      ),
    ),
    pendingAIApprovalMsg,
    answerApproval,
    beginPrompt,
    awaitReply,
    drawSoon,
    enter,
    /** The user is in this window now. */
    attend: () => tasks.enterWindow(shown),
    handleStopMessage,
  }
}
