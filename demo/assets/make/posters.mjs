// The pictures beside the sign-in forms of regional agents and of shops.
import { circle, close, dice, draw, ellipse, group, line, mark, path, rect, times } from './kit.mjs'

/**
 * Both pictures share this size, and the coordinates below are laid out for it.
 */
const size = [1200, 1000]
/**
 * The origin is at the foot of the trunk, so x and y tell where the tree stands and scaling leaves
 * it on the ground.
 */
const tree = (x, y, scale = 1, colour = '#3f8f6b') => group(x, y, rect(-5, -40, 10, 44, '#8a5a3c', 4) + circle(0, -78, 42, colour) + circle(-26, -54, 28, colour) + circle(27, -54, 29, colour) + circle(-10, -90, 22, '#fff', 'opacity=".12"'), { scale })

/**
 * Drawn around its own origin and placed by the caller. The wheels reach down to 131, where the
 * shadow lies. Frame, box, leg, body, arm and head follow from back to front, so the arm crosses
 * the body and the helmet covers the top of the head.
 */
const scooter = (shirt = '#2f7f78') => `
  ${ellipse(62, 132, 96, 7, '#1c1226', 'opacity=".16"')}
  ${[8, 124].map((x) => circle(x, 110, 21, '#2a2230') + circle(x, 110, 11, '#cfc6d4') + circle(x, 110, 4, '#2a2230')).join('')}
  ${path('M-16 84Q-8 58 26 62L64 64Q72 96 92 94L104 44L118 40L124 92Q110 112 84 112L34 112Q34 88 8 86Z', '#fbf6f0')}
  ${path('M112 42Q140 60 136 90L120 88Z', '#e5571c')}${circle(131, 66, 7, '#ffe7ad')}
  ${line('M110 46L104 24L94 20', '#2a2230', 6)}${rect(14, 54, 50, 11, '#3c2f45', 5)}
  ${rect(-34, -12, 58, 62, '#e5571c', 8)}${rect(-34, -12, 58, 12, '#c44512', 6)}${group(-21, 8, mark('#fff', '#ffcf87'), { scale: 0.52 })}
  ${line('M42 48L76 56L80 90', '#3a4665', 17)}${rect(70, 90, 28, 11, '#fbf6f0', 5)}
  ${path('M26 54Q26 4 50 0Q68 2 64 54Z', shirt)}${line('M54 14L70 32L92 24', shirt, 13)}${circle(95, 22, 6, '#f3c6a2')}
  ${rect(48, -16, 16, 18, '#eab890', 5)}${circle(60, -24, 16, '#f3c6a2')}
  ${path('M37.5 -22A21 21 0 0 1 76.8 -30.6Q60 -22 50 -16L44 -10Z', '#e5571c')}${rect(66, -33, 13, 11, '#2a2230', 4)}`

// A shop at noon
const stripes = (x, y, width, count, colours, drop = 58) => times(count, (at) => path(`M${x + (at * width) / count} ${y}h${width / count + 0.5}v${drop - 16}a${width / count / 2} 18 0 0 1 ${-width / count - 0.5} 0z`, colours[at % 2]))
/**
 * The given point is near the middle of the lamp. The cord starts 34 above it and the tassel ends
 * 39 below.
 */
const lantern = (x, y) => line(`M${x} ${y - 34}v20`, '#7a3a2a', 3) + rect(x - 17, y - 14, 34, 36, '#e5482f', 15) + rect(x - 9, y - 14, 18, 36, '#f26a3d', 9) + rect(x - 10, y - 17, 20, 5, '#ffb13d', 2) + rect(x - 10, y + 20, 20, 5, '#ffb13d', 2) + line(`M${x} ${y + 25}v14`, '#ffb13d', 3)
/**
 * The food goes first and the bowl over it, which hides the lower half of the heap. The point
 * given is the middle of the rim.
 */
const bowlOnShelf = (x, y, food, bowl) => ellipse(x, y, 34, 12, food) + circle(x - 12, y - 5, 9, food) + circle(x + 8, y - 7, 11, food) + path(`M${x - 38} ${y}h76a38 32 0 0 1 -76 0z`, bowl) + rect(x - 14, y + 28, 28, 6, bowl, 3)
const steam = (x, y) => line(`M${x - 10} ${y}q-8 -12 0 -22t0 -22M${x + 10} ${y - 4}q-8 -12 0 -22t0 -22`, '#fff', 5, 'opacity=".7"')
/**
 * Painted from far to near: sky, sun, clouds, houses and pavement, then the shop front with its
 * window, shelves and door. Awning and lanterns hang over these, and the scooter comes last
 * because it stands in front. Moving a row up in this text puts it behind the things that follow.
 */
