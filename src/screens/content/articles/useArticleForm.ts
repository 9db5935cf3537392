import { computed, onBeforeUnmount, shallowRef, watch, type Ref } from 'vue'
import type { StoredArticle } from '@/components/documents/articleTree'
import { endDraftKey, nextDraftKey } from '@/components/editor/drafts'
import type RichTextEditor from '@/components/editor/RichTextEditor.vue'
import { useShownScreen } from '@/components/overlays/shownScreen'
import { useUnsavedInput } from '@/components/overlays/unsavedInput'
import { onShownAgain } from '@/core/keptScreen'
import { formerText } from './documentDraft'
import { isAnySaved, useForm, type View } from './documentForm'
import { bringAlong, documentNamed, hasDraft, openDocument, type OpenDocument } from './openDocument'

interface ArticleFormOptions {
  /** The document to show; none for a new one. */
  id: () => number | undefined
  /** The folder of a new document. */
  groupId: () => number
  /** How many new documents were asked for: while one is being saved, the next can be begun. */
  newCount: () => number
  /** Without an id there is then nothing to show. */
  isEdit: () => boolean
  editor: Readonly<Ref<InstanceType<typeof RichTextEditor> | null>>
  onSaved: (article: StoredArticle, isShown: boolean) => void
}

/** Chooses the document of an editor, and shows the form that all editors on it share. */
export function useArticleForm({ id, groupId, newCount, isEdit, editor, onSaved }: ArticleFormOptions) {
  const view: View = { editor, isShown: useShownScreen(), onSaved }
  const opened = shallowRef(enter(openDocument(groupId(), id())))
  const document = computed(() => opened.value.document)
  const form = computed(() => opened.value.form)

  function enter(wanted: OpenDocument) {
    const { form, release } = useForm(wanted)
    const isKnown = !form.state.loading.value
    // What was typed until now belongs to the editor below.
    form.keep()
    form.views.add(view)
    if (isKnown) void form.openAgain()
    return { document: wanted, form, release }
  }
  function leave() {
    const { form, release } = opened.value
    form.keep()
    form.views.delete(view)
    release()
  }

  /**
   * A new document stays, unless it is being saved or written by the assistant: then the next one can be begun. In place of a
   * blank one, a text that waits may show.
   */
  function isOpen() {
    const { id: openId, groupId: openGroup } = document.value
    if (id()) return id() === openId
    const { draft, isTypedInto, saving } = form.value
    const isBegun = (!!draft.value || isTypedInto()) && !saving.value && draft.value?.text !== 'growing'
    return !openId && groupId() === openGroup && isBegun
  }
  watch([id, groupId, newCount], ([, , count], [, , formerCount]) => {
    if (isOpen()) return
    const former = document.value
    const isGrowing = form.value.draft.value?.text === 'growing'
    // Left blank, it is the next new one, too.
    if (!isGrowing) leave()
    const next = openDocument(groupId(), id())
    if (isGrowing) leave()
    // What was written outside of the folders goes into the one where the next new document is begun.
    const isLoose = !former.id && former.groupId <= 0
    const loose = isLoose ? former : count === formerCount ? next : openDocument(0)
    const isMoved = !next.id && next.groupId > 0 && hasDraft(loose) && !hasDraft(next)
    opened.value = enter(isMoved ? bringAlong(loose, next) : next)
  })

  const status = computed(() => {
    const { state, saving } = form.value
    if (state.failed.value || (isEdit() && !document.value.id)) return 'failed'
    // While one editor saves a document, the others on it wait for the end.
    return state.loading.value || (saving.value && saving.value.view !== view) ? 'loading' : 'ready'
  })
  onShownAgain(() => {
    if (status.value === 'ready' && !form.value.saving.value) void form.value.state.load()
  })
  useUnsavedInput({
    isChanged: () => form.value.isUnsaved(view),
    isSaving: () => isAnySaved() || form.value.draft.value?.text === 'growing',
    discard: () => form.value.discard(view),
  })
  onBeforeUnmount(leave)

  async function discardDraft() {
    const { id, newKey, ...rest } = document.value
    await form.value.discardDraft()
    if (id || form.value.draft.value) return
    // The assistant may go on with what was given up, and not with the next one.
    leave()
    endDraftKey(newKey)
    opened.value = enter(documentNamed({ ...rest, newKey: nextDraftKey(newKey) }))
  }

  return {
    form: computed({
      get: () => form.value.state.record.value,
      set: (changed) => (form.value.state.record.value = changed),
    }),
    /** Drawing a long text takes a while: an editor that lies below another one draws it when that has gone. */
    content: computed<string>({
      get(drawn) {
        const { state, topView } = form.value
        return drawn === undefined || topView() === view ? state.record.value.content : drawn
      },
      set: (changed) => (form.value.state.record.value.content = changed),
    }),
    document,
    status,
    saving: computed(() => !!form.value.saving.value),
    problem: computed(() => form.value.problem.value),
    draft: computed(() => form.value.draft.value),
    /** What stood there before the unsaved text. */
    formerText: computed(() => formerText(document.value)),
    load: () => form.value.state.load(),
    keep: () => form.value.keep(),
    discardDraft,
    acceptText: () => form.value.acceptText(),
    save: () => form.value.save(view),
  }
}

export type ArticleFormState = ReturnType<typeof useArticleForm>
