/*
 * Lays out the country around the town while the module loads: river, woods, lakes, villages,
 * roads, a railway and neighbouring towns, and beyond them coasts, cities and great rivers. Near
 * places are pairs of east and north that onGround turns into outlines, far ones are degrees that
 * go through xOf and yOf. One dice is handed to the pebble calls in turn, so the order of the
 * statements is part of the result. The patches from fields are worked out on demand from a hash
 * instead, and need no memory of what was drawn before.
 */
import { Dice } from '../kit'
import { river } from '../town'
import type { Box, Outline } from './camera'
import { xOf, yOf } from './geo'
import coasts from './land.json'
import { onGround, pebble, type Ground, type Road, type Spot } from './plan'

/** A line that runs smoothly through its corners. */
export function smooth(corners: Spot[], parts = 14): Spot[] {
  // A Catmull-Rom curve: the corners before and after a stretch set its direction, and at the ends
  // the corner itself stands in for its absent neighbour. Each stretch leaves out its last point,
  // which the next one begins with, and the final stretch adds it. Three corners with 14 parts
  // give 29 points; fewer than two corners give none.
  return corners.slice(1).flatMap((to, index) => {
    const from = corners[index]!
    const [before, after] = [corners[index - 1] ?? from, corners[index + 2] ?? to]
    return Array.from({ length: parts + (index === corners.length - 2 ? 1 : 0) }, (_, step): Spot => {
      const t = step / parts
      const along = (axis: 0 | 1) =>
        0.5 *
        (2 * from[axis] +
          (to[axis] - before[axis]) * t +
          (2 * before[axis] - 5 * from[axis] + 4 * to[axis] - after[axis]) * t * t +
          (3 * from[axis] - before[axis] - 3 * to[axis] + after[axis]) * t * t * t)
      return [along(0), along(1)]
    })
  })
}

/** The outline of a line with a breadth in kilometres. */
function band(line: Spot[], half: (share: number) => number): Spot[] {
  // Each point is moved sideways, at right angles to the line from the point before it to the one
  // after. On a line going due east the left side lies north by the full reach. The line needs at
  // least two points, as the share divides by their number less one.
  const sides = line.map(([east, north], index) => {
    const [a, b] = [line[Math.max(0, index - 1)]!, line[Math.min(line.length - 1, index + 1)]!]
    // Points that coincide have no direction; dividing by 1 then puts both sides onto the point
    // itself.
    const length = Math.hypot(b[0] - a[0], b[1] - a[1]) || 1
    const reach = half(index / (line.length - 1))
    return {
      left: [east - ((b[1] - a[1]) / length) * reach, north + ((b[0] - a[0]) / length) * reach] as Spot,
      right: [east + ((b[1] - a[1]) / length) * reach, north - ((b[0] - a[0]) / length) * reach] as Spot,
    }
  })
  // Out along the left and back along the right, so the outline runs round once instead of
  // crossing itself.
  return [...sides.map(({ left }) => left), ...sides.map(({ right }) => right).reverse()]
}

/**
 * Twelve places from -5.5 to 5.5 east taken from the town's own river, so that the long river
 * passes through the same bed.
 */
const throughTown = Array.from({ length: 12 }, (_, index): Spot => {
  const east = -5.5 + index
  return [east, river.north(east)]
})
/**
 * The corners run from west to east, and the town's part has to stay between -8 and 8.6 for the
 * line not to double back.
 */
export const riverLine = smooth([
  [-95, -30],
  [-72, -12],
  [-58, -17],
  [-44, -9],
  [-33, -12],
  [-24, -7],
  [-17, -8.5],
  [-11.5, -4.2],
  [-8, -4],
  ...throughTown,
  [8.6, -4.4],
  [12, -5.6],
  [18, -3.6],
  [25, -8],
  [34, -7],
  [42, -14],
  [58, -12],
  [75, -24],
  [95, -22],
])

/**
 * Shared by all pebble calls below. One more call in between can change the shapes that come after
 * it.
 */
const dice = new Dice(77)
/**
 * Each row holds east, north, width and height, in the order pebble takes them.
 */
