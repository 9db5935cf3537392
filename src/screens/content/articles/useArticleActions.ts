import { computed, nextTick } from 'vue'
import { usePageActions, type DocumentName, type DocumentProvider, type TaskScope } from '@/components/chat/pageActions'
import { draftBy, ownDraft, type Draft } from '@/components/editor/drafts'
import { knownFilesAt } from '@/components/editor/editorAI'
import { keepKnownFiles } from '@/core/html'
import { isStorageKey } from '@/core/storedFile'
import { bodyOf, emptyBody, fieldsOf, streamedBody } from './articleForm'
import { draftOf, withDraft, keepWritten } from './documentDraft'
import { formOn, useForm, type DocumentForm } from './documentForm'
import { documentNamed, keyOf, ownerNow, type OpenDocument } from './openDocument'
import type { ArticleFormState } from './useArticleForm'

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

type Payload = Record<string, unknown>

/** The document with all that is unsaved, also while it is closed. */
const formOf = (document: OpenDocument) =>
  formOn(document)?.state.record.value ?? withDraft(document, draftOf(document))

function contextOf(document: OpenDocument) {
  const { title, abstract, author, cover, link, group_id, publish_at, status, type, content } = formOf(document)
  const editor = formOn(document)?.topView()?.editor.value
  const instance = editor?.getEditor()
  const selection_text = instance?.selection.getContent({ format: 'text' }).trim() ?? ''
  return {
    entity: 'article',
    ...hints,
    mode: document.id ? 'edit' : 'create',
    article: {
      id: document.id ?? null,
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
      content_html: instance ? editor!.getContent() : content || '',
      content_text: instance?.getContent({ format: 'text' }).trim() ?? '',
      selection_text,
      selection_html: instance?.selection.getContent().trim() ?? '',
      has_selection: selection_text !== '',
    },
  }
}

/** A strange cover would be fetched, like a strange picture in the body. */
function knownFields({ cover, ...payload }: Payload, shown = '') {
  const address = String(cover ?? '')
  const isKnown = isStorageKey(address) || knownFilesAt(shown)(address)
  return fieldsOf(isKnown ? { ...payload, cover } : payload)
}

/** An editor on the document shows at once what is written, a closed one when it is opened. */
function write(document: OpenDocument, task: TaskScope, fields: Payload, text: Draft['text']) {
  formOn(document)?.keep()
  keepWritten(document, task, fields, text)
  formOn(document)?.follow()
}

const notInSight = (document: OpenDocument) =>
  new Error(`没有保存：请先让用户回到《${formOf(document).title || '新建文档'}》`)

/** While its user looks at something else, the form is there for as long as the assistant needs it. */
async function withForm<Result>(document: OpenDocument, use: (form: DocumentForm) => Promise<Result>) {
  if (!formOn(document) && document.owner !== ownerNow()) throw notInSight(document)
  const { form, release } = useForm(document)
  try {
    await form.whenReady()
    return await use(form)
  } finally {
    release()
  }
}

interface Stream {
  task: TaskScope
  text: string
  isKnown: (address: string) => boolean
  drawing?: ReturnType<typeof setTimeout>
}
/** Drawing a long text takes a while, so a burst of pieces is drawn once. */
const drawingInterval = 100

