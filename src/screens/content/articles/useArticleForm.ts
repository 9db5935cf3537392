import { computed, nextTick, onBeforeUnmount, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { createArticle, fetchArticle, updateArticle, type Article } from '@/api/FileApi'
import type { StoredArticle } from '@/components/documents/articleTree'
import {
  dropDraft,
  findDraft,
  fingerprintOf,
  formerDraft,
  isOutdated,
  isWantedBack,
  knownDraft,
  removeDraft,
  setDraftAside,
  storeDraft,
  useDraftKey,
  type Draft,
} from '@/components/editor/drafts'
import { windowName } from '@/components/editor/openWindows'
import type RichTextEditor from '@/components/editor/RichTextEditor.vue'
import { uploadNotice } from '@/components/editor/uploadPicture'
import { useShownScreen } from '@/components/overlays/shownScreen'
import { useUnsavedInput } from '@/components/overlays/unsavedInput'
import { confirmBox } from '@/core/confirm'
import { onShownAgain } from '@/core/keptScreen'
import { isSame } from '@/core/merge'
import { useRecord } from '@/core/record'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError, requiredId } from '@/core/request'
import { debounce } from '@/core/tools'
import {
  articleProblem,
  articleToForm,
  blankArticle,
  changedFields,
  formToArticle,
  withoutOutdated,
} from './articleForm'
import { hasDraft, keyOf, openDocument, storedFields, storedForm, type OpenDocument } from './openDocument'
import {
  changeDraft,
  editors,
  editorsOn,
  keepRest,
  noteTyping,
  originOf,
  saveOf,
  whileSending,
  withoutTypingIn,
} from './openEditors'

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

const pauseInTyping = 1000
const { sendOnce } = createRepeatGuard('新建')