export const woods: Ground[] = (
  [
    [-1.2, 6.1, 3.1, 1.35],
    [-9.5, 8, 3.6, 2.6],
    [11, 11, 4, 2.2],
    [-13, -11, 4.4, 3],
    [14, -13, 5, 2.6],
    [-24, 3, 4, 5],
    [26, 16, 6, 4],
    [3, -22, 6, 3],
    [-5, 24, 7, 4],
    [31, -20, 5, 4],
    [-34, -24, 6, 4],
    [-30, 30, 7, 5],
  ] as const
).map(([east, north, wide, high]) => ({
  kind: 'wood',
  outline: onGround(pebble(dice, [east, north], wide, high, 60, 0.16)),
}))
/**
 * The river keeps its plain half breadth over the middle 12 percent of its points and widens
 * towards both ends. At a share of 0.5 nothing is added; at 0 or 1 it is (0.5 - 0.06) * 0.14,
 * about 0.06. The shares count points, not distance.
 */
export const waters: Ground[] = [
  {
    kind: 'water',
    outline: onGround(band(riverLine, (share) => river.half + Math.max(0, Math.abs(share - 0.5) - 0.06) * 0.14)),
  },
  ...(
    [
      [1.3, -5.35, 1.7, 0.62],
      [-8.6, 3.4, 0.7, 1.2],
      [15, 3.6, 1.1, 1.8],
      [-17, 16, 2.4, 1],
      [20, -17, 1.2, 2],
    ] as const
  ).map(([east, north, wide, high]): Ground => ({
    kind: 'water',
    outline: onGround(pebble(dice, [east, north], wide, high, 60, 0.2)),
  })),
]
/** Trees along the river where it runs through the town. */
export const banks: Ground = {
  kind: 'park',
  outline: onGround(
    band(
      riverLine.filter(([east]) => Math.abs(east) < 5),
      () => river.half + 0.04,
    ),
  ),
}
/**
 * Has the same centre as the first lake above but a larger size, so it shows as a green rim; the
 * two must be moved together.
 */
export const lakeside: Ground = { kind: 'park', outline: onGround(pebble(dice, [1.3, -5.35], 2.2, 0.98, 60, 0.1)) }
export const urban = onGround(townEdge())

/** The built-up ground: the streets with rounded corners. */
function townEdge(): Spot[] {
  return Array.from({ length: 72 }, (_, index) => {
    const angle = (index / 72) * 2 * Math.PI
    // The small exponent pushes an ellipse out towards a rectangle: at 45 degrees it gives about
    // 0.9 instead of 0.71. The sign is put back separately, because a negative number to a broken
    // power is NaN.
    const bow = (part: number) => Math.sign(part) * Math.abs(part) ** 0.3
    return [-0.05 + 4.95 * bow(Math.cos(angle)), -0.08 + 4.12 * bow(Math.sin(angle))]
  })
}

/**
 * The order decides where a village lies, and the ending 镇 makes it a larger one, so swapping or
 * inserting names moves places and roads.
 */
const villageNames = [
  '白石镇',
  '桃花坞',
  '柳家湾',
  '石牌镇',
  '清溪镇',
  '黄土坡',
  '大榕树',
  '上坝村',
  '下坝村',
  '龙泉镇',
  '茶园坪',
  '马头寨',
  '双河镇',
  '青杠林',
  '老鹰岩',
  '新场镇',
  '花溪口',
  '半边街',
  '油菜坪',
  '观音桥',
  '铜鼓镇',
  '野鸭塘',
  '红岩村',
  '沙子坡',
  '竹林湾',
  '乌江渡',
  '响水洞',
  '羊场镇',
  '牛场镇',
  '鸡公岭',
]
export interface Village {
  name: string
  spot: Spot
  outline: Outline
  town: boolean
}
export const villages: Village[] = []
export const countryRoads: Road[] = []
/**
 * Starting points for country roads around the edge of the town. There must be at least one, as
 * the search for the nearest knot begins without a default.
 */
const gates: Spot[] = [
  [-5.3, 0.4],
  [-5.3, -1.7],
  [5.3, 0.4],
  [5.3, -1.7],
  [0.5, -4.3],
  [-3.2, -4.3],
  [3.1, -4.3],
  [-1.9, 4],
  [5.3, 2.4],
  [-5.3, 2.4],
]
/**
 * A copy that grows by each village, while the gates stay as they are.
 */
