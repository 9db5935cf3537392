// The alert sounds. The ring must be heard across a kitchen and stay pleasant after eight hours: a wooden bar with a
// bell's shine, clear between 0.6 and 4 kHz where hoods and talk leave room, in a phrase that rises and then rests.
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'

const rate = 44100
const pitch = (key) => 440 * 2 ** ((key - 69) / 12)

/** Each partial: how far above the key, how loud, how long it rings in seconds. */
const marimba = [[1, 1, 0.36], [2, 0.28, 0.26], [3.93, 0.42, 0.16], [9.2, 0.1, 0.05]]
const bell = [[1, 0.8, 0.8], [2, 0.45, 0.6], [3, 0.2, 0.5], [4.2, 0.16, 0.3], [5.4, 0.06, 0.2]]

function strike(sound, start, key, loud, partials) {
  const first = Math.round(start * rate)
  for (const [ratio, level, ring] of partials) {
    const step = (2 * Math.PI * pitch(key) * ratio) / rate
    const length = Math.min(sound.length - first, Math.round(ring * 6 * rate))
    for (let at = 0; at < length; at++) {
      const time = at / rate
      sound[first + at] += loud * level * Math.min(1, time / 0.003) * Math.exp(-time / ring) * Math.sin(step * at)
    }
  }
}

/** A short room behind the notes, quiet enough to keep them apart. */
function room(sound) {
  for (const [delay, level] of [[0.031, 0.16], [0.047, 0.12], [0.073, 0.08], [0.113, 0.05]]) {
    const shift = Math.round(delay * rate)
    for (let at = sound.length - 1; at >= shift; at--) sound[at] += sound[at - shift] * level
  }
}

function save(name, seconds, notes, peak) {
  const sound = new Float32Array(Math.round(seconds * rate))
  for (const note of notes) strike(sound, ...note)
  room(sound)
  const highest = sound.reduce((most, value) => Math.max(most, Math.abs(value)), 1e-9)
  const fade = 0.08 * rate
  const samples = Int16Array.from(sound, (value, at) => (value / highest) * peak * 32767 * Math.min(1, (sound.length - at) / fade))
  execFileSync('ffmpeg', ['-y', '-loglevel', 'error', '-f', 's16le', '-ar', String(rate), '-ac', '1', '-i', '-', '-c:a', 'libmp3lame', '-b:a', '80k', join(import.meta.dirname, '..', name)], { input: Buffer.from(samples.buffer) })
}

const both = (start, key, loud) => [[start, key, loud, marimba], [start, key + 12, loud * 0.34, bell]]
const phrase = (start, keys, loud) => keys.flatMap(([beat, key]) => both(start + beat * 0.165, key, loud))
const call = [[0, 76], [1, 79], [2, 84], [4, 81], [5, 79]]
const answer = [[0, 76], [1, 79], [2, 84], [3, 86], [4, 88]]

save('ring.mp3', 4.2, [...phrase(0, call, 0.9), ...phrase(1.32, answer, 1)], 0.89)
save('ding.mp3', 1.6, [...both(0, 79, 0.8), ...both(0.13, 84, 1)], 0.7)
save('empty.mp3', 0.2, [], 0)