/** One document in the editor: a `useRecord` whose unsaved state is also a draft on this computer. */
export function useArticleForm({ id, groupId, isEdit, editor, onLoaded, onSaved }: ArticleFormOptions) {
  const open = shallowRef(openDocument(groupId(), id()))
  const draftKey = computed(() => keyOf(open.value))
  useDraftKey(() => draftKey.value)
  const draft = computed(() => knownDraft(draftKey.value))
  /** The draft that the form shows. What differs from it was typed here since. */
  let shown: Draft | undefined
  /** The message of the last failed validation. */
  const problem = ref<string>()

  watch(
    () => id() ?? `new in ${groupId()}`,
    (wanted) => {
      if (wanted === open.value.id) return
      keep()
      shown = undefined
      const former = open.value
      open.value = openDocument(groupId(), id())
      if (!former.id && former.groupId <= 0 && !open.value.id) bringAlong(former)
      setAside(former)
    },
  )
  /** The text of a new document waits for the next one that is begun, unless the assistant is still writing it. */
  function setAside(document: OpenDocument) {
    if (!document.id && !saveOf(document) && hasDraft(document)) setDraftAside(keyOf(document))
  }
  /** What was written before there was a folder goes into the first one. */
  function bringAlong(former: OpenDocument) {
    const written = knownDraft(keyOf(former))
    if (!written || !hasDraft(former) || draft.value) return
    storeDraft(draftKey.value, written)
    removeDraft(keyOf(former))
  }

  async function read() {
    const wanted = open.value
    await saveOf(wanted)
    const [answer] = await Promise.all([readStored(wanted), wanted.stored || findDraft(keyOf(wanted))])
    return answer
  }
  async function readStored(wanted: OpenDocument) {
    if (!wanted.id) return { item: isEdit() ? undefined : blankArticle(wanted.groupId) }
    const item = (await fetchArticle(wanted.id))?.item
    if (item && wanted === open.value) onLoaded(item)
    return { item: item && { ...item, id: wanted.id } }
  }

  let answer: Awaited<ReturnType<typeof createArticle>>
  /** Half a text must not pass for a whole one. */
  const isWhole = async () =>
    !draft.value?.text || confirmBox('正文不完整，保存后会换成这里的内容。', { confirm: '仍要保存', cancel: '取消' })
  async function write(form: Article) {
    const document = open.value
    const usedDraft = draftKey.value
    const sent = formToArticle(form)
    if (!(await isWhole())) throw new RequestError('not replaced')
    async function create() {
      const created = await createArticle(sent)
      document.id = requiredId(created?.item?.id)
      return created
    }
    keep()
    await whileSending(usedDraft, async () => {
      answer = await (document.id
        ? updateArticle({ ...sent, id: document.id })
        : sendOnce([`${usedDraft} ${sent.title}`], create, document.attempts))
      document.wasSaved = true
      const rest = keepRest(result, document, usedDraft, form)
      if (document === open.value) shown = rest
      for (const other of editorsOn(document)) if (other !== result) other.followSave(form)
    })
    onSaved((answer?.item ?? sent) as StoredArticle, document === open.value)
  }

  const state = useRecord<Article>(read, write, {
    of: () => open.value,
    blank: () => blankArticle(open.value.groupId),
    toForm(stored) {
      const { openedAt, wasSaved } = open.value
      const form = articleToForm(stored)
      return { ...form, publish_at: form.publish_at || openedAt, type: wasSaved ? 'published' : form.type }
    },
    done: '文档保存成功',
    check(form) {
      problem.value = editor.value?.isUploading() ? uploadNotice : articleProblem(form)
      return problem.value ? { message: problem.value, type: 'error' } : undefined
    },
  })
  const { record: form, ready, failed, loading, busy: saving } = state
  watch(
    // The same text is news to a document that was opened again.
    [ready, state.stored],
    ([isReady, stored]) => {
      if (isReady) open.value.stored = stored
    },
    { flush: 'sync' },
  )
  onShownAgain(() => {
    if (!ready.value || saving.value) return
    if (!isTypedInto() && draft.value !== shown) show(draft.value)
    void state.load()
  })
  /** Another editor has saved this document: its draft lies over that now. */
  function followSave(saved: Article) {
    if (!ready.value || saving.value) return
    const isShownOnly = !isTypedInto()
    if (isShownOnly) show()
    state.takeSaved(saved)
    if (isShownOnly) show(draft.value)
  }

  const fieldsNow = () => changedFields(storedForm(open.value), form.value)
  const isTypedInto = () => ready.value && !isSame(fieldsNow(), shown?.fields ?? {})

  /** Makes what was typed here the document's draft. */
  function keep() {
    const former = draft.value
    if (former?.text !== 'growing') editor.value?.tellLatest()
    if (!isTypedInto()) return
    const fields = fieldsNow()
    const base = former?.fields.content === undefined ? fingerprintOf(storedForm(open.value).content) : former.base
    const typedNow = Object.keys(changedFields({ ...storedForm(open.value), ...shown?.fields }, form.value))
    const edited = [...new Set([...(former?.edited ?? []), ...typedNow])]
    const isEmpty = !formerDraft(draftKey.value) && !Object.keys(fields).length
    const from = storedFields(open.value)
    shown = isEmpty ? undefined : { ...former, fields, base, from, window: windowName, time: Date.now(), edited }
    if (shown) noteTyping(result, shown, former)
    changeDraft(open.value, (key) => (shown ? storeDraft(key, shown) : removeDraft(key)))
  }
  watch(
    form,
    debounce(() => editors.has(result) && keep(), pauseInTyping),
    { deep: true },
  )

  /** Lays a draft over the stored document; without one, that shows. */
  function show(wanted?: Draft) {
    if (wanted && wanted === shown) return
    shown = wanted
    problem.value = undefined
    form.value = { ...storedForm(open.value), ...wanted?.fields }
  }

  /** A draft that is found again doesn't undo what others have saved since. About the text a question follows. */
  function dropOutdatedFields(document: OpenDocument) {
    const left = knownDraft(keyOf(document))
    if (!left?.from || originOf(left)) return
    const fields = withoutOutdated(left.fields, left.from, storedForm(document))
    if (isSame(fields, left.fields)) return
    if (Object.keys(fields).length) storeDraft(keyOf(document), { ...left, fields })
    else removeDraft(keyOf(document))
  }
  async function restoreDraft() {
    const document = open.value
    dropOutdatedFields(document)
    const restored = draft.value
    if (!restored) return
    const { content } = storedForm(document)
    if (!isOutdated(restored, content)) return show(restored)
    const isWanted = await isWantedBack(keyOf(document), restored)
    // Given up here, it doesn't stay on the screen in another editor either.
    changeDraft(document, (key) => isWanted && storeDraft(key, { ...restored, base: fingerprintOf(content) }))
  }
  watch(
    () => ready.value && open.value,
    (isReady) => {
      problem.value = undefined
      if (isReady) void restoreDraft()
    },
    { immediate: true },
  )

  /** Gives back what stood there before the assistant wrote, or else what is stored. */
  async function discardDraft() {
    const before = formerDraft(draftKey.value)
    show(before)
    changeDraft(open.value, dropDraft)
    if (!before) await state.startOver()
  }
  /** The text is whole, says the person who has read it. */
  function acceptText() {
    keep()
    const whole = draft.value && { ...draft.value, text: undefined }
    if (whole) changeDraft(open.value, (key) => storeDraft(key, whole))
  }

  // What was left in other documents, or by a closed window, waits there.
  const isUnsaved = () => isTypedInto() || originOf(draft.value)?.editor === result
  useUnsavedInput({
    isChanged: () => draft.value?.text !== 'growing' && isUnsaved(),
    isSaving: () => saving.value || draft.value?.text === 'growing',
    discard() {
      keep()
      if (!isUnsaved()) return
      const left = withoutTypingIn(result, draft.value)
      changeDraft(open.value, (key) => (left ? storeDraft(key, left) : removeDraft(key)))
    },
  })

  /** Waits for a document that is still being read, and rejects if there is none. */
  async function whenReady() {
    if (loading.value) await new Promise<void>((resolve) => watch(loading, () => resolve(), { once: true }))
    if (!ready.value) throw new Error('文档没有读取成功')
    // The body is shown a moment later.
    await nextTick()
  }

  let runningSave: Promise<unknown> | undefined
  async function saveNow() {
    await whenReady()
    const document = open.value
    const isSaved = await state.save()
    // What was typed during the save is a draft of its own, under the id that a new document has got.
    if (document === open.value && editors.has(result)) keep()
    if (isSaved) return answer
    throw new RequestError(problem.value ?? '文档没有保存成功')
  }
  /** Resolves with the back end's answer. A call during a save joins that save. */
  function save() {
    runningSave ??= saveNow().finally(() => (runningSave = undefined))
    return runningSave
  }

  const result = {
    form,
    document: open,
    status: computed(() => (ready.value ? 'ready' : failed.value ? 'failed' : 'loading')),
    saving,
    problem,
    draft,
    formerDraft: computed(() => formerDraft(draftKey.value)),
    editor,
    isShown: useShownScreen(),
    load: state.load,
    whenReady,
    keep,
    isTypedInto,
    followSave,
    show,
    discardDraft,
    acceptText,
    save,
  }
  editors.add(result)
  onScopeDispose(() => {
    editors.delete(result)
    setAside(open.value)
  })
  onBeforeUnmount(keep)
  window.addEventListener('pagehide', keep)
  onScopeDispose(() => window.removeEventListener('pagehide', keep))
  return result
}

export type ArticleFormState = ReturnType<typeof useArticleForm>
