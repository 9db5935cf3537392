// The covers of the poster designer's templates, which come with the console. Run with `npx tsx`: it reads the templates themselves.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { posterPageTemplates } from '../../../src/screens/designer/poster/posterTemplates.ts'
import { textFormat } from '../../../src/screens/designer/poster/textFormat.ts'
import { close, draw, rect } from './kit.mjs'

/**
 * Maps a file's ending to the name used in its image type, where jpg has to become jpeg. A picture
 * with another ending needs an entry here first.
 */
const types = { webp: 'webp', png: 'png', jpg: 'jpeg' }
const embedded = (file, x, y, w, h, more = '') => `<image x="${x}" y="${y}" width="${w}" height="${h}" preserveAspectRatio="xMidYMid slice" ${more} href="data:image/${types[file.split('.').at(-1)]};base64,${readFileSync(join(import.meta.dirname, '..', file), 'base64')}"/>`

// What the app will fill in, by the names of its data.
const time = '1735689600'
/**
 * A widget bound to one of these names shows a demo picture; others keep the template's own.
 */
const pictures = { 'goods.thumb': 'demo/dish-01.webp', 'member.avatar': 'demo/avatar-03.webp', 'merchant.thumb': 'demo/shop-01.webp' }
const texts = {
  'member.user_name': '爱吃面的小鹿', 'merchant.title': '老街牛肉面', 'merchant.seller_said': '慢火熬汤，现点现做', 'merchant.address': '钟楼街 18 号',
  'goods.title': '招牌红烧牛肉面', 'goods.price': '￥18.80', 'goods.original_price': '￥26.00',
  'bill.order_count': '128', 'bill.pay_price': '3268.50', 'bill.merchant_title': '老街牛肉面', 'bill.latest_at': time,
}

/**
 * Shared by fill() and widget(), so that no two gradients or clips in a cover get the same id and
 * take each other's look.
 */
let ids = 0
/**
 * Paints a background given as a plain colour, a linear gradient or nothing at all.
 */
function fill(x, y, w, h, background, radius = 0, more = '') {
  // From linear-gradient(135deg, #fff, #000) this takes #fff and #000. The angle is dropped, and
  // the gradient runs at one fixed slant from top to bottom.
  const stops = /linear-gradient\(\w+, (.+), (.+)\)/.exec(background)
  if (!stops) return rect(x, y, w, h, background || 'none', radius, more)
  return `<linearGradient id="g${++ids}" x1=".3" x2=".7" y2="1"><stop stop-color="${stops[1]}"/><stop offset="1" stop-color="${stops[2]}"/></linearGradient>${rect(x, y, w, h, `url(#g${ids})`, radius, more)}`
}
/**
 * Turns one component of a template into SVG, in the order background, picture, text, border, with
 * its opacity laid on the group as a whole.
 */
function widget(one) {
  // The top left corner's radius stands for all four.
  const { left: x, top: y, width: w, height: h, borderTopLeftRadius: radius = 0, borderWidth: border = 0, fontSize, lineHeight } = one
  const centred = one.textAlign === 'center'
  // The template's own path loses its assets/ part, because embedded() already reads from the
  // assets folder.
  const picture = one.src ? `<clipPath id="c${++ids}">${rect(x, y, w, h, '#000', radius)}</clipPath>${embedded(pictures[one.data] ?? one.src.replace('assets/', ''), x, y, w, h, `clip-path="url(#c${ids})"`)}` : ''
  // SVG places text by its baseline, so each line takes the middle of its row plus 0.38 of the
  // font size. With a size of 20 and a line height of 1.5, lines in a box at y 0 have their
  // baselines at 22.6 and 52.6.
  const lines = one.text ? textFormat({ ...one, text: texts[one.data] ?? one.text }).split('\n').map((line, at) => `<text x="${centred ? x + w / 2 : x}" y="${y + (at + 0.5) * fontSize * lineHeight + fontSize * 0.38}" font-family="Noto Sans CJK SC" font-size="${fontSize}" font-weight="${one.fontWeight}" text-decoration="${one.textDecoration}" text-anchor="${centred ? 'middle' : 'start'}" fill="${one.color}">${line}</text>`) : []
  // A stroke lies half on each side of its edge, so the outline moves in by half its width and
  // stays inside the box: a border of 4 is inset by 2 and drawn 4 narrower.
  const outline = border ? rect(x + border / 2, y + border / 2, w - border, h - border, 'none', radius - border / 2, `stroke="${one.borderColor}" stroke-width="${border}"`) : ''
  return `<g opacity="${one.opacity}">${fill(x, y, w, h, one.background, radius)}${picture}${lines.join('')}${outline}</g>`
}
// The template's thumb is joined straight to the public folder's name, so it has to begin with a
// slash. Half scale halves the stored size, while the drawing keeps the template's own measures.
for (const { thumb, layout: { width, height, background }, components } of posterPageTemplates)
  await draw(`../../public${thumb}`, fill(0, 0, width, height, background) + components.map(widget).join(''), [width, height], { scale: 0.5 })
await close()
