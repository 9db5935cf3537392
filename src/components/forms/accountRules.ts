import type { FormItemRule } from 'element-plus'
import { notifyError } from '@/core/notice'

const mobileLength = 11
const shortestPassword = 6

/** A required field's rule. `notifies` says whether its message is shown in a notice too. */
export function ruleOf(problemOf: (text: string) => string | undefined, { notifies = false } = {}): FormItemRule {
  return {
    required: true,
    trigger: 'blur',
    validator(_rule, value, done) {
      const problem = problemOf(String(value ?? ''))
      if (problem && notifies) notifyError(problem)
      done(problem)
    },
  }
}

/** A stored number may come as a number. */
export function mobileProblem(mobile: string | number | undefined) {
  if (!mobile) return '请输入手机号'
  return String(mobile).length === mobileLength ? undefined : '请输入正确的手机号'
}

export const passwordProblem = (password = '') => (password.length < shortestPassword ? '密码不能少于6位' : undefined)

/** A stored account keeps its password when the field stays empty. */
export const passwordRule = (isNew: boolean): FormItemRule => ({
  ...ruleOf((password) => (password || isNew ? passwordProblem(password) : undefined), { notifies: isNew }),
  required: isNew,
})
