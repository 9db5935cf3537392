import { computed, effectScope, nextTick, onScopeDispose, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { createArticle, fetchArticle, updateArticle, type Article } from '@/api/FileApi'
import type { StoredArticle } from '@/components/documents/articleTree'
import { savedUnseen } from '@/components/documents/useArticles'
import {
  dropStep,
  endDraftKey,
  findDraft,
  isOutdated,
  isWantedBack,
  layersOf,
  replaceStep,
  storeDraft,
  useDraftKey,
  type Draft,
} from '@/components/editor/drafts'
import type RichTextEditor from '@/components/editor/RichTextEditor.vue'
import { uploadNotice } from '@/components/editor/uploadPicture'
import { confirmBox } from '@/core/confirm'
import { notifyWarning } from '@/core/notice'
import { useRecord } from '@/core/record'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError, requiredId } from '@/core/request'
import { debounce } from '@/core/tools'
import { articleProblem, articleToForm, blankArticle, formToArticle } from './articleForm'
import {
  changesIn,
  draftOf,
  withDraft,
  keepRest,
  keepTyped,
  knownForms,
  leaveToOthers,
  tidyDraft,
} from './documentDraft'
import { hasDraft, keyOf, registerDocument, storedForm, type OpenDocument, type SavedArticle } from './openDocument'

// A document has one form in this window, which all editors on it show: what is stored, with its draft laid over that.
// `keep` makes what was typed the draft, `follow` shows the draft as it is by now, `save` stores what is shown. How a draft is
// made up stands in `documentDraft`.
//
// A document is in one of these states:
// - reading (`state.loading`): nobody can type. Where that fails (`state.failed`), the user can have it read again.
// - as stored: it has no draft.
// - typed into (`isTypedInto`): at the next pause that becomes its draft.
// - unsaved: it has a `draft`, which outlives the form, the page and the window. One by the assistant is `growing` until it is
//   whole, or `cut` where it was broken off. `save` ends it; `discardDraft` (弃用) and `discard` (不保存) give back what lay
//   below it.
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

function createForm(document: OpenDocument) {
  document.openedAt = Date.now()
  const key = () => keyOf(document)
  useDraftKey(key)
  const draft = computed(() => draftOf(document))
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

  /** The save that runs, the editor in which it was begun, and the draft that it sends. */
  const saving = shallowRef<{ answer: Promise<SavedArticle>; view?: View; draft?: Draft }>()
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
    keepRest(document, usedKey, saved)
    shown = draft.value
    const article = (answer?.item ?? sent) as StoredArticle
    const { view } = saving.value!
    if (view) view.onSaved(article, views.has(view))
    else savedUnseen.value = article
  }

  const state = useRecord<Article>(read, write, {
    of: () => document,
    // Most often it stands beside a list that goes on without it.
    main: false,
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
  document.sent = () => state.saving()?.sent ?? state.sentUnread()

  /** Lays a draft over the stored document; without one, that shows. */
  function show(wanted?: Draft) {
    shown = wanted
    problem.value = undefined
    form.value = withDraft(document, wanted)
  }
  /** Its draft was changed: shows it. */
  function follow() {
    if (state.ready.value && draft.value !== shown) show(draft.value)
  }

  async function restoreDraft() {
    show()
    leaveToOthers(document)
    tidyDraft(document)
    const restored = draft.value
    const { content } = storedForm(document)
    if (restored && isOutdated(restored, content)) {
      if (await isWantedBack(key(), restored, nameIfLeft(storedForm(document))))
        storeDraft(key(), { ...restored, known: knownForms(document) })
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

  const isTypedInto = () => state.ready.value && Object.keys(changesIn(document, form.value, shown).typed).length > 0
  /** What lies below this editor's own layers. One that is being saved is nobody's until the end. */
  function layersBelow(view: View) {
    const layers = [...layersOf(key())]
    const isOwn = (layer?: Draft) => layer?.by === view && layer !== saving.value?.draft
    while (isOwn(layers.at(-1))) layers.pop()
    return layers
  }
  /** Makes what was typed the last layer of the document's draft. */
  function keep() {
    const view = topView()
    if (draft.value?.text !== 'growing') view?.editor.value?.tellLatest()
    if (!view || !isTypedInto()) return
    keepTyped(document, form.value, view, layersBelow(view))
    shown = draft.value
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
    dropStep(key())
    show(draft.value)
    if (!draft.value && document.id) await state.startOver()
  }
  /** The text is whole, says the person who has read it. */
  function acceptText() {
    keep()
    document.halfText = undefined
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
    // While the question stands, the assistant may finish the text.
    if (state.passes() && (await isWhole(nameIfLeft(form.value))) && (await state.save())) return answer
    // It may have been changed back during the save.
    tidyDraft(document)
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
      saving.value = { view, draft: draft.value, answer: send().finally(() => (saving.value = undefined)) }
    }
    const saved = await saving.value!.answer
    if (!views.size) return saved
    // What was typed during the save is a draft of its own, under the id that a new document has got.
    keep()
    return running && draft.value ? save(view) : saved
  }

  /** Whether something is unsaved that was typed in this editor. What waited there before isn't asked about. */
  function isUnsaved(view: View) {
    if (draft.value?.text === 'growing') return false
    return (topView() === view && isTypedInto()) || layersBelow(view).length < layersOf(key()).length
  }
  /** Gives up what was typed in this editor. */
  function discard(view: View) {
    if (topView() === view) keep()
    if (!isUnsaved(view)) return
    replaceStep(key(), layersBelow(view))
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
