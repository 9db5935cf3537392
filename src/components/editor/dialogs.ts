import type { Editor } from 'tinymce'

/** The editor's own dialogs stand at the end of the page. An editor in a drawer needs them inside it: the drawer covers the page and keeps the focus. */
export function bringDialogNear(editor: Editor) {
  const layer = editor.getContainer().closest('.el-drawer, .el-dialog')
  const place = document.querySelector<HTMLElement>('body > .tox-tinymce-aux:has(.tox-dialog)')
  if (!layer || !place) return
  const focused = document.activeElement as HTMLElement | null
  layer.append(place)
  focused?.focus()
  // Escape closes the dialog, not the drawer around it.
  place.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') event.stopPropagation()
  })
}
