// What the drawings share: SVG made of text, one browser that turns it into pictures, and numbers that come out the same each time.
// Each file beside this one draws its pictures anew with `node <file>`; Debian's chromium, ffmpeg, pngquant and fonts-noto-cjk are needed.
import { execFileSync } from 'node:child_process'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { chromium } from '@playwright/test'

const assets = join(import.meta.dirname, '..')
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' })
const page = await browser.newPage()
export const close = () => browser.close()

/** Draws an SVG of the given size into a stored file; its ending tells the format. A PNG gets a palette, so that flat colours cost little. */
export async function draw(file, svg, [width, height], { scale = 1, quality = 0.84, colours = 96 } = {}) {
  const path = join(assets, file)
  const type = { webp: 'image/webp', jpg: 'image/jpeg', jpeg: 'image/jpeg', png: 'image/png' }[path.split('.').at(-1)]
  const source = `<svg xmlns="http://www.w3.org/2000/svg" width="${width * scale}" height="${height * scale}" viewBox="0 0 ${width} ${height}">${svg}</svg>`
  const data = await page.evaluate(async ([source, width, height, type, quality]) => {
    const image = new Image(width, height)
    image.src = URL.createObjectURL(new Blob([source], { type: 'image/svg+xml' }))
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    canvas.getContext('2d').drawImage(image, 0, 0, width, height)
    return canvas.toDataURL(type, quality).split(',')[1]
  }, [source, width * scale, height * scale, type, quality])
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, Buffer.from(data, 'base64'))
  if (type === 'image/png') execFileSync('pngquant', ['--force', '--strip', '--ext', '.png', String(colours), path], { stdio: 'ignore' })
}

export function dice(seed) {
  let state = seed * 7919 + 11
  const next = () => ((state = (state * 16807) % 2147483647) - 1) / 2147483646
  next()
  return { next, between: (low, high) => low + next() * (high - low), of: (list) => list[Math.floor(next() * list.length)] }
}

export const round = (value) => Number(value.toFixed(1))
export const circle = (x, y, r, fill, more = '') => `<circle cx="${round(x)}" cy="${round(y)}" r="${round(r)}" fill="${fill}" ${more}/>`
export const ellipse = (x, y, rx, ry, fill, more = '') => `<ellipse cx="${round(x)}" cy="${round(y)}" rx="${round(rx)}" ry="${round(ry)}" fill="${fill}" ${more}/>`
export const rect = (x, y, w, h, fill, r = 0, more = '') => `<rect x="${round(x)}" y="${round(y)}" width="${round(w)}" height="${round(h)}" rx="${r}" fill="${fill}" ${more}/>`
export const path = (d, fill, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`
export const line = (d, stroke, width, more = '') => `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`
export const group = (x, y, body, { turn = 0, scale = 1, more = '' } = {}) => `<g transform="translate(${round(x)} ${round(y)}) rotate(${round(turn)}) scale(${scale})" ${more}>${body}</g>`
export const mark = (bowl = '#e5571c', light = '#ffb13d') => path('M7 10a7 7 0 0 1 14 0v19a5 5 0 0 0 5 5h31a25 25 0 0 1-50 0z', bowl) + circle(41, 17, 11, light)
export const times = (count, paint) => Array.from({ length: count }, (_, at) => paint(at)).join('')

export const symbol = (name) => readFileSync(join(assets, '../../node_modules/lucide-static/icons', `${name}.svg`), 'utf8').replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')

/** A tile of 120 by 120 with one of Lucide's line symbols on a gradient. */
export function symbolTile(name, light, dark) {
  return `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>
    ${rect(0, 0, 120, 120, 'url(#g)', 28)}${circle(96, 20, 46, '#fff', 'opacity=".13"')}<g transform="translate(29 29) scale(2.6)" fill="none" stroke="#fff" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round">${symbol(name)}</g>`
}
