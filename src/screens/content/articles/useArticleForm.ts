import { computed, nextTick, onBeforeUnmount, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { createArticle, fetchArticle, updateArticle, type Article } from '@/api/FileApi'
import type { StoredArticle } from '@/components/documents/articleTree'
import {
  dropDraft,
  endDraftKey,
  findDraft,
  fingerprintOf,
  formerDraft,
  holdDraftKey,
  isOutdated,
  isWantedBack,
  knownDraft,
  nextDraftKey,
  removeDraft,
  storeDraft,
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
import { notifyWarning } from '@/core/notice'
import { useRecord, type ResettableRecord } from '@/core/record'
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
  bringAlong,
  documentNamed,
  hasDraft,
  keyOf,
  openDocument,
  storedFields,
  storedForm,
  type OpenDocument,
  type SavedArticle,
} from './openDocument'
import {
  changeDraft,
  editors,
  editorsOn,
  isAnySaved,
  keepRest,
  noteTyping,
  originOf,
  otherSaveOf,
  saveOf,
  whileSaving,
  withoutTypingIn,
} from './openEditors'

interface ArticleFormOptions {
  /** To be opened in place of what the rest would open. */
  document?: OpenDocument
  /** The document to show; none for a new one. */
  id: () => number | undefined
  /** The folder of a new document. */
  groupId: () => number
  /** How many new documents were asked for: while one is being saved, the next can be begun. */
  newCount: () => number
  /** Without an id there is then nothing to show. */
  isEdit: () => boolean
  editor: Readonly<Ref<InstanceType<typeof RichTextEditor> | null>>
  onLoaded: (article: Article) => void
  onSaved: (article: StoredArticle, isShown: boolean) => void
}

const pauseInTyping = 1000
const { sendOnce } = createRepeatGuard('新建文档', '知识库')

/** It is saved to the end, also when the editor has gone on to another one. */
interface Opened {
  document: OpenDocument
  state: ResettableRecord<Article>
  /** Resolves with the back end's answer. */
  save: () => Promise<SavedArticle>
}

/** One document in the editor: a `useRecord` whose unsaved state is also a draft on this computer. */
export function useArticleForm(options: ArticleFormOptions) {
  const { id, groupId, newCount, isEdit, editor, onLoaded, onSaved } = options
  const opened = shallowRef(open(options.document ?? openDocument(groupId(), id())))
  const document = computed(() => opened.value.document)
  const draftKey = computed(() => keyOf(document.value))
  const holdKey = () => holdDraftKey(() => draftKey.value)
  let releaseKey = holdKey()
  const draft = computed(() => knownDraft(draftKey.value))
  /** The draft that the form shows. What differs from it was typed here since. */
  let shown: Draft | undefined
  /** The message of the last failed validation. */
  const problem = ref<string>()

  const form = computed({
    get: () => opened.value.state.record.value,
    set: (changed) => (opened.value.state.record.value = changed),
  })
  const saving = computed(() => opened.value.state.busy.value)
  const status = computed(() => {
    const { loading, failed } = opened.value.state
    if (failed.value) return 'failed'
    return loading.value || otherSaveOf(document.value) ? 'loading' : 'ready'
  })
  const isReady = () => status.value === 'ready'

  /**
   * A new document stays, unless it is being saved or written by the assistant: then the next one can be begun. In place of a
   * blank one, a text that waits may show.
   */
  function isOpen() {
    const { id: openId, groupId: openGroup } = document.value
    if (id()) return id() === openId
    const isBegun = (!!draft.value || isTypedInto()) && !saving.value && draft.value?.text !== 'growing'
    return !openId && groupId() === openGroup && isBegun
  }
  watch([id, groupId, newCount], ([, , count], [, , formerCount]) => {
    if (isOpen()) return
    keep()
    shown = undefined
    const former = document.value
    // Left blank, it is the next new one, too.
    if (draft.value?.text !== 'growing') releaseKey()
    const next = openDocument(groupId(), id())
    releaseKey()
    // What was written outside of the folders goes into the one where the next new document is begun.
    const isLoose = !former.id && former.groupId <= 0
    const loose = isLoose ? former : count === formerCount ? next : openDocument(0)
    const isMoved = !next.id && next.groupId > 0 && hasDraft(loose) && !hasDraft(next)
    opened.value = open(isMoved ? bringAlong(loose, next) : next)
    releaseKey = holdKey()
  })

  async function read(wanted: OpenDocument) {
    await otherSaveOf(wanted)
    const [answer] = await Promise.all([readStored(wanted), wanted.stored || findDraft(keyOf(wanted))])
    return answer
  }
  async function readStored(wanted: OpenDocument) {
    if (!wanted.id) return { item: isEdit() ? undefined : blankArticle(wanted.groupId) }
    const item = (await fetchArticle(wanted.id))?.item
    if (item && wanted === document.value) onLoaded(item)
    return { item: item && { ...item, id: wanted.id } }
  }

  /** Half a text must not pass for a whole one. */
  const isWhole = async (wanted: OpenDocument, title?: string) =>
    !knownDraft(keyOf(wanted))?.text ||
    confirmBox('正文不完整，保存后会换成这里的内容。', { title, confirm: '仍要保存', cancel: '取消' })
  /** For what is told of a document when another one is on the screen. */
  const nameIfLeft = (wanted: OpenDocument, { title }: Article) =>
    wanted === document.value && editors.has(result) && result.isShown.value ? undefined : `《${title}》`
  async function write(wanted: OpenDocument, saved: Article): Promise<SavedArticle> {
    const usedKey = keyOf(wanted)
    const sent = formToArticle(saved)
    async function create() {
      const created = await createArticle(sent)
      wanted.id = requiredId(created?.item?.id)
      endDraftKey(wanted.newKey)
      return created
    }
    const answer = await (wanted.id
      ? updateArticle({ ...sent, id: wanted.id })
      : sendOnce([`${wanted.owner} ${wanted.groupId} ${sent.title}`], create, wanted.attempts))
    wanted.wasSaved = true
    const rest = keepRest(result, wanted, usedKey, saved)
    if (wanted === document.value) shown = rest
    for (const other of editorsOn(wanted)) if (other !== result) other.followSave(saved)
    onSaved((answer?.item ?? sent) as StoredArticle, wanted === document.value)
    return answer
  }

  function open(wanted: OpenDocument): Opened {
    let answer: SavedArticle
    const state = useRecord<Article>(
      () => read(wanted),
      async (form) => (answer = await write(wanted, form)),
      {
        of: () => wanted,
        blank: () => blankArticle(wanted.groupId),
        toForm(stored) {
          const { openedAt, wasSaved } = wanted
          const form = articleToForm(stored)
          return { ...form, publish_at: form.publish_at || openedAt, type: wasSaved ? 'published' : form.type }
        },
        done: '文档保存成功',
        questionTitle: (form) => nameIfLeft(wanted, form),
        check(form) {
          problem.value = editor.value?.isUploading() ? uploadNotice : articleProblem(form)
          return problem.value ? { message: problem.value, type: 'error' } : undefined
        },
      },
    )
    watch(
      // The same text is news to a document that was opened again.
      [state.ready, state.stored],
      ([isReady, stored]) => {
        if (isReady) wanted.stored = stored
      },
      { flush: 'sync' },
    )
    async function save() {
      const title = nameIfLeft(wanted, state.record.value)
      // While the question stands, the assistant may finish the text.
      if (state.passes() && (await isWhole(wanted, title)) && (await state.save())) return answer
      const name = nameIfLeft(wanted, state.record.value)
      if (name) notifyWarning(`${name}没有保存成功${hasDraft(wanted) ? '，内容留在草稿里' : ''}`)
      throw new RequestError(problem.value ?? '文档没有保存成功')
    }
    return { document: wanted, state, save }
  }

  onShownAgain(() => {
    if (!isReady() || saving.value) return
    if (!isTypedInto() && draft.value !== shown) show(draft.value)
    void opened.value.state.load()
  })
  /** Another editor has saved this document: its draft lies over that now. */
  function followSave(saved: Article) {
    const { state } = opened.value
    if (!state.ready.value) return
    const isShownOnly = !isTypedInto()
    if (isShownOnly) show()
    state.takeSaved(saved)
    if (isShownOnly) show(draft.value)
  }

  /** What differs from what is stored, also once a running save has ended. */
  function fieldsNow() {
    const sent = opened.value.state.saving()?.sent
    const rest = sent && changedFields(JSON.parse(sent) as Article, form.value)
    return { ...changedFields(storedForm(document.value), form.value), ...rest }
  }
  const typedHere = () => Object.keys(changedFields({ ...storedForm(document.value), ...shown?.fields }, form.value))
  const isTypedInto = () => opened.value.state.ready.value && typedHere().length > 0
  const followsDraft = () => opened.value.state.ready.value && !typedHere().length

  /** The assistant's text has been undone. */
  function isAsBefore(content: string) {
    const before = formerDraft(draftKey.value)?.fields.content ?? storedForm(document.value).content
    return withoutMarkup(content) === withoutMarkup(String(before))
  }

  /** Makes what was typed here the document's draft. */
  function keep() {
    const former = draft.value
    if (former?.text !== 'growing') editor.value?.tellLatest()
    if (!isTypedInto()) return
    const fields = fieldsNow()
    const base = former?.fields.content === undefined ? fingerprintOf(storedForm(document.value).content) : former.base
    const origin = originOf(former)
    const before = origin?.editor === result ? origin.before : former
    // What was typed and taken back isn't somebody's own text.
    const typed = Object.keys(changedFields({ ...storedForm(document.value), ...before?.fields }, form.value))
    const edited = [...new Set([...(before?.edited ?? []), ...typed])]
    const isEmpty = !formerDraft(draftKey.value) && !Object.keys(fields).length
    const from = storedFields(document.value)
    const text = former?.text === 'cut' && isAsBefore(form.value.content) ? undefined : former?.text
    shown = isEmpty ? undefined : { ...former, fields, base, from, window: windowName, time: Date.now(), text, edited }
    if (shown) noteTyping(result, shown, former)
    changeDraft(document.value, (key) => (shown ? storeDraft(key, shown) : removeDraft(key)))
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
    form.value = { ...storedForm(document.value), ...wanted?.fields }
  }

  /**
   * A draft holds changes only, unless another one can be had back below it. Found again, it doesn't undo what others have
   * saved since; about the text a question follows.
   */
  function tidyDraft(of: OpenDocument) {
    const left = knownDraft(keyOf(of))
    if (!left || left.text === 'growing') return
    const stored = storedForm(of)
    const wanted = left.from && !originOf(left) ? withoutOutdated(left.fields, left.from, stored) : left.fields
    const fields = formerDraft(keyOf(of)) ? wanted : changedFields(stored, wanted)
    if (isSame(fields, left.fields)) return
    if (!Object.keys(fields).length) return removeDraft(keyOf(of))
    const tidied = { ...left, fields }
    const typedIn = originOf(left)?.editor
    if (typedIn) noteTyping(typedIn, tidied, left)
    storeDraft(keyOf(of), tidied)
  }
  async function restoreDraft() {
    const shownDocument = document.value
    tidyDraft(shownDocument)
    const restored = draft.value
    if (!restored) return
    const { content } = storedForm(shownDocument)
    if (!isOutdated(restored, content)) return show(restored)
    const title = nameIfLeft(shownDocument, storedForm(shownDocument))
    const isWanted = await isWantedBack(keyOf(shownDocument), restored, title)
    // Given up here, it doesn't stay on the screen in another editor either.
    changeDraft(shownDocument, (key) => isWanted && storeDraft(key, { ...restored, base: fingerprintOf(content) }))
  }
  /** It may last as long as a question. */
  let restoring: Promise<unknown> | undefined
  watch(
    () => opened.value.state.ready.value && document.value,
    (isReady) => {
      problem.value = undefined
      if (isReady) restoring = restoreDraft()
    },
    { immediate: true },
  )

  /** Gives back what stood there before the assistant wrote, or else what is stored. */
  async function discardDraft() {
    const before = formerDraft(draftKey.value)
    document.value.attempts = []
    show(before)
    changeDraft(document.value, dropDraft)
    if (before) return
    if (document.value.id) return opened.value.state.startOver()
    // The assistant may go on with what was given up, and not with the next one.
    const { newKey, ...rest } = document.value
    endDraftKey(newKey)
    opened.value = open(documentNamed({ ...rest, newKey: nextDraftKey(newKey) }))
  }
  /** The text is whole, says the person who has read it. */
  function acceptText() {
    keep()
    const whole = draft.value && { ...draft.value, text: undefined }
    if (whole) changeDraft(document.value, (key) => storeDraft(key, whole))
  }

  // What was left in other documents, or by a closed window, waits there.
  const isUnsaved = () => isTypedInto() || originOf(draft.value)?.editor === result
  useUnsavedInput({
    isChanged: () => draft.value?.text !== 'growing' && isUnsaved(),
    isSaving: () => isAnySaved() || draft.value?.text === 'growing',
    discard() {
      keep()
      if (!isUnsaved()) return
      const left = withoutTypingIn(result, draft.value)
      changeDraft(document.value, (key) => (left ? storeDraft(key, left) : removeDraft(key)))
    },
  })

  /** Waits for a document that is still being read, and rejects if there is none. */
  async function whenReady() {
    if (status.value === 'loading') await new Promise<void>((resolve) => watch(status, () => resolve(), { once: true }))
    if (!isReady()) throw new Error('文档加载失败')
    // The body is shown a moment later.
    await nextTick()
  }
  /** Resolves with the back end's answer. A call during a save joins it, and saves what was written since. */
  async function save(): Promise<SavedArticle> {
    await whenReady()
    const now = opened.value
    const running = saveOf(now.document)
    if (!running) keep()
    const isStillOpen = () => now === opened.value && editors.has(result)
    const answer = await (running ?? whileSaving(now.document, now.save)).catch((error: unknown) => {
      // It may have been changed back during the save.
      tidyDraft(now.document)
      throw error
    })
    if (!isStillOpen()) return answer
    // What was typed during the save is a draft of its own, under the id that a new document has got.
    keep()
    return running && draft.value ? save() : answer
  }

  const result = {
    form,
    document,
    status,
    saving,
    problem,
    draft,
    formerDraft: computed(() => formerDraft(draftKey.value)),
    editor,
    isShown: useShownScreen(),
    load: () => opened.value.state.load(),
    whenReady,
    whenRestored: () => restoring,
    keep,
    isTypedInto,
    followsDraft,
    followSave,
    show,
    discardDraft,
    acceptText,
    save,
  }
  editors.add(result)
  onScopeDispose(() => {
    editors.delete(result)
    releaseKey()
  })
  onBeforeUnmount(keep)
  window.addEventListener('pagehide', keep)
  onScopeDispose(() => window.removeEventListener('pagehide', keep))
  return result
}

export type ArticleFormState = ReturnType<typeof useArticleForm>