/** Lets the assistant read, fill and save a document, also while the user looks at something else. */
function documentProvider(id: string, document: OpenDocument): DocumentProvider {
  /** The text streamed so far, its task, and the files that it may show. */
  let stream: Stream | undefined
  const textState = () => draftOf(document)?.text

  /** A text that lacks a piece isn't continued. */
  function currentStream(task: TaskScope) {
    if (stream?.task.id !== task.id) throw new Error('前面的正文没有收到，后面的没有写入')
    return stream
  }
  function setStream(begun?: Stream) {
    clearTimeout(stream?.drawing)
    stream = begun
  }
  /** Writes all that has come. After the last piece, nothing of the stream remains. */
  function draw(state: Draft['text']) {
    const { task, text, isKnown } = stream!
    setStream(state === 'growing' ? { task, text, isKnown } : undefined)
    write(document, task, { content: keepKnownFiles(streamedBody(text), isKnown) }, state)
  }

  const changes: Record<string, (payload: Payload, task: TaskScope) => Promise<object> | object | void> = {
    'article.set_fields'(payload, task) {
      write(document, task, knownFields(payload, formOf(document).cover), textState())
      return { context: contextOf(document) }
    },
    'article.fill_draft'(payload, task) {
      const { content, cover } = formOf(document)
      const body = bodyOf(payload)
      const isFilled = body !== undefined
      if (isFilled) setStream()
      const text = isFilled && { content: keepKnownFiles(body, knownFilesAt(content)) }
      write(document, task, { ...knownFields(payload, cover), ...text }, isFilled ? undefined : textState())
      return { context: contextOf(document) }
    },
    'article.stream_draft_start'(payload, task) {
      const { content, cover } = formOf(document)
      setStream({ task, text: '', isKnown: knownFilesAt(content) })
      write(document, task, { ...knownFields(payload, cover), content: emptyBody }, 'growing')
    },
    'article.stream_draft_delta'({ content_html, content }, task) {
      const current = currentStream(task)
      current.text += String(content_html ?? content ?? '')
      current.drawing ??= setTimeout(() => draw('growing'), drawingInterval)
    },
    'article.stream_draft_done'(_, task) {
      currentStream(task)
      draw(undefined)
      return { context: contextOf(document) }
    },
    'article.submit': (_, task) =>
      withForm(document, async (form) => {
        if (textState()) throw new Error('正文没有写完整，没有保存，请重新生成正文')
        const draft = draftOf(document)
        // Another task may have written a new document there, and saved it.
        const written = draft?.task === task.id ? undefined : draftBy(task.id)?.fields.content
        if (written !== undefined && written !== draft?.fields.content)
          throw new Error(`没有保存：《${formOf(document).title || '新建文档'}》里已是另一段正文，这段留在草稿里`)
        if (!form.topView()?.isShown.value) {
          // The user may have saved it himself.
          if (!draft && document.id) return { status: 'submitted', context: contextOf(document) }
          // What he has typed himself since is saved before his eyes only.
          if (!draft?.task || draft.edited?.length) throw notInSight(document)
        }
        await form.whenRestored()
        if (draft?.fields.content !== undefined && draftOf(document)?.fields.content === undefined)
          throw new Error('没有保存：用户保留了别人修改过的正文')
        const result = await form.save()
        return { status: 'submitted', result, context: contextOf(document) }
      }),
  }

  /** Waits until the document is read. One that nobody shows can be written even if that fails. */
  async function whenReady() {
    try {
      if (formOn(document) || !document.stored) await withForm(document, async () => {})
    } catch (error) {
      if (formOn(document)) throw error
    }
    // Nobody looks for the draft of a document that can't be read.
    if (!formOn(document)) ownDraft(keyOf(document))
  }
  const actions: DocumentProvider['actions'] = {
    async 'article.get_context'() {
      await whenReady()
      return contextOf(document)
    },
  }
  for (const [action, change] of Object.entries(changes)) {
    actions[action] = async (payload, task) => {
      await whenReady()
      const result = await change(payload, task)
      await nextTick()
      return { status: 'ok', action, ...result }
    }
  }

  return {
    id,
    entity: 'article',
    desc: '知识库文档编辑器，可读取当前文档内容、填充文档草稿并触发保存。',
    actions,
    actionMeta,
    async getContext() {
      if (!formOn(document)) await whenReady()
      return (formOn(document)?.state.ready.value ?? true) && contextOf(document)
    },
    endWriting(task) {
      if (stream?.task.id === task.id) draw('cut')
    },
    name: () => ({ id: document.id, groupId: document.groupId, newKey: document.newKey, owner: document.owner }),
    isWrittenBy: (task) => ownDraft(keyOf(document))?.task === task.id,
  }
}

/** That of a task which goes on after a reload. */
export const documentAgain = (name: DocumentName) => documentProvider('article-again', documentNamed(name))

let editorsCreated = 0

/** Offers the assistant the document in the editor. */
export function useArticleActions({ document }: ArticleFormState) {
  const id = `article-detail-${++editorsCreated}`
  const provider = computed(() => documentProvider(id, document.value))
  usePageActions(() => provider.value)
}
