import { expect, it } from 'vitest'
import { Table, type Call, type Fields, type Row } from './kit'
import { Platform } from './platform'
import { whose } from './rights'

/** In every table, the record of this id is somebody else's. */
const id = 990001
const further = { team_id: id, goods_ids: [id], activity_id: id }
/** Lists filter by everything that is sent. */
const questions: Fields[] = [{ all: 1, limit: 99999 }, { id }, { ids: [id] }, further]
const changes = { title: '别人的', status: 2 }
const changed = { ...further, ...changes, id, ids: [id], list: [id], item: { ...changes, id } }

/** These may show what is others', or only name the id that was sent. */
const open = [
  // Its id is a module's.
  'GET agent/modConfig',
  // Riders are engaged by their mobile, and any near the shop may be sent.
  'GET delivery/deliverer',
  'GET delivery/delivererList',
  // A dish is imported by its number.
  'GET merchant/fetchGoods',
  // Pages show these to everybody, and keep them when they are copied.
  'GET merchant/fetchGoodsListByIds',
  'GET merchant/fetchActivitySetMealList',
  'GET merchant/redComboList',
  // Guests pay with packets of their area.
  'GET merchant/redPacketLog',
]

it.each([
  ['an agent', 2, { 'x-area': '1' }],
  ["a shop's owner", 3, { 'merchant-id': '1' }],
])("no endpoint lets %s see or change others' records", async (_who, accountId, headers) => {
  const platform = new Platform()
  // One of the endpoints signs out.
  const signIn = () => platform.sessions.set('token', { accountId })
  signIn()
  const { records } = platform
  const account = platform.accountOf('token')!
  const caller = { records, account, source: account.source } as Call

  const tables = Object.entries(records as unknown as Record<string, Table<Row & Fields>>)
  const others = tables.flatMap(([name, table]) => {
    if (!(table instanceof Table)) return []
    const isTheirs = (row: Row & Fields) => whose(caller, table.ownersOf(row, records)) === 'others'
    const placed = table.rows.filter((row) => 'merchant_id' in row || 'area_id' in row).slice(0, 1)
    const model = [...placed.map((row) => ({ ...row, merchant_id: id, area_id: id })), ...table.rows].find(isTheirs)
    if (!model) return []
    table.add({ ...structuredClone(model), id })
    // Whatever is added later has a higher id.
    const read = () => JSON.stringify(table.rows.filter((row) => row.id >= id && isTheirs(row)))
    return [{ name, read, before: read() }]
  })

  const faults: string[] = []
  const isRead = (key: string) => key.startsWith('GET ')
  const keys = platform.endpointKeys()
  for (const key of [...keys.filter(isRead), ...keys.filter((one) => !isRead(one))]) {
    const [method = '', path = ''] = key.split(' ')
    for (const input of isRead(key) ? questions : [changed]) {
      signIn()
      const request = { method, path, query: input, body: input, headers: { ...headers, 'x-token': 'token' } }
      const answer = JSON.stringify((await platform.answer(request)).body)
      if (isRead(key) && answer.includes(`"id":${id}`) && !open.includes(key))
        faults.push(`${key} shows others' records: find them by "readable" or "allReadable"`)
    }
    for (const one of others) {
      const now = one.read()
      if (now !== one.before) faults.push(`${key} changes ${one.name}: find its record by "own"`)
      one.before = now
    }
  }
  expect(faults).toEqual([])
})
