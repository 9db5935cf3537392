import { beforeEach, expect, it, vi } from 'vitest'
import type { SystemConfig } from '@/api/ConfigApi'

const config = { storage: { url: 'https://files.test' } as SystemConfig['storage'] }
const playing = new Set<{ buffer: string; loop: boolean; onended: () => void }>()
const heard = () => [...playing].map(({ buffer, loop }) => [buffer, loop])

vi.stubGlobal('fetch', async (address: string) => ({ ok: true, arrayBuffer: async () => address.split('/').at(-1) }))
vi.stubGlobal(
  'AudioContext',
  class {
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
  expect(heard()).toEqual([['empty.mp3', false]])
})

it('tells when a sound is over, but not when something else is heard or it was stopped', async () => {
  const { initSounds, onSoundOver, playSound, stopSound } = await import('./sounds')
  let told = 0
  onSoundOver(() => told++)
  await initSounds(config)
  const end = (sound = [...playing][0]!) => {
    sound.onended()
    return told
  }
  await playSound('order', true)
  const [ring] = playing
  // Two spoken notices at once: the second begins while the first is still decoded.
  const speech = `data:audio/mp3;base64,${btoa('spoken')}`
  await Promise.all([playSound(speech), playSound(speech)])
  expect([playing.size, end(ring)]).toEqual([1, 0])
  expect(end()).toBe(1)
  await playSound('accept')
  const [stopped] = playing
  stopSound()
  expect(end(stopped)).toBe(1)
})
