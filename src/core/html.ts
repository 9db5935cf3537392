import DOMPurify from 'dompurify'
import MarkdownIt from 'markdown-it'

/** Every HTML that comes from outside passes here before it is shown. */
export const cleanHtml = (html: string) =>
  DOMPurify.sanitize(html, { USE_PROFILES: { html: true }, ADD_ATTR: ['target'] })

const markdown = new MarkdownIt({ html: false, linkify: true, breaks: true })

/** Markdown as HTML; HTML inside it stays text, single line breaks are kept. */
export const renderMarkdown = (text: string) => cleanHtml(markdown.render(text))
