import { beforeEach, expect, it, vi } from 'vitest'
import type { SystemConfig } from '@/api/ConfigApi'

const config = { storage: { url: 'https://files.test' } as SystemConfig['storage'] }
const playing = new Set<{ buffer: string; loop: boolean; onended: () => void }>()
const heard = () => [...playing].map(({ buffer, loop }) => [buffer, loop])

// The body is the last part of the address, and decoding hands it back unchanged, so the buffer of
// the default ring reads 'ring.mp3'.
vi.stubGlobal('fetch', async (address: string) => ({ ok: true, arrayBuffer: async () => address.split('/').at(-1) }))
/**
 * `vi.mock` is lifted above ordinary declarations, so the set its factory uses has to be lifted
 * too.
 */
const notices = vi.hoisted(() => new Set<string>())
vi.mock('@/core/notice', () => ({
  notifyLasting(text: string) {
    notices.add(text)
    return () => notices.delete(text)
  },
}))
vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }))
/** A browser mutes a page in which nobody has clicked yet. */
let isClicked = true
vi.stubGlobal(
  'AudioContext',
  class extends EventTarget {
    /**
     * Read once, when the context is made: a test that wants a muted page must clear `isClicked`
     * before `initSounds`.
     */
    state = isClicked ? 'running' : 'suspended'
    async resume() {
      if (!isClicked) return
      this.state = 'running'
      this.dispatchEvent(new Event('statechange'))
    }
    decodeAudioData = async (file: string) => file
    createBufferSource() {
      const source = {
        buffer: '',
        loop: false,
        onended: () => {},
        connect() {},
        start: (): unknown => playing.add(source),
        stop: (): unknown => playing.delete(source),
      }
      return source
    }
  },
)
beforeEach(() => {
  vi.resetModules()
  playing.clear()
  isClicked = true
})

it.each(['before', 'while'])('an order that comes %s the sounds load rings once they are there', async (moment) => {
  const { initSounds, playSound } = await import('./sounds')
  if (moment === 'while') void initSounds(config)
  void playSound('order', true)
  await initSounds(config)
  expect(heard()).toEqual([['ring.mp3', true]])
})

it('an order that is handled while the sounds load does not ring', async () => {
  const { initSounds, playSound, stopSound } = await import('./sounds')
  const loading = initSounds(config)
  void playSound('order', true)
  stopSound()
  await loading
  // `stopSound` also drops the waiting ring, so loading ends with the silence that unlocks the
  // output.
  expect(heard()).toEqual([['empty.mp3', false]])
})

it('tells when a sound is over, but not when something else is heard or it was stopped', async () => {
  const { initSounds, onSoundOver, playSound, stopSound } = await import('./sounds')
  let told = 0
  onSoundOver(() => told++)
  await initSounds(config)
  // The fake never ends by itself, so the test calls `onended`, by default on what plays now.
  const end = (sound = [...playing][0]!) => {
    sound.onended()
    return told
  }
  await playSound('order', true)
  const [ring] = playing
  // Two spoken notices at once: the second begins while the first is still decoded.
  const speech = `data:audio/mp3;base64,${btoa('spoken')}`
  await Promise.all([playSound(speech), playSound(speech)])
  // Both calls stop what plays again after decoding, so one notice is left; the replaced ring's
  // end is not told.
  expect([playing.size, end(ring)]).toEqual([1, 0])
  expect(end()).toBe(1)
  await playSound('accept')
  const [stopped] = playing
  stopSound()
  expect(end(stopped)).toBe(1)
})

it('where the browser mutes the page, a ring says so until somebody clicks', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  isClicked = false
  const { initSounds, playSound } = await import('./sounds')
  await initSounds(config)
  await playSound('accept')
  await vi.advanceTimersByTimeAsync(1000)
  // Neither silence nor 'accept' loops, so the check after a second stays quiet.
  expect(notices.size).toBe(0)
  await playSound('order', true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(notices.size).toBe(1)
  isClicked = true
  document.dispatchEvent(new Event('click'))
  // The click resumes the context, whose 'statechange' closes the notice at once, without a timer.
  expect(notices.size).toBe(0)
  vi.useRealTimers()
})
