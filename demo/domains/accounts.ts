import { randomUUID } from 'node:crypto'
import { Refusal, Table, withoutSignIn, type Domain } from '../kit'

export const accounts: Domain = {
  seed(records) {
    records.accounts = new Table()
  },
  endpoints: {
    'POST admin/login': withoutSignIn(({ platform, records, input, source }) => {
      const account = records.accounts.rows.find((one) => one.source === source && (one.account === input.account || one.mobile === input.account))
      if (!account || account.password !== input.password) throw new Refusal('账号或密码错误')
      const token = randomUUID()
      platform.sessions.set(token, { accountId: account.id })
      return { token }
    }),
  },
}
