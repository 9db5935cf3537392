import { computed, effectScope, nextTick, onScopeDispose, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { createArticle, fetchArticle, updateArticle, type Article } from '@/api/FileApi'
import type { StoredArticle } from '@/components/documents/articleTree'
import { savedUnseen } from '@/components/documents/useArticles'
import {
  dropDraft,
  endDraftKey,
  findDraft,
  fingerprintOf,
  formerDraft,
  isOutdated,
  isWantedBack,
  knownDraft,
  leaveCovered,
  removeDraft,
  storeDraft,
  useDraftKey,
  type Draft,
} from '@/components/editor/drafts'
import type RichTextEditor from '@/components/editor/RichTextEditor.vue'
import { uploadNotice } from '@/components/editor/uploadPicture'
import { confirmBox } from '@/core/confirm'
import { isSame } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { useRecord } from '@/core/record'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError, requiredId } from '@/core/request'
import { withoutMarkup } from '@/core/richText'
import { debounce } from '@/core/tools'
import {
  articleProblem,
  articleToForm,
  blankArticle,
  changedFields,
  formToArticle,
  withoutOutdated,
} from './articleForm'
import {
  hasDraft,
  keyOf,
  registerDocument,
  storedFields,
  storedForm,
  type OpenDocument,
  type SavedArticle,
} from './openDocument'

// A document has one form in this window, which all editors on it show: what is stored, with its draft laid over that.
// `keep` makes what was typed the draft, `follow` shows the draft as it is by now, `save` stores what is shown.
//
// A document is in one of these states:
// - reading (`state.loading`): nobody can type. Where that fails (`state.failed`), it is read once more.
// - as stored: it has no draft.
// - typed into (`isTypedInto`): at the next pause that becomes its draft.
// - unsaved: it has a `draft`, which outlives the form, the page and the window. One by the assistant is `growing` until it is
//   whole, or `cut` where it was broken off. It ends as stored by `save`, `discardDraft` or `discard`.
// - being saved (`saving`): what is typed meanwhile is the next draft. After a refusal it is as unsaved as before.

const pauseInTyping = 1000
const { sendOnce } = createRepeatGuard('新建文档', '知识库')

/** An editor that shows a document. The one on top is typed into: a picker's lies over that of the page. */
export interface View {
  editor: Readonly<Ref<InstanceType<typeof RichTextEditor> | null>>
  isShown: Ref<boolean>
  /** `isShown` is false if it has gone on to another document. */
  onSaved: (article: StoredArticle, isShown: boolean) => void
}

/** In which editor a draft was typed since this page was loaded, and what stood there before. */
const origins = new WeakMap<Draft, { view: View; before?: Draft }>()

