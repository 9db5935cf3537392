import { isSame } from '@/core/merge'

/**
 * Prices for some customers beside the usual one, `pay_price`. Empty in the form, they follow the usual price, which is
 * stored in their place: a price that equals it opens as empty, or it would stay behind when the usual one changes.
 */
export function emptyWhereUsual<Form extends { pay_price?: unknown }>(form: Form, fields: (keyof Form)[]): Form {
  const usual = fields.filter((field) => isSame(form[field], form.pay_price))
  return { ...form, ...Object.fromEntries(usual.map((field) => [field, null])) }
}

export const filledWithUsual = <Form extends { pay_price?: unknown }>(form: Form, fields: (keyof Form)[]): Form => ({
  ...form,
  ...Object.fromEntries(fields.map((field) => [field, form[field] ?? form.pay_price])),
})
