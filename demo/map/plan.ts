/*
 * Lays out the town on a plan in kilometres and turns plan spots into map coordinates and back.
 * The main streets form a grid, and each cell between them gets a use from a table of letters. A
 * cell's contents are made when first read: divide cuts it with side streets, lay puts these down
 * up to the river, and build fills the blocks with grounds, houses and named places; parks take a
 * way of their own. Names come from counters shared by the module, which makeCell sets anew for
 * each cell, and shapes come from dice seeded by the cell's position. The order of draws is
 * therefore part of the result: one more draw changes everything after it in that cell.
 */
import { Dice } from '../kit'
import { river, streets, swing, town } from '../town'
import type { Outline } from './camera'
import { xOf, yOf } from './geo'

/** Kilometres east and north of the town's centre, on the plan. */
export type Spot = [number, number]

/**
 * A degree of latitude is about 111 kilometres; one of longitude shrinks with the cosine of the
 * latitude. The town's own latitude is used throughout, which is close enough near the town.
 */
const kilometresOfLng = 111 * Math.cos((town.lat * Math.PI) / 180)
export function lngLatOf([east, north]: Spot): [number, number] {
  const [aside, up] = swing(east, north)
  return [town.lng + (east + aside) / kilometresOfLng, town.lat + (north + up) / 111]
}
export function spotOf(lng: number, lat: number): Spot {
  const [east, north] = [(lng - town.lng) * kilometresOfLng, (lat - town.lat) * 111]
  let spot: Spot = [east, north]
  // The swing is known only for a spot on the plan, so the spot is approached by guessing: each
  // round takes the swing at the last guess off the unswung point. This closes in only as long as
  // the swing changes gently from place to place.
  for (let nearer = 0; nearer < 5; nearer++) {
    const [aside, up] = swing(...spot)
    spot = [east - aside, north - up]
  }
  return spot
}
export function onGround(spots: Spot[]): Float64Array {
  // Corners lie flat in pairs: corner 3 has its x at index 6 and its y at index 7.
  const corners = new Float64Array(spots.length * 2)
  for (const [index, spot] of spots.entries()) {
    const [lng, lat] = lngLatOf(spot)
    corners[index * 2] = xOf(lng)
    corners[index * 2 + 1] = yOf(lat)
  }
  return corners
}

export type Use = 'homes' | 'offices' | 'old' | 'campus' | 'works' | 'villas' | 'park'
export type Grade = 'motorway' | 'main' | 'broad' | 'side' | 'lane'
export interface Road {
  name: string
  grade: Grade
  line: Spot[]
}
export interface Ground {
  kind: 'park' | 'wood' | 'water' | 'campus' | 'court' | 'works' | 'plaza' | 'track' | 'mass'
  outline: Outline
}
/** Small houses of the old quarters show from near by only; from afar they are one mass. */
export interface Building {
  outline: Outline
  storeys: number
  small: boolean
}
export interface Place {
  name: string
  kind: PlaceKind
  spot: Spot
  /**
   * Landmarks have 1 to 3, housing estates 4 and shops 5.
   */
  rank: number
}
export type PlaceKind =
  | 'quarter'
  | 'landmark'
  | 'home'
  | 'shop'
  | 'food'
  | 'school'
  | 'health'
  | 'office'
  | 'park'
  | 'station'
  | 'water'
  | 'village'
/** What stands between four main streets. */
export interface Cell {
  west: number
  east: number
  south: number
  north: number
  roads: Road[]
  grounds: Ground[]
  buildings: Building[]
  places: Place[]
}

/**
 * Streets that have an east run north and south, and the other way round. The numeric comparison
 * is needed, as sort would otherwise compare the numbers as text.
 */
const lines = (side: 'east' | 'north') =>
  streets
    .flatMap((street) => (side in street ? [(street as unknown as Record<string, number>)[side]!] : []))
    .sort((a, b) => a - b)
export const easts = lines('east')
export const norths = lines('north')