function createForm(document: OpenDocument) {
  document.openedAt = Date.now()
  const key = () => keyOf(document)
  useDraftKey(key)
  const draft = computed(() => knownDraft(key()))
  /** The draft that the form shows. What differs from it was typed since. */
  let shown: Draft | undefined
  /** The message of the last failed validation. */
  const problem = ref<string>()

  const views = shallowReactive(new Set<View>())
  /** Shown ones come last, and of these the one that was opened last. */
  const topView = () => [...views].sort((one, other) => Number(one.isShown.value) - Number(other.isShown.value)).at(-1)
  /** For what is told of a document when another one is on the screen. */
  const nameIfLeft = ({ title }: Article) => (topView()?.isShown.value ? undefined : `《${title}》`)

  async function read() {
    const { id, groupId } = document
    const item = (await (id ? fetchArticle(id) : Promise.resolve({ item: blankArticle(groupId) })))?.item
    // Found later, it would replace what has been typed until then.
    if (state.loading.value) await findDraft(key())
    return { item: item && { ...item, id } }
  }

  /** The save that runs, and the editor in which it was begun. */
  const saving = shallowRef<{ answer: Promise<SavedArticle>; view?: View }>()
  let answer: SavedArticle
  async function write(saved: Article) {
    const usedKey = key()
    const sent = formToArticle(saved)
    async function create() {
      const created = await createArticle(sent)
      document.id = requiredId(created?.item?.id)
      registerDocument(document)
      endDraftKey(document.newKey)
      return created
    }
    // Corrected after a lost answer, it is still the same document.
    const names = [`${document.owner} ${document.groupId} ${sent.title}`, document.newKey]
    answer = await (document.id ? updateArticle({ ...sent, id: document.id }) : sendOnce(names, create))
    document.wasSaved = true
    shown = keepRest(usedKey, saved)
    const article = (answer?.item ?? sent) as StoredArticle
    const { view } = saving.value!
    if (view) view.onSaved(article, views.has(view))
    else savedUnseen.value = article
  }
  /** What was typed or written since `saved` was sent is left of its draft, over what is stored now. */
  function keepRest(usedKey: string, saved: Article) {
    const latest = knownDraft(usedKey)
    const fields = changedFields(saved, latest?.fields ?? {})
    leaveCovered(usedKey, saved.content)
    removeDraft(usedKey)
    if (!latest || !Object.keys(fields).length) return undefined
    const from = { ...saved, content: undefined }
    const edited = latest.edited?.filter((name) => name in fields)
    const rest = { ...latest, fields, base: fingerprintOf(saved.content), from, edited }
    const origin = origins.get(latest)
    if (origin) origins.set(rest, { view: origin.view })
    storeDraft(key(), rest)
    return rest
  }

  const state = useRecord<Article>(read, write, {
    of: () => document,
    blank: () => blankArticle(document.groupId),
    toForm(stored) {
      const { openedAt, wasSaved } = document
      const form = articleToForm(stored)
      return { ...form, publish_at: form.publish_at || openedAt, type: wasSaved ? 'published' : form.type }
    },
    done: '文档保存成功',
    questionTitle: nameIfLeft,
    check(form) {
      const isUploading = [...views].some(({ editor }) => editor.value?.isUploading())
      problem.value = isUploading ? uploadNotice : articleProblem(form)
      return problem.value ? { message: problem.value, type: 'error' } : undefined
    },
  })
  const form = state.record

  /** Lays a draft over the stored document; without one, that shows. */
  function show(wanted?: Draft) {
    shown = wanted
    problem.value = undefined
    form.value = { ...storedForm(document), ...wanted?.fields }
  }
  /** Its draft was changed: shows it. */
  function follow() {
    if (state.ready.value && draft.value !== shown) show(draft.value)
  }

  /**
   * A draft holds changes only, unless another one can be had back below it. Found again, it doesn't undo what others have
   * saved since; about the text a question follows.
   */
  function tidyDraft() {
    const left = draft.value
    if (!left || left.text === 'growing') return
    const stored = storedForm(document)
    const wanted = left.from && !origins.has(left) ? withoutOutdated(left.fields, left.from, stored) : left.fields
    const fields = formerDraft(key()) ? wanted : changedFields(stored, wanted)
    if (isSame(fields, left.fields)) return
    if (!Object.keys(fields).length) return removeDraft(key())
    const tidied = { ...left, fields }
    const origin = origins.get(left)
    if (origin) origins.set(tidied, origin)
    storeDraft(key(), tidied)
  }
  async function restoreDraft() {
    show()
    tidyDraft()
    const restored = draft.value
    const { content } = storedForm(document)
    if (restored && isOutdated(restored, content)) {
      if (await isWantedBack(key(), restored, nameIfLeft(storedForm(document))))
        storeDraft(key(), { ...restored, base: fingerprintOf(content) })
    }
    follow()
  }
  /** It may last as long as a question. */
  let restoring: Promise<unknown> | undefined
  // At once, so that no editor shows the stored text in between.
  watch(
    [state.loading, state.stored],
    ([isLoading, stored], [wasLoading]) => {
      if (!state.ready.value) return
      document.stored = stored
      if (wasLoading && !isLoading) restoring = restoreDraft()
    },
    { flush: 'sync' },
  )

  function isTypedInto() {
    const before = { ...storedForm(document), ...shown?.fields }
    return state.ready.value && Object.keys(changedFields(before, form.value)).length > 0
  }
  /** The assistant's text has been undone. */
  function isAsBefore(content: string) {
    const before = formerDraft(key())?.fields.content ?? storedForm(document).content
    return withoutMarkup(content) === withoutMarkup(String(before))
  }
  /** What differs from what is stored, and from what a running save will have stored. */
  function unsavedFields() {
    const sent = state.saving()?.sent
    const fields = changedFields(storedForm(document), form.value)
    return sent ? { ...fields, ...changedFields(JSON.parse(sent) as Article, form.value) } : fields
  }
  /** Makes what was typed the document's draft. */
  function keep() {
    const former = draft.value
    const view = topView()
    if (former?.text !== 'growing') view?.editor.value?.tellLatest()
    if (!isTypedInto()) return
    const stored = storedForm(document)
    const fields = unsavedFields()
    if (!formerDraft(key()) && !Object.keys(fields).length) {
      shown = undefined
      return removeDraft(key())
    }
    const origin = former && origins.get(former)
    const before = origin?.view === view ? origin?.before : former
    // What was typed and taken back isn't somebody's own text.
    const typed = Object.keys(changedFields({ ...stored, ...before?.fields }, form.value))
    shown = {
      ...former,
      fields,
      base: former?.fields.content === undefined ? fingerprintOf(stored.content) : former.base,
      from: storedFields(document),
      time: Date.now(),
      text: former?.text === 'cut' && isAsBefore(form.value.content) ? undefined : former?.text,
      edited: [...new Set([...(before?.edited ?? []), ...typed])],
    }
    if (view) origins.set(shown, { view, before })
    storeDraft(key(), shown)
  }
  watch(
    form,
    debounce(() => views.size && keep(), pauseInTyping),
    { deep: true },
  )
  window.addEventListener('pagehide', keep)
  onScopeDispose(() => window.removeEventListener('pagehide', keep))

  /** Another editor shows it, too: it is read anew, and the draft laid over that. */
  async function openAgain() {
    keep()
    // A save reads it in any case.
    if (!saving.value) await state.startOver()
  }

  /** Gives back what stood there before the assistant wrote, or else what is stored. */
  async function discardDraft() {
    dropDraft(key())
    show(draft.value)
    if (!draft.value && document.id) await state.startOver()
  }
  /** The text is whole, says the person who has read it. */
  function acceptText() {
    keep()
    if (draft.value) storeDraft(key(), { ...draft.value, text: undefined })
    follow()
  }

  /** Waits for a document that is still being read, and rejects if there is none. */
  async function whenReady() {
    if (state.loading.value) await new Promise<void>((resolve) => watch(state.loading, () => resolve(), { once: true }))
    if (!state.ready.value) throw new Error('文档加载失败')
    // The body is shown a moment later.
    await nextTick()
  }
  /** Half a text must not pass for a whole one. */
  const isWhole = async (title?: string) =>
    !draft.value?.text ||
    confirmBox('正文不完整，保存后会换成这里的内容。', { title, confirm: '仍要保存', cancel: '取消', danger: true })

  async function send(): Promise<SavedArticle> {
    // Until the end, its draft is what is saved, and belongs to no editor.
    const saved = draft.value
    const origin = saved && origins.get(saved)
    if (saved) origins.delete(saved)
    // While the question stands, the assistant may finish the text.
    if (state.passes() && (await isWhole(nameIfLeft(form.value))) && (await state.save())) return answer
    if (saved && origin) origins.set(saved, origin)
    // It may have been changed back during the save.
    tidyDraft()
    const name = nameIfLeft(form.value)
    if (name) notifyWarning(`${name}保存失败${hasDraft(document) ? '，内容留在草稿里' : ''}`)
    throw new RequestError(problem.value ?? '文档保存失败')
  }
  /** Resolves with the back end's answer. A call during a save joins it, and saves what was written since. */
  async function save(view = topView()): Promise<SavedArticle> {
    await whenReady()
    const running = saving.value
    if (!running) {
      keep()
      saving.value = { view, answer: send().finally(() => (saving.value = undefined)) }
    }
    const saved = await saving.value!.answer
    if (!views.size) return saved
    // What was typed during the save is a draft of its own, under the id that a new document has got.
    keep()
    return running && draft.value ? save(view) : saved
  }

  const isTypedIn = (view: View, typed = draft.value) => !!typed && origins.get(typed)?.view === view
  /** Whether something is unsaved that was typed in this editor. What waited there before isn't asked about. */
  const isUnsaved = (view: View) =>
    draft.value?.text !== 'growing' && ((topView() === view && isTypedInto()) || isTypedIn(view))
  /** Gives up what was typed in this editor. */
  function discard(view: View) {
    if (topView() === view) keep()
    if (!isUnsaved(view)) return
    let left = draft.value
    while (left && isTypedIn(view, left)) left = origins.get(left)!.before
    if (left) storeDraft(key(), left)
    else removeDraft(key())
    follow()
  }

  return {
    state,
    views,
    topView,
    problem,
    draft,
    saving,
    keep,
    isTypedInto,
    follow,
    openAgain,
    discardDraft,
    acceptText,
    whenReady,
    whenRestored: () => restoring,
    save,
    isUnsaved,
    discard,
  }
}
export type DocumentForm = ReturnType<typeof createForm>

interface UsedForm {
  form: DocumentForm
  users: number
  stop: () => void
}
const usedForms = new Map<OpenDocument, UsedForm>()
export const formOn = (document: OpenDocument) => usedForms.get(document)?.form
export const isAnySaved = () => [...usedForms.values()].some(({ form }) => form.saving.value)

function beginForm(document: OpenDocument): UsedForm {
  const scope = effectScope(true)
  const begun = { form: scope.run(() => createForm(document))!, users: 0, stop: () => scope.stop() }
  usedForms.set(document, begun)
  return begun
}

/** The document's form, for as long as somebody shows, reads or saves it. */
export function useForm(document: OpenDocument) {
  const used = usedForms.get(document) ?? beginForm(document)
  const { form } = used
  used.users++
  function drop() {
    if (--used.users) return
    used.stop()
    usedForms.delete(document)
  }
  /** A save goes on to its end. */
  const release = () => (form.saving.value ? void form.saving.value.answer.catch(() => {}).then(drop) : drop())
  return { form, release }
}
