import { Refusal, type Answer } from '../../kit'

/** The calls behind a proxy, by their inner method and path. */
export type Proxied = Record<string, Answer>

/** Hands a call on to the outside service that knows it. */
export const dispatch =
  (forEverybody: Proxied, forAgentsAndPlatform: Proxied = {}): Answer =>
  (call) => {
    const { url, method, ...input } = call.input
    const path = `${String(method)} ${String(url)}`
    if (call.source === 'MERCHANT' && forAgentsAndPlatform[path]) throw new Refusal('没有权限')
    const answer = forEverybody[path] ?? forAgentsAndPlatform[path]
    if (!answer) throw new Refusal(`没有这个接口：${String(method)} ${String(url)}`, 40400, 404)
    return answer({ ...call, input })
  }
