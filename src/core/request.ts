import axios, { type AxiosError } from 'axios'
import { apiHost } from './environment'
import { notifyError } from './notice'
import { parseInWorker } from './parseJson'
import type { Source } from './routeTypes'
import { readServerTime } from './serverTime'

export interface ListResult<Row> {
  items?: Row[]
  total?: number
}
export interface ItemResult<Item> {
  item?: Item
}
export interface Paging {
  page?: number
  limit?: number
}
/** An amount in yuan, as a number or a string. Calculate with core/money only. */
export type Money = number | string

/** What a request function returns. A success may come without data, so the reader must cope with `undefined`. */
export type Reply<Answer> = Promise<Answer | undefined>

interface ApiResponse<Answer> {
  code?: number
  msg?: string
  data: Answer
}

/** Somebody who isn't signed in here, or not yet. */
export interface OtherAccount {
  source: Source
  token?: string
}

export interface RequestConfig {
  /** A path below "/sys", with or without a leading "/". */
  url: string
  method?: string
  params?: object
  data?: unknown
  /** Where the method doesn't tell: a GET that changes something, or a POST that only reads. */
  acts?: boolean
  /** A failure shows no notice: the screen can do without the answer. */
  quiet?: boolean
  /** An answer of many megabytes is parsed in a worker, so that the page doesn't freeze. */
  large?: boolean
  /** Asked in this account's name, without the shop and area of whoever is signed in. */
  as?: OtherAccount
}

export const responseCodes = { success: 20000, forbidden: 40003, sessionEnded: 50008 }

/** A failed request. Its notice comes a moment later, unless whoever waits for the answer makes it quiet. */
export class RequestError extends Error {
  /** Nobody is told, and a missing right leaves the screen open. */
  quiet = false

  constructor(
    message: string,
    readonly code?: number,
    options?: ErrorOptions,
  ) {
    super(message, options)
    this.name = 'RequestError'
  }
}

/** A change was sent, and nobody knows whether it was made: the connection broke, or the answer was no answer. */
export class LostAnswer extends RequestError {}

/** Shows the error notice and returns the error to throw. */
export function refuseAnswer(message: string, title?: string, code?: number): RequestError {
  notifyError(message, title)
  return new RequestError(message, code)
}

/**
 * For a change whose record is no longer as shown. Its code makes the screen read again, as after a refusal by the back
 * end.
 */
export const refuseOutdated = (message = '状态已变化，请核对后再操作'): RequestError =>
  refuseAnswer(message, undefined, 0)

/** For data that the caller can't go on without: its absence is reported and thrown like any failed request. */
export function required<Value>(value: Value | null | undefined, message = '服务器没有返回数据，请稍后重试'): Value {
  if (value === undefined || value === null) throw refuseAnswer(message)
  return value
}

export const isForbidden = (error: unknown): error is RequestError =>
  error instanceof RequestError && error.code === responseCodes.forbidden

/** For a step that goes on without the answer: a failure is told as usual, and gives nothing. */
export async function answerOrNotice<Answer>(asking: Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await asking
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    return undefined
  }
}

/**
 * For a request that only makes a question or a step better: where it fails, nobody is told, and things go on without it.
 * Around each request, not around a `Promise.all`: only its first failure would be quiet.
 */
export const ifPossible = <Answer>(asking: Promise<Answer>) => answerOrNotice(quietIf(true, asking))

/** For a read that makes a step safer: whoever may not read goes on without it, and any other failure stops the step. */
export async function unlessForbidden<Answer>(asking: Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await asking
  } catch (error) {
    if (!isForbidden(error)) throw error
    error.quiet = true
    return undefined
  }
}

/** For a failure that matters to the caller, and that the screen tells by itself or has told already. */
export async function quietIf<Answer>(isQuiet: boolean, asking: Promise<Answer>): Promise<Answer> {
  try {
    return await asking
  } catch (error) {
    if (error instanceof RequestError) error.quiet ||= isQuiet
    throw error
  }
}

/**
 * For the id of something new that stays open: saved without it, it would be made a second time. An answer that lacks it
 * tells no more than none.
 */
export function requiredId(id: number | undefined): number {
  if (id) return id
  notifyError(unknownResult)
  throw new LostAnswer(unknownResult)
}

/** Callbacks into the store and the router, which core can't import; main.ts sets them. */
export const requestHooks = {
  contextHeaders: (): Record<string, string> => ({}),
  /** The sign-in that sent this token is no longer valid. */
  sessionEnded: async (_token: string | undefined): Promise<void> => {},
  forbidden: (): void => {},
}

