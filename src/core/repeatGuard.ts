import { md5 } from 'js-md5'
import { thisComputer } from './computer'
import { confirmBox } from './confirm'
import { LostAnswer, RequestError } from './request'
import { readJson } from './storedJson'

/** When (ms) each request was sent that still has no answer. */
type Unanswered = Record<string, number>

/** How long (ms) a request without an answer is remembered. */
const longestDoubt = 24 * 3600_000

/**
 * A request without an answer may have been carried out: the same is sent again only after a question. `what` names it.
 * The keys tell what it does, and are stored as digests. `where` names the page on which one would see it.
 */
export function createRepeatGuard(what: string, where = '') {
  const storageKey = `unanswered-${what}`
  const question = `刚才的${what}未收到系统响应，可能已经成功。请先${where && `到“${where}”`}核对，以免重复${what}。`

  /** All windows share it, and it outlives a reload, as held orders do. */
  function read(): Unanswered {
    const requests = readJson<Unanswered>(() => thisComputer().storage.read(storageKey), {})
    return Object.fromEntries(Object.entries(requests).filter(([, sentAt]) => Date.now() - sentAt < longestDoubt))
  }
  const write = (requests: Unanswered) => thisComputer().storage.write(storageKey, JSON.stringify(requests))
  const forget = (keys: readonly string[]) =>
    write(Object.fromEntries(Object.entries(read()).filter(([key]) => !keys.includes(key))))

  function isInDoubt(keys: readonly string[]): boolean {
    const unanswered = read()
    return keys.some((key) => md5(key) in unanswered)
  }
  async function mayRepeat(keys: readonly string[]): Promise<boolean> {
    if (!isInDoubt(keys)) return true
    return confirmBox(question, { title: `再次${what}`, confirm: `仍要${what}`, cancel: '先去核对', danger: true })
  }
  async function send<Answer>(names: readonly string[], request: () => Promise<Answer>): Promise<Answer> {
    const keys = names.map((name) => md5(name))
    const before = read()
    const sent = Object.fromEntries(keys.map((key) => [key, Date.now()]))
    // At once: the page may be reloaded before the answer comes.
    write({ ...before, ...sent })
    try {
      const answer = await request()
      forget(keys)
      return answer
    } catch (error) {
      // An answer to the same request in another window takes its keys out.
      if (error instanceof LostAnswer) write({ ...read(), ...sent })
      // A refused repetition doesn't tell what became of the first.
      else forget(keys.filter((key) => !(key in before)))
      throw error
    }
  }
  /**
   * Both in one: throws if it isn't to be repeated. `attempts` gathers what one form has sent without an answer: corrected
   * after that, it is still the same.
   */
  async function sendOnce<Answer>(
    keys: readonly string[],
    request: () => Promise<Answer>,
    attempts: string[] = [],
  ): Promise<Answer> {
    const names = [...keys, ...attempts]
    if (!(await mayRepeat(names))) throw new RequestError('not repeated')
    try {
      const answer = await send(names, request)
      attempts.length = 0
      return answer
    } catch (error) {
      if (error instanceof LostAnswer) attempts.push(...keys)
      throw error
    }
  }
  return { isInDoubt, mayRepeat, send, sendOnce }
}
