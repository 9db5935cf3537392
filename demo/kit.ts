import type { Platform, Records } from './platform'
import { areaOfAgent, refuseChange, Refusal, refusePlatforms, type Owner } from './rights'

export { Refusal }

/** What a request brought with it. Query parameters are texts; a repeated key is a list. */
export type Fields = Record<string, unknown>

export interface Call {
  platform: Platform
  records: Records
  /** The record that a request names, to change it: shops and agents get only their own. */
  own: <Name extends TableName>(name: Name, id: unknown) => RowOf<Name>
  /** The same to show it or to hand it out: also the platform's. */
  readable: <Name extends TableName>(name: Name, id: unknown) => RowOf<Name>
  allReadable: <Name extends TableName>(name: Name) => RowOf<Name>[]
  /** The arguments, wherever the endpoint takes them. */
  input: Fields
  headers: Record<string, string | undefined>
  /** Who asks, and for whom. An endpoint that opens without sign-in may have nobody. */
  account: Account
  token: string
  source: 'SYS' | 'AGENT' | 'MERCHANT'
  module: string
  merchantId: number
  areaId: number
}

export interface Account {
  id: number
  source: 'SYS' | 'AGENT' | 'MERCHANT'
  account: string
  /** MD5 digest, as the console sends it. */
  password: string
  mobile: string
  names: string
  avatar: string
  role: string
  roles: string[]
  merchant_ids: number[]
  area_ids: number[]
  [further: string]: unknown
}

export type Answer = (call: Call) => unknown
export interface Endpoint {
  answer: Answer
  place: 'query' | 'body'
  withoutSignIn: boolean
  audience: (typeof audiences)[number]
}
/** "GET member/groupList" and how it is answered. GET takes its arguments from the query, every other method from the body. */
export type Endpoints = Record<
  `${'GET' | 'POST' | 'PUT' | 'DELETE'} ${string}`,
  Answer | (Partial<Endpoint> & { answer: Answer })
>

/** The endpoint takes its arguments from the query although its method has a body. */
export const inQuery = (answer: Answer) => ({ answer, place: 'query' as const })
/** There may be no account then, and `own` and `readable` refuse nothing. */
export const withoutSignIn = (answer: Answer) => ({ answer, withoutSignIn: true })

export const number = (value: unknown) => Number(value) || 0
export const text = (value: unknown) => (value === undefined || value === null ? '' : String(value))
export const many = (value: unknown): unknown[] =>
  Array.isArray(value) ? value : value === undefined || value === null || value === '' ? [] : [value]
/** A list of names, as a set. */
export const words = (list: string) => new Set(list.trim().split(/\s+/))
/** Amounts are reckoned to the cent. */
export const yuan = (amount: number) => Math.round(amount * 100) / 100
export const now = () => Math.floor(Date.now() / 1000)

export interface Row {
  id: number
}

/** A copy of plain data. `structuredClone` takes several times as long. */
export function copyOf<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(copyOf) as T
  const copy = { ...value }
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = copyOf(copy[key])
  return copy
}

/** Records of one kind, in the order of their ids. */
export class Table<R extends Row> {
  private copied?: R[]
  private template?: Table<R>
  private last = 0
  private owners: (row: never, records: Records) => Owner[]

  /** `owners` tells whose a row is, where it doesn't say so itself by `merchant_id`, `area_id` or `agent_id`. */
  constructor(
    rows: Omit<R, 'id'>[] | R[] = [],
    owners: (row: R, records: Records) => Owner[] = (row) => [row as Owner],
  ) {
    this.owners = owners
    for (const row of rows) this.add(row)
  }

  /** A table that begins with the same rows. They are copied once somebody wants them: most platforms need few tables. */
  copy() {
    const copy = new Table<R>()
    copy.owners = this.owners
    copy.template = this
    copy.last = this.last
    return copy
  }
  get rows(): R[] {
    return (this.copied ??= copyOf(this.template?.rows ?? []))
  }
  set rows(rows: R[]) {
    this.copied = rows
  }

  ownersOf(row: R, records: Records) {
    return this.owners(row as never, records)
  }

  add(row: Omit<R, 'id'> | R): R {
    const id = 'id' in row && row.id ? row.id : this.last + 1
    const stored = { ...row, id } as R
    this.last = Math.max(this.last, id)
    this.rows.push(stored)
    return stored
  }
  find(id: unknown) {
    const wanted = number(id)
    if (!wanted) return undefined
    // Until rows are deleted, a row stands at the place that its id names.
    const usual = this.rows[wanted - 1]
    return usual?.id === wanted ? usual : this.rows.find((row) => row.id === wanted)
  }
  get(id: unknown): R {
    const row = this.find(id)
    if (!row) throw new Refusal('记录不存在')
    return row
  }
  remove(ids: unknown) {
    const gone = new Set(many(ids).map(number))
    this.rows = this.rows.filter((row) => !gone.has(row.id))
  }
}