const shop = `
  ${rect(0, 0, 1200, 1000, '#ffe9cf')}${circle(930, 210, 96, '#ffc35c')}${circle(930, 210, 150, '#ffc35c', 'opacity=".22"')}
  ${[[120, 180, 1], [620, 120, 0.8], [1010, 330, 0.7]].map(([x, y, scale]) => group(x, y, path('M0 40a26 26 0 0 1 8 -50a40 40 0 0 1 74 -8a30 30 0 0 1 42 26a18 18 0 0 1 0 32z', '#fff', 'opacity=".85"'), { scale })).join('')}
  ${[[0, 420, 190, '#f6c79a'], [170, 350, 150, '#f2b888'], [900, 390, 170, '#f2b888'], [1050, 330, 160, '#f6c79a']].map(([x, y, w, colour]) => rect(x, y, w, 500, colour, 4) + times(18, (at) => rect(x + 22 + (at % 3) * 46, y + 30 + Math.floor(at / 3) * 56, 24, 32, '#fff3e2', 3, 'opacity=".75"'))).join('')}
  ${rect(0, 840, 1200, 160, '#e9c9ad')}${rect(0, 840, 1200, 14, '#d8b295')}${times(9, (at) => rect(20 + at * 140, 930, 76, 8, '#fff3e2', 4))}
  ${rect(252, 250, 696, 600, '#fff8ee', 10)}${rect(236, 232, 728, 26, '#b9542c', 6)}
  ${rect(330, 282, 540, 96, '#c9481a', 12)}${group(438, 297, mark('#fff', '#ffcf87'), { scale: 1.05 })}
  <text x="530" y="350" font-family="Noto Sans CJK SC" font-weight="700" font-size="52" fill="#fff" letter-spacing="6">好味小馆</text>
  ${rect(290, 470, 380, 270, '#ffdf9f', 8)}${rect(290, 470, 380, 270, 'none', 8, 'stroke="#8a4a2f" stroke-width="12"')}
  ${rect(296, 612, 368, 10, '#8a4a2f')}${rect(296, 722, 368, 14, '#8a4a2f')}
  ${bowlOnShelf(360, 572, '#f2c14e', '#d8495a')}${bowlOnShelf(480, 572, '#fff', '#3d8d7b')}${bowlOnShelf(600, 572, '#e8743b', '#f7efe4')}${steam(360, 540)}${steam(600, 540)}
  ${[340, 420, 500, 580].map((x, at) => rect(x, 650, 50, 72, ['#e5571c', '#f6e6d3', '#3d8d7b', '#f2b03d'][at], 7) + rect(x + 14, 640, 22, 14, '#8a4a2f', 4)).join('')}
  ${rect(716, 470, 186, 380, '#8a4a2f', 8)}${rect(732, 486, 154, 364, '#a9603d', 4)}${rect(750, 506, 118, 190, '#ffdf9f', 6)}${circle(866, 742, 9, '#ffc35c')}
  ${rect(764, 560, 90, 44, '#fff8ee', 6)}<text x="809" y="591" font-family="Noto Sans CJK SC" font-weight="700" font-size="25" text-anchor="middle" fill="#c9481a">营业中</text>
  ${rect(290, 756, 380, 94, '#f4dcc0', 6)}${times(7, (at) => rect(300 + at * 53, 766, 42, 74, '#ecc9a3', 4))}
  ${stripes(252, 396, 696, 12, ['#e5571c', '#fff3e2'], 82)}${rect(246, 386, 708, 16, '#b9542c', 6)}
  ${lantern(300, 530)}${lantern(694, 530)}${lantern(926, 530)}
  ${tree(130, 850, 1.5, '#5aa27c')}${tree(1092, 850, 1.25, '#4b966f')}
  ${[[262, 846], [930, 846]].map(([x, y]) => path(`M${x - 28} ${y - 46}h56l-8 50h-40z`, '#d8794a') + circle(x - 12, y - 62, 20, '#4b966f') + circle(x + 14, y - 64, 22, '#5aa27c') + circle(x, y - 84, 18, '#4b966f') + circle(x + 6, y - 74, 5, '#ff8d6b') + circle(x - 14, y - 68, 5, '#ffc35c')).join('')}
  ${group(470, 776, scooter(), { scale: 1.35 })}`

// The town from above, with the agent's areas
const r = dice(4)
/**
 * Blocks of 100 by 106 at steps of 116 and 122 leave streets 16 wide, where the ground below
 * shows. The grid starts outside the picture and ends beyond it, so that the town runs on past the
 * edges.
 */
