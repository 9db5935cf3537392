import { nextTick } from 'vue'
import { keepDocumentInHand, usePageActions, type PageAction } from '@/components/chat/pageActions'
import { knownFilesAt } from '@/components/editor/editorAI'
import { keepKnownFiles } from '@/core/html'
import { isStorageKey } from '@/core/storedFile'
import { bodyOf, draftKeyOf, emptyBody, mergeFields, streamedBody } from './articleForm'
import type { ArticleFormState, OpenDocument } from './useArticleForm'

const hints = {
  business_context:
    '本页面是当前 SaaS 系统后台的文章、协议、帮助、公告或规则说明内容编辑器，具体行业、平台名称、服务对象和业务范围应以用户长期资料、当前页面字段和用户本轮说明为准。',
  writing_hint:
    '如果标题是隐私协议、用户协议、商家协议、配送说明、规则说明、入驻须知、活动说明等，用户让写这篇文章时，应生成当前平台对应的正式正文，不要写成介绍该概念的说明文；不要凭空假设行业背景。只有正文确实需要平台名称、Logo、公司或备案信息时，再通过客户端工具读取平台配置。',
  current_article_hint:
    '当前已经在文章编辑器中。用户说“这篇文章”“当前文章”“写一下”时，应直接填充当前编辑器草稿，不要跳转或新建文档。',
}

const actionMeta = {
  'article.get_context': { desc: '获取当前文档标题、摘要、正文、选区和编辑状态', confirm: false },
  'article.set_fields': { desc: '更新当前文档标题、摘要等表单字段，不修改正文', confirm: false },
  'article.fill_draft': { desc: '填充当前文档草稿，不提交保存', confirm: false },
  'article.stream_draft_start': { desc: '开始流式填充当前文档草稿', confirm: false },
  'article.stream_draft_delta': { desc: '追加流式文档草稿内容', confirm: false },
  'article.stream_draft_done': { desc: '结束流式文档草稿并保存草稿', confirm: false },
  'article.submit': { desc: '保存当前文档', confirm: true },
}

let editorsCreated = 0

/** A new document gets its id from its first save, and is still the same. */
const keyOf = ({ id, groupId }: OpenDocument) => draftKeyOf({ id, group_id: groupId })

function contextOf({ form, editor }: ArticleFormState) {
  const { id, title, abstract, author, cover, link, group_id, publish_at, status, type, content } = form.value
  const instance = editor.value?.getEditor()
  const selection_text = instance?.selection.getContent({ format: 'text' }).trim() ?? ''
  return {
    entity: 'article',
    ...hints,
    mode: id ? 'edit' : 'create',
    article: {
      id: id ?? null,
      title: title || '',
      abstract: abstract || '',
      author: author || '',
      cover: cover || '',
      link: link || '',
      group_id,
      publish_at: publish_at || 0,
      status,
      type,
    },
    editor: {
      content_html: instance ? editor.value!.getContent() : content || '',
      content_text: instance?.getContent({ format: 'text' }).trim() ?? '',
      selection_text,
      selection_html: instance?.selection.getContent().trim() ?? '',
      has_selection: selection_text !== '',
    },
  }
}

/**
 * The text streamed so far, the draft key of the document that it is meant for, and the body that it replaces. It stays
 * until the text has come to its end, also while another document is opened in a new editor.
 */
let stream: { text: string; document: string; before: string; prompt: object; isBroken?: boolean } | undefined

/** Lets the assistant read, fill and save the document in the editor. */
export function useArticleActions(state: ArticleFormState, refreshPreview: () => void) {
  const { form, problem, draftKey } = state
  const context = () => contextOf(state)

  /** The form with the assistant's fields. A strange cover would be fetched, like a strange picture in the body. */
  function merged({ cover, ...payload }: Record<string, unknown>) {
    const address = String(cover ?? '')
    const isKnown = isStorageKey(address) || knownFilesAt(form.value.cover ?? '')(address)
    return mergeFields(form.value, isKnown ? { ...payload, cover } : payload)
  }

  async function settle(body?: { store: boolean }) {
    await nextTick()
    if (body) state.pushBody(body)
    problem.value = undefined
    refreshPreview()
  }

  function readContext() {
    keepDocumentInHand(state.document.value)
    return context()
  }

  /** What was meant for another document must neither be written nor saved here. */
  function checkDocument() {
    const shown = state.document.value
    if (keyOf(keepDocumentInHand(shown) as OpenDocument) !== keyOf(shown))
      throw new Error('用户已切换到另一篇文档，没有写入或保存，请先让用户回到原来的文档')
  }

  /** The user may open another document or reload during a stream: the rest alone must not replace a text. */
  function currentStream() {
    if (!stream || stream.isBroken || stream.document !== draftKey.value)
      throw new Error('当前文档已切换，草稿没有继续写入')
    return stream
  }

  /** Half a text must not replace the stored one. With a new prompt, the user has seen what there is. */
  function checkWholeText() {
    if (stream?.document === draftKey.value && stream.prompt === keepDocumentInHand(state.document.value))
      throw new Error('正文没有写完整，没有保存，请重新生成正文')
  }

  const changes: Record<string, (payload: Record<string, unknown>) => Promise<object | void>> = {
    async 'article.set_fields'(payload) {
      form.value = merged(payload)
      await settle()
      return { context: context() }
    },
    async 'article.fill_draft'(payload) {
      const { content } = form.value
      const body = bodyOf(payload)
      if (body !== undefined) stream = undefined
      form.value = {
        ...merged(payload),
        content: body === undefined ? content : keepKnownFiles(body, knownFilesAt(content)),
      }
      await settle({ store: true })
      return { context: context() }
    },
    async 'article.stream_draft_start'(payload) {
      const prompt = keepDocumentInHand(state.document.value)
      stream = { text: '', document: draftKey.value, before: form.value.content, prompt }
      form.value = { ...merged(payload), content: emptyBody }
      await settle({ store: false })
    },
    async 'article.stream_draft_delta'({ content_html, content }) {
      const current = currentStream()
      current.text += String(content_html ?? content ?? '')
      form.value = { ...form.value, content: keepKnownFiles(streamedBody(current.text), knownFilesAt(current.before)) }
      await settle({ store: false })
    },
    async 'article.stream_draft_done'() {
      currentStream()
      stream = undefined
      await settle({ store: true })
      return { context: context() }
    },
    async 'article.submit'() {
      checkWholeText()
      return { status: 'submitted', result: await state.save(), context: context() }
    },
  }

  const actions: Record<string, PageAction> = {
    async 'article.get_context'() {
      await state.whenReady()
      return readContext()
    },
  }
  for (const [action, change] of Object.entries(changes)) {
    actions[action] = async (payload) => {
      try {
        await state.whenReady()
        checkDocument()
        return { status: 'ok', action, ...(await change(payload)) }
      } catch (error) {
        // What comes after a lost piece would be joined to what came before it.
        if (stream && action !== 'article.submit') stream.isBroken = true
        throw error
      }
    }
  }

  usePageActions({
    id: `article-detail-${++editorsCreated}`,
    entity: 'article',
    desc: '知识库文档编辑器，可读取当前文档内容、填充文档草稿并触发保存。',
    actions,
    actionMeta,
    getContext: () => state.status.value === 'ready' && readContext(),
    shownDocument: () => state.document.value,
  })
}
