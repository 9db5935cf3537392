import { nextTick, ref, watch, type Ref } from 'vue'
import { createArticle, fetchArticle, updateArticle, type Article } from '@/api/FileApi'
import type { StoredArticle } from '@/components/documents/articleTree'
import { removeDraft } from '@/components/editor/drafts'
import type RichTextEditor from '@/components/editor/RichTextEditor.vue'
import { useHeldInput } from '@/components/forms/heldInput'
import { onShownAgain } from '@/core/keptScreen'
import { mergeChanges } from '@/core/merge'
import { notifyError, notifySuccess } from '@/core/notice'
import { RequestError, required } from '@/core/request'
import { articleProblem, articleToForm, blankArticle, draftKeyOf, formToArticle, hasSameText } from './articleForm'

interface ArticleFormOptions {
  /** The document to show; none for a new one. */
  id: () => number | undefined
  /** The folder of a new document. */
  groupId: () => number
  /** Without an id there is then nothing to show. */
  isEdit: () => boolean
  editor: Readonly<Ref<InstanceType<typeof RichTextEditor> | null>>
  onLoaded: (article: Article) => void
  onSaved: (article: StoredArticle, isShown: boolean) => void
}

/** One document in the editor: reading it, its local draft, and saving. */
export function useArticleForm({ id, groupId, isEdit, editor, onLoaded, onSaved }: ArticleFormOptions) {
  const form = ref(blankArticle(groupId()))
  const status = ref<'loading' | 'ready' | 'failed'>('loading')
  const saving = ref(false)
  /** The message of the last failed validation. */
  const problem = ref<string>()
  /** Changes together with the form, not with `id`: until the answer arrives, the editor holds the former document. */
  const draftKey = ref('')
  const draftTime = ref(0)
  /** Set when a body was pushed before the rich-text editor had started. */
  let earlyPush: { store: boolean } | undefined
  /** As this editor last read or saved it. */
  let stored: Article | undefined
  let latestOpening = 0
  let opened: Promise<void>
  let runningSave: Promise<unknown> | undefined

  watch(
    () => form.value.publish_at,
    (time) => {
      if (!(time > 0)) form.value.publish_at = Date.now()
    },
    { immediate: true, flush: 'sync' },
  )

  /** All but the body, which has drafts of its own. */
  const factsOf = ({ content: _content, ...facts }: Article) => JSON.stringify(facts)
  let storedFacts = factsOf(form.value)
  const isChanged = () => !!draftKey.value && factsOf(form.value) !== storedFacts
  const { name, hold } = useHeldInput({
    of: () => draftKey.value,
    isReady: () => status.value === 'ready',
    isChanged,
    stored: () => storedFacts,
    current: () => factsOf(form.value),
    show: ({ edited }) => Object.assign(form.value, JSON.parse(edited)),
  })

  async function show(article: Article) {
    if (isChanged()) hold(name(), { before: storedFacts, edited: factsOf(form.value) })
    form.value = article
    storedFacts = factsOf(form.value)
    draftKey.value = draftKeyOf(article)
    status.value = 'ready'
    problem.value = earlyPush = undefined
    await nextTick()
    syncBody()
  }

  async function read() {
    const opening = ++latestOpening
    const wanted = id()
    if (!wanted && !isEdit()) return show(blankArticle(groupId()))
    status.value = 'loading'
    try {
      const item = wanted && (await fetchArticle(wanted))?.item
      if (opening !== latestOpening || !item) return
      stored = item
      onLoaded(item)
      await show(articleToForm({ ...item, id: wanted }))
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (opening === latestOpening && status.value === 'loading') status.value = 'failed'
    }
  }
  /** Loads the document, or starts a new one. */
  const open = () => (opened = read())
  watch(() => id() ?? `new in ${groupId()}`, open, { immediate: true })

  // Another screen may have saved the document while this one was behind its tab: saving would put the old text back.
  onShownAgain(async () => {
    const wanted = id()
    if (!wanted || !stored || status.value !== 'ready') return
    const opening = latestOpening
    // The request has shown its failure.
    const answer = await fetchArticle(wanted).catch(() => undefined)
    if (opening !== latestOpening || saving.value || !answer?.item) return
    if (!hasSameText(answer.item, stored)) await open()
  })

  /** Waits for a document that is still being read, and rejects if there is none. */
  async function whenReady() {
    await opened
    if (status.value !== 'ready') throw new Error('文档没有读取成功')
  }

  function showBody() {
    if (editor.value?.getContent() !== form.value.content) editor.value?.setContent(form.value.content)
  }

  /** Brings the rich-text editor in line with the form. A local draft wins over the loaded body. */
  function syncBody() {
    const instance = editor.value?.getEditor()
    if (status.value !== 'ready' || !instance || !editor.value) return
    if (earlyPush) return pushBody(earlyPush)
    showBody()
    const draft = editor.value.restoreDraft()
    if (draft !== undefined) return void (form.value.content = draft)
    // Otherwise a text that was typed and saved elsewhere meanwhile would mark this one as changed.
    instance.setDirty(false)
    editor.value.syncDraftState()
  }

  /** Shows a body that was written from outside, which wins over any draft. */
  function pushBody({ store }: { store: boolean }) {
    const instance = editor.value?.getEditor()
    earlyPush = instance ? undefined : { store }
    if (!instance || !editor.value) return
    showBody()
    editor.value.syncDraftState()
    if (!store) return
    instance.setDirty(true)
    editor.value.storeDraftNow()
  }

  function dropDraft() {
    editor.value?.discardDraft()
    draftTime.value = 0
    earlyPush = undefined
  }

  async function discardDraft() {
    dropDraft()
    storedFacts = factsOf(form.value)
    await open()
  }

  /** What another window has saved since then stays, but for what was changed here. */
  async function withLatest(edited: Article) {
    if (!edited.id || !stored) return edited
    const latest = required((await fetchArticle(edited.id))?.item)
    const asSent = (item: Article) => formToArticle(articleToForm({ ...item, id: edited.id }))
    return mergeChanges(asSent(latest), asSent(stored), edited).merged
  }

  async function store() {
    const opening = latestOpening
    const savedDraftKey = draftKey.value
    const edited = formToArticle(form.value)
    const sentFacts = factsOf(form.value)
    const sent = await withLatest(edited)
    const answer = await (sent.id ? updateArticle({ ...sent, id: sent.id }) : createArticle(sent))
    notifySuccess('文档保存成功')
    const isShown = opening === latestOpening
    if (isShown) {
      stored = edited
      form.value.type = 'published'
      form.value.id ??= answer?.item?.id
      storedFacts = factsOf({ ...(JSON.parse(sentFacts) as Article), type: 'published', id: form.value.id })
      dropDraft()
      if (form.value.id) draftKey.value = draftKeyOf(form.value)
    }
    removeDraft(savedDraftKey)
    onSaved((answer?.item ?? sent) as StoredArticle, isShown)
    return answer
  }

  /** Resolves with the back end's answer. A call during a save joins that save. */
  async function save() {
    if (runningSave) return runningSave
    if (status.value !== 'ready') throw new RequestError('文档没有读取成功')
    problem.value = articleProblem(form.value)
    if (problem.value) {
      notifyError(problem.value)
      throw new RequestError(problem.value)
    }
    saving.value = true
    runningSave = store().finally(() => {
      saving.value = false
      runningSave = undefined
    })
    return runningSave
  }

  return {
    form,
    status,
    saving,
    problem,
    draftKey,
    draftTime,
    editor,
    open,
    whenReady,
    syncBody,
    pushBody,
    discardDraft,
    save,
  }
}

export type ArticleFormState = ReturnType<typeof useArticleForm>
