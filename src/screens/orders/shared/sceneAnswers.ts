/*
 * Turns the stored answers of a form into rows for display. sceneRows takes the fields in their
 * own order, drops those whose answer isEmpty, and has shown put the rest under files, choices or
 * text, depending on the field's key. Whatever fits no special key ends up as text through asText.
 */
import type { SceneFormField } from '@/api/OrderApi'
import { parseTime } from '@/core/time'
import type { SceneAnswers } from './record'

interface Choice {
  label: string
  thumb?: string
}
/** An answer as it is shown: pictures, ticked choices or a text. */
export interface SceneRow {
  prop: string
  label: string
  tip: string
  files?: string[]
  choices?: Choice[]
  text?: string
}

/**
 * Zero and false count as answers; a plain falsy test would lose their rows.
 */
const isEmpty = (answer: unknown) =>
  answer === undefined || answer === null || answer === '' || (Array.isArray(answer) && !answer.length)
const asText = (answer: unknown) =>
  answer && typeof answer === 'object'
    ? [answer]
        .flat()
        .map((one) => (typeof one === 'object' ? JSON.stringify(one) : String(one)))
        .join('，')
    : String(answer)

function shown(
  { key, type, format, options = [] }: SceneFormField,
  answer: unknown,
): Pick<SceneRow, 'files' | 'choices' | 'text'> {
  // Values are compared as text, so a stored 2 finds an option with the value '2'. An answer that
  // matches no option becomes its own label.
  const choice = (value: unknown): Choice =>
    options.find((one) => String(one.value) === String(value)) ?? { label: asText(value) }
  if (key === 'form-upload' && Array.isArray(answer)) return { files: answer.map(String) }
  // Where parseTime yields nothing, the raw answer is shown instead.
  if (key === 'form-time' || (key === 'form-calendar' && type === 'date'))
    return { text: parseTime(answer as string | number, format || '{y}-{m}-{d}', true) || asText(answer) }
  if (key === 'form-radio') return { choices: [choice(answer)] }
  if (key === 'form-checkbox') return { choices: [answer].flat().map(choice) }
  return { text: asText(answer) }
}

/** One row for each question of a form that was answered. */
export const sceneRows = (fields: SceneFormField[] | undefined, answers: SceneAnswers): SceneRow[] =>
  (fields ?? []).flatMap((field) => {
    const answer = field.prop ? answers[field.prop] : undefined
    return isEmpty(answer)
      ? []
      : [{ prop: field.prop!, label: field.label || '-', tip: field.tipMsg ?? '', ...shown(field, answer) }]
  })
