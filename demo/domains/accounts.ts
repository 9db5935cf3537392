import { randomUUID } from 'node:crypto'
import { md5 } from 'js-md5'
import { Refusal, Table, text, withoutSignIn, type Account, type Call, type Domain } from '../kit'
import { agentPowers, clerkPowers, powerList, shopPowers } from './permissions'

/** Every SMS code of the demo: nobody here can receive one. */
export const smsCode = '123456'
export const demoPassword = 'lumaro'

const person = (id: number, account: string, names: string, mobile: string, rest: Partial<Account>): Account => ({
  id, account, names, mobile, password: md5(demoPassword), source: 'SYS', role: '', roles: [], merchant_ids: [], area_ids: [],
  avatar: `demo/avatar-${String(id).padStart(2, '0')}.webp`, ali_account: mobile, bank_code: '1002', bank_account: `62220200000000${mobile.slice(-4)}`,
  wx_work_id: '', webhook: '', balance: 0, created_at: 1735689600, ...rest,
})

function signIn({ platform, records, input, source }: Call) {
  const account = records.accounts.rows.find((one) => one.source === source && text(input.account) && (one.account === input.account || one.mobile === input.account))
  if (input.code ? !account || text(input.code) !== smsCode : !account || account.password !== input.password) throw new Refusal(input.code ? '验证码错误' : '账号或密码错误')
  const token = randomUUID()
  platform.sessions.set(token, { accountId: account!.id })
  return { token }
}

export const accounts: Domain = {
  seed(records) {
    records.accounts = new Table([
      person(1, 'admin', '平台管理员', '13800000001', { role: 'admin', roles: ['admin'] }),
      person(2, 'agent', '陈嘉禾', '13800000002', { source: 'AGENT', role: 'agent', roles: agentPowers, area_ids: [1, 2], agent_id: 1, balance: 12860.5 }),
      person(3, 'merchant', '林晓峰', '13800000003', { source: 'MERCHANT', role: 'superClerk', roles: shopPowers, merchant_ids: [1, 2, 3] }),
      person(4, 'clerk', '周雨桐', '13800000004', { source: 'MERCHANT', role: 'clerk', roles: clerkPowers, merchant_ids: [1] }),
    ])
  },
  endpoints: {
    'POST admin/login': withoutSignIn(signIn),
    'GET admin/info': ({ account: { password: _, ...info } }) => ({ info }),
    'PUT admin/info': ({ account, input }) => {
      if (input.password) {
        if (input.old_password !== account.password) throw new Refusal('原密码错误')
        if (input.confirm !== undefined && input.confirm !== input.password) throw new Refusal('两次输入的密码不一致')
        account.password = text(input.password)
      }
      for (const field of ['names', 'avatar', 'mobile', 'ali_account', 'bank_code', 'bank_account', 'wx_work_id', 'webhook']) if (field in input) Object.assign(account, { [field]: input[field] })
    },
    'GET admin/logout': ({ platform, token }) => { platform.sessions.delete(token) },
    'GET admin/sms': withoutSignIn(() => undefined),
    'GET role/powerList': () => ({ power_list: powerList }),
  },
}
