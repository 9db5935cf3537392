// The moving picture of empty lists: a bowl whose steam curls, in tones that serve a light and a dark page.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, renameSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { close, draw, ellipse, line, path } from './kit.mjs'

/**
 * At the 11 frames a second given to ffmpeg below, one round takes about 1.6 seconds.
 */
const frames = 18
const folder = mkdtempSync(join(tmpdir(), 'empty-'))
/**
 * Nine points rise from y 104 to 40, each pushed sideways by the sway at its height. The seed
 * shifts the wave, so the three curls don't move in step.
 */
const curl = (x, at, seed) => {
  // The time term makes one full turn over the frames, so a nineteenth frame would equal the first
  // and the loop has no jump. Taking the height away from it makes the wave travel upwards.
  const sway = (height) => 9 * Math.sin((at / frames) * 2 * Math.PI - height / 14 + seed)
  const points = Array.from({ length: 9 }, (_, step) => [x + sway(step * 8), 104 - step * 8])
  return line('M' + points.map((point) => point.map((value) => value.toFixed(1)).join(' ')).join('L'), '#c2bfcb', 7)
}
for (let at = 0; at < frames; at++) {
  const name = `empty-${String(at).padStart(2, '0')}.png`
  await draw(name, `
    ${ellipse(180, 250, 112, 9, '#b4b1bf', 'opacity=".35"')}${curl(138, at, 0)}${curl(180, at, 2.1)}${curl(222, at, 4.2)}
    ${path('M152 226h56l9 22h-74z', '#a9a6b5')}${path('M78 138h204a102 92 0 0 1-204 0z', '#cbc8d4')}${path('M88 172a96 70 0 0 0 184 0a102 92 0 0 1-184 0z', '#b4b1bf')}
    ${ellipse(180, 138, 102, 18, '#eceaf1', 'stroke="#a9a6b5" stroke-width="5"')}${line('M216 140L300 76M230 146L314 92', '#ffb13d', 8)}`, [360, 270], { scale: 1, colours: 16 })
  // Draw() writes below the assets folder, so each frame is moved out to the temporary one, where
  // ffmpeg finds them by number.
  renameSync(join(import.meta.dirname, '..', name), join(folder, name))
}
await close()
// The frames are split in two: one copy yields a single palette for the whole film, the other is
// painted with it. One of the sixteen colours is kept for transparency, and loop 0 repeats without
// end.
execFileSync('ffmpeg', ['-y', '-loglevel', 'error', '-framerate', '11', '-i', join(folder, 'empty-%02d.png'), '-vf', 'split[a][b];[a]palettegen=max_colors=16:reserve_transparent=1[p];[b][p]paletteuse=dither=none:alpha_threshold=110', '-loop', '0', join(import.meta.dirname, '../ui/emptyGif.gif')])
