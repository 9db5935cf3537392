import type { Article } from '@/api/FileApi'
import { escapeText } from '@/core/escapeText'
import { isSame } from '@/core/merge'
import { deepClone } from '@/core/tools'

export const emptyBody = '<p></p>'

/** The editor's form is an `Article` whose `publish_at` is in milliseconds. */
export const blankArticle = (groupId: number): Article => ({
  type: 'draft',
  title: '',
  content: '',
  abstract: '',
  group_id: groupId,
  cover: '',
  link: '',
  publish_at: 0,
  status: 0,
  sort: 0,
})

export const articleToForm = (stored: Article): Article => ({
  ...deepClone(stored),
  title: stored.title ?? '',
  content: stored.content ?? '',
  publish_at: (stored.publish_at || 0) * 1000,
})

export const formToArticle = (form: Article): Article => ({
  ...deepClone(form),
  publish_at: Math.trunc(form.publish_at / 1000),
})

export const draftKeyOf = ({ id, group_id }: Pick<Article, 'id' | 'group_id'>) =>
  id ? `article-${id}` : `article-create-${group_id || 'default'}`

type Fields = Record<string, unknown>

/** Those that differ from one of the forms. */
export const changedFields = (fields: object, ...forms: object[]): Fields =>
  Object.fromEntries(
    Object.entries(fields).filter(([field, value]) => forms.some((form) => !isSame(value, Reflect.get(form, field)))),
  )

const missingTitle = '请输入文档标题'
export const missingBody = '请输入文档内容'

/** Only an empty text is missing: a title of one blank is allowed. */
export function articleProblem({ title, content }: Article) {
  if (title === '') return missingTitle
  if (content === '') return missingBody
}

// What the assistant sends.

const isGiven = (value: unknown) => value !== undefined && value !== null

const plainFields = ['title', 'abstract', 'author', 'cover', 'link', 'sort', 'status', 'type']
const integerFields = ['group_id', 'publish_at']

/** The payload's fields of a document. The body is not one of them. */
export function fieldsOf(payload: Fields): Fields {
  const plain = plainFields.map((field) => [field, payload[field]] as const).filter(([, value]) => isGiven(value))
  const integers = integerFields
    .map((field) => [field, Number.parseInt(String(payload[field]), 10)] as const)
    .filter(([field, value]) => (field === 'publish_at' ? value > 0 : !Number.isNaN(value)))
  return Object.fromEntries([...plain, ...integers])
}

/** Plain text as paragraphs: an empty line starts a new one. */
function textToHtml(text: string) {
  const paragraphs = text
    .split(/\n{2,}/)
    .map((piece) => piece.trim())
    .filter(Boolean)
  return paragraphs.map((piece) => `<p>${escapeText(piece).replaceAll('\n', '<br>')}</p>`).join('') || emptyBody
}

/** The body from the first body field that the payload has; nothing if it has none. */
export function bodyOf({ content, content_html, content_html_parts, content_text_parts, content_text }: Fields) {
  if (isGiven(content)) return String(content) || emptyBody
  if (isGiven(content_html)) return String(content_html) || emptyBody
  if (Array.isArray(content_html_parts)) return content_html_parts.join('') || emptyBody
  if (Array.isArray(content_text_parts)) return textToHtml(content_text_parts.join('\n\n'))
  if (isGiven(content_text)) return textToHtml(String(content_text))
}

/** The text streamed so far as a body. It counts as HTML from its first complete tag on. */
export const streamedBody = (buffer: string) => (/<[a-z][^>]*>/i.test(buffer) ? buffer.trim() : textToHtml(buffer))