const blocks = times(9, (row) => times(11, (column) => {
  // The first block starts at -30, -40 and the last ends at 1230, 1042, on a picture of 1200 by
  // 1000.
  const [x, y, w, h] = [column * 116 - 30, row * 122 - 40, 100, 106]
  // About one block in eight becomes a park with five trees. The blocks share one row of dice, so
  // an added or removed read changes the blocks that come after it.
  const kind = r.next()
  if (kind < 0.13) return rect(x, y, w, h, '#cfe6c6', 10) + times(5, () => circle(x + r.between(18, 82), y + r.between(18, 88), r.between(7, 12), r.of(['#8fc49a', '#79b58a'])))
  const colours = ['#f8e3cc', '#f6d9bd', '#fbeadb', '#f3d3b8']
  // Four houses stand two by two, each a little off its place. Even at the largest shift and size
  // they end at 93 across and 100 down, so they stay within the block.
  return rect(x, y, w, h, '#fff6ea', 8) + times(4, (at) => rect(x + 8 + (at % 2) * 44 + r.between(0, 3), y + 8 + Math.floor(at / 2) * 47 + r.between(0, 4), r.between(28, 38), r.between(30, 41), r.of(colours), 4))
}))
/**
 * The tip is the origin, so x and y name the spot pointed at, and scaling doesn't move it. The
 * body is drawn around its own middle and set in the white disc 70 above the tip.
 */
const pin = (x, y, colour, body, scale = 1) => group(x, y, ellipse(0, 4, 20, 6, '#5a3020', 'opacity=".25"') + path('M0 0C-12 -22 -42 -38 -42 -70a42 42 0 0 1 84 0C42 -38 12 -22 0 0z', colour) + circle(0, -70, 30, '#fff') + group(0, -70, body), { scale })
/**
 * This and the two signs below are drawn around 0, 0, as pin() expects, and have to fit its disc
 * of radius 30.
 */
const bowl = path('M-19 -2h38a19 17 0 0 1 -38 0z', '#e5571c') + line('M-6 -9q-4 -5 0 -10M6 -9q-4 -5 0 -10', '#ffb13d', 4)
const cup = path('M-12 -12h24l-4 29h-16z', '#2f9b86') + rect(-15, -17, 30, 6, '#20766a', 3)
const home = path('M-18 0L0 -17L18 0V17H-18z', '#c2304c') + rect(-5, 4, 10, 13, '#fff', 1)
/**
 * The mark's middle lies near 32, 31 in its own measures, so at a scale of 0.54 a shift of 17 back
 * centres it on the disc.
 */
const rideAt = (x, y) => circle(x, y, 30, '#e5571c', 'stroke="#fff" stroke-width="6"') + group(x - 17, y - 17, mark('#fff', '#ffcf87'), { scale: 0.54 })
/**
 * The river is laid over the blocks in three strokes along nearly the same curve: one of 124 in
 * the street colour clears a bank 16 wide on each side, then come the water and a light streak.
 * Bridges follow, then the two tinted areas, the route, the pins and the riders. The route's
 * dashes are 1 long with round ends, which makes them dots 22 apart. It starts and ends at the
 * tips of the first two pins, so these have to move together.
 */
const map = `
  ${rect(0, 0, 1200, 1000, '#eed9c3')}${blocks}
  ${line('M-40 760C200 700 330 860 560 800S900 640 1260 720', '#eed9c3', 124)}${line('M-40 760C200 700 330 860 560 800S900 640 1260 720', '#a9d8e6', 92)}${line('M-20 748C200 690 340 846 560 786S900 628 1240 708', '#c6e8f1', 10, 'opacity=".8"')}
  ${[304, 768].map((x) => rect(x - 10, 650, 32, 240, '#fff6ea') + rect(x - 13, 650, 4, 240, '#d9bfa6') + rect(x + 21, 650, 4, 240, '#d9bfa6')).join('')}
  ${path('M120 130L560 90L600 420L520 610L180 640L90 380Z', '#e5571c', 'fill-opacity=".13" stroke="#e5571c" stroke-width="7" stroke-linejoin="round"')}
  ${path('M640 120L1080 160L1110 540L900 600L620 560L640 420Z', '#2f9b86', 'fill-opacity=".13" stroke="#2f9b86" stroke-width="7" stroke-linejoin="round"')}
  ${line('M310 318V440H426V562H774V318H1006', '#fff', 22)}${line('M310 318V440H426V562H774V318H1006', '#e5571c', 11, 'stroke-dasharray="1 21"')}
  ${pin(310, 318, '#e5571c', bowl, 1.25)}${pin(1006, 318, '#c2304c', home, 1.25)}${pin(500, 330, '#ef9d2d', cup, 0.95)}${pin(720, 300, '#2f9b86', cup, 0.9)}${pin(200, 560, '#ef9d2d', bowl, 0.85)}${pin(1010, 520, '#2f9b86', bowl, 0.85)}${pin(620, 950, '#8a7fb8', home, 0.9)}
  ${rideAt(600, 562)}${rideAt(426, 196)}${rideAt(890, 440)}${rideAt(1000, 880)}${rideAt(140, 880)}`

// The shop gets a larger palette than the map below, 128 colours against 96.
await draw('ui/merchant.png', shop, size, { colours: 128 })
await draw('ui/agent.png', map, size, { colours: 96 })
await close()
