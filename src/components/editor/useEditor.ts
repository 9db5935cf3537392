import { onActivated, onBeforeUnmount, onDeactivated, onMounted, ref, shallowRef, useTemplateRef, watch } from 'vue'
import type { Editor, RawEditorOptions } from 'tinymce'
import { useNewest } from '@/core/newest'
import { store } from '@/store'
import { loadEditor } from './tinymce'

/**
 * The editor on the text area that the template calls "area". It is made anew where it can't go on: with another theme, and when a kept screen comes back,
 * since a frame that left the page is empty. `text` gives what it begins with.
 */
export function useEditor(
  options: () => RawEditorOptions,
  text: () => string,
  ready: (editor: Editor) => void,
  leave: () => void,
) {
  const area = useTemplateRef<HTMLTextAreaElement>('area')
  const editor = shallowRef<Editor>()
  const failed = ref(false)
  const attempts = useNewest()
  let isDirty = false

  function stop() {
    attempts.drop()
    if (editor.value) {
      isDirty = editor.value.isDirty()
      leave()
    }
    editor.value = undefined
    if (area.value) window.tinymce?.get(area.value.id)?.remove()
  }
  async function start() {
    stop()
    const isNewest = attempts.current()
    failed.value = false
    try {
      const tinymce = await loadEditor()
      if (!isNewest() || !area.value) return
      const given = text()
      area.value.value = given
      const dark = store.state.settings.theme === 'dark'
      const [made] = await tinymce.init({ ...options(), target: area.value, skin: dark ? 'oxide-dark' : 'oxide' })
      if (!isNewest() || !made) return
      // Another text may have come while the editor was being made.
      if (text() !== given) {
        made.setContent(text())
        made.undoManager.reset()
      }
      made.setDirty(isDirty)
      editor.value = made
      ready(made)
    } catch (error) {
      failed.value = isNewest()
      console.error(error)
    }
  }

  let isShown = false
  const show = () => {
    if (!isShown) void start()
    isShown = true
  }
  const hide = () => {
    stop()
    isShown = false
  }
  onMounted(show)
  onActivated(show)
  onDeactivated(hide)
  onBeforeUnmount(hide)
  watch(
    () => store.state.settings.theme,
    () => {
      if (isShown) void start()
    },
  )

  return { editor, failed, start }
}