const knots = [...gates]
for (const [index, name] of villageNames.entries()) {
  // 2.4 radians is close to the golden angle, so the villages spiral outwards without lining up.
  // The first lies at [11.4, 0], and the reach grows by 1.15 with each one.
  const angle = index * 2.4
  const reach = 9.5 + index * 1.15
  const spot: Spot = [reach * 1.2 * Math.cos(angle), reach * Math.sin(angle)]
  const town = name.endsWith('镇')
  villages.push({
    name,
    spot,
    town,
    outline: onGround(pebble(dice, spot, town ? 0.75 : 0.34, town ? 0.6 : 0.28, 24, 0.2)),
  })
  // The nearest gate or earlier village. The new spot joins the knots only at the end of the turn,
  // or it would find itself at distance zero. So every village hangs on something already linked
  // to a gate.
  const near = knots.reduce((best, knot) =>
    Math.hypot(knot[0] - spot[0], knot[1] - spot[1]) < Math.hypot(best[0] - spot[0], best[1] - spot[1]) ? knot : best,
  )
  // The middle of the road, pushed aside by 12 percent of its length so that it bends. From [0, 0]
  // to [10, 0] it is [5, -1.2].
  const aside: Spot = [
    (spot[0] + near[0]) / 2 + (spot[1] - near[1]) * 0.12,
    (spot[1] + near[1]) / 2 - (spot[0] - near[0]) * 0.12,
  ]
  countryRoads.push({ name: '', grade: 'side', line: smooth([near, aside, spot]) })
  knots.push(spot)
}

/**
 * The ends are the spots of four neighbouring towns listed below, 云州市 and 石桥市, then 茶山市 and 松江市.
 * Moving one of these means moving the other.
 */
export const motorways: Road[] = [
  {
    name: '青云高速',
    grade: 'motorway',
    line: smooth([
      [-70, 62],
      [-40, 44],
      [-16, 30],
      [4, 20],
      [7.6, 12],
      [6.1, 6],
      [6.2, 0],
      [6.7, -6],
      [9, -16],
      [22, -34],
      [40, -52],
      [60, -70],
    ]),
  },
  {
    name: '松茶高速',
    grade: 'motorway',
    line: smooth([
      [-80, -48],
      [-50, -18],
      [-34, 2],
      [-16, 8.6],
      [-6, 8.4],
      [2, 8.7],
      [7.2, 9.6],
      [20, 12],
      [45, 20],
      [85, 40],
    ]),
  },
]
/**
 * Joins the same two towns as the second motorway and shares its end points.
 */
export const railway = smooth([
  [-80, -48],
  [-46, -14],
  [-28, 4],
  [-12, 5],
  [-5.5, 4.2],
  [0.5, 4.13],
  [5.5, 4.2],
  [14, 6.5],
  [30, 9],
  [56, 26],
  [85, 40],
])

/** Towns of the province, by their distance from ours. */
export const neighbours: { name: string; spot: Spot; outline: Outline }[] = (
  [
    ['云州市', -70, 62, 7],
    ['松江市', 85, 40, 5],
    ['石桥市', 60, -70, 5],
    ['茶山市', -80, -48, 5],
    ['白沙县', 28, 34, 2],
    ['竹溪县', -40, 21, 2],
    ['临川县', 34, -27, 2],
    ['平溪县', -24, -33, 2],
  ] as const
).map(([name, east, north, size]) => ({
  name,
  spot: [east, north],
  outline: onGround(pebble(dice, [east, north], size, size * 0.8, 40, 0.16)),
}))

/** Cities all over the country: name, province, longitude, latitude. */
export const cities: [string, string, number, number][] = [
  ['北京市', '北京市', 116.41, 39.9],
  ['上海市', '上海市', 121.47, 31.23],
  ['天津市', '天津市', 117.2, 39.08],
  ['重庆市', '重庆市', 106.55, 29.56],
  ['哈尔滨市', '黑龙江省', 126.53, 45.8],
  ['长春市', '吉林省', 125.32, 43.82],
  ['沈阳市', '辽宁省', 123.43, 41.81],
  ['大连市', '辽宁省', 121.61, 38.91],
  ['呼和浩特市', '内蒙古自治区', 111.75, 40.84],
  ['石家庄市', '河北省', 114.51, 38.04],
  ['太原市', '山西省', 112.55, 37.87],
  ['济南市', '山东省', 117.12, 36.65],
  ['青岛市', '山东省', 120.38, 36.07],
  ['郑州市', '河南省', 113.62, 34.75],
  ['西安市', '陕西省', 108.94, 34.34],
  ['兰州市', '甘肃省', 103.83, 36.06],
  ['银川市', '宁夏回族自治区', 106.23, 38.49],
  ['西宁市', '青海省', 101.78, 36.62],
  ['乌鲁木齐市', '新疆维吾尔自治区', 87.62, 43.83],
  ['南京市', '江苏省', 118.8, 32.06],
  ['合肥市', '安徽省', 117.23, 31.82],
  ['杭州市', '浙江省', 120.16, 30.27],
  ['南昌市', '江西省', 115.86, 28.68],
  ['武汉市', '湖北省', 114.31, 30.59],
  ['长沙市', '湖南省', 112.94, 28.23],
  ['福州市', '福建省', 119.3, 26.07],
  ['厦门市', '福建省', 118.09, 24.48],
  ['广州市', '广东省', 113.26, 23.13],
  ['深圳市', '广东省', 114.06, 22.54],
  ['南宁市', '广西壮族自治区', 108.37, 22.82],
  ['海口市', '海南省', 110.2, 20.04],
  ['成都市', '四川省', 104.07, 30.57],
  ['昆明市', '云南省', 102.83, 24.88],
  ['拉萨市', '西藏自治区', 91.17, 29.65],
  ['香港', '香港特别行政区', 114.17, 22.32],
  ['澳门', '澳门特别行政区', 113.54, 22.2],
  ['台北市', '台湾省', 121.56, 25.04],
]

