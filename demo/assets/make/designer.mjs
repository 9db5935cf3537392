// The page designer's sample pictures, the kinds of page and poster, and the default tab icons. The line symbols are Lucide's (ISC licence).
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { circle, close, dice, draw, rect, symbol, symbolTile, times } from './kit.mjs'

/**
 * The picture is embedded as base64 because an SVG loaded as an image can't fetch other files. It
 * fills its box and loses what sticks out, and the clip rounds the corners. The clip's id comes
 * from x and y, so two photos in one drawing must not share a corner point. The stored webp has to
 * exist before this script runs.
 */
const photo = (name, x, y, w, h, r = 0) => `<clipPath id="c${x}-${y}">${rect(x, y, w, h, '#000', r)}</clipPath><image x="${x}" y="${y}" width="${w}" height="${h}" preserveAspectRatio="xMidYMid slice" clip-path="url(#c${x}-${y})" href="data:image/webp;base64,${readFileSync(join(import.meta.dirname, `../demo/${name}.webp`), 'base64')}"/>`
/**
 * Here y is the baseline of the text, not its top. The text goes into the markup as it stands, so
 * an ampersand or an angle bracket would have to be escaped first.
 */
const words = (text, x, y, size, fill, anchor = 'start', weight = 700) => `<text x="${x}" y="${y}" font-family="Noto Sans CJK SC" font-size="${size}" font-weight="${weight}" text-anchor="${anchor}" fill="${fill}">${text}</text>`
/**
 * The gradient's id is fixed, so a drawing can hold one ground. It differs from the id in
 * symbolTile, which lets the two appear together.
 */
const ground = (w, h, from, to) => `<linearGradient id="b" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>${rect(0, 0, w, h, 'url(#b)')}`
/**
 * Counts from 1 like the files that dishes.mjs writes: dish(5) gives dish-05.
 */
const dish = (at) => `dish-${String(at).padStart(2, '0')}`
/**
 * A pattern that looks like a code but encodes nothing: 13 by 13 cells, each dark with an even
 * chance, inside a margin one cell wide. Cell 14 falls in the second column of the second row. The
 * dice are made anew in each call, so the pattern is the same wherever it appears.
 */
const code = (x, y, size) => { const chance = dice(5), cell = size / 15; return rect(x, y, size, size, '#fff', 4) + times(169, (at) => chance.next() < 0.5 ? rect(x + cell * (1 + at % 13), y + cell * (1 + Math.floor(at / 13)), cell, cell, '#222') : '') }

/**
 * Besides making the grid icons, the lighter colours here tint the dots and the list on the phone
 * pages below.
 */
const tiles = [['utensils', '#ff8a3d', '#e04f14'], ['cup-soda', '#f2758c', '#c9304f'], ['hamburger', '#ffc24a', '#e38b12'], ['drumstick', '#c58a62', '#8a5636'], ['pizza', '#37b79b', '#167a6c']]
for (const [at, look] of tiles.entries()) await draw(`diy/demo/grid-0${at + 1}.png`, symbolTile(...look), [120, 120], { colours: 48 })
for (const [name, icon] of Object.entries({ hongbao: 'gift', shengji: 'chevrons-up', jialiang: 'package-plus', zhekou: 'badge-percent', mianpei: 'bike' }))
  await draw(`takeout/vip-${name}.jpg`, rect(0, 0, 120, 120, '#fafafa') + symbolTile(icon, '#e9c27f', '#b9853a'), [120, 120])

const banners = [['外卖新时代', '好味道 30 分钟到家', '#ff9a3d', '#f0541e'], ['火锅送到家', '锅底食材一次配齐', '#e8453c', '#a81c2b'], ['免接触配送', '吃得更放心', '#3bbf9c', '#17806f']]
// The dish numbers match the banners by position, so a further banner needs a further number. A
// radius of 84 on a side of 168 makes the photo a circle.
for (const [at, [title, line, from, to]] of banners.entries())
  await draw(`diy/demo/banner-0${at + 1}.png`, ground(710, 200, from, to) + circle(590, 100, 150, '#fff', 'opacity=".14"') + photo(dish([1, 13, 15][at]), 500, 16, 168, 168, 84) + words(title, 44, 98, 56, '#fff') + words(line, 46, 146, 26, '#ffffffd9', 'start', 400), [710, 200], { colours: 160 })
await draw('diy/demo/splash.png', ground(320, 360, '#ff9a3d', '#e8453c') + words('吃货节', 160, 82, 58, '#fff', 'middle') + words('全场 5 折起', 160, 122, 24, '#fff', 'middle', 400) + photo(dish(5), 62, 144, 196, 196, 98), [320, 360], { colours: 160 })
await draw('scrm/join-group-1.jpeg', ground(680, 200, '#3bbf9c', '#17806f') + words('加入粉丝群', 40, 96, 50, '#fff') + words('每周抢专属红包', 42, 144, 26, '#fff', 'start', 400) + code(500, 26, 148), [680, 200])

const lines = (x, y, width) => rect(x, y, width, 7, '#55535c', 3) + rect(x, y + 14, width * 0.7, 5, '#c9c7cf', 2)
/**
 * Cards 79 wide at steps of 85 cover 8 to 87 and 93 to 172, which leaves the same margin of 8 at
 * both edges of a 180 wide page. They show the dish called first and the one after it.
 */
