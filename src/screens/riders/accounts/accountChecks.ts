export { mobileProblem, passwordProblem } from '@/components/forms/accountRules'

export const repetitionProblem = (repeated = '', password = '') =>
  repeated === password ? undefined : '两次密码不相同'

/** A form's password fields. The repetition is only compared; it never leaves the page. */
export interface TypedPasswords {
  password?: string
  confirm?: string
}

/** An empty password is left out, so that the stored one stays. */
export function withoutUnsentPasswords<Form extends TypedPasswords>(form: Form): Form {
  const body = { ...form }
  delete body.confirm
  if (!body.password) delete body.password
  return body
}