/** One letter for each cell, as on the map: the north is above. */
const uses: Record<string, Use> = {
  h: 'homes',
  o: 'offices',
  t: 'old',
  c: 'campus',
  w: 'works',
  v: 'villas',
  p: 'park',
}
/**
 * Strings run from north to south, letters from west to east. There must be a string for each row
 * of cells and a letter for each column, or makeCell finds no use.
 */
const layout = ['hchhohw', 'hchhohw', 'hhhtoho', 'phttooh', 'hhhohhw', 'vhohhpw', 'vhhohhh']

const homeWords =
  '海棠锦绣江畔文昌梧桐青云学府松涛星河枫林翠湖桂花金桂书香丽景紫薇银杏和谐东方望江玉兰百合清水幸福南苑春晓知春半山阳光听雨'.match(
    /../g,
  )!
const homeKinds = [
  '苑',
  '花园',
  '雅居',
  '小区',
  '里',
  '公寓',
  '佳园',
  '新村',
  '湾',
  '国际',
  '家园',
  '名都',
  '府',
  '庭',
  '华庭',
  '新苑',
  '名邸',
  '半岛',
  '天地',
  '一品',
  '嘉园',
  '御景',
  '悦城',
  '新城',
  '阁',
  '园',
  '轩',
  '居',
]
let homes = 0
const homeName = () => {
  // The ending moves on by one with each word and each round. Count 1 gives 锦绣花园, and count 31,
  // the same word one round later, 锦绣雅居. With 30 words and 28 endings a name comes back after 840
  // counts.
  const word = homes % homeWords.length
  return homeWords[word]! + homeKinds[(Math.floor(homes++ / homeWords.length) + word) % homeKinds.length]!
}
const laneWords =
  '槐花书院柳叶桂香石榴竹影兰亭清泉丹枫银杏栖霞望月花市米市染坊桃源芳草春晖秋实凤鸣白鹭杏林墨香琴台迎宾和平建设团结向阳新华工农长青紫薇玉带金鱼青石古井牌坊状元文庙东风红星光明胜利前进解元翠屏云山碧水锦江听涛观澜朝阳晚霞荷花菱角莲池芙蓉茶园果园麦田豆坊酒坊瓦市布市马市鼓楼角楼西坝东坝上河下河南浦北浦'.match(
    /../g,
  )!
/** No two side streets share a name: every cell counts on from a number of its own. */
let named = 0
const laneName = () => {
  // The ending changes only when all words have been used: first every word with 路, then with 街.
  const word = laneWords[named % laneWords.length]!
  return word + ['路', '街', '巷', '里'][Math.floor(named++ / laneWords.length) % 4]!
}
const shopNames: [string, PlaceKind][] = [
  ['便民超市', 'shop'],
  ['邻里生鲜', 'shop'],
  ['康民药房', 'health'],
  ['老街面馆', 'food'],
  ['早点铺', 'food'],
  ['江湖菜馆', 'food'],
  ['茶语坊', 'food'],
  ['社区卫生站', 'health'],
  ['蓓蕾幼儿园', 'school'],
  ['青禾书店', 'shop'],
  ['水果大世界', 'shop'],
  ['烘焙工坊', 'food'],
  ['五金日杂', 'shop'],
  ['理发店', 'shop'],
  ['米粉店', 'food'],
  ['快递驿站', 'shop'],
  ['羊肉粉馆', 'food'],
  ['社区服务中心', 'office'],
]

