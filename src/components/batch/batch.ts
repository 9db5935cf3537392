import { ref, type Ref } from 'vue'
import { Flag } from '@/api/codes/flag'
import { notifySuccess } from '@/core/notice'
import { useRecord, type RecordOptions, type RecordState } from '@/core/record'
import { ifPossible, type Reply } from '@/core/request'
import { shopReach, type Reach, type ReachChoice } from './reach'

/** What is chosen for one save: the next one begins without it, or a correction would reach everybody again. */
export interface BatchChoice extends ReachChoice {
  /** The ticked settings, where not all of them are applied. */
  keys?: string[]
  /** Whether those who come later start with the settings too. */
  is_default?: number
}

/** What a save writes, in words: by setting, its figures. */
export type Terms = Record<string, string[]>

interface BatchOptions<Form> extends Omit<RecordOptions<Form>, 'again' | 'applies' | 'editsStored'> {
  reach?: Reach
  /** All settings are applied. Otherwise only those with a ticked `BatchField`. */
  whole?: boolean
  /**
   * The figures that are written together, of ticked settings only. Those that weren't changed are told before the save:
   * they would take back without a word what an earlier one has agreed.
   */
  terms?: (form: Form) => Terms
  /** The same as somebody who was picked by name has them now. What all have already needn't be told. */
  termsOf?: (id: number, keys: string[] | undefined) => Reply<Terms[]>
  /** Who starts with the default settings. Empty where no save can reach them alone. */
  newcomers?: string
  /** A save also tells whether the stored settings are the default, so it begins with what is stored. */
  keepsDefault?: boolean
}

/** What BatchForm shows. */
export interface BatchState<Form extends object> extends RecordState<Form> {
  reach: Reach
  whole: boolean
  /** Why a save would change nothing for anybody. */
  problem: (form: Form) => string | undefined
  /** Whether a save only lacks whom it reaches. */
  lacksReach: (form: Form) => boolean
  /** Asked before a save. */
  question: (form: Form) => Promise<string | undefined>
  /** The key of controls that keep a choice of their own. */
  round: Readonly<Ref<number>>
}

export const isTicked = ({ keys }: BatchChoice, field: string) => !!keys?.includes(field)

/** With more of them, the question comes sooner than their answers. */
const mostRead = 10
const unknownTerms: Terms[] = [{}]

/** Ticks or unticks fields that are applied together. No key appears twice. */
export function tickKeys(keys: readonly string[], fields: readonly string[], ticked: boolean): string[] {
  return ticked ? [...new Set([...keys, ...fields])] : keys.filter((key) => !fields.includes(key))
}

/** What is ticked and was never filled in travels as null. Left out of the body, it would stay as it is at everybody. */
const tickedFields = ({ keys = [], ...form }: BatchChoice) =>
  Object.fromEntries(keys.map((key) => [key, Reflect.get(form, key) ?? null]))

/** Without the settings of which no figure is left. */
function pickFigures(terms: Terms, isPicked: (setting: string, figure: string) => boolean): Terms {
  const picked = Object.entries(terms).map(([setting, figures]) => [
    setting,
    figures.filter((figure) => isPicked(setting, figure)),
  ])
  return Object.fromEntries(picked.filter(([, figures]) => figures!.length))
}

/** The back end's stamps change with each save elsewhere, and no form shows them. */
const withoutStamps = (form: object): unknown =>
  JSON.parse(JSON.stringify(form, (field, value) => (/^(create|update)d?_(at|time)$/.test(field) ? undefined : value)))

/**
 * A `useRecord` for settings that are written to many at once. Each save begins with the stored settings, and with nothing
 * ticked and nobody chosen. BatchForm shows it.
 */
export function useBatch<Form extends BatchChoice>(
  read: () => Reply<{ item?: Form }>,
  write: (body: Form) => Promise<unknown>,
  {
    reach = shopReach,
    whole = false,
    terms = () => ({}),
    termsOf = async () => undefined,
    newcomers = '新商户',
    keepsDefault = false,
    done = '保存配置成功',
    toForm = (stored) => stored,
    check,
    ...options
  }: BatchOptions<Form> = {},
): BatchState<Form> {
  const noChoice = ({ is_default }: Form): BatchChoice => ({
    keys: whole ? undefined : [],
    is_default: keepsDefault && is_default === Flag.on ? Flag.on : Flag.off,
    ...reach.nobody(),
  })
  const isForNewcomers = (form: Form) => !!newcomers && reach.isNobody(form) && form.is_default === Flag.on

  function problem(form: Form) {
    if (!whole && !form.keys?.length) return '请勾选要同步的设置'
    return isForNewcomers(form) ? undefined : reach.problem(form)
  }

  const lacksReach = (form: Form) => !check?.(form) && (whole || !!form.keys?.length) && !!problem(form)

  /** What isn't chosen is left out, also where held input brought it back as null. */
  const body = ({ select, keys, ...form }: Form) =>
    reach.body({
      ...form,
      ...(!whole && { ...tickedFields({ ...form, keys }), keys }),
      select: select ?? undefined,
    } as Form)

  const state = useRecord<Form>(read, (form) => write(body(form)), {
    ...options,
    toForm: (stored) => ({ ...toForm(stored), ...noChoice(stored) }),
    check: (form) => check?.(form) ?? problem(form),
    applies: whole ? withoutStamps : tickedFields,
    done: '',
    again: false,
    editsStored: false,
  })
  const round = ref(0)

  /** As those whom the save reaches have them now. */
  async function termsNow(form: Form) {
    const ids = reach.named(form)
    if (!ids || ids.length > mostRead) return unknownTerms
    const found = await Promise.all(ids.map((id) => ifPossible(termsOf(id, form.keys))))
    return found.flatMap((now) => now ?? unknownTerms)
  }

  async function question(form: Form) {
    // Of many at once it is plain that the ticked settings are replaced.
    if (!whole && !reach.named(form)) return reach.question(form)
    const before = terms({ ...(JSON.parse(state.stored.value) as Form), keys: form.keys })
    const unchanged = pickFigures(terms(form), (setting, figure) => !!before[setting]?.includes(figure))
    const now = Object.keys(unchanged).length ? await termsNow(form) : []
    const replacing = pickFigures(unchanged, (setting, figure) => !now.every((one) => one[setting]?.includes(figure)))
    return reach.question(
      form,
      Object.entries(replacing).map(([setting, figures]) => `${setting}：${figures.join(' ')}`),
    )
  }

  async function save() {
    const id = state.of?.()
    const isDefaultAlone = isForNewcomers(state.record.value)
    if (!(await state.save())) return false
    notifySuccess(isDefaultAlone ? `${done}，仅${newcomers}使用` : done)
    round.value++
    // Another record may have been chosen, and typed into, during the save.
    if (id === state.of?.()) void state.startOver()
    return true
  }
  return {
    ...state,
    save,
    reach,
    whole,
    problem,
    lacksReach,
    question,
    round,
  }
}
