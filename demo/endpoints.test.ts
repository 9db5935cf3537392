import { expect, it } from 'vitest'
import { Table, type Call, type Fields, type Row } from './kit'
import { Platform } from './platform'
import { whose } from './rights'

/** In every table, the record of this id is somebody else's. */
const id = 990001
const input = { id, ids: [id], list: [id], title: '别人的', status: 2, item: { id, title: '别人的', status: 2 } }

it.each([
  ['an agent', 2, { 'x-area': '1' }],
  ["a shop's owner", 3, { 'merchant-id': '1' }],
])("no endpoint lets %s change others' records", async (_who, accountId, headers) => {
  const platform = new Platform()
  const signIn = () => platform.sessions.set('token', { accountId })
  signIn()
  const { records } = platform
  const account = platform.accountOf('token')!
  const caller = { records, account, source: account.source } as Call

  const tables = Object.entries(records as unknown as Record<string, Table<Row & Fields>>)
  const others = tables.flatMap(([name, table]) => {
    const isTheirs = (row: Row & Fields) => whose(caller, table.ownersOf(row, records)) !== 'own'
    const model = table instanceof Table && table.rows.find(isTheirs)
    const row = model && table.add({ ...structuredClone(model), id })
    return row && isTheirs(row) ? { name, table, before: JSON.stringify(row) } : []
  })

  const changes: string[] = []
  for (const key of platform.endpointKeys()) {
    // One of them signs out.
    signIn()
    const [method = '', path = ''] = key.split(' ')
    await platform.answer({ method, path, query: input, body: input, headers: { ...headers, 'x-token': 'token' } })
    for (const one of others) {
      const now = JSON.stringify(one.table.find(id))
      if (now !== one.before) changes.push(`${key} changes ${one.name}: find its record by "own"`)
      one.before = now
    }
  }
  expect(changes).toEqual([])
})
