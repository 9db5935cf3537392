import type { Editor } from 'tinymce'

/** The editor writes out what such a comment hides as HTML that it has never checked. */
export const dropHiddenHtml = (editor: Editor) =>
  editor.parser.addNodeFilter('#comment', (comments) => {
    for (const comment of comments) if (comment.value?.startsWith('mce:protected')) comment.remove()
  })
