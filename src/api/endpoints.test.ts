// @vitest-environment happy-dom
import axios, { type InternalAxiosRequestConfig } from 'axios'
import { md5 } from 'js-md5'
import { describe, expect, it, vi } from 'vitest'
import { Platform } from '../../demo/platform'

vi.mock('@/core/notice', () => ({ notifyError: () => {} }))

interface Sent {
  method: string
  path: string
  query: URLSearchParams
  body: Record<string, unknown> | undefined
}
type Call = (argument?: unknown) => Promise<unknown>

/**
 * The adapter below and the tests share these three variables: a test sets a new `platform` and
 * empties `sent` before a call, the adapter fills `sent` and `status`, and the checks read them
 * afterwards. The calls must therefore run one after another, never in parallel.
 */
let platform: Platform
let sent: Sent[] = []
let status = 200

// Instead of the network, the demo platform itself. The client takes this over when its module is loaded.
axios.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
  const url = new URL(axios.getUri(config), 'http://localhost')
  // A call without a body keeps `undefined` here, which `faults` tells apart from an object with
  // fields. Form data is flattened into a plain object, so of a repeated field only the last value
  // remains.
  const request: Sent = {
    method: config.method!.toUpperCase(),
    path: url.pathname.replace('/sys/', ''),
    query: url.searchParams,
    body:
      typeof config.data === 'string'
        ? JSON.parse(config.data)
        : config.data instanceof FormData
          ? Object.fromEntries(config.data)
          : config.data,
  }
  sent.push(request)
  // Tests make new platforms, so the session is entered at each request, before `answer` meets the
  // token `test` in the headers.
  platform.sessions.set('test', { accountId: 1 })
  // A key that occurs once becomes a string, a repeated one a list: `id=2&ids=3&ids=7` gives `{
  // id: '2', ids: ['3', '7'] }`.
  const query = Object.fromEntries(
    [...new Set(url.searchParams.keys())].map((key) => [
      key,
      url.searchParams.getAll(key).length > 1 ? url.searchParams.getAll(key) : url.searchParams.get(key),
    ]),
  )
  const answer = await platform.answer({
    method: request.method,
    path: request.path,
    query,
    body: request.body ?? {},
    headers: { 'x-token': 'test', 'x-source': 'SYS', 'merchant-id': '1' },
  })
  // Axios is told 200 whatever happens, so the platform's own status is kept here for `faults`.
  status = answer.status
  return { data: answer.body, status: 200, statusText: '', headers: {}, config }
}

/**
 * The glob gives loaders, not modules: nothing is imported before `load` asks for it, and by then
 * the adapter above is in place. A static import of an API module would run before that
 * assignment.
 */
const modules = import.meta.glob<Record<string, unknown>>('./*Api.ts')
const load = async (name: string) => (await modules[`./${name}.ts`]!()) as Record<string, Call>

/**
 * Made anew at each use, so that `faults` can compare what a call was given with an untouched
 * copy.
 */
const argument = () => ({ id: 2, ids: [3, 7], page: 1, limit: 10, item: { id: 2 } })

/** What is wrong with a function that was called with the argument above. */
function faults(call: Call, given: unknown): string[] {
  // The checks after this one read a single request, so none or several end the examination here.
  if (sent.length !== 1) return [`sends ${sent.length} requests`]
  const [{ method, path, query, body }] = sent as [Sent]
  const endpoint = platform.endpoint(method, path)
  if (!endpoint) return [`${method} ${path} is unknown to the demo platform`]
  const found: string[] = []
  // An empty object as body counts as no arguments.
  const [inQuery, inBody] = [query.size > 0, body !== undefined && Object.keys(body).length > 0]
  if (endpoint.place === 'query' ? inBody : inQuery)
    found.push(`${method} ${path} takes its arguments from the ${endpoint.place}`)
  // `as` travels in the headers.
  if (!inQuery && !inBody && !/^(async )?(function \w+)?\((as)?\)/.test(String(call)))
    found.push(`${method} ${path} is sent without the argument`)
  // `ids=3&ids=7` joins to `3,7` and passes; a list written as JSON text, `ids=[3,7]`, is
  // reported.
  if (query.has('ids') && query.getAll('ids').join() !== '3,7')
    found.push(`${method} ${path} writes a list as ${query}`)
  // The argument is made up, so a refusal below 500 is no fault.
  if (status >= 500) found.push(`${method} ${path} fails on the demo platform`)
  if (JSON.stringify(given) !== JSON.stringify(argument())) found.push(`${method} ${path} changes its argument`)
  return found
}