const client = axios.create({
  timeout: 60_000,
  withCredentials: true,
  // Nobody sets such a cookie here, and looking for it keeps each request back until the screen is drawn.
  withXSRFToken: false,
  paramsSerializer: { indexes: null },
})

/**
 * Those who asked get the error first: only they know whether the screen can do without the answer. Of a `Promise.all` they
 * get the first error only, and the others are told.
 */
function tellLater(error: RequestError) {
  setTimeout(() => {
    if (error.quiet) return
    notifyError(error.message)
    if (isForbidden(error)) requestHooks.forbidden()
  })
  return error
}

/**
 * Sends one API request and resolves with its data. Never retried, cached or prefetched: some GETs have side effects.
 */
export async function request<Answer = void>({
  url,
  method = 'GET',
  params,
  data,
  acts = method !== 'GET',
  quiet = false,
  large,
  as,
}: RequestConfig): Reply<Answer> {
  const path = url.replace(/^\/+/, '')
  let headers: Record<string, string>
  try {
    headers = as ? headersOf(as) : requestHooks.contextHeaders()
  } catch (error) {
    console.error(error)
    throw new RequestError('Error', undefined, { cause: error })
  }

  let body: Partial<ApiResponse<Answer>> | undefined
  try {
    const config = { baseURL: `${apiHost()}/sys/`, url: path, method, params, data, headers }
    const response = await client.request(large ? { ...config, responseType: 'blob' } : config)
    readServerTime(response.headers.date as string | undefined)
    body = response.data instanceof Blob ? await parseInWorker(response.data) : response.data
  } catch (error) {
    const { response } = error as AxiosError<{ msg?: string }>
    const isChange = acts && !response?.data?.msg
    const message = transportMessage(path, error as AxiosError<{ msg?: string }>, isChange)
    const failure = isChange ? new LostAnswer(message) : new RequestError(message)
    throw quiet ? failure : tellLater(failure)
  }

  if (body?.code === responseCodes.success) return withoutNullFields(body.data)
  // A page of some proxy, or nothing at all, tells no more than a broken connection.
  const isLost = acts && body?.code === undefined && !body?.msg
  const message = body?.msg || (isLost ? unknownResult : 'Error')
  if (body?.code === responseCodes.sessionEnded) await requestHooks.sessionEnded(headers['X-Token'])
  const refusal = isLost ? new LostAnswer(message) : new RequestError(message, body?.code)
  throw quiet ? refusal : tellLater(refusal)
}

const headersOf = ({ source, token }: OtherAccount): Record<string, string> => ({
  'X-Module': 'sys',
  'X-Source': source,
  ...(token && { 'X-Token': token }),
})

/**
 * The back end sends null for an empty list or a missing record. Dropping these fields lets defaults apply, as in
 * `{ items = [] }`. Nested records keep their nulls, because they may be sent back.
 */
function withoutNullFields<Answer>(data: Answer | null | undefined): Answer | undefined {
  if (!data || typeof data !== 'object' || Array.isArray(data)) return data ?? undefined
  return Object.fromEntries(Object.entries(data).filter(([, value]) => value !== null)) as Answer
}

const unknownResult = '未收到结果，请核对后再试'
const transportFailures: Record<string, string> = {
  ERR_NETWORK: '网络连接失败',
  ECONNABORTED: '服务器未响应',
}

function transportMessage(path: string, error: AxiosError<{ msg?: string }>, isChange: boolean) {
  const { response, code = '' } = error
  const failure = response ? `服务器响应异常（${response.status}）` : transportFailures[code]
  // A payment that is simply tried again may be made twice.
  const advice = isChange ? unknownResult : '请稍后重试'
  const message = response?.data?.msg || (failure ? `${failure}，${advice}` : error.message)
  // Don't log the error object: it holds the token and the request body.
  if (response) console.error('Request Error', response.status, path.split('?')[0], message)
  return message
}

/** A path with a query string of its own: a list repeats its key, an absent field is left out. */
export function withQuery(path: string, fields: object = {}) {
  const query = new URLSearchParams()
  for (const [key, value] of Object.entries(fields)) {
    for (const one of Array.isArray(value) ? value : [value])
      if (one !== undefined && one !== null) query.append(key, String(one))
  }
  return `${path}?${query}`
}

/** A call that the back end proxies to an external service. The inner path and method are sent in the body. */
export const relay = <Answer = void>(
  proxy: string,
  method: 'GET' | 'POST' | 'PUT' | 'DELETE',
  url: string,
  fields: object = {},
) => request<Answer>({ url: proxy, method: 'POST', data: { ...fields, url, method }, acts: method !== 'GET' })