interface LedgerEntry extends Row {
  created_at: number
  balance: number | string
  before_balance?: number | string
  after_balance: number | string
}
/** Seeds write a ledger one kind of entry after another. This puts them in the order of their times, each with its balance. */
export function inTimeOrder<Entry extends LedgerEntry>(ledger: Table<Entry>, owner: keyof Entry) {
  const balances = new Map<unknown, number>()
  ledger.rows.sort((a, b) => a.created_at - b.created_at)
  for (const entry of ledger.rows) {
    const before_balance = balances.get(entry[owner]) ?? 0
    const after_balance = yuan(before_balance + number(entry.balance))
    Object.assign(entry, { before_balance, after_balance })
    balances.set(entry[owner], after_balance)
  }
}

export type TableName = { [K in keyof Records]: Records[K] extends Table<infer _> ? K : never }[keyof Records]
export type RowOf<Name extends TableName> = Records[Name] extends Table<infer R> ? R : never
const tableOf = (call: Call, name: TableName) => call.records[name] as unknown as Table<Row & Fields>

const notFilters = new Set([
  'page',
  'limit',
  'keyword',
  'keywords',
  'keyword_type',
  'start',
  'end',
  'start_at',
  'end_at',
  'finish_at',
  'all',
  'is_all',
])

/** "ids" means the id, and "merchant_title" the title of the row's `merchant` when there is no such column. */
function columnOf(row: Fields, key: string) {
  if (key === 'ids') return row.id
  if (key in row) return row[key]
  const cut = key.indexOf('_')
  return (row[key.slice(0, cut)] as Fields | undefined)?.[key.slice(cut + 1)]
}

const says = (value: unknown, keyword: string, depth = 1): boolean =>
  typeof value === 'string' || typeof value === 'number'
    ? String(value).includes(keyword)
    : depth > 0 &&
      typeof value === 'object' &&
      value !== null &&
      !Array.isArray(value) &&
      Object.values(value).some((one) => says(one, keyword, depth - 1))

/**
 * One page of the rows that fit the query: a parameter named like a column must equal it (a list: one of it), an empty
 * one filters nothing; "keyword" is searched in every text; "start" and "end" bound the time; "sort_" plus a column
 * sorts, 1 descending, 2 ascending.
 */
export function page<R extends object>(all: readonly R[], query: Fields, timeColumn = 'created_at') {
  const rows = all as readonly (R & Fields)[]
  const keyword = text(query.keyword ?? query.keywords).trim()
  const wanted = Object.entries(query).filter(
    ([key, value]) => !notFilters.has(key) && !key.startsWith('sort_') && many(value).some((one) => one !== ''),
  )
  const [start, end] = [query.start ?? query.start_at, query.end ?? query.end_at ?? query.finish_at]
  let found = rows.filter(
    (row) =>
      wanted.every(([key, value]) => {
        const have = columnOf(row, key)
        if (have === undefined) return true
        return typeof have === 'string' && !Array.isArray(value)
          ? have.includes(text(value))
          : many(value).some((one) => many(have).some((mine) => text(mine) === text(one)))
      }) &&
      (!keyword || Object.values(row).some((value) => says(value, keyword))) &&
      inRange(row[timeColumn], start, end),
  )
  const sorting = Object.entries(query).find(([key, value]) => key.startsWith('sort_') && number(value))
  if (sorting) {
    const [column, direction] = [sorting[0].slice(5), number(sorting[1]) === 1 ? -1 : 1]
    found = [...found].sort(
      (a, b) =>
        direction *
        (typeof a[column] === 'number'
          ? number(a[column]) - number(b[column])
          : text(a[column]).localeCompare(text(b[column]), 'zh')),
    )
  }
  const limit = number(query.limit) || 10
  const first = (Math.max(1, number(query.page) || 1) - 1) * limit
  return {
    items: number(query.all) || number(query.is_all) ? found : found.slice(first, first + limit),
    total: found.length,
  }
}

function inRange(value: unknown, start: unknown, end: unknown) {
  if (value === undefined) return true
  const seconds = (bound: unknown) => (number(bound) > 1e11 ? number(bound) / 1000 : number(bound))
  return (!number(start) || number(value) >= seconds(start)) && (!number(end) || number(value) <= seconds(end))
}

interface ListOptions {
  /** What the query means beyond columns. Others' records are left out anyway. */
  only?: (row: Fields, call: Call) => boolean
  /** The row with what belongs to it; the query finds that too. */
  show?: (row: Fields, call: Call) => Fields
  newestFirst?: boolean
}

/** A list with paging, oldest records first unless told otherwise. */
export const list =
  (name: TableName, { only, show, newestFirst = false }: ListOptions = {}): Answer =>
  (call) => {
    let rows = (call.allReadable(name) as unknown as Fields[]).filter((row) => !only || only(row, call))
    if (show) rows = rows.map((row) => show(row, call))
    return page(newestFirst ? rows.reverse() : rows, call.input)
  }

