import DOMPurify from 'dompurify'
import MarkdownIt from 'markdown-it'

/** Style sheets would restyle the whole console; forms and their controls could ask for a password. */
const forbiddenTags = [
  'style',
  'form',
  'input',
  'button',
  'select',
  'option',
  'optgroup',
  'datalist',
  'textarea',
  'dialog',
]

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  const { style } = element as HTMLElement
  // A fixed element could cover the console.
  if (style?.position && !['relative', 'absolute'].includes(style.position)) style.removeProperty('position')
  if (!element.matches('a[href], area[href]')) return
  // A link must not replace the console in its tab.
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

/** Every HTML that comes from outside passes here before it is shown. */
export const cleanHtml = (html: string) =>
  DOMPurify.sanitize(html, { USE_PROFILES: { html: true }, FORBID_TAGS: forbiddenTags })

const markdown = new MarkdownIt({ html: false, linkify: true, breaks: true })

/** Markdown as HTML; HTML inside it stays text, single line breaks are kept. */
export const renderMarkdown = (text: string) => cleanHtml(markdown.render(text))