/** What everybody in town knows. */
export const landmarks: Place[] = (
  [
    ['钟楼', 'landmark', -0.7, 0.4, 1],
    ['人民广场', 'landmark', 0.1, -0.12, 1],
    ['青禾市人民政府', 'office', 1.1, 0.62, 2],
    ['青禾站', 'station', 0.5, 4.02, 1],
    ['青禾大学', 'school', -2.55, 3, 2],
    ['青禾大学南校区', 'school', -2.55, 1.85, 3],
    ['市第一人民医院', 'health', 1.15, 1.05, 2],
    ['市妇幼保健院', 'health', -1.3, -1.1, 3],
    ['青云公园', 'park', -3.9, -0.1, 2],
    ['镜湖公园', 'park', 2.45, -2.25, 2],
    ['万和广场', 'shop', 0.9, -0.12, 2],
    ['科创中心', 'office', 3.75, 0.85, 2],
    ['钟楼大厦', 'office', -0.5, 0.62, 3],
    ['市体育馆', 'landmark', 1.2, 1.9, 2],
    ['青禾博物馆', 'landmark', -1.3, 0.1, 3],
    ['大剧院', 'landmark', 0.15, -1.15, 3],
    ['汽车客运站', 'station', -4.3, 1.55, 3],
    ['临江码头', 'station', -1.3, -2.93, 3],
    ['南湖湿地公园', 'park', 1.3, -5.45, 2],
    ['松涛山森林公园', 'park', -1.2, 6.1, 2],
    ['海棠苑', 'quarter', -3.85, 2, 1],
    ['学府', 'quarter', -2.55, 0.85, 1],
    ['老城', 'quarter', -1.25, -0.1, 1],
    ['松涛', 'quarter', -0.1, 3, 1],
    ['新城', 'quarter', 1.15, -1.15, 1],
    ['科创园', 'quarter', 3.8, 1.85, 1],
    ['南湖新区', 'quarter', 0.6, -3.55, 1],
    ['锦绣', 'quarter', 2.45, -0.1, 1],
    ['西园', 'quarter', -3.2, -1.7, 1],
  ] as const
).map(([name, kind, east, north, rank]) => ({ name, kind, spot: [east, north], rank }))

/** Between two crossings a main street has this many pieces. */
export const pieces = 4
/**
 * Each section gives its start and the points within it, and the very last stop is added at the
 * end. Stops 0 and 1 become 0, 0.25, 0.5, 0.75 and 1.
 */
const finely = (stops: number[]) =>
  stops
    .slice(1)
    .flatMap((to, index) =>
      Array.from({ length: pieces }, (_, piece) => stops[index]! + ((to - stops[index]!) * piece) / pieces),
    )
    .concat(stops.at(-1)!)
/**
 * Names have to match those of the streets exactly; a street not found here is drawn as broad.
 */
const busy = ['北环路', '南环路', '西环路', '东环路', '人民路', '解放路', '海棠路', '文昌路']

/** The main streets, from one end of the town to the other and a bit into the country. */
export const mainStreets: Road[] = streets.map((street) => ({
  name: street.name,
  grade: busy.includes(street.name) ? 'main' : 'broad',
  line:
    'north' in street
      ? finely([-5.3, ...easts, 5.3]).map((east): Spot => [east, street.north])
      : finely([-4.3, ...norths, 4]).map((north): Spot => [street.east, north]),
}))

/** A closed shape like a pebble. */
export function pebble(
  dice: Dice,
  [east, north]: Spot,
  wide: number,
  high: number,
  corners = 40,
  roughness = 0.12,
): Spot[] {
  // Whole numbers of waves around the ring make its end meet its start. For a roughness of 0.1 and
  // a draw of 0.5, the wave of two has a size of 0.1 * 1.4 / 2 = 0.07, moving the edge by up to 7
  // percent.
  const waves = [2, 3, 5].map((times) => ({
    times,
    shift: dice.next() * 7,
    size: (roughness * (0.8 + dice.next() * 1.2)) / times,
  }))
  return Array.from({ length: corners }, (_, index) => {
    // Corners run anticlockwise from the east, and the first is not repeated at the end.
    const angle = (index / corners) * 2 * Math.PI
    const reach = 1 + waves.reduce((sum, { times, shift, size }) => sum + size * Math.sin(times * angle + shift), 0)
    return [east + wide * reach * Math.cos(angle), north + high * reach * Math.sin(angle)]
  })
}

