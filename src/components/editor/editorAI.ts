import type { Bookmark, Editor } from 'tinymce'
import { escapeText } from '@/core/escapeText'
import { notifyWarning } from '@/core/notice'
import { store } from '@/store'
import { isOwnPicture } from '@/store/globalState'
import { currentAIConversationId } from '../chat/ownParty'

/** A selection that was handed to the AI assistant. */
export interface EditorAIContext {
  editorId: string
  selectedText: string
  selectedHtml: string
  bookmark: Bookmark
  /** In milliseconds. */
  createdAt: number
}

declare global {
  interface Window {
    __ZOZADIZE_EDITOR_AI_CONTEXTS__?: Map<string, EditorAIContext>
  }
}

const contexts = () => (window.__ZOZADIZE_EDITOR_AI_CONTEXTS__ ??= new Map())
const selectedHtml = ({ selection }: Editor) => selection.getContent().trim()

/** Remembers what is selected, so that the assistant can write its answer there. */
export function createEditorAIContext(editor: Editor): { contextId: string; selectedText: string } {
  const createdAt = Date.now()
  const selectedText = editor.selection.getContent({ format: 'text' })
  const contextId = `${editor.id}_${createdAt}`
  contexts().set(contextId, {
    editorId: editor.id,
    selectedText,
    selectedHtml: selectedHtml(editor),
    bookmark: editor.selection.getBookmark(2, true),
    createdAt,
  })
  return { contextId, selectedText }
}

/**
 * Which files the assistant's text may show in an editor: those of the platform, and those that the text before it
 * showed already. Any other host would learn what the assistant writes into the address.
 */
export const knownFilesAt = (before: string) => (address: string) =>
  isOwnPicture(address) || before.includes(escapeText(address))

/** Opens the side panel on the conversation with the assistant, with the selection if there is one. */
export function openScreenCompanionAI(editorAI?: { contextId: string; selectedText: string }) {
  const conversationId = currentAIConversationId()
  if (!conversationId) return notifyWarning('当前无法创建AI会话', '提示')
  void store.dispatch('im/setAIConversationId', conversationId)
  void store.dispatch('settings/changeSetting', {
    key: 'screenCompanionOptions',
    value: editorAI ? { conversationId, title: 'AI创作', editorAI } : { conversationId },
  })
}

/** The selection that the assistant was given. */
export function readEditorAIContext(contextId = ''): EditorAIContext {
  const context = contexts().get(contextId)
  if (!context) throw new Error('选中正文已失效，请重新选中文字后再试')
  return context
}

export const changedSelection = '当前选区已变更，请重新选中内容后再试'

/** Writes the assistant's text in place of the selection or after it, unless the selection has changed since. */
export function applyToEditorSelection(
  contextId: string | undefined,
  content: string,
  mode: 'replace' | 'insert_after',
) {
  const context = readEditorAIContext(contextId)
  const editor = window.tinymce?.get(context.editorId)
  if (!editor) throw new Error('编辑器不存在，请重新打开编辑器后再试')
  // The user may be typing elsewhere, here or to a customer: his keyboard stays there.
  const typingPlace = editor.hasFocus() ? editor.selection.getRng().cloneRange() : undefined
  const isUnchanged = restored(editor, context)
  if (isUnchanged)
    editor.undoManager.transact(() => {
      if (mode === 'insert_after') editor.selection.collapse(false)
      editor.execCommand('mceInsertContent', false, content, { skip_focus: true })
    })
  if (typingPlace) editor.selection.setRng(typingPlace)
  if (!isUnchanged) throw new Error(changedSelection)
  editor.nodeChanged()
}

function restored(editor: Editor, { bookmark, selectedHtml: handedOut }: EditorAIContext): boolean {
  try {
    // Firefox would go back to where the user left the editor.
    editor.bookmark = null
    editor.selection.moveToBookmark(bookmark)
    return selectedHtml(editor) === handedOut
  } catch {
    return false
  }
}
