/*
 * Turns a quick action on an editor's selection into a chat message for the assistant. One of two
 * lists is current, the main actions or the tones, and clicks and keys both end in
 * `sendEditorAIAction`, which either switches lists or sends. The selection is offered only in a
 * conversation with the assistant and until it is dismissed or used; a new `contextId` brings it
 * back.
 */
import { computed, ref, watch, type Ref } from 'vue'
import { ImContentType } from '@/api/codes/im'
import type { MessageOptions } from '@/components/chat/messageOptions'
import type { Conversation } from '../conversation/useConversation'
import type { Assistant } from './useAssistant'

/**
 * The label also opens the prompt, before a colon. Entries that only move between the lists have
 * an empty instruction, as they never reach `sendMsg`.
 */
export interface EditorAIActionOption {
  label: string
  instruction: string
  /** "back" and "select_tone" move between the lists; the others say where the answer is written. */
  mode: 'back' | 'select_tone' | 'replace' | 'insert_after'
}

/** The assistant reads only a message's text, so that says where its answer goes. */
const destinations = {
  replace: '写好后替换编辑器中选中的内容。',
  insert_after: '写好后插入到编辑器中选中内容的后面，保留原文。',
}

/**
 * The position is the digit that picks an entry: key 1 takes index 0. The tone entry must stay
 * last, because `toneEntry` is derived from the length.
 */
const mainActions: EditorAIActionOption[] = [
  { label: '润色', instruction: '润色选中的内容，保持原意，使表达更通顺自然。', mode: 'replace' },
  { label: '扩写', instruction: '扩写选中的内容，补充必要的细节。', mode: 'replace' },
  { label: '缩写', instruction: '精简选中的内容，只保留要点。', mode: 'replace' },
  { label: '续写', instruction: '接着选中的内容往下写，风格保持一致。', mode: 'insert_after' },
  { label: '调整语气', instruction: '', mode: 'select_tone' },
]
/**
 * With five actions this is 4, so going back from the tones selects the entry that led there.
 */
const toneEntry = mainActions.length - 1
/**
 * The way back holds index 0, which puts the five tones at 1 to 5, the same as their digits.
 */
const toneActions: EditorAIActionOption[] = [
  { label: '返回', instruction: '', mode: 'back' },
  ...['专业', '亲切', '活泼', '正式', '诚恳'].map((tone) => ({
    label: tone,
    instruction: `用${tone}的语气改写选中的内容，保持原意。`,
    mode: 'replace' as const,
  })),
]

interface Parts {
  conversation: Conversation
  options: Readonly<Ref<MessageOptions>>
  assistant: Assistant
  sendMsg: (content: string, contentType: number) => Promise<void>
}

/** The quick actions on a selection that a rich-text editor handed over. */
export function useEditorActions({ conversation, options, assistant, sendMsg }: Parts) {
  const editorAISelectionVisible = ref(true)
  const editorAIToneMenuVisible = ref(false)
  const editorAISelectedActionIndex = ref(0)

  const visibleEditorAIContext = computed(() =>
    editorAISelectionVisible.value && conversation.isAIConversation.value ? options.value.editorAI : undefined,
  )
  /** A prompt now could give its selection to the reply that is under way. */
  const isBusy = computed(() => assistant.isProcessing.value && !assistant.pendingAIApprovalMsg.value)
  const activeEditorAIActionOptions = computed(() => (editorAIToneMenuVisible.value ? toneActions : mainActions))

  function showList(tones: boolean, index: number) {
    editorAIToneMenuVisible.value = tones
    editorAISelectedActionIndex.value = index
  }
  // Only a changed id starts afresh. A dismissed selection stays hidden while the same `contextId`
  // is handed over again.
  watch(
    () => options.value.editorAI?.contextId,
    () => {
      editorAISelectionVisible.value = true
      showList(false, 0)
    },
  )

  function cancelEditorAISelection() {
    editorAISelectionVisible.value = false
  }

  function sendEditorAIAction(option?: EditorAIActionOption) {
    if (!option || !visibleEditorAIContext.value) return
    const { label, instruction, mode } = option
    if (mode === 'back') return showList(false, toneEntry)
    if (mode === 'select_tone') return showList(true, 1)
    // This stands after the two list moves, so the tones can be browsed while a reply is under
    // way.
    if (isBusy.value || !conversation.activeConversation.value) return
    // A pending request doesn't count as busy; the new prompt refuses it first.
    assistant.answerApproval(false)
    // Hiding the selection makes a second Enter or click do nothing. The prompt keeps its context,
    // since `beginPrompt` reads the `contextId` from the options.
    cancelEditorAISelection()
    void sendMsg(`${label}：${instruction}${destinations[mode]}`, ImContentType.text)
  }

  /** True when the key was one of the list's. */
  function handleEditorAIShortcut(key: string) {
    if (!visibleEditorAIContext.value) return false
    const actions = activeEditorAIActionOptions.value
    const index = editorAISelectedActionIndex.value
    const inTones = editorAIToneMenuVisible.value
    // From index 0, ArrowUp wraps to the last entry: (0 || 5) - 1 = 4. The modulo wraps ArrowDown
    // the other way.
    if (key === 'Escape') cancelEditorAISelection()
    else if (key === 'ArrowUp') showList(inTones, (index || actions.length) - 1)
    else if (key === 'ArrowDown') showList(inTones, (index + 1) % actions.length)
    else if (key === 'ArrowLeft' && inTones) sendEditorAIAction(actions[0])
    else if (/^[1-5]$/.test(key)) sendEditorAIAction(actions[Number(key) - (inTones ? 0 : 1)])
    else if (key === 'Enter') sendEditorAIAction(actions[index])
    else return false
    // A key of the list counts as handled even where nothing was sent, for example Enter during a
    // reply.
    return true
  }

  return {
    visibleEditorAIContext,
    isBusy,
    activeEditorAIActionOptions,
    editorAIToneMenuVisible,
    editorAISelectedActionIndex,
    cancelEditorAISelection,
    sendEditorAIAction,
    handleEditorAIShortcut,
  }
}
