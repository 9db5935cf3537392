/*
 * Checks which log file is opened first and how the lines of a log are tallied by client. Names go
 * through `isLogFile` before `firstToOpen` chooses among them.
 */
import { expect, it } from 'vitest'
import { countRequests, firstToOpen, isLogFile } from './auditLog'

it.each([
  [['api.10.log', 'api.9.log', 'err.1.log'], 'api.9.log'],
  [['api.log', 'api.1.log.gz', 'err.2.log', 'err.1.log'], 'err.2.log'],
  [['access.1.log'], undefined],
])('of %j opens %s', (files, opened) => expect(firstToOpen(files.filter(isLogFile))).toBe(opened))

it('counts requests by client, and each user once a client', async () => {
  const records = [
    { keys: { source: 4, uid: 7, channel: 2 } },
    { keys: { source: 4, uid: 7, channel: 8 } },
    { keys: { source: 3, uid: 7, channel: 2 } },
    { keys: { source: '1', uid: 7 } },
    { path: '/api/goods' },
    { path: '/api/config/getConfig' },
    null,
  ]
  const tallies = await countRequests([...records.map((record) => JSON.stringify(record)), 'not JSON'])
  // User 7 adds one to `uv` for each client, however many requests there are: three requests still
  // give `3/1`.
  expect(tallies.map(({ pv, uv }) => `${pv}/${uv}`)).toEqual(['3/1', '1/1', '0/0', '0/0', '0/0', '3/0'])
  expect(tallies.map(({ channel }) => channel).slice(0, 2)).toEqual([{ 2: 1 }, undefined])
})
