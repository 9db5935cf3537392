// The default pictures of the four games and the point card, and the help picture of a set meal's groups.
import { circle, close, dice, draw, line, path, rect, times } from './kit.mjs'

/**
 * The last argument replaces the default attributes as a whole. Passing just a weight also drops
 * the centring, and the text then starts at x.
 */
const words = (x, y, size, fill, text, more = 'text-anchor="middle" font-weight="900"') => `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" font-family="Noto Sans CJK SC" ${more}>${text}</text>`
const bulb = (x, y, at) => circle(x, y, 8, at % 2 ? '#fff' : '#ffe27a')
/**
 * Hands back the promise of draw(), which callers await so that the drawings take turns on the one
 * shared browser page.
 */
const game = (name, svg, size) => draw(`activity/${name}.png`, svg, size, { colours: 64 })

/** Transparent, so that the page's own colour shows. */
function page(title, subtitle, y, seed) {
  // A seed for each page scatters its confetti differently, yet the same on each run. The dice are
  // read in the order of the arguments below, so swapping two of those reads changes the whole
  // pattern.
  const d = dice(seed)
  // The title is written twice: first in translucent black and seven lower as a shadow, then in
  // its own colour on top.
  return times(46, () => circle(d.between(0, 750), d.between(0, 1500), d.between(2, 7), d.of(['#ffd666', '#fff', '#ff8f6b']), 'opacity=".4"')) + circle(375, y + 440, 480, '#fff', 'opacity=".06"') + circle(375, y + 440, 380, '#fff', 'opacity=".06"') +
    words(375, y + 7, 104, '#0005', title) + words(375, y, 104, '#ffe9a8', title) + rect(185, y + 36, 380, 54, '#0004', 27) + words(375, y + 74, 28, '#fff', subtitle, 'text-anchor="middle"')
}
await game('wheelPageBg', page('幸运大转盘', '转一转，好礼带回家', 300, 1), [750, 1500])
await game('gridPageBg', page('幸运九宫格', '格格有惊喜', 380, 2), [750, 1500])
await game('tigerMachinePageBg', page('幸运摇摇乐', '三个一样就中奖', 170, 3), [750, 1500])
await game('eatWhatPageBg', page('今天吃什么', '让运气替你点餐', 170, 4), [750, 1500])

// The discs are painted from large to small, each covering the middle of the last, so that rings
// remain. Twenty bulbs stand 18 degrees apart at a radius of 269, halfway between the red ring's
// edges at 252 and 286.
await game('wheelBg', circle(300, 300, 298, '#f7a928') + circle(300, 300, 286, '#e2452f') + circle(300, 300, 252, '#f7a928') + circle(300, 300, 246, '#8e2a6b') +
  times(20, (at) => bulb(300 + 269 * Math.cos((at * Math.PI) / 10), 300 + 269 * Math.sin((at * Math.PI) / 10), at)), [600, 600])
await game('wheelBtnBg', path('M100 22L128 80H72z', '#ffd666') + circle(100, 125, 62, '#ffd666') + circle(100, 125, 52, '#e2452f') + words(100, 138, 36, '#fff', '抽奖'), [200, 200])

// Each step lights four bulbs, one on each side. They run from 57 to 543 in steps of 54 and sit at
// 15 and 585, about the middle of the frame, which is 29 wide.
await game('gridBg', rect(0, 0, 600, 600, '#f7a928', 44) + rect(29, 29, 542, 542, '#c9301f', 26) +
  times(10, (at) => [[57 + at * 54, 15], [57 + at * 54, 585], [15, 57 + at * 54], [585, 57 + at * 54]].map(([x, y]) => bulb(x, y, at)).join('')), [600, 600])
// The darker plate is ten taller than the bright one over it, and the strip left showing below
// looks like the button's thickness.
await game('gridBtnBg', rect(0, 0, 176, 176, '#d98a12', 28) + rect(0, 0, 176, 166, '#ffd666', 28) + words(88, 76, 48, '#b3260f', '立即') + words(88, 132, 48, '#b3260f', '抽奖'), [176, 176])

await game('tigerMachineBg', rect(20, 330, 560, 250, '#b8301f', 40) + rect(44, 60, 512, 310, '#e2452f', 56) + rect(170, 22, 260, 84, '#f7a928', 42) + words(300, 80, 44, '#fff', 'LUCKY') +
  rect(78, 128, 444, 190, '#f7a928', 26) + rect(88, 138, 424, 170, '#5c1410', 18) + times(9, (at) => bulb(100 + at * 50, 344, at)), [600, 600])
await game('tigerMachineBtnBg', rect(20, 184, 320, 104, '#c77a0a', 52) + rect(20, 172, 320, 104, '#ffd666', 52) + words(180, 242, 50, '#b3260f', '开 始'), [360, 360])

await draw('takeout/crown.png', path('M10 28L32 46L48 16L64 46L86 28L78 72H18z', '#ffd666') + rect(18, 76, 60, 9, '#ffd666', 4), [96, 96], { colours: 16 })

/**
 * Given in place of the centring attributes, so these texts begin at their x.
 */
const left = 'font-weight="500"'
/**
 * One card of the help picture. The entries of chosen match dishes by position: 1 gives a tinted
 * row with a tick, 0 a grey row with an empty ring. The card's height is fixed at 544, which has
 * room for three rows: the third ends at y + 510.
 */
function groupHelp(y, title, text, dishes, chosen) {
  return rect(24, y, 840, 544, '#fff', 28) + words(64, y + 86, 48, '#1e1d21', title, 'font-weight="700"') + words(64, y + 146, 34, '#77757f', text, left) +
    dishes.map((dish, at) => {
      // Rows are 96 high at steps of 112; for the card at y 24 they start at 214, 326 and 438.
      const top = y + 190 + at * 112
      return rect(64, top, 760, 96, chosen[at] ? '#fcece3' : '#f4f4f6', 18) + words(100, top + 62, 38, '#1e1d21', dish, left) +
        (chosen[at] ? circle(764, top + 48, 24, '#e5571c') + line(`M752 ${top + 48}l9 10l16-19`, '#fff', 6) : circle(764, top + 48, 22, 'none', 'stroke="#b4b1bf" stroke-width="4"'))
    }).join('')
}
// The first card ends at 568 and the second begins at 592, so the gap of 24 equals the margin at
// the top and at the bottom.
await game('comboGroupTypes', rect(0, 0, 888, 1160, '#eceaf1', 36) + groupHelp(24, '固定商品', '组内的商品全部包含在套餐里', ['红烧牛肉面 ×2', '拍黄瓜 ×1', '卤蛋 ×2'], [1, 1, 1]) +
  groupHelp(592, '可选商品（3 选 1）', '顾客从组内任选指定的份数', ['酸梅汤', '柠檬茶', '豆浆'], [0, 1, 0]), [888, 1160])
await close()
