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

/**
 * Classes would dress it up as a part of the console. Names would replace the page's globals, such as the desktop's bridge,
 * and a popover shows above everything.
 */
const forbiddenAttributes = ['class', 'id', 'name', 'popover', 'popovertarget', 'popovertargetaction']

const cleaning = { USE_PROFILES: { html: true }, FORBID_TAGS: forbiddenTags, FORBID_ATTR: forbiddenAttributes }

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  const { style } = element as HTMLElement
  // A fixed element could cover the console.
  if (style?.position && !['relative', 'absolute'].includes(style.position)) style.removeProperty('position')
  if (!element.matches('a[href], area[href]')) return
  // A link must not replace the console in its tab.
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

/** Every HTML that comes from outside passes here before it is shown, in a box that it can't leave: see OutsideHtml. */
export const cleanHtml = (html: string) => DOMPurify.sanitize(html, cleaning)

/** Whatever else fetches an address as soon as it is shown. */
const fetchingTags = ['video', 'audio', 'source', 'track']
const fetchingAttributes = ['srcset', 'background', 'poster']
const fetchingStyle = /\\|url|src|image/i

/**
 * For text that may have been made to tell a stranger what its writer knows: the address of a picture is enough for that.
 * Only pictures that `isOwnPicture` accepts are shown; the others become links.
 */
export function cleanMessage(html: string, isOwnPicture: (address: string) => boolean): string {
  const cleaned = DOMPurify.sanitize(html, {
    ...cleaning,
    FORBID_TAGS: [...forbiddenTags, ...fetchingTags],
    FORBID_ATTR: [...forbiddenAttributes, ...fetchingAttributes],
  })
  // Nothing is fetched for this document, as it is never shown.
  const { body } = new DOMParser().parseFromString(cleaned, 'text/html')
  for (const styled of body.querySelectorAll('[style]'))
    if (fetchingStyle.test(styled.getAttribute('style')!)) styled.removeAttribute('style')
  for (const picture of body.querySelectorAll('img')) {
    const address = picture.getAttribute('src') ?? ''
    if (isOwnPicture(address)) continue
    const link = document.createElement('a')
    link.href = address
    link.textContent = picture.alt || address
    picture.replaceWith(address ? link : picture.alt)
  }
  return cleanHtml(body.innerHTML)
}

const markdown = new MarkdownIt({ html: false, linkify: true, breaks: true })

/** Markdown as HTML that has yet to be cleaned; HTML inside it stays text, single line breaks are kept. */
export const renderMarkdown = (text: string) => markdown.render(text)
