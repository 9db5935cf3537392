// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest'

/**
 * `Map` has to be there because `loadAMap` takes the service as loaded only when it finds that
 * class.
 */
const service = { Map: class {}, plugin: (_names: string[], ready: () => void) => ready() }
const asked: string[] = []
/** What the network does with the next scripts. */
let answers: ('works' | 'fails')[] = []

vi.mock('@/core/browser', () => ({
  loadScript: async (src: string) => {
    asked.push(src)
    // With `answers` used up, `shift` gives undefined and the script works. The message holds the
    // whole address on purpose, for the test that looks for the key in the error.
    if (answers.shift() === 'fails') throw new Error(`Failed to load ${src}`)
    // Only the map script is asked for with a callback, which tells it from the UI library's
    // script.
    const callback = new URL(src).searchParams.get('callback')
    Object.assign(window, callback ? { AMap: service } : { AMapUI: { loadUI() {} } })
    // `load` waits for this call as well as for the script, and would otherwise run into its
    // timeout. `AMap` is set before it, as the service is looked up right afterwards.
    if (callback) (window as unknown as Record<string, () => void>)[callback]!()
  },
}))

/**
 * 32 characters, as `chosenKeys` passes over a first key of 30 or fewer.
 */
const key = (digit: string) => digit.repeat(32)
const { environment } = await import('@/core/environment')
Object.assign(environment, {
  apiHost: 'https://api.test',
  mapKey: key('1'),
  mapCode: 'code 1',
  mapSecondKey: key('2'),
  mapSecondCode: 'code 2',
  mapProxiedKey: key('9'),
})
/**
 * A copy, so that a case that changes `mapKey` leaves the next one unaffected.
 */
const settings = { ...environment }

let map: typeof import('./amap')
beforeEach(async () => {
  // A fresh module forgets the configured keys and any load under way. The environment is made
  // anew with it, so the settings must be put into the new instance, after the import.
  vi.resetModules()
  Object.assign(window, { AMap: undefined, AMapUI: undefined, _AMapSecurityConfig: undefined })
  asked.length = 0
  answers = []
  map = await import('./amap')
  Object.assign((await import('@/core/environment')).environment, settings)
})

describe('loadAMap', () => {
  it('loads once for everybody who asks, with the plugins in their order', async () => {
    // The second call comes while the first still loads and gets the same promise. The later third
    // call finds the service on the window.
    const [one, other] = await Promise.all([map.loadAMap(), map.loadAMap()])
    expect(one).toBe(service)
    expect(other).toBe(service)
    expect(await map.loadAMap()).toBe(service)
    expect(asked).toHaveLength(1)
    const query = new URL(asked[0]!).searchParams
    expect(query.get('v')).toBe('2.0')
    expect(query.get('plugin')).toMatch(
      /^AMap\.Adaptor,AMap\.AutoComplete,AMap\.PlaceSearch,.*,AMap\.HeatMap,AMap\.Riding$/,
    )
  })

  it('tries again after a failure, and keeps the key out of the error', async () => {
    // The failed load clears its promise, so the second call sends a new request instead of
    // repeating the old failure.
    answers = ['fails', 'works']
    const failure = await map.loadAMap().catch((error: Error) => error)
    expect(failure).toBeInstanceOf(Error)
    expect(String(failure)).not.toContain(key('1'))
    expect(await map.loadAMap()).toBe(service)
  })

  // In order: a full pair wins; a key without its code is ignored; a first key of 9 characters
  // gives way to the second pair; the proxied key gets a service host in place of its code.
  it.each([
    { given: { key: key('5'), code: 'own' }, used: key('5'), security: { securityJsCode: 'own' } },
    { given: { key: key('5') }, used: key('1'), security: { securityJsCode: 'code 1' } },
    { given: {}, first: 'too short', used: key('2'), security: { securityJsCode: 'code 2' } },
    {
      given: { key: key('9'), code: 'unused' },
      used: key('9'),
      security: { serviceHost: 'https://api.test/_AMapService' },
    },
  ])('chooses the key $used for $given', async ({ given, first, used, security }) => {
    // Imported again here, because this must be the instance that the current `map` module reads.
    if (first) (await import('@/core/environment')).environment.mapKey = first
    map.setMapKeys(given)
    await map.loadAMap()
    expect(new URL(asked[0]!).searchParams.get('key')).toBe(used)
    expect(window._AMapSecurityConfig).toEqual(security)
  })
})

it('loadAMapUI gives the library, after a failure at the second try', async () => {
  answers = ['fails', 'works']
  // Nothing is remembered of the failure: `window.AMapUI` is still unset, so the next call loads
  // the script again.
  await expect(map.loadAMapUI()).rejects.toThrow()
  expect(await map.loadAMapUI()).toBe(window.AMapUI)
})

it("on the desktop's own scheme the UI library is told to load over https", async () => {
  const protocol = vi.spyOn(location, 'protocol', 'get').mockReturnValue('lumaro:')
  answers = ['works']
  await map.loadAMapUI()
  protocol.mockRestore()
  expect(window.AMapUIProtocol).toBe('https:')
})
