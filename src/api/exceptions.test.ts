/*
 * Checks the calls whose request or answer has a form of its own, down to the exact address and
 * body. Axios is mocked before the API modules load: its adapter notes each request in `sent` and
 * answers with whatever `answered` holds. The first table compares the noted request, the second
 * sets `answered.data` and looks at the `item` that comes out, and the last test opens the form
 * that was sent. `sent` is emptied before each test.
 */
import axios from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import * as AdminApi from './AdminApi'
import * as AgentApi from './AgentApi'
import * as ConfigApi from './ConfigApi'
import * as MemberApi from './MemberApi'
import * as MerchantApi from './MerchantApi'
import * as ModApi from './ModApi'
import * as SvTeamApi from './SvTeamApi'
import * as SystemCliApi from './SystemCliApi'

vi.mock('@/core/notice', () => ({ notifyError: () => {} }))
/**
 * Vitest moves `vi.mock` above the imports; `vi.hoisted` takes these two along, so they exist
 * before the factory that refers to them.
 */
const sent = vi.hoisted(() => [] as { line: string; body: unknown }[])
const answered = vi.hoisted(() => ({ data: undefined as unknown }))
// The real axios stays in use, with its own way of writing queries; only the default adapter is
// replaced. This happens in the factory because the static imports above load the API modules
// before any statement of the test body runs.
vi.mock('axios', async (original) => {
  const real = await original<{ default: typeof axios }>()
  real.default.defaults.adapter = async (config) => {
    // The address is noted as axios encodes it, without anything up to `/sys/`: `A&1` shows as
    // `A%261` and `p w` as `p+w`. JSON text is parsed, while form data stays the object it was.
    sent.push({
      line: `${config.method!.toUpperCase()} ${real.default.getUri(config).replace(/^.*\/sys\//, '')}`,
      body: typeof config.data === 'string' ? JSON.parse(config.data) : config.data,
    })
    return { data: { code: 20000, ...answered }, status: 200, statusText: '', headers: {}, config }
  }
  return real
})

beforeEach(() => {
  // Emptied in place, since the adapter keeps pushing into this same array.
  sent.length = 0
})

// Each row holds a name, the call, the expected request line and the expected body; a row without
// a body expects none. In the row with `url: 'mine'`, the address of the proxied call has to win
// over the record's field of the same name.
it.each<[string, () => Promise<unknown>, string, unknown?]>([
  [
    'several withdrawals',
    () => AgentApi.checkAgentWithdraw({ list: [3, 5], status: 2 }),
    'POST agent/checkWithdraw?list=3&list=5&status=2',
  ],
  [
    'one withdrawal',
    () => AgentApi.checkAgentWithdraw({ order_id: 3, status: 4 }),
    'POST agent/checkWithdraw?order_id=3&status=4',
  ],
  ['a bare id', () => AdminApi.removeAdmin(7), 'DELETE admin/admin?id=7'],
  ['a code for nobody in particular', () => AdminApi.sendSmsCode(), 'GET admin/sms'],
  [
    'a member card',
    () => MemberApi.updateEntityCode({ id: 4, entity_code: 'A&1' }),
    'PUT member/entityCode?id=4&entity_code=A%261',
  ],
  [
    'a carrier account',
    () => SvTeamApi.bindSvCc({ id: 2, mobile: '138', password: 'p w' }),
    'POST merchant/ccBind?id=2&mobile=138&password=p+w',
  ],
  [
    'ids in the body of a DELETE',
    () => ConfigApi.clearCache({ types: [1, 4] }),
    'DELETE config/cache',
    { types: [1, 4] },
  ],
  [
    'a proxied call without fields',
    () => SystemCliApi.fetchAppUserInfo(),
    'POST system/cli',
    { url: '/app/userInfo', method: 'GET' },
  ],
  [
    'a proxied call whose record has an address of its own',
    () => SystemCliApi.updateAppTabbar({ url: 'mine', list: [] }),
    'POST system/cli',
    { url: '/app/tabbar', method: 'PUT', list: [] },
  ],
  [
    'the one call of that module that is not proxied',
    () => SystemCliApi.fetchSystemUpdateLog(),
    'GET system/updateLog',
  ],
])('sends %s as the back end reads it', async (_, call, line, body) => {
  await call()
  // Comparing the whole array also proves that exactly one request went out.
  expect(sent).toEqual([{ line, body }])
})

const account = { id: 5, balance: 3, values: { ability: { 40: 15 } } }
const rules = { withdraw_min: 10 }
/**
 * Its `id` 2 differs from the account's 5, so a function that took the owner in `item` for the
 * account would fail.
 */
const owner = { id: 2, title: '城西' }
// The second column is what the back end answers, the last what must stand in `item` of the
// result, whether the answer was wrapped or bare.
it.each<[string, unknown, () => Promise<unknown>, object | undefined]>([
  ['a bare account', account, () => ModApi.fetchAbilityAccount({ source: 2, user_id: 2 }), account],
  ['one as an item', { item: account }, () => ModApi.fetchAbilityAccount({ source: 2, user_id: 2 }), account],
  [
    'one with its owner',
    { ...account, item: owner },
    () => ModApi.fetchAbilityAccount({ source: 2, user_id: 2 }),
    account,
  ],
  ['bare rules', rules, MerchantApi.fetchMerchantWithdrawConfig, rules],
  ['rules as an item', { item: rules }, MerchantApi.fetchMerchantWithdrawConfig, rules],
])('reads %s', async (_, data, call, item) => {
  answered.data = data
  expect(await call()).toMatchObject({ item })
  // `beforeEach` empties only `sent`, so the answer is taken back here, before the next test.
  answered.data = undefined
})

it('uploads a replaced picture as a form', async () => {
  const file = new File(['x'], 'shop.png', { type: 'image/png' })
  await ConfigApi.createAsset({ path: 'assets/ui/shop.png', file })
  // The adapter parses only strings, so the form can be read field by field, file name included.
  const form = sent[0]!.body as FormData
  expect([form.get('path'), (form.get('file') as File).name]).toEqual(['assets/ui/shop.png', 'shop.png'])
})