/**
 * The distance is taken straight north and south, not across the river's course. The margin is in
 * kilometres like all else here.
 */
const isWet = (east: number, north: number, margin = 0) => Math.abs(north - river.north(east)) < river.half + margin
/** Open squares, without houses. */
const squares: [number, number, number, number][] = [
  [0.1, -0.12, 0.1, 0.065],
  [-0.7, 0.4, 0.07, 0.07],
  [0.5, 3.93, 0.12, 0.06],
  [0.15, -1.15, 0.08, 0.06],
]
/**
 * Ten metres are added around each square.
 */
const isSquare = (east: number, north: number) =>
  squares.some(([x, y, wide, high]) => Math.abs(east - x) < wide + 0.01 && Math.abs(north - y) < high + 0.01)

type Bend = (east: number, north: number) => Spot
interface Lot {
  west: number
  east: number
  south: number
  north: number
}

/** Side streets swing a little; at the main streets, where the addresses are, nothing moves. */
function bendOf(lot: Lot, dice: Dice, strength: number): Bend {
  const [first, second] = [dice.next() * 6, dice.next() * 6]
  const [wide, high] = [lot.east - lot.west, lot.north - lot.south]
  return (east, north) => {
    const [u, v] = [(east - lot.west) / wide, (north - lot.south) / high]
    // The factor is 0 on all four edges of the cell and 1 in its middle, where 16 * 0.5 * 0.5 *
    // 0.5 * 0.5 = 1. Side streets therefore meet the main streets exactly, and the strength is the
    // largest shift in kilometres.
    const amount = strength * 16 * u * (1 - u) * v * (1 - v)
    return [east + amount * Math.sin(v * 4 + first), north + amount * Math.sin(u * 4 + second)]
  }
}
const steps = (from: number, to: number, length = 0.07) => {
  // From 0 to 0.5 at 0.07 gives 7 sections and 8 points. There is at least one section, and from
  // may be larger than to, which build uses to go around a block.
  const count = Math.max(1, Math.round(Math.abs(to - from) / length))
  return Array.from({ length: count + 1 }, (_, index) => from + ((to - from) * index) / count)
}

/** Works out what stands in a cell when it is first looked at. */
function cellAt(column: number, row: number): Cell {
  let made: Cell | undefined
  // The bounds can be read without building anything; the first look at any of the four lists
  // makes them all, and later looks get the same ones.
  const inside = () => (made ??= makeCell(column, row))
  return {
    west: easts[column]!,
    east: easts[column + 1]!,
    south: norths[row]!,
    north: norths[row + 1]!,
    get roads() {
      return inside().roads
    },
    get grounds() {
      return inside().grounds
    },
    get buildings() {
      return inside().buildings
    },
    get places() {
      return inside().places
    },
  }
}

function makeCell(column: number, row: number): Cell {
  const number = row * (easts.length - 1) + column
  // Starting from the cell's number makes the names independent of the order in which cells are
  // first looked at. Seven is the most lane names a cell can use, see divide.
  named = number * 7
  homes = number * 26
  const dice = new Dice(column * 31 + row * 1013 + 5)
  const lot = { west: easts[column]!, east: easts[column + 1]!, south: norths[row]!, north: norths[row + 1]! }
  // Row 0 is the southernmost, but the first string is the north, so the rows are counted from the
  // end.
  const use = uses[layout[norths.length - 2 - row]![column]!]!
  const cell: Cell = { ...lot, roads: [], grounds: [], buildings: [], places: [] }
  const bend = bendOf(lot, dice, use === 'old' ? 0.045 : use === 'works' ? 0.01 : 0.03)
  if (use === 'park') return makePark(cell, dice, bend)
  divide(cell, lot, use, dice, bend, 0)
  return cell
}

