import type { FormRules } from 'element-plus'
import { mobileProblem, passwordRule, ruleOf } from '@/components/forms/accountRules'

function nameProblem(name: string) {
  if (!name) return '请输入代理名'
  return /[\u4e00-\u9fa5]/.test(name) ? '用户名不能是汉字' : undefined
}
const withNotice = { notifies: true }

export const agentRules = (isNew: boolean): FormRules => ({
  // Checked when a user is picked, not when the field is left for its button.
  uid: { ...ruleOf((uid) => (Number(uid) > 0 ? undefined : '请选择用户'), withNotice), trigger: 'change' },
  names: ruleOf(nameProblem, withNotice),
  mobile: ruleOf(mobileProblem, withNotice),
  password: passwordRule(isNew),
  real_name: { required: true, message: '请输入真实姓名', trigger: 'blur' },
})
