import type { Editor } from 'tinymce'
import { createEditorAIContext, openScreenCompanionAI } from './editorAI'

export type Selector = 'image' | 'video' | 'link'

/** Buttons that open the console's own choosers. */
export function addSelectorButtons(
  editor: Editor,
  offered: Selector[],
  choosers: Record<Selector, (() => void) | undefined>,
) {
  const buttons = [
    ['video', '选择视频', 'embed'],
    ['image', '选择图片', 'gallery'],
    ['link', '选择链接', 'link'],
  ] as const
  for (const [kind, caption, icon] of buttons) {
    const onAction = choosers[kind]
    if (onAction && offered.includes(kind))
      editor.ui.registry.addButton(`${kind}Select`, { text: caption, tooltip: caption, icon, onAction })
  }
}

export const aiCaption = 'AI创作'

const selectedText = (editor: Editor) => editor.selection.getContent({ format: 'text' }).trim()

/** The assistant, where the account has one, and the tools that show over a selection. */
export function addWritingTools(editor: Editor, { hasAI, isDocument }: { hasAI: boolean; isDocument: boolean }) {
  const { registry } = editor.ui
  registry.addButton('aiRemoveFormat', {
    icon: 'remove-formatting',
    tooltip: '清除格式',
    onAction: () => editor.execCommand('RemoveFormat'),
  })
  if (hasAI) {
    const onAction = () => openScreenCompanionAI(selectedText(editor) ? createEditorAIContext(editor) : undefined)
    registry.addIcon('console-ai', '<svg class="svg-icon" width="18" height="18"><use href="#icon-ai" /></svg>')
    registry.addButton('aiAssistant', { text: aiCaption, tooltip: aiCaption, icon: 'console-ai', onAction })
    registry.addMenuItem('aiCreateMenu', { text: aiCaption, icon: 'console-ai', onAction })
  }
  registry.addContextMenu('selectedText', {
    update: () => (hasAI && selectedText(editor) ? 'aiCreateMenu | cut copy' : ''),
  })
  if (isDocument) {
    registry.addContextToolbar('selectedText', {
      predicate: () => selectedText(editor) !== '',
      position: 'selection',
      scope: 'editor',
      items:
        'aiAssistant blocks fontsize bold italic underline strikethrough link bullist numlist forecolor backcolor alignleft aligncenter alignright aiRemoveFormat',
    })
  }
}