/** Cuts a lot with streets until its blocks are small, then builds on them. */
function divide(cell: Cell, lot: Lot, use: Use, dice: Dice, bend: Bend, depth: number) {
  const [wide, high] = [lot.east - lot.west, lot.north - lot.south]
  // Kilometres that the longer side of a block must fall below before it is built on.
  const enough = { homes: 0.34, offices: 0.3, old: 0.17, campus: 0.5, works: 0.42, villas: 0.26, park: 1 }[use]
  if (Math.max(wide, high) < enough) return build(cell, lot, use, dice, bend)
  // The cut falls near the middle, so both parts keep a usable size.
  const share = 0.42 + dice.next() * 0.16
  const grade: Grade = depth < 2 ? 'side' : 'lane'
  // Only the first three levels of cuts get names: at most 1 + 2 + 4 = 7 in a cell, the step that
  // makeCell leaves between two cells.
  const name = depth < 3 ? laneName() : ''
  // Cutting across the longer side keeps blocks from becoming narrow strips.
  if (wide > high) {
    const cut = lot.west + wide * share
    lay(
      cell,
      name,
      grade,
      steps(lot.south, lot.north).map((north) => bend(cut, north)),
    )
    // Both halves draw from the same dice one after the other, so swapping these calls would give
    // another town.
    divide(cell, { ...lot, east: cut }, use, dice, bend, depth + 1)
    divide(cell, { ...lot, west: cut }, use, dice, bend, depth + 1)
  } else {
    const cut = lot.south + high * share
    lay(
      cell,
      name,
      grade,
      steps(lot.west, lot.east).map((east) => bend(east, cut)),
    )
    divide(cell, { ...lot, north: cut }, use, dice, bend, depth + 1)
    divide(cell, { ...lot, south: cut }, use, dice, bend, depth + 1)
  }
}

/** Only main streets have bridges: a side street ends at the river. */
function lay(cell: Cell, name: string, grade: Grade, line: Spot[]) {
  // The street stops 45 metres before the water.
  const wet = line.findIndex(([east, north]) => isWet(east, north, 0.045))
  if (wet < 0) return void cell.roads.push({ name, grade, line })
  // A line needs two points; a shorter piece on the near bank is dropped.
  if (wet > 1) cell.roads.push({ name, grade, line: line.slice(0, wet) })
  const beyond = line.slice(wet).findIndex(([east, north]) => !isWet(east, north, 0.045))
  // The dry rest goes through lay again, as it may meet the river once more. With ten points of
  // which 4 to 6 are wet, points 0 to 3 are laid first and then 7 to 9. When no dry point follows,
  // beyond is -1 and the street ends.
  if (beyond > 0 && line.length - wet - beyond > 1) lay(cell, name, grade, line.slice(wet + beyond))
}

/** How the blocks of each use are built over: gaps, house sizes in metres, storeys, and how many lots stay empty. */
const building: Record<
  Use,
  {
    margin: number
    wide: [number, number]
    high: [number, number]
    gapEast: number
    gapNorth: number
    storeys: [number, number]
    empty: number
  }
> = {
  homes: { margin: 22, wide: [38, 64], high: [12, 14], gapEast: 14, gapNorth: 24, storeys: [6, 18], empty: 0.12 },
  offices: { margin: 20, wide: [34, 62], high: [30, 46], gapEast: 20, gapNorth: 20, storeys: [5, 32], empty: 0.14 },
  old: { margin: 11, wide: [12, 24], high: [10, 15], gapEast: 4, gapNorth: 6, storeys: [2, 4], empty: 0.1 },
  campus: { margin: 34, wide: [50, 84], high: [15, 20], gapEast: 30, gapNorth: 42, storeys: [4, 8], empty: 0.35 },
  works: { margin: 24, wide: [56, 110], high: [36, 60], gapEast: 18, gapNorth: 22, storeys: [2, 3], empty: 0.15 },
  villas: { margin: 16, wide: [13, 17], high: [11, 14], gapEast: 13, gapNorth: 17, storeys: [2, 3], empty: 0.12 },
  park: { margin: 14, wide: [24, 46], high: [13, 16], gapEast: 12, gapNorth: 14, storeys: [4, 9], empty: 0.2 },
}

