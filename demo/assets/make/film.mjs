// The login page's film, the poster that stands until it plays, and a wide picture of the same street.
import { execFileSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from '@playwright/test'

const at = (file) => join(import.meta.dirname, file)
/**
 * Ten seconds at 24 frames a second make 240 pictures.
 */
const [seconds, rate] = [10, 24]
const frames = mkdtempSync(join(tmpdir(), 'film-'))
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' })
const page = await browser.newPage({ viewport: { width: 1280, height: 720 } })
await page.goto(`file://${at('film.html')}`)
// The page's draw function gets the share of the film that has passed, from 0 to 239/240, so 1 is
// not reached. Drawing by share instead of by clock keeps the film even, however slow a screenshot
// is.
for (let frame = 0; frame < seconds * rate; frame++) {
  await page.evaluate((t) => globalThis.draw(t), frame / (seconds * rate))
  await page.screenshot({ path: join(frames, `${String(frame).padStart(4, '0')}.png`) })
}
await browser.close()

const ffmpeg = (...options) => execFileSync('ffmpeg', ['-y', '-loglevel', 'error', ...options])
const film = ['-framerate', String(rate), '-i', join(frames, '%04d.png'), '-an', '-pix_fmt', 'yuv420p']
// The faststart flag moves the index to the front of the file, so playing can begin before the
// whole film has loaded.
ffmpeg(...film, '-c:v', 'libx264', '-preset', 'veryslow', '-crf', '24', '-tune', 'animation', '-movflags', '+faststart', at('../ui/login.mp4'))
// The poster is the film's first frame, so nothing jumps when playing begins.
ffmpeg('-i', join(frames, '0000.png'), '-c:v', 'libwebp', '-quality', '84', at('../../../public/login-poster.webp'))