const pair = (y, first) => times(2, (at) => rect(8 + at * 85, y, 79, 96, '#fff', 7) + photo(dish(first + at), 12 + at * 85, y + 4, 71, 58, 5) + lines(14 + at * 85, y + 68, 54))
const shopRows = (y) => times(2, (at) => rect(8, y + at * 62, 164, 56, '#fff', 7) + photo(`shop-0${at + 1}`, 14, y + 6 + at * 62, 44, 44, 5) + lines(66, y + 14 + at * 62, 80))
/**
 * Spreads the dots evenly over 164: five of them stand 32.8 apart with a radius of 11.6. Without a
 * colour they take those of tiles, which has five entries, so a longer row must bring its own.
 */
const dots = (y, count, colour) => times(count, (at) => circle(8 + (164 / count) * (at + 0.5), y, 58 / count, colour ?? tiles[at][1]))
/**
 * The body is painted over the bar and the title, so its parts should begin at y 40 or lower.
 */
const phone = (bar, title, body, ink = '#222', back = '#f4f4f6') => rect(0, 0, 180, 320, back) + rect(0, 0, 180, 40, bar) + words(title, 90, 29, 11, ink, 'middle') + body
const hero = (y, title) => rect(8, y, 164, 56, '#f0541e', 7) + words(title, 18, y + 34, 16, '#fff') + photo(dish(1), 120, y + 6, 44, 44, 22)
const poster = (from, to, title, middle) => ground(180, 320, from, to) + words(title, 90, 52, 22, '#fff', 'middle') + middle + code(62, 244, 56)
/**
 * Keys are paths below diy/ without the ending. The shop page's key climbs three folders to land
 * in the project's public folder instead.
 */
const pages = {
  default: phone('#fed000', '钟楼街 18 号', rect(8, 46, 164, 18, '#fff', 9) + rect(8, 70, 164, 42, '#fff', 7) + dots(91, 5) + hero(118, '外卖新时代') + shopRows(182)),
  mine: phone('#fed000', '个人中心', rect(0, 40, 180, 66, '#fed000') + photo('avatar-03', 14, 50, 42, 42, 21) + lines(66, 62, 60) + rect(8, 114, 164, 132, '#fff', 7) + times(4, (at) => circle(24, 133 + at * 31, 7, tiles[at][1]) + rect(40, 130 + at * 31, 66, 6, '#8a8891', 3)) + hero(254, '邀请有礼')),
  customize: phone('#f5533d', '吃货节', hero(46, '全场 5 折起') + pair(110, 3) + pair(212, 9), '#fff', '#fff3ea'),
  '../../../public/static/shopPage': phone('#fff', '欢迎光临', photo('shop-01', 8, 46, 164, 92, 7) + rect(8, 146, 164, 58, '#2b2430', 7) + words('会员卡', 20, 180, 14, '#f7d9a0') + pair(212, 1)),
  vip: phone('#2b2430', '超级会员', rect(8, 48, 164, 76, '#3b3040', 8) + words('每月立省 30 元', 20, 92, 16, '#f7d9a0') + rect(8, 132, 164, 56, '#fff', 7) + dots(160, 5, '#d9ad63') + pair(198, 12), '#f7d9a0'),
  signIn: phone('#ff8a3d', '签到有礼', rect(8, 48, 164, 128, '#fff', 8) + words('已连续签到 2 天', 18, 74, 13, '#222') + dots(104, 7, '#ffd98a') + rect(22, 134, 136, 26, '#fead00', 13) + pair(186, 15), '#fff'),
  sharePoster: poster('#ff9a3d', '#e8453c', '邀请好友', photo('avatar-03', 50, 84, 80, 80, 40) + words('一起领 15 元红包', 90, 204, 15, '#fff', 'middle')),
  merchantPoster: poster('#3bbf9c', '#17806f', '好店推荐', photo('shop-01', 18, 76, 144, 148, 10)),
  goodsPoster: poster('#f2758c', '#c9304f', '今日招牌', photo(dish(1), 18, 76, 144, 148, 72)),
  payPoster: ground(180, 320, '#5b9df0', '#2b63c4') + words('扫码付款', 90, 66, 24, '#fff', 'middle') + code(25, 96, 130) + words('安全 · 快捷', 90, 270, 14, '#fff', 'middle', 400),
  'demo/poster-001': poster('#9a83ee', '#6146c9', '合作手册', times(4, (at) => photo(dish(20 + at), 18 + (at % 2) * 75, 78 + Math.floor(at / 2) * 75, 69, 69, 8))),
}
for (const [name, svg] of Object.entries(pages)) await draw(`diy/${name}.png`, svg, [180, 320], { scale: 2, colours: 128 })

// Each tab gets a grey outline and a dark one filled with yellow for the chosen state. Lucide
// draws on a field of 24, and 24 × 3.375 makes the 81 wanted here.
for (const [name, icon] of Object.entries({ index: 'house', order: 'receipt-text', mine: 'user-round' }))
  for (const [ending, stroke, fill] of [['', '#7d7b7c', 'none'], ['-sel', '#222', '#fed000']])
    await draw(`../../public/static/tabbar/${name}${ending}.png`, `<g transform="scale(3.375)" fill="${fill}" stroke="${stroke}" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round">${symbol(icon)}</g>`, [81, 81], { colours: 16 })
await close()
