// The signs of the demo town's shops, in the order of their ids: what they sell, and their name.
import { circle, close, dice, draw, line, path, rect } from './kit.mjs'
import { dishes } from './food.mjs'

/**
 * These are raw attribute strings that text() pastes into its tag. The names are Chinese, so a
 * machine without these fonts would draw the signs in another face.
 */
const sans = 'font-family="Noto Sans CJK SC" font-weight="700"'
const serif = 'font-family="Noto Serif CJK SC" font-weight="700"'
/**
 * Letter spacing is also added after the last letter, which pulls centred text to the left by half
 * of it. The shift undoes that: with a spacing of 8, x 200 becomes 204.
 */
const text = (x, y, size, colour, font, letters, spacing = 0) => `<text x="${x + spacing / 2}" y="${y}" ${font} font-size="${size}" letter-spacing="${spacing}" fill="${colour}" text-anchor="middle">${letters}</text>`
/**
 * Dish numbers count from 1 and the list from 0, hence the minus one. The inner svg fits a drawing
 * of 400 units into the given size, so 268 shrinks it to 0.67 and no drawing has to know where it
 * lands.
 */
const dish = (number, x, y, size) => `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 400 400">${dishes[number - 1][1](dice(number))}</svg>`

/**
 * Each sign takes the same four arguments in the order of a row in shops, even where it has no use
 * for the dish number. A name of more than four letters gets a smaller size, except on the seal,
 * which cuts after the second letter and so suits names of four.
 */
const signs = {
  /** The food in a round window, the name below it. */
  window: (name, number, colour, ink) => `${rect(0, 0, 400, 400, colour)}<clipPath id="window"><circle cx="200" cy="162" r="126"/></clipPath>${circle(200, 162, 136, ink)}<g clip-path="url(#window)">${dish(number, 66, 28, 268)}</g>${text(200, 360, name.length > 4 ? 50 : 58, ink, sans, name, 4)}`,
  /** The food fills the sign, the name stands on a ribbon. */
  ribbon: (name, number, colour, ink) => `${dish(number, 0, -36, 400)}${rect(0, 292, 400, 108, colour)}${rect(0, 286, 400, 6, ink)}${text(200, 366, name.length > 4 ? 56 : 64, ink, sans, name, 5)}`,
  /** Two lines of two letters, like a seal. */
  seal: (name, _, colour, ink) => `${rect(0, 0, 400, 400, colour)}${rect(34, 34, 332, 332, 'none', 22, `stroke="${ink}" stroke-width="9"`)}${text(200, 186, 134, ink, serif, name.slice(0, 2), 8)}${text(200, 332, 134, ink, serif, name.slice(2), 8)}`,
  /** The name above waves of steam. */
  steam: (name, _, colour, ink) => `${rect(0, 0, 400, 400, colour)}${path('M70 236H330A130 112 0 0 1 70 236z', ink)}${rect(154, 336, 92, 16, ink, 5)}${[140, 200, 260].map((x) => line(`M${x} 214q-16 -18 0 -36t0 -36`, ink, 11)).join('')}${text(200, 108, name.length > 4 ? 60 : 72, ink, serif, name, 5)}`,
}

/**
 * A row holds the sign, the name, the dish number, the ground colour and the ink. Its position is
 * the shop's number in the file name, so add new shops at the end: a row put in between renames
 * the pictures of those after it.
 */
const shops = [
  ['window', '老街牛肉面', 1, '#a83a1c', '#ffe9c7'], ['window', '半日闲', 22, '#2f6b5e', '#f7ead2'], ['ribbon', '邻里鲜生', 35, '#3f8f45', '#fff'], ['window', '老街牛肉面', 1, '#a83a1c', '#ffe9c7'], ['window', '老街牛肉面', 1, '#a83a1c', '#ffe9c7'],
  ['steam', '阿婆砂锅粥', 5, '#f4dfc0', '#8a4a24'], ['seal', '川味小馆', 27, '#b3261e', '#ffe2b0'], ['ribbon', '巷口麻辣烫', 13, '#2c2a33', '#ffc65a'], ['window', '红油冒菜', 13, '#d8381f', '#fff1dc'], ['ribbon', '江畔烤鱼', 12, '#1f5673', '#ffe9c7'],
  ['window', '胖叔炭烤', 14, '#2b2a30', '#ff9d4a'], ['steam', '羊肉粉', 3, '#7d2f1f', '#ffe2c2'], ['ribbon', '苗家酸汤', 30, '#7a2a5c', '#ffe0a3'], ['window', '东北饺子馆', 9, '#c7402c', '#fff3e0'], ['seal', '粤来茶厅', 6, '#1f6b57', '#f7e3b8'],
  ['ribbon', '山葵', 19, '#20302c', '#d8ecb0'], ['window', '麦堆汉堡', 16, '#ffc23d', '#7a2a14'], ['ribbon', '石窑披萨', 17, '#8a2f1c', '#ffe6b8'], ['window', '轻盈沙拉', 20, '#eef6dc', '#2f7a45'], ['window', '豆花面大王', 2, '#e28a1c', '#fff'],
  ['steam', '早安豆浆', 30, '#fff1d6', '#c9692a'], ['ribbon', '小笼记', 10, '#5a3a28', '#ffe6c0'], ['window', '云朵咖啡', 21, '#cfe0ec', '#3a4f63'], ['window', '花生甜汤', 24, '#f9d5c8', '#9a4a34'], ['ribbon', '麦田烘焙', 26, '#8a5a2c', '#fff1d2'],
  ['seal', '好邻居店', 40, '#e5571c', '#fff'], ['ribbon', '鲜果时光', 31, '#e8484f', '#fff'], ['window', '康宁药房', 38, '#1f8a78', '#fff'], ['window', '拾花小筑', 36, '#5c4a63', '#f9dfe4'], ['ribbon', '夜归人', 11, '#1f1b2c', '#ff7a5a'],
]
// The first entry picks the function and the rest become its arguments. Row 0 gives shop-01.webp,
// and the two digits keep the files in order when sorted by name.
for (const [at, [sign, ...rest]] of shops.entries()) await draw(`demo/shop-${String(at + 1).padStart(2, '0')}.webp`, signs[sign](...rest), [400, 400], { quality: 0.7 })
await close()
