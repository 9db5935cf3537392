import { computed, inject, ref, type InjectionKey, type Ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useTabName } from '@/components/layout/tabName'
import { canOpen } from '@/core/canOpen'
import { conflictNotice, type MergeRules } from '@/core/merge'
import { notifySuccess } from '@/core/notice'
import { useRecord } from '@/core/record'
import { createRepeatGuard } from '@/core/repeatGuard'
import { refuseAnswer, type Reply } from '@/core/request'
import { sleep } from '@/core/tools'
import { elSource } from '@/store/access'
import { marketingPath, merchantSubsidyPath, type Side } from '../shared/activityRoutes'
import { areaRangeOf, checkAreas, withAreaRange, type ActivityCheck, type Terms } from './activityTerms'
import { toSubsidies, type NextScreen } from './afterSave'
import { currentSide } from './side'

/** After a lost answer the activity may exist already. */
const { sendOnce } = createRepeatGuard('创建活动', '营销活动')

const commonlyTied = [
  // Each crowd has ids of its own: member groups, fan groups or accounts.
  ['crowd', 'chat_list'],
  // Twice in all isn't twice a day.
  ['limit_type', 'limit_times'],
  // Each may be right, and both together more than the whole.
  ['platform_subsidy', 'agent_subsidy'],
]

interface EditorOptions<Form extends Terms> extends Pick<MergeRules, 'tied'> {
  /** A new activity: `newTerms()` or `newSchedule()`, and the kind's own fields. */
  blank: () => Form
  /** Sends the form. An editor whose fields travel in another shape converts them here. */
  save: (form: Form) => Reply<{ id?: number }>
  /** Reads the activity of the route's `id`. Without it the editor only creates. */
  read?: (query: { id: number }) => Reply<Partial<Form>>
  /** Reads what the editor starts from when the route has no `id`: fields of a new activity, or a stored one. */
  start?: () => Promise<Partial<Form>>
  /** Adapts the loaded activity, after the common fields were. */
  toForm?: (stored: Form) => Form
  /** Run in this order before the field rules. The first problem is shown as a notice, and nothing is sent. */
  checks?: ActivityCheck<Form>[]
  /** Asked before the save, for what is easily given away by mistake. Not asked again for what was stored so. */
  question?: (form: Form) => string | false
  /** False where the kind has no "生效区域", or uses `select` for something else. */
  areaRange?: boolean
  done?: string
  next?: NextScreen
  /** The pause between the success notice and the next screen, in milliseconds. */
  leavesAfter?: number
}

/** The state of a full-page activity editor, which ActivityForm shows. */
export function useActivityEditor<Form extends Terms>({
  blank,
  save,
  read,
  start = async () => ({}),
  toForm = (stored) => stored,
  checks = [checkAreas],
  question = () => false,
  areaRange = true,
  done = '活动保存成功',
  next = toSubsidies(),
  leavesAfter = 0,
  tied = [],
}: EditorOptions<Form>) {
  const route = useRoute()
  const router = useRouter()
  const side = currentSide()
  const isNew = !read || !route.params.id
  const setsAreaRange = areaRange && elSource(['SYS'])
  const ownChecks = setsAreaRange ? checks : checks.filter((check) => check !== checkAreas)
  let savedId = 0
  const attempts: string[] = []
  const storedTitle = ref<string>()
  useTabName(() => storedTitle.value)

  async function readStored() {
    const id = Number(route.params.id)
    const stored = id ? await read!({ id }) : undefined
    storedTitle.value = stored?.title
    // Saved without its id, the activity would be created a second time.
    return stored?.id ? withCommonFields(stored) : undefined
  }
  /** What a new activity started from, or was last sent as. */
  let newForm: Form | undefined
  /** Runs again before each save: another window may have created by then what there can be only one of. */
  async function readStart() {
    const given = await start()
    return given.id ? withCommonFields(given) : (newForm ??= { ...blank(), ...given })
  }
  function withCommonFields(stored: Partial<Form>) {
    const form: Terms = { ...stored, period_at: stored.period_at ?? [] }
    if ('goods_share' in form) form.goods_share ||= 1
    if (areaRange) form.select = areaRangeOf(stored)
    return form as Form
  }
  async function write(form: Form) {
    if (newForm && form.id) {
      newForm = undefined
      void state.startOver()
      throw refuseAnswer(conflictNotice)
    }
    const body = setsAreaRange ? withAreaRange(form) : form
    const answer = await (form.id
      ? save(body)
      : sendOnce([`${route.fullPath} ${form.title ?? JSON.stringify(form)}`], () => save(body), attempts))
    if (newForm) newForm = form
    savedId = form.id || answer?.id || 0
    notifySuccess(done)
    // Still saving: what is typed into a form that is about to go would be lost.
    if (leavesAfter) await sleep(leavesAfter)
  }
  const state = useRecord<Form>(async () => ({ item: await (isNew ? readStart() : readStored()) }), write, {
    blank,
    toForm: (form) => (form.id ? toForm(form) : form),
    done: '',
    // Reads at once, and takes an answer without the activity for a failure.
    of: () => true,
    again: false,
    editsStored: !isNew,
    tied: [...commonlyTied, ...tied],
  })
  const form = state.record
  const stored = computed((): Terms => (isNew || !state.stored.value ? {} : (JSON.parse(state.stored.value) as Terms)))

  function firstProblem() {
    for (const check of ownChecks) {
      const problem = check(form.value)
      if (problem) return problem
    }
    return undefined
  }

  const openQuestion = () => {
    const asked = question(form.value)
    return asked && asked !== question({ ...blank(), ...stored.value } as Form) ? asked : undefined
  }

  /** Replaces the route, so that "back" doesn't return to a form that was sent. */
  async function leave(nextScreen = next) {
    const wanted = nextScreen({ id: savedId, form: form.value, side })
    // The user may have gone to another tab while the answer was out.
    if (!wanted || router.currentRoute.value.path !== route.path) return
    const home = side === 'shop' ? '/business/index' : '/dashboard'
    await router.replace([wanted, marketingPath(side, 'allActivity')].find((to) => canOpen(router, to)) ?? home)
  }

  /** For the button's text. Any id will do: a new activity has none yet. */
  const leadsToSubsidies = computed(() => next({ id: 1, form: form.value, side })?.path === merchantSubsidyPath)

  return { state, form, stored, side, isNew, leadsToSubsidies, firstProblem, openQuestion, leave }
}
export type ActivityEditor<Form extends Terms> = ReturnType<typeof useActivityEditor<Form>>

interface EditedActivity {
  form: Ref<Terms>
  /** As it was read; without fields for a new activity. */
  stored: Readonly<Ref<Terms>>
  side: Side
  isNew: boolean
}
export const editedActivityKey: InjectionKey<EditedActivity> = Symbol('activity')

/** For the shared field blocks: the activity of the ActivityForm around them. */
export const useEditedActivity = () => inject(editedActivityKey)!