function build(cell: Cell, lot: Lot, use: Use, dice: Dice, bend: Bend) {
  const { margin, wide, high, gapEast, gapNorth, storeys, empty } = building[use]
  // Beside a main street there is room for trees and footpaths.
  const [aside, street] = [margin / 1000, 0.024]
  // The larger inset counts on each side. Homes keep 22 metres to a side street but 24 to a main
  // street, while a campus keeps its 34 everywhere.
  const inner = {
    west: Math.max(lot.west + aside, cell.west + street),
    east: Math.min(lot.east - aside, cell.east - street),
    south: Math.max(lot.south + aside, cell.south + street),
    north: Math.min(lot.north - aside, cell.north - street),
  }
  const middle = bend((lot.west + lot.east) / 2, (lot.south + lot.north) / 2)
  // Goes around the block anticlockwise from its south-west corner. Each side leaves out the
  // corner the one before has set, and the last also leaves out the start.
  const edge = [
    ...steps(inner.west, inner.east, 0.1).map((east) => bend(east, inner.south)),
    ...steps(inner.south, inner.north, 0.1)
      .slice(1)
      .map((north) => bend(inner.east, north)),
    ...steps(inner.east, inner.west, 0.1)
      .slice(1)
      .map((east) => bend(east, inner.north)),
    ...steps(inner.north, inner.south, 0.1)
      .slice(1, -1)
      .map((north) => bend(inner.west, north)),
  ]
  // Tested at three points on the middle line of the block, so it is a rough answer; each house is
  // tested again for itself below.
  const dry = ![lot.south, middle[1], lot.north].some((north) => isWet(middle[0], north, 0.05))
  // About one block in fourteen becomes a green without houses or shops. The dice are thrown only
  // for these uses and on dry ground.
  if (dry && ['homes', 'offices', 'old'].includes(use) && dice.chance(0.07))
    return void cell.grounds.push({ kind: 'park', outline: onGround(edge) })
  if (dry && use !== 'offices')
    cell.grounds.push({
      kind: use === 'old' ? 'mass' : use === 'campus' ? 'campus' : use === 'works' ? 'works' : 'court',
      outline: onGround(edge),
    })
  // Squaring the draw favours low blocks: homes with a draw of 0.5 get 6 + 0.25 * 12 = 9 storeys,
  // not 12. The level holds for the block, and its houses vary a little around it.
  const level = Math.round(storeys[0] + dice.next() ** 2 * (storeys[1] - storeys[0]))
  // Only room for the shallowest house is required here; a row that turns out too deep is refused
  // below, with two metres of tolerance.
  for (let north = inner.south; north + high[0] / 1000 < inner.north;) {
    const deep = dice.whole(...high) / 1000
    for (let east = inner.west; east + wide[0] / 1000 < inner.east;) {
      // The last house in a row is shortened to end at the block's edge.
      const long = Math.min(dice.whole(...wide) / 1000, inner.east - east)
      const spot: Spot = [east + long / 2, north + deep / 2]
      if (
        !dice.chance(empty) &&
        !isWet(spot[0], spot[1], 0.06) &&
        !isSquare(...spot) &&
        north + deep <= inner.north + 0.002
      ) {
        // Every corner is bent like the streets, so the houses stay in line with them.
        const outline = [
          [-1, -1],
          [1, -1],
          [1, 1],
          [-1, 1],
        ].map(([x, y]): Spot => bend(spot[0] + (x! * long) / 2, spot[1] + (y! * deep) / 2))
        cell.buildings.push({
          outline: onGround(outline),
          storeys: Math.max(1, level + dice.whole(-2, 2)),
          small: use === 'old',
        })
      }
      east += long + gapEast / 1000
    }
    north += deep + gapNorth / 1000
  }
  // Blocks near the river have their houses but no ground, estate name, track or shops.
  if (!dry) return
  // One track for a whole campus, in the first dry block that is built.
  if (use === 'campus' && !cell.grounds.some(({ kind }) => kind === 'track'))
    cell.grounds.push({ kind: 'track', outline: onGround(oval([middle[0], middle[1]], 0.09, 0.05)) })
  if (use === 'homes' || use === 'villas') cell.places.push({ name: homeName(), kind: 'home', spot: middle, rank: 4 })
  // Shops stand on the south or north edge of the block, between 15 and 85 percent of its width if
  // draws run from 0 to 1.
  for (let left = use === 'old' || use === 'offices' ? 4 : 3; left; left--) {
    const [name, kind] = dice.of(shopNames)
    const spot = bend(
      lot.west + (lot.east - lot.west) * (0.15 + dice.next() * 0.7),
      dice.chance(0.5) ? inner.south : inner.north,
    )
    cell.places.push({ name, kind, spot, rank: 5 })
  }
}