/**
 * Each ring is one flat list with longitude at even places and latitude at odd ones, the layout
 * that Outline keeps.
 */
export const continents: Outline[] = coasts.map((ring) =>
  Float64Array.from(ring, (degrees, index) => (index % 2 ? yOf(degrees) : xOf(degrees))),
)
/**
 * Takes pairs of degrees. The rivers below are smoothed in degrees first and projected afterwards.
 */
const world = (corners: [number, number][]) => Float64Array.from(corners.flatMap(([lng, lat]) => [xOf(lng), yOf(lat)]))
export const greatRivers = [
  world(
    smooth([
      [91, 33.5],
      [97, 33],
      [99.2, 28],
      [102, 26.3],
      [104.5, 28.7],
      [106.6, 29.6],
      [109.5, 31],
      [111.4, 30.6],
      [113, 29.5],
      [114.3, 30.6],
      [116, 29.8],
      [118.3, 31.4],
      [119.5, 32.2],
      [121.8, 31.5],
    ]),
  ),
  world(
    smooth([
      [96, 35],
      [100, 34],
      [101.5, 36],
      [103.8, 36.1],
      [106.3, 38.4],
      [107, 40.6],
      [110, 40.5],
      [110.5, 37],
      [110.4, 34.7],
      [113.5, 34.9],
      [116, 36],
      [118.8, 37.7],
    ]),
  ),
  world(
    smooth([
      [103, 25.3],
      [106, 25],
      [108.5, 23.7],
      [111.3, 23.4],
      [113.4, 22.9],
    ]),
  ),
]

/**
 * The broken part of a large sine: from 0 up to but not including 1, also for negative sines, and
 * the same for the same pair. Swapping the arguments generally gives another value.
 */
const hash = (a: number, b: number) => {
  const wild = Math.sin(a * 127.1 + b * 311.7) * 43758.5453
  return wild - Math.floor(wild)
}

/** Fields and copses as far as the eye reaches: the same patch always looks the same. */
export function* fields(
  { west, east, north, south }: Box,
  size: number,
): Generator<{ shade: number; outline: Outline }> {
  // A corner is shifted by up to 0.7 of a cell to the east and south. The shift depends on its own
  // column and row alone, so patches that meet there share it exactly. The 7 keeps both shifts
  // from being equal where column and row are the same.
  const corner = (column: number, row: number): [number, number] => [
    (column + hash(column, row) * 0.7) * size,
    (row + hash(row, column + 7) * 0.7) * size,
  ]
  // Begins one cell early, because the shifted corners of the cell before can reach into the box.
  // The size must be above zero, or the loop has no end.
  for (let row = Math.floor(north / size) - 1; row <= south / size; row++) {
    for (let column = Math.floor(west / size) - 1; column <= east / size; column++) {
      // The halves keep the shade apart from the whole numbers used for the corners. Cells under
      // 0.55 stay plain ground, so the shades handed out run from 0.55 to 1.
      const shade = hash(column + 0.5, row + 0.5)
      if (shade < 0.55) continue
      yield {
        shade,
        outline: [
          ...corner(column, row),
          ...corner(column + 1, row),
          ...corner(column + 1, row + 1),
          ...corner(column, row + 1),
        ],
      }
    }
  }
}