export const item =
  (name: TableName): Answer =>
  (call) => ({ item: call.readable(name, call.input.id) })

/** Saves what was sent, over the record of that id or as a new one. The record may come wrapped as `item`. */
export const save =
  (name: TableName, defaults: (call: Call) => Fields = () => ({})): Answer =>
  (call) => {
    const table = tableOf(call, name)
    const sent = (call.input.item ?? call.input) as Fields
    const stored = table.find(sent.id)
    const row = stored ?? { id: 0, created_at: now(), ...defaults(call), ...sent }
    refuseChange(call, name, row)
    const item = stored ? Object.assign(stored, sent, { id: stored.id }) : table.add(row)
    return { id: item.id, item }
  }

/** Removes one record (`id`) or several (`ids`). */
export const remove =
  (name: TableName): Answer =>
  (call) => {
    const rows = many(call.input.ids ?? call.input.id).flatMap((id) => tableOf(call, name).find(id) ?? [])
    if (!rows.length) throw new Refusal('记录不存在')
    for (const row of rows) refuseChange(call, name, row)
    tableOf(call, name).remove(rows.map(({ id }) => id))
  }

/** Sets just the fields that were sent on one record or several. */
export const change =
  (name: TableName, ...fields: string[]): Answer =>
  (call) => {
    for (const row of many(call.input.ids ?? call.input.id).map((id) => call.own(name, id)))
      for (const field of fields.length ? fields : Object.keys(call.input))
        if (field !== 'id' && field !== 'ids' && field in call.input) Object.assign(row, { [field]: call.input[field] })
  }

/** A shop follows its area. */
const areaOfSettings = (call: Call) =>
  call.records.merchants.find(call.merchantId)?.area_id ?? (areaOfAgent(call) || call.areaId)

/** One record of settings, read as `item` and saved as `item` or as the record itself. Each shop and each area has its own when `per` says so. */
export function settings(key: string, defaults: Fields = {}, per: 'platform' | 'merchant' | 'area' = 'platform') {
  const place = (call: Call) =>
    per === 'merchant' ? `${key}:${call.merchantId}` : per === 'area' ? `${key}:${areaOfSettings(call)}` : key
  const stored = (call: Call) => ({
    ...defaults,
    // An area begins with the platform's.
    ...(per === 'area' && call.platform.settings.get(`${key}:0`)),
    ...call.platform.settings.get(place(call)),
  })
  const read: Answer = (call) => ({ item: stored(call) })
  const write: Answer = (call) => {
    if (per !== 'area') refusePlatforms(call, per === 'merchant' ? call.merchantId : 0)
    const sent = (call.input.item ?? call.input) as Fields
    call.platform.settings.set(place(call), { ...stored(call), ...sent })
  }
  return { read, write }
}

/** Settings that are only kept: what they start with, by their path. */
export function keptSettings(kept: Record<string, Fields>, per?: 'platform' | 'area') {
  const each = Object.entries(kept).map(([path, defaults]) => ({ path, ...settings(path, defaults, per) }))
  return {
    reads: Object.fromEntries(each.map(({ path, read }) => [`GET ${path}`, read])) as Endpoints,
    writes: Object.fromEntries(each.map(({ path, write }) => [`PUT ${path}`, write])) as Endpoints,
  }
}

/** Chance that falls the same way at every start. */
export class Dice {
  constructor(private seed: number) {}
  next() {
    this.seed = (this.seed + 0x6d2b79f5) | 0
    let t = Math.imul(this.seed ^ (this.seed >>> 15), 1 | this.seed)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }
  whole(from: number, to: number) {
    return from + Math.floor(this.next() * (to - from + 1))
  }
  of<T>(choices: readonly T[]): T {
    return choices[Math.floor(this.next() * choices.length)]!
  }
  chance(share: number) {
    return this.next() < share
  }
}

/** A key that is there several times is a list. */
export function queryOf(url: URL): Fields {
  const fields: Fields = {}
  for (const key of new Set(url.searchParams.keys())) {
    const values = url.searchParams.getAll(key)
    fields[key] = values.length > 1 ? values : values[0]
  }
  return fields
}

/** One domain of the platform: what it starts with, and what it answers to whom. */
export interface Domain {
  seed?: (records: Records, dice: Dice, platform: Pick<Platform, 'origin' | 'settings'>) => void
  /** Shops, agents and the platform. */
  forEverybody?: Endpoints
  /** The same, and a shop's people before they have chosen a shop. */
  alsoWithoutShop?: Endpoints
  forAgentsAndPlatform?: Endpoints
  forPlatform?: Endpoints
}
export const audiences = ['forEverybody', 'alsoWithoutShop', 'forAgentsAndPlatform', 'forPlatform'] as const
