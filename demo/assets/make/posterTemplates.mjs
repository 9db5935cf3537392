// The poster designer's sample pictures, and a picture of each template. Run with `npx tsx`: it reads the templates themselves.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import QRCode from 'qrcode'
import { posterPageTemplates } from '../../../src/screens/designer/poster/posterTemplates.ts'
import { textFormat } from '../../../src/screens/designer/poster/textFormat.ts'
import { close, draw, rect } from './kit.mjs'

const embedded = (file, x, y, w, h, more = '') => `<image x="${x}" y="${y}" width="${w}" height="${h}" preserveAspectRatio="xMidYMid slice" ${more} href="data:image/webp;base64,${readFileSync(join(import.meta.dirname, '..', file), 'base64')}"/>`
const samples = { noodles: 'dish-01', dumplings: 'dish-10', burger: 'dish-16', pizza: 'dish-17', salad: 'dish-20', tea: 'dish-22', avatar: 'avatar-03', shop: 'shop-01' }
for (const [name, source] of Object.entries(samples)) await draw(`diy/poster/${name}.webp`, embedded(`demo/${source}.webp`, 0, 0, 480, 480), [480, 480])
await draw('diy/poster/qrcode.webp', await QRCode.toString('演示二维码', { type: 'svg', margin: 2, width: 400 }), [400, 400], { quality: 1 })

let ids = 0
function fill(x, y, w, h, background, radius = 0, more = '') {
  const stops = /linear-gradient\(\w+, (.+), (.+)\)/.exec(background)
  if (!stops) return rect(x, y, w, h, background || 'none', radius, more)
  return `<linearGradient id="g${++ids}" x1=".3" x2=".7" y2="1"><stop stop-color="${stops[1]}"/><stop offset="1" stop-color="${stops[2]}"/></linearGradient>${rect(x, y, w, h, `url(#g${ids})`, radius, more)}`
}
function widget(one) {
  const { left: x, top: y, width: w, height: h, borderTopLeftRadius: radius = 0, borderWidth: border = 0, fontSize, lineHeight } = one
  const centred = one.textAlign === 'center'
  const picture = one.src ? `<clipPath id="c${++ids}">${rect(x, y, w, h, '#000', radius)}</clipPath>${embedded(one.src.replace('assets/', ''), x, y, w, h, `clip-path="url(#c${ids})"`)}` : ''
  const lines = one.text ? textFormat(one).split('\n').map((line, at) => `<text x="${centred ? x + w / 2 : x}" y="${y + (at + 0.5) * fontSize * lineHeight + fontSize * 0.38}" font-family="Noto Sans CJK SC" font-size="${fontSize}" font-weight="${one.fontWeight}" text-decoration="${one.textDecoration}" text-anchor="${centred ? 'middle' : 'start'}" fill="${one.color}">${line}</text>`) : []
  const outline = border ? rect(x + border / 2, y + border / 2, w - border, h - border, 'none', radius - border / 2, `stroke="${one.borderColor}" stroke-width="${border}"`) : ''
  return `<g opacity="${one.opacity}">${fill(x, y, w, h, one.background, radius)}${picture}${lines.join('')}${outline}</g>`
}
for (const { thumb, layout: { width, height, background }, components } of posterPageTemplates)
  await draw(thumb.replace('assets/', ''), fill(0, 0, width, height, background) + components.map(widget).join(''), [width, height], { scale: 0.5 })
await close()
