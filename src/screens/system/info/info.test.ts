/*
 * Checks how an update's progress is worked out from the services' nodes, how a container log is
 * split into coloured spans, and the small helpers for servers. In the progress tests,
 * `recordNodes` has to note the old nodes before `followNodes` can tell which service was
 * replaced.
 */
import { describe, expect, it } from 'vitest'
import { alipayCloudPage, wholePercent } from './servers'
import { followNodes, freshServices, recordNodes } from './services'
import { logLines, spansOf } from './terminalLog'

describe('the progress of an update', () => {
  /** One letter a service: on its old node, on a new one, or starting. */
  const answer = (states: string) =>
    freshServices().map(({ key }, index) => ({
      name: key,
      nodes: states[index] === '-' ? [] : [{ id: states[index]! }],
    }))
  function started() {
    const services = freshServices()
    recordNodes(services, answer('oooooooo'))
    return services
  }

  // The result is the mean of the services' weights, rounded up: five replaced, two on old nodes
  // and one starting give (500 + 16 + 58) / 8 = 71.75, so 72.
  it.each([
    ['oooooooo', 8],
    ['nnnnnoo-', 72],
    ['nnnnnnnn', 100],
  ])('%s is %i per cent', (states, percent) => expect(followNodes(started(), answer(states))).toBe(percent))

  it('a service is replaced when none of its earlier nodes runs, in whatever order they are listed', () => {
    const services = freshServices()
    const nodes = (ids: string) => services.map(({ key }) => ({ name: key, nodes: [...ids].map((id) => ({ id })) }))
    recordNodes(services, nodes('ab'))
    // `ba` and `cb` still contain the old node `b`; only `cd` has none of the earlier ones.
    expect(['ba', 'cb', 'cd'].map((ids) => followNodes(services, nodes(ids)))).toEqual([8, 8, 100])
  })

  it('marks the gateway when the answer fails', () => {
    const services = started()
    // Without an answer a fixed sum of 78 is shared among the eight services: 9.75, rounded up.
    expect(followNodes(services, undefined)).toBe(10)
    expect(services.map(({ status }) => status).slice(0, 2)).toEqual(['updated', 'running'])
  })

  it('stops waiting for a service that keeps its node', () => {
    const services = started()
    // The first 200 polls find the last service on its old node and give 708 / 8, rounded up to
    // 89. The next one counts it as done.
    const polls = Array.from({ length: 201 }, () => followNodes(services, answer('nnnnnnno')))
    expect(polls.slice(-2)).toEqual([89, 100])
  })
})

describe('a container log', () => {
  it.each([
    ['[gin] \x1b[97;42m 200 \x1b[0m<b>', ['[KOVRA] ', [' 200 ', '#13ce66', '#fff'], '<b>']],
    ['\x1b[41;32mx\x1b[0m', [['x', '#C03639', '#13ce66']]],
    ['\x1b[1ma\x1b[33mb\x1b[0m', [['ab', undefined, '#FEC171']]],
    ['a\x1b[91mto the end', ['a', ['to the end', undefined, '#C03639']]],
    ['\x01\x00stream', ['stream']],
  ])('colours %j', (line, spans) => {
    // A span without a text colour is compared by its text alone.
    expect(spansOf(line).map(({ text, background, color }) => (color ? [text, background, color] : text))).toEqual(
      spans,
    )
  })

  // The line break at the end leaves an empty line, which comes first once the order is turned.
  it('begins with the newest line', () => expect(logLines('a\nb\n')).toEqual(['', 'b', 'a']))
})

it('finds a cloud server in its console only by two words', () => {
  const at = (ip: string) => alipayCloudPage({ id: 1, ip, health: true }, 'img')
  expect(at('app ../env')).toMatch(/\/console\/app\/..%2Fenv\/service\/img$/)
  expect(at('10.0.0.1')).toBeUndefined()
})

it('gives a load in whole per cent', () => expect([wholePercent(57, 100), wholePercent(1, 0)]).toEqual([57, 0]))
