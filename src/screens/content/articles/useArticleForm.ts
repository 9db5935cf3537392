import { computed, nextTick, ref, shallowRef, watch, type Ref } from 'vue'
import { createArticle, fetchArticle, updateArticle, type Article } from '@/api/FileApi'
import type { StoredArticle } from '@/components/documents/articleTree'
import { removeDraft } from '@/components/editor/drafts'
import type RichTextEditor from '@/components/editor/RichTextEditor.vue'
import { uploadNotice } from '@/components/editor/uploadPicture'
import { useHeldRecord } from '@/components/forms/heldInput'
import { confirmBox } from '@/core/confirm'
import { onShownAgain } from '@/core/keptScreen'
import { useRecord } from '@/core/record'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError } from '@/core/request'
import { articleProblem, articleToForm, blankArticle, draftKeyOf, formToArticle } from './articleForm'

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

/** The document in the editor. A new one gets its id from its first save and goes on as it stands. */
export interface OpenDocument {
  id?: number
  groupId: number
  openedAt: number
  wasSaved: boolean
  /** What was sent without an answer. */
  attempts: string[]
}

const { sendOnce } = createRepeatGuard('新建')

/** One document in the editor: a `useRecord` whose body also has a draft on this computer. */
export function useArticleForm({ id, groupId, isEdit, editor, onLoaded, onSaved }: ArticleFormOptions) {
  const open = shallowRef(opening())
  const draftKey = ref('')
  const draftTime = ref(0)
  /** The message of the last failed validation. */
  const problem = ref<string>()
  /** Set when a body was pushed before the rich-text editor had started. */
  let earlyPush: { store: boolean } | undefined

  function opening(): OpenDocument {
    return { id: id(), groupId: groupId(), openedAt: Date.now(), wasSaved: false, attempts: [] }
  }
  const nameDraft = () => (draftKey.value = draftKeyOf({ id: open.value.id, group_id: open.value.groupId }))
  nameDraft()
  watch(
    () => id() ?? `new in ${groupId()}`,
    (wanted) => {
      if (wanted === open.value.id) return
      open.value = opening()
      nameDraft()
    },
  )

  async function read() {
    const wanted = open.value
    if (!wanted.id) return { item: isEdit() ? undefined : blankArticle(wanted.groupId) }
    const item = (await fetchArticle(wanted.id))?.item
    if (item && wanted === open.value) {
      latestBody = item.content ?? ''
      onLoaded(item)
    }
    return { item: item && { ...item, id: wanted.id } }
  }

  let answer: Awaited<ReturnType<typeof createArticle>>
  /** The body when its save began. */
  let savedBody = ''
  /** As it was read last: by a save just before it writes. */
  let latestBody = ''
  /** Two people's texts can't be joined. */
  async function mayReplaceBody(body: string) {
    const { content: before } = JSON.parse(state.stored.value) as Article
    if (body === before || [before, body].includes(latestBody)) return true
    return confirmBox('正文刚被其他人修改过，保存后会换成这里的内容。', { confirm: '仍要保存', cancel: '取消' })
  }
  async function write(form: Article) {
    const document = open.value
    const usedDraft = draftKey.value
    const sent = formToArticle(form)
    if (document.id && !(await mayReplaceBody(form.content))) throw new RequestError('not replaced')
    answer = await (document.id
      ? updateArticle({ ...sent, id: document.id })
      : sendOnce([`${usedDraft} ${sent.title}`], () => createArticle(sent), document.attempts))
    document.id ??= answer?.item?.id
    document.wasSaved = true
    const isShown = document === open.value
    removeDraft(usedDraft)
    if (isShown) await settleDraft()
    onSaved((answer?.item ?? sent) as StoredArticle, isShown)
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
      savedBody = form.content
      problem.value = editor.value?.isUploading() ? uploadNotice : articleProblem(form)
      return problem.value ? { message: problem.value, type: 'error' } : undefined
    },
  })
  const { record: form, ready, failed, loading, busy: saving } = state
  useHeldRecord(state)
  /** Read again, another person's text would pass for the one that was changed here, and the save would not ask. */
  const isBodyChanged = () => form.value.content !== (JSON.parse(state.stored.value) as Article).content
  onShownAgain(() => ready.value && !saving.value && !isBodyChanged() && state.refresh())

  watch(
    () => ready.value && open.value,
    async (shown) => {
      if (!shown) return
      problem.value = earlyPush = undefined
      await nextTick()
      syncBody()
    },
    { immediate: true },
  )

  /** Waits for a document that is still being read, and rejects if there is none. */
  async function whenReady() {
    if (loading.value) await new Promise<void>((resolve) => watch(loading, () => resolve(), { once: true }))
    if (!ready.value) throw new Error('文档没有读取成功')
    // The body is shown a moment later.
    await nextTick()
  }

  /** The loaded body is in the rich-text editor by now. A local draft wins over it. */
  function syncBody() {
    const instance = editor.value?.getEditor()
    if (!ready.value || !instance || !editor.value) return
    if (earlyPush) return pushBody(earlyPush)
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
    if (editor.value.getContent() !== form.value.content) editor.value.setContent(form.value.content)
    editor.value.syncDraftState()
    if (!store) return
    instance.setDirty(true)
    editor.value.storeDraftNow()
  }

  function dropDraft(saved?: string) {
    editor.value?.discardDraft(saved)
    draftTime.value = 0
    earlyPush = undefined
  }

  /** After a save. What was typed meanwhile is a draft of its own, under the id that a new document has got. */
  async function settleDraft() {
    const wasTypedSince = form.value.content !== savedBody
    dropDraft(savedBody)
    nameDraft()
    await nextTick()
    if (!wasTypedSince) return
    editor.value?.getEditor()?.setDirty(true)
    editor.value?.storeDraftNow()
  }

  async function discardDraft() {
    dropDraft()
    await state.load()
  }

  let runningSave: Promise<unknown> | undefined
  async function saveNow() {
    await whenReady()
    if (await state.save()) return answer
    throw new RequestError(problem.value ?? '文档没有保存成功')
  }
  /** Resolves with the back end's answer. A call during a save joins that save. */
  function save() {
    runningSave ??= saveNow().finally(() => (runningSave = undefined))
    return runningSave
  }

  return {
    form,
    document: open,
    status: computed(() => (ready.value ? 'ready' : failed.value ? 'failed' : 'loading')),
    saving,
    problem,
    draftKey,
    draftTime,
    editor,
    load: state.load,
    whenReady,
    syncBody,
    pushBody,
    discardDraft,
    save,
  }
}

export type ArticleFormState = ReturnType<typeof useArticleForm>
