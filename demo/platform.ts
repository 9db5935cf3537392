import { domains } from './domains'
import { isShutOut, logOperation, withShops } from './domains/system/accounts'
import { loggedChanges } from './domains/system/loggedChanges'
import {
  audiences,
  copyOf,
  Dice,
  now,
  Refusal,
  Table,
  type Account,
  type Call,
  type Endpoint,
  type Fields,
} from './kit'
import { admit, ownRecord, readableRecord } from './rights'

const diceSeed = 20260101

/** All records of the town. Each domain adds its own tables here, beside their seed. */
export interface Records {
  accounts: Table<Account>
}

interface Session {
  accountId: number
}
interface Trouble {
  path: string
  times: number
  code?: number
  msg?: string
  status?: number
  delay?: number
  data?: unknown
  empty?: boolean
  drop?: boolean
}
export interface Push {
  event: string
  payload: unknown
  merchantId?: number
  areaId?: number
  /** Only the windows that this accepts. */
  to?: (side: Pick<Call, 'account' | 'merchantId' | 'areaId'>) => boolean
}

export interface Incoming {
  method: string
  path: string
  query: Fields
  body: Fields
  headers: Record<string, string | undefined>
}
export interface Outgoing {
  status: number
  delay: number
  drop?: boolean
  body: unknown
}

/** What a town begins with. */
function seed(origin: string) {
  const records = {} as Records
  const settings = new Map<string, Fields>()
  let dice = new Dice(diceSeed)
  for (const domain of domains) {
    // The number of throws for the orders depends on the time of day: later domains start anew, so they don't.
    if ('orders' in records) dice = new Dice(diceSeed)
    domain.seed?.(records, dice, { origin, settings })
  }
  return { origin, at: now(), records, settings }
}

/** Seeding takes a fifth of a second of computing. Platforms that start within seconds, as for tests, begin with copies. */
let lastSeed: ReturnType<typeof seed> | undefined
const secondsFresh = 30
function recentSeed(origin: string) {
  const age = lastSeed?.origin === origin ? now() - lastSeed.at : -1
  return age >= 0 && age < secondsFresh ? lastSeed! : (lastSeed = seed(origin))
}

/** The back end of one town: its records, who is signed in, and how it answers. Every instance starts the same. */
export class Platform {
  readonly records = {} as Records
  readonly settings: Map<string, Fields>
  readonly sessions = new Map<string, Session>()
  readonly troubles: Trouble[] = []
  /** Set by the server: sends a realtime event to the windows it concerns. */
  push: (push: Push) => void = () => {}
  /** Set by the server: drops the realtime connections as a lost network does, and lets none back for so long. */
  cut: (seconds: number) => void = () => {}
  /** What the requests looked like, for tests: method, path and headers, never what was sent. */
  readonly seen: { method: string; path: string; headers: Record<string, string | undefined> }[] = []
  private readonly endpoints = new Map<string, Endpoint>()

  constructor(
    readonly origin = 'http://localhost:9000',
    private readonly log: (line: string) => void = () => {},
  ) {
    const { records, settings } = recentSeed(origin)
    for (const [name, table] of Object.entries(records))
      Object.assign(this.records, { [name]: table instanceof Table ? table.copy() : copyOf(table) })
    this.settings = new Map([...settings].map(([key, value]) => [key, copyOf(value)]))
    for (const domain of domains)
      for (const audience of audiences)
        for (const [key, declared] of Object.entries(domain[audience] ?? {}))
          this.endpoints.set(key, {
            place: key.startsWith('GET ') ? 'query' : 'body',
            withoutSignIn: false,
            audience,
            ...(typeof declared === 'function' ? { answer: declared } : declared),
          })
  }

  endpoint(method: string, path: string) {
    return this.endpoints.get(`${method.toUpperCase()} ${path.replace(/^\/+/, '')}`)
  }
  endpointKeys() {
    return [...this.endpoints.keys()]
  }

  /**
   * The trouble ordered for a request's path, or for a socket message as "msg/1003". "*" means every request. Answers come
   * in another order with "msg/echo" (the echo of a message, `delay` after its acknowledgement) and "msg/storedReply" (the
   * assistant's reply is stored while its request waits for the user).
   */
  takeTrouble(path: string, isRequest = true) {
    const trouble = this.troubles.find(
      (one) => path === one.path.replace(/^\/+/, '') || (isRequest && one.path === '*'),
    )
    if (trouble && --trouble.times <= 0) this.troubles.splice(this.troubles.indexOf(trouble), 1)
    return trouble
  }

  async answer(incoming: Incoming): Promise<Outgoing> {
    const { method, headers } = incoming
    const path = incoming.path.replace(/^\/+/, '')
    this.seen.push({ method, path, headers })
    const trouble = this.takeTrouble(path)
    const delay = trouble?.delay ?? 0
    if (trouble?.drop) return { status: 0, delay, drop: true, body: undefined }
    if (trouble && (trouble.status || trouble.code))
      return {
        status: trouble.status ?? 200,
        delay,
        body: { code: trouble.code ?? 50000, msg: trouble.msg ?? '演示平台按要求拒绝了这个请求' },
      }
    if (trouble?.empty) return { status: 200, delay, body: { code: 20000, msg: 'ok' } }
    if (trouble && 'data' in trouble) return { status: 200, delay, body: trouble.data }

    const endpoint = this.endpoint(method, path)
    if (!endpoint) return { status: 404, delay, body: { code: 40400, msg: `没有这个接口：${method} ${path}` } }
    try {
      const call = this.call(endpoint, incoming)
      if (!endpoint.withoutSignIn) admit(call, endpoint.audience)
      const data = await endpoint.answer(call)
      const logged = loggedChanges[`${method} ${path}`]
      if (logged) logOperation(call, ...logged)
      // The answer is what the records are now, not what they become while it travels.
      return {
        status: 200,
        delay,
        body: { code: 20000, msg: 'ok', data: data === undefined ? undefined : structuredClone(data) },
      }
    } catch (error) {
      if (error instanceof Refusal)
        return { status: error.status, delay, body: { code: error.code, msg: error.message } }
      this.log(`${method} ${path} failed: ${error instanceof Error ? error.stack : String(error)}`)
      return { status: 500, delay, body: { code: 50000, msg: '服务器内部错误' } }
    }
  }

  private call(endpoint: Endpoint, { query, body, headers }: Incoming): Call {
    const token = headers['x-token'] ?? ''
    const account = this.accountOf(token)
    if (!account && !endpoint.withoutSignIn) throw new Refusal('登录状态已失效，请重新登录', 50008)
    const call: Call = {
      platform: this,
      records: this.records,
      own: (name, id) => ownRecord(call, name, id),
      readable: (name, id) => readableRecord(call, name, id),
      headers,
      token,
      input: endpoint.place === 'query' ? query : body,
      account: account as Account,
      source: (account?.source ?? headers['x-source'] ?? 'SYS') as Call['source'],
      module: headers['x-module'] ?? 'sys',
      merchantId: Number(headers['merchant-id']) || 0,
      areaId: Number(headers['x-area']) || 0,
    }
    return call
  }

  accountOf(token: string | undefined) {
    const session = token ? this.sessions.get(token) : undefined
    const account = session && this.records.accounts.find(session.accountId)
    return account && !isShutOut(this.records, account) ? withShops(this.records, account) : undefined
  }
}
