import type { SystemConfig } from '@/api/ConfigApi'
import { notifyLasting } from '@/core/notice'
import { fileAddress } from '@/core/storedFile'
import { sleep } from '@/core/tools'

type SoundName = 'empty' | 'order' | 'accept' | 'reminder' | 'refund'
type SoundConfig = Partial<Pick<SystemConfig, 'storage' | 'audio'>>

const defaults: Record<SoundName, string> = {
  empty: 'assets/empty.mp3',
  order: 'assets/ring.mp3',
  accept: 'assets/ding.mp3',
  reminder: 'assets/ding.mp3',
  refund: 'assets/ding.mp3',
}
const dataAddress = /^data:audio\/mp3;base64,/
const shortestDataAddress = 11
/** In seconds. An output that may lag wakes the processor a few times a second instead of a hundred times, all day. */
const longestDelay = 0.2

let output: AudioContext | undefined
let playing: AudioBufferSourceNode | undefined
let whenOver = () => {}
let starting: Promise<void> | undefined
/** A sound that was asked for before it could be played. */
let pending: { what: string; loop: boolean } | undefined
const sounds: Partial<Record<SoundName, AudioBuffer>> = {}

/** Loads the alerts once. Calls during the load share it; after a failure the next call tries again. */
export function initSounds(config?: SoundConfig): Promise<void> {
  if (!config?.storage) return Promise.resolve()
  starting ??= start(config.storage, config.audio).catch((error: unknown) => {
    starting = undefined
    throw error
  })
  return starting
}

async function start(storage: SystemConfig['storage'], audio: SoundConfig['audio']) {
  output ??= new AudioContext({ latencyHint: longestDelay })
  if (output.state === 'suspended') awaitFirstClick(output)
  const files: Partial<Record<SoundName, string>> = {
    empty: '',
    order: audio?.merchant_new_order,
    accept: audio?.merchant_accept,
    reminder: audio?.merchant_reminder,
    refund: audio?.merchant_refund,
  }
  const loaded = new Map<string, AudioBuffer>()
  for (const name of Object.keys(files) as SoundName[]) {
    const addresses = [files[name], defaults[name]].flatMap((key) => (key ? fileAddress(key, storage) : []))
    sounds[name] = await load(output, addresses, loaded)
    if (pending) await playSound(pending.what, pending.loop)
  }
  if (!sounds.order) throw new Error('no ring could be loaded')
  pending = undefined
  // Playing silence unlocks the output, but must not cut off a ring.
  if (!playing) await playSound('empty')
}

function awaitFirstClick(context: AudioContext) {
  console.warn('[铃声] 需任意点击操作后 恢复铃声通知')
  document.addEventListener(
    'click',
    () => {
      void context.resume()
      audibleWindows?.postMessage('')
      console.log('[铃声] 通知恢复')
    },
    { once: true },
  )
}

/** Decodes the first of these addresses that can be loaded, unless another alert has loaded it already. */
async function load(
  context: AudioContext,
  addresses: string[],
  loaded: Map<string, AudioBuffer>,
): Promise<AudioBuffer | undefined> {
  for (const address of addresses) {
    if (loaded.has(address)) return loaded.get(address)
    try {
      const answer = await fetch(address)
      if (!answer.ok) continue
      loaded.set(address, await context.decodeAudioData(await answer.arrayBuffer()))
      return loaded.get(address)
    } catch (error) {
      console.warn('[铃声]', address, error)
    }
  }
}

/** Runs when a sound has come to its end, unless something else is heard by then. It may have interrupted a ring. */
export const onSoundOver = (listener: () => void) => void (whenOver = listener)

/** Plays one of the alerts, or MP3 data, in place of what plays now. */
export async function playSound(what: string, loop = false): Promise<void> {
  stopSound()
  const isAlert = Object.hasOwn(defaults, what)
  if (!output || (isAlert && !sounds[what as SoundName])) {
    pending = { what, loop }
    return
  }
  const sound = isAlert
    ? sounds[what as SoundName]
    : what.length >= shortestDataAddress
      ? await decode(output, what)
      : sounds.empty
  if (!sound) return whenOver()
  stopSound()
  const source = output.createBufferSource()
  source.buffer = sound
  source.loop = loop
  source.onended = () => source === playing && whenOver()
  source.connect(output.destination)
  source.start()
  playing = source
  if (output.state === 'suspended') void unlock(output)
}

/** Tells the others that this window can be heard. */
const audibleWindows = 'BroadcastChannel' in globalThis ? new BroadcastChannel('audible-windows') : undefined
audibleWindows?.addEventListener('message', () => {
  mayPassOn = true
  if (document.hidden && output?.state === 'suspended' && playing?.loop) void unlock(output)
})
/** Only once until one can be heard: the browser may mute all of them. */
let mayPassOn = true
let passRingOn = () => false
/** Asked when a ring can neither be heard nor seen: the page is muted, and nobody looks at it. Another one may take over. */
export const onUnnoticedRing = (passOn: () => boolean) => void (passRingOn = passOn)

/** In milliseconds. A page that may be heard is heard by then. */
const unlockTime = 1000

/** Before somebody has clicked in a page, the browser may mute it: a ring would go on unheard. */
async function unlock(context: AudioContext) {
  void context.resume()
  await sleep(unlockTime)
  if (context.state !== 'suspended' || !playing?.loop) return
  if (document.hidden && mayPassOn && passRingOn()) {
    mayPassOn = false
    return
  }
  const close = notifyLasting('浏览器已将本页静音，点击页面任意位置即可听到新订单铃声')
  context.addEventListener('statechange', () => close?.(), { once: true })
}

async function decode(context: AudioContext, address: string) {
  try {
    const bytes = Uint8Array.from(atob(address.replace(dataAddress, '')), (character) => character.charCodeAt(0))
    return await context.decodeAudioData(bytes.buffer)
  } catch {
    return undefined
  }
}

export function stopSound(): void {
  playing?.stop()
  playing = undefined
  pending = undefined
}
