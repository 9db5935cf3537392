// Runs in both worlds of a page before the page's own scripts: in the page's, and in the bridge's, which shares only the document with it.
// Calls cross at once, as events with a name that the page can't guess. Values travel as JSON, functions as numbers.
function connectWorlds(secret, here, there, offered) {
  // Functions that this side lends out; a function's index is its number. The offered ones come
  // first, so the page's expose is 0 and run is 1, as prepareBridge expects. Nothing is removed,
  // so a number stays valid.
  const kept = [...offered]
  const waiting = new Map()
  let calls = 0

  const pack = (value) => {
    // In the page's world the first function packed after those two becomes { crossing: 2 }, and
    // unpack on the other side turns that into a function that calls number 2.
    if (typeof value === 'function') return { crossing: kept.push(value) - 1 }
    if (Array.isArray(value)) return value.map(pack)
    return value && typeof value === 'object'
      ? Object.fromEntries(Object.entries(value).map(([key, field]) => [key, pack(field)]))
      : value
  }
  const unpack = (value) => {
    if (Array.isArray(value)) return value.map(unpack)
    if (!value || typeof value !== 'object') return value
    if ('crossing' in value) return far(value.crossing)
    return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, unpack(field)]))
  }
  // dispatchEvent runs the listeners before it returns, which lets far read the answer right after
  // sending. The detail is text because objects are not shared between the worlds.
  const send = (message) => document.dispatchEvent(new CustomEvent(secret + there, { detail: JSON.stringify(message) }))

  const far =
    (number) =>
    (...args) => {
      const id = ++calls
      let first
      let settle
      const later = new Promise((resolve, reject) => {
        settle = ({ error, value }) => (error === undefined ? resolve(unpack(value)) : reject(new Error(error)))
      })
      // A plain result is one message, and the entry goes at once. A promise gives two: { later:
      // true } is kept as first and holds the entry, then the value or error settles.
      waiting.set(id, (message) => {
        if (first) settle(message)
        else first = message
        if (!message.later) waiting.delete(id)
      })
      send({ id, call: number, args: pack(args) })
      if (first.later) return later
      if (first.error !== undefined) throw new Error(first.error)
      return unpack(first.value)
    }

  document.addEventListener(secret + here, ({ detail }) => {
    const { id, call, args, ...message } = JSON.parse(detail)
    // Without a function number this is an answer, and what is left in message is its value, error
    // or later mark.
    if (call === undefined) return waiting.get(id)?.(message)
    const fail = (error) => send({ id, error: error.message })
    try {
      const result = kept[call](...unpack(args))
      if (!(result instanceof Promise)) return send({ id, value: pack(result) })
      // Goes out before the value can, since then runs its callback only after this listener has
      // returned.
      send({ id, later: true })
      result.then((value) => send({ id, value: pack(value) }), fail)
    } catch (error) {
      fail(error)
    }
  })
  return far
}

/** In the page's world: what the bridge may do there. */
// eslint-disable-next-line @typescript-eslint/no-unused-vars
function preparePage(secret) {
  // Freezes copies at every depth; functions pass through as they are.
  const frozen = (value) =>
    value && typeof value === 'object'
      ? Object.freeze(Object.fromEntries(Object.entries(value).map(([key, field]) => [key, frozen(field)])))
      : value
  const expose = (name, value) => {
    // Defined without writable or configurable, so the page can't replace it, and exposing the
    // same name twice throws back to the bridge.
    Object.defineProperty(window, name, { value: frozen(value), enumerable: true })
  }
  // The parentheses make the source an expression, and the indirect eval runs it in the global
  // scope, away from the locals here.
  const run = (source, args) => (0, eval)(`(${source})`)(...args)
  connectWorlds(secret, 'page', 'bridge', [expose, run])
}

/** In the bridge's world: what its program may require and know. `toHost` is the line to the host, `fromHost` its other end. */
// eslint-disable-next-line @typescript-eslint/no-unused-vars
function prepareBridge(secret, argv, program) {
  const far = connectWorlds(secret, 'bridge', 'page', [])
  const expose = far(0)
  const run = far(1)
  const listeners = new Map()
  const asked = new Map()
  // Builds a new list rather than pushing, so a round of calls in fromHost runs on over the old
  // list when a listener is added or removed.
  const listen = (channel, listener) => listeners.set(channel, [...(listeners.get(channel) ?? []), listener])

  globalThis.fromHost = ({ answer, channel, args, value, error }) => {
    if (answer === undefined) return (listeners.get(channel) ?? []).forEach((listener) => listener({}, ...args))
    // The number must belong to a pending question, as an unknown one has no pair to take apart.
    const [resolve, reject] = asked.get(answer)
    asked.delete(answer)
    if (error === undefined) resolve(value)
    else reject(new Error(error))
  }
  const ipcRenderer = {
    send: (channel, ...args) => globalThis.toHost(JSON.stringify({ channel, args })),
    invoke: (channel, ...args) =>
      new Promise((resolve, reject) => {
        // One above the highest pending number: with 1 and 3 open the next is 4, with none open it
        // is 1.
        const question = asked.size ? Math.max(...asked.keys()) + 1 : 1
        asked.set(question, [resolve, reject])
        globalThis.toHost(JSON.stringify({ question, channel, args }))
      }),
    on: listen,
    once(channel, listener) {
      // Takes itself off the list before calling the listener, so a message that arrives during
      // the call doesn't reach it again.
      const once = (...args) => {
        listeners.set(
          channel,
          (listeners.get(channel) ?? []).filter((one) => one !== once),
        )
        listener(...args)
      }
      listen(channel, once)
    },
    removeAllListeners: (channel) => listeners.delete(channel),
  }
  // The function crosses as source text, so it can use its arguments and the page's globals but no
  // variables from around its definition.
  const contextBridge = { exposeInMainWorld: expose, executeInMainWorld: ({ func, args }) => run(String(func), args) }
  program(
    (name) => {
      if (name !== 'electron') throw new Error(`module not found: ${name}`)
      return { contextBridge, ipcRenderer }
    },
    { argv },
  )
}
