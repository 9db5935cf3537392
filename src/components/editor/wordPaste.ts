/** What a text processor puts on the clipboard besides the text. */
const isFromWord = (html: string) => /class="?'?Mso|\bmso-|urn:schemas-microsoft-com:office/i.test(html)

/** What an author chose on purpose; the rest are the text processor's defaults. */
const keptStyles = ['color', 'background-color', 'text-align', 'font-weight', 'font-style', 'text-decoration']
const plainValues = new Set(['windowtext', 'black', 'rgb(0, 0, 0)', 'normal', 'start', 'left', 'initial', 'none'])

/** Pasted HTML without a text processor's own markup; its lists, which are paragraphs there, become lists. */
export function cleanWordPaste(html: string): string {
  if (!isFromWord(html)) return html
  const { body } = new DOMParser().parseFromString(html.replace(/<!--[\s\S]*?-->|<!\[[^>]*>/g, ''), 'text/html')
  makeLists(body)
  for (const element of [...body.querySelectorAll<HTMLElement>('*')]) {
    const name = element.localName
    if (['style', 'meta', 'link', 'title', 'xml'].includes(name)) element.remove()
    else if (element.tagName.includes(':')) element.replaceWith(...element.childNodes)
    else tidy(element)
  }
  for (const span of body.querySelectorAll('span:not([style])')) span.replaceWith(...span.childNodes)
  return body.innerHTML
}

function tidy(element: HTMLElement) {
  const styles = keptStyles.flatMap((name) => {
    const value = element.style.getPropertyValue(name)
    return value && !plainValues.has(value) ? [`${name}: ${value}`] : []
  })
  for (const name of ['class', 'lang', 'style']) element.removeAttribute(name)
  if (styles.length) element.setAttribute('style', styles.join('; '))
}

const levelOf = (paragraph: Element) =>
  Number(/mso-list:[^;]*level(\d)/i.exec(paragraph.getAttribute('style') ?? '')?.[1] ?? 0)

/** A list item is a paragraph that names its level and begins with its mark. */
function makeLists(body: HTMLElement) {
  let open: HTMLElement[] = []
  let last: Element | null = null
  for (const paragraph of [...body.querySelectorAll('p')]) {
    const level = levelOf(paragraph)
    if (!level) continue
    if (paragraph.previousElementSibling !== last || !last) open = []
    const mark = [...paragraph.querySelectorAll('span')].find((span) =>
      /mso-list:\s*ignore/i.test(span.getAttribute('style') ?? ''),
    )
    const kind = /^\s*[\w(（一二三四五六七八九十]+[.)、）]/.test(mark?.textContent ?? '') ? 'ol' : 'ul'
    mark?.remove()
    open = open.slice(0, level)
    while (open.length < level) {
      const list = document.createElement(kind)
      const parent = open.at(-1)
      if (parent) (parent.lastElementChild ?? parent).append(list)
      else paragraph.before(list)
      open.push(list)
    }
    const item = document.createElement('li')
    item.append(...paragraph.childNodes)
    open.at(-1)!.append(item)
    paragraph.remove()
    last = open[0]!
  }
}