describe('every endpoint function asks as the platform answers', () => {
  it.each(Object.keys(modules).map((file) => file.slice(2, -3)))('%s', async (name) => {
    const log: string[] = []
    platform = new Platform('http://localhost', (line) => log.push(line))
    const wrong: string[] = []
    // Faults are gathered over the whole module and compared once at the end, so one run names
    // them all.
    for (const [key, call] of Object.entries(await load(name))) {
      if (typeof call !== 'function') continue
      sent = []
      status = 200
      const given = argument()
      // A rejected call doesn't end the loop: what counts is the request that was sent and the
      // status it got.
      await call(given).catch(() => {})
      wrong.push(...faults(call, given).map((fault) => `${key}: ${fault}`))
    }
    expect(
      wrong,
      log
        .filter((line) => line.includes('failed'))
        .map((line) => line.split('\n').slice(0, 3).join(' '))
        .join('\n'),
    ).toEqual([])
  })
})

/** Passwords travel as digests, and a form keeps what was typed, so that a second try sends the same. */
describe('passwords', () => {
  const cases: [module: string, name: string, ...fields: string[]][] = [
    ['AdminApi', 'login', 'password'],
    ['AdminApi', 'createAdmin', 'password', 'confirm'],
    ['AdminApi', 'updateAdmin', 'password', 'confirm'],
    ['AdminApi', 'updateAdminInfo', 'password', 'old_password', 'confirm'],
    ['AgentApi', 'createAgent', 'password'],
    ['MemberApi', 'createMember', 'password'],
    ['MemberApi', 'updateMember', 'password'],
    ['MerchantApi', 'createMerchantClerk', 'password', 'confirm'],
    ['MerchantApi', 'updateMerchantClerk', 'password', 'confirm'],
    ['DeliveryApi', 'createDelivererTeam', 'password'],
    ['DeliveryApi', 'updateDelivererAccount', 'password', 'confirm'],
    ['DeliveryApi', 'registerDeliverer', 'password', 'confirm'],
    ['DeveloperApi', 'createDeveloper', 'password'],
    ['DeveloperApi', 'updateDeveloper', 'password'],
  ]
  it.each(cases)('%s.%s', async (module, name, ...fields) => {
    platform = new Platform()
    const call = (await load(module))[name]!
    // Builds the form three times over: as typed, as the digests expected in the body, and with
    // empty fields. The functions of `DeveloperApi` take the record inside `item`.
    const formOf = (values: (field: string) => string) => {
      const record = { id: 2, ...Object.fromEntries(fields.map((field) => [field, values(field)])) }
      return module === 'DeveloperApi' ? { item: record } : record
    }
    const typed = (field: string) => `typed ${field}`
    const form = formOf(typed)
    // A function that wrote its digest back into the form would send the digest of a digest at the
    // second press.
    for (let press = 0; press < 2; press++) {
      sent = []
      await call(form).catch(() => {})
      expect(form).toEqual(formOf(typed))
      expect(sent[0]!.body).toMatchObject(formOf((field) => md5(typed(field))))
    }
    // `md5` makes a digest of an empty text too, so a field left empty has to be left out of the
    // hashing.
    sent = []
    await call(formOf(() => '')).catch(() => {})
    expect(JSON.stringify(sent[0]!.body)).not.toContain(md5(''))
  })
})
