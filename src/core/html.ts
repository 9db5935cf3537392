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
 * a popover shows above everything, and a click on a label presses the console's button that it is for.
 */
const forbiddenAttributes = ['class', 'id', 'name', 'for', 'popover', 'popovertarget', 'popovertargetaction']

const cleaning = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: forbiddenTags,
  FORBID_ATTR: forbiddenAttributes,
  // The console and its editor find their own elements by such attributes.
  ALLOW_DATA_ATTR: false,
}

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

/** Attributes whose address is fetched as soon as their element is shown. */
const fetchedAttributes = ['src', 'poster', 'background']
/** Several addresses, of which one could be known and the next one not, and what the editor makes into other attributes. */
const mixedAttributes = /^(srcset|srcdoc|data-mce-.*)$/
/** An address in a style, as long as nothing in it could end it elsewhere for the browser than here. */
const addressInStyle = /url\(\s*(["']?)([^"'()\s\\]+)\1\s*\)/gi
const fetchingStyle = /\\|url|src\(|image(-set)?\(/i
const fetchingTags = 'link, style, svg'

/**
 * For HTML that may have been made to tell a stranger what its writer knows: the address of a picture is enough for that.
 * Only files that `isKnown` accepts are fetched; other pictures become links.
 */
export function keepKnownFiles(html: string, isKnown: (address: string) => boolean): string {
  // Nothing is fetched for this document, as it is never shown.
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const element of body.querySelectorAll(fetchingTags)) element.remove()
  for (const element of body.querySelectorAll('*')) {
    for (const name of element.getAttributeNames()) if (mixedAttributes.test(name)) element.removeAttribute(name)
    const style = element.getAttribute('style') ?? ''
    const others = style.replace(addressInStyle, (found, _quote, address: string) => (isKnown(address) ? '' : found))
    if (fetchingStyle.test(others)) element.removeAttribute('style')
    for (const name of fetchedAttributes) {
      const address = element.getAttribute(name)
      if (address === null || isKnown(address)) continue
      element.removeAttribute(name)
      if (element instanceof HTMLImageElement) element.replaceWith(linkInPlaceOf(element, address))
    }
  }
  return body.innerHTML
}

function linkInPlaceOf({ alt }: HTMLImageElement, address: string) {
  if (!address) return alt
  const link = document.createElement('a')
  link.href = address
  link.textContent = alt || address
  return link
}

/** Cleaned HTML that fetches only known files. */
export const cleanMessage = (html: string, isKnown: (address: string) => boolean) =>
  cleanHtml(keepKnownFiles(cleanHtml(html), isKnown))

const markdown = new MarkdownIt({ html: false, linkify: true, breaks: true })

/** Markdown as HTML that has yet to be cleaned; HTML inside it stays text, single line breaks are kept. */
export const renderMarkdown = (text: string) => markdown.render(text)

/** What Markdown says, without its signs. */
export const textOfMarkdown = (text: string) =>
  new DOMParser().parseFromString(renderMarkdown(text), 'text/html').body.textContent