const oval = ([east, north]: Spot, wide: number, high: number) =>
  Array.from({ length: 28 }, (_, index): Spot => {
    const angle = (index / 28) * 2 * Math.PI
    // A power below one pushes the points outwards and makes the oval fuller: 0.707 becomes about
    // 0.81. The sign is taken apart because a broken power of a negative number is NaN.
    const bow = (part: number) => Math.sign(part) * Math.abs(part) ** 0.6
    return [east + wide * bow(Math.cos(angle)), north + high * bow(Math.sin(angle))]
  })

/** A garden with a pond; along its streets stand houses. */
function makePark(cell: Cell, dice: Dice, bend: Bend): Cell {
  const middle: Spot = [(cell.west + cell.east) / 2, (cell.south + cell.north) / 2]
  const fringe = 0.15
  // Four strips of 150 metres along the streets. The western and eastern ones leave out the
  // corners, which already belong to the other two, so no houses are built twice.
  for (const lot of [
    { ...cell, north: cell.south + fringe },
    { ...cell, south: cell.north - fringe },
    { ...cell, south: cell.south + fringe, north: cell.north - fringe, east: cell.west + fringe },
    { ...cell, south: cell.south + fringe, north: cell.north - fringe, west: cell.east - fringe },
  ])
    build(cell, lot, 'park', dice, bend)
  // Half the width and height of the garden, with 50 metres left between it and the strips.
  const [wide, high] = [(cell.east - cell.west) / 2 - fringe - 0.05, (cell.north - cell.south) / 2 - fringe - 0.05]
  cell.grounds.push({ kind: 'park', outline: onGround(pebble(dice, middle, wide, high, 48, 0.04)) })
  cell.grounds.push({
    kind: 'water',
    outline: onGround(
      pebble(dice, [middle[0] + wide * 0.12, middle[1] - high * 0.08], wide * 0.52, high * 0.44, 40, 0.16),
    ),
  })
  // Two paths run around inside the garden. Being nameless, they never appear in an address.
  for (const part of [0.78, 0.62])
    cell.roads.push({
      name: '',
      grade: 'lane',
      line: closeLine(pebble(dice, middle, wide * part, high * part, 40, 0.05)),
    })
  return cell
}
/**
 * A road is an open line, so the first point has to be repeated, unlike in an outline.
 */
const closeLine = (line: Spot[]): Spot[] => [...line, line[0]!]

/**
 * These are the same squares that build keeps free of houses.
 */
export const plazas: Ground[] = squares.map(([east, north, wide, high]) => ({
  kind: 'plaza',
  outline: onGround(oval([east, north], wide, high)),
}))
/**
 * The first line is dropped only for the count, as there is one cell fewer than lines. Cells run
 * row by row from the south-west, in the order of the numbers in makeCell.
 */
export const cells: Cell[] = norths
  .slice(1)
  .flatMap((_, row) => easts.slice(1).map((__, column) => cellAt(column, row)))
