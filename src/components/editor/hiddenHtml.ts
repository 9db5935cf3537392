import type { Editor } from 'tinymce'

/**
 * What the editor notes in attributes of its own, it writes out unchecked: as the address of a link, or as an element of
 * any kind. The three excepted here are harmless, and its plugins insert them.
 */
const ownAttributes = /data-mce-(?!(id|type|bogus)\b)/gi
/** The editor takes these out of a text after this. */
const emptySigns = /\uFEFF/g

/** Neither a text nor what is pasted may bring along what the editor itself leaves in its HTML. */
export function dropHiddenHtml(editor: Editor) {
  editor.on(
    'BeforeSetContent',
    (event) => {
      // Undo puts back what the editor itself has made.
      if (event.format === 'raw') return
      const text = event.content.replace(emptySigns, '')
      // In a text the reference is read as the hyphen that it stands for, in the name of an attribute it isn't.
      const harmless = text.replace(ownAttributes, 'data&#45;mce-')
      if (harmless !== text) event.content = harmless
    },
    true,
  )
  // An embedded film that is moved would be inserted as the editor shows it, with these attributes.
  editor.on('dragstart', ({ target, dataTransfer }) => {
    const moved = target as Element
    if (editor.dom.is(moved, '[contenteditable=false]'))
      dataTransfer?.setData('text/html', editor.serializer.serialize(moved, { selection: true }))
  })
  editor.on('PreInit', () =>
    editor.parser.addNodeFilter('#comment', (comments) => {
      for (const comment of comments) if (comment.value?.startsWith('mce:protected')) comment.remove()
    }),
  )
}
