/*
 * Finds the way between two positions over a graph of streets and cuts it into legs with distances
 * and turns. Knots are corners kept by index in one shared list, and each way is stored on both of
 * its knots. The first request builds the graph; every request then ties its start and goal to the
 * nearest street, which can add knots that stay for later ones. Positions come back in only when
 * the legs are put together.
 */
import { distance, LngLat } from './geo'
import { cells, lngLatOf, mainStreets, spotOf, type Grade, type Road, type Spot } from './plan'

export interface Leg {
  road: string
  path: LngLat[]
  distance: number
  turn: string
}
interface Way {
  to: number
  road: string
  grade: Grade
  length: number
}
interface Knot {
  spot: Spot
  ways: Way[]
}
/** A detour over large streets is worth it. */
const effort: Record<Grade, number> = { motorway: 1, main: 1, broad: 1, side: 1.15, lane: 1.5 }

const knots: Knot[] = []
const byPlace = new Map<string, number>()
/** Streets meet where they come within a few metres of each other. */
const meeting = 0.012
/**
 * Rounds the spot to a square of the grid and looks there and in the eight squares around it, so
 * spots just across an edge still share a knot. With one coordinate equal, 0.013 and 0.028 fall in
 * squares 1 and 2 and meet, while 0.031 falls in 3 and gets its own knot. The first spot stays the
 * knot's place.
 */
function knotAt(spot: Spot) {
  const [column, row] = spot.map((part) => Math.round(part / meeting)) as Spot
  for (const [x, y] of [
    [0, 0],
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
    [1, 1],
    [-1, -1],
    [1, -1],
    [-1, 1],
  ]) {
    const found = byPlace.get(`${column + x!},${row + y!}`)
    if (found !== undefined) return found
  }
  byPlace.set(`${column},${row}`, knots.length)
  return knots.push({ spot, ways: [] }) - 1
}
function join(a: number, b: number, road: string, grade: Grade) {
  // A way from a knot to itself would have length 0, by which stepOut divides.
  if (a === b) return
  const length = Math.hypot(knots[a]!.spot[0] - knots[b]!.spot[0], knots[a]!.spot[1] - knots[b]!.spot[1])
  knots[a]!.ways.push({ to: b, road, grade, length })
  knots[b]!.ways.push({ to: a, road, grade, length })
}

/** Where a street ends on another one, that one gets a corner too. */
function cornersOf(road: Road, ends: Spot[]): Spot[] {
  return road.line.flatMap((to, index) => {
    const from = road.line[index - 1]
    if (!from) return [to]
    const length = Math.hypot(to[0] - from[0], to[1] - from[1])
    const touching = ends.flatMap((end) => {
      // How far along the stretch the end lies; aside is its distance from the line. From [0, 0]
      // to [1, 0], an end at [0.4, 0.005] gives 0.4 and 0.005, so it becomes a corner. On a
      // repeated point both are NaN and nothing is added.
      const along = ((end[0] - from[0]) * (to[0] - from[0]) + (end[1] - from[1]) * (to[1] - from[1])) / length
      const aside = Math.abs((end[0] - from[0]) * (to[1] - from[1]) - (end[1] - from[1]) * (to[0] - from[0])) / length
      return along > 0 && along < length && aside < meeting ? [{ end, along }] : []
    })
    return [...touching.sort((a, b) => a.along - b.along).map(({ end }) => end), to]
  })
}

function build() {
  const ends = cells.flatMap(({ roads }) => roads.flatMap(({ line }) => [line[0]!, line.at(-1)!]))
  const lay = (road: Road, near: Spot[]) => {
    const corners = cornersOf(road, near).map(knotAt)
    for (const [index, to] of corners.slice(1).entries()) join(corners[index]!, to, road.name, road.grade)
  }
  // Main streets get corners from the ends in all cells, a cell's roads only from ends in that
  // cell.
  for (const street of mainStreets) lay(street, ends)
  for (const { roads } of cells) {
    const own = roads.flatMap(({ line }) => [line[0]!, line.at(-1)!])
    for (const road of roads) lay(road, own)
  }
}

/** The place on the nearest street, made a corner of that street. */
function stepOut(spot: Spot) {
  let best = { away: Infinity, foot: spot, from: 0, to: 0, road: '', grade: 'lane' as Grade }
  for (const [from, knot] of knots.entries()) {
    for (const { to, road, grade, length } of knot.ways) {
      // Each way is stored twice, so it is measured from its lower knot only.
      if (to < from) continue
      const [a, b] = [knot.spot, knots[to]!.spot]
      const share = Math.min(
        1,
        Math.max(0, ((spot[0] - a[0]) * (b[0] - a[0]) + (spot[1] - a[1]) * (b[1] - a[1])) / length ** 2),
      )
      const foot: Spot = [a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share]
      const away = Math.hypot(foot[0] - spot[0], foot[1] - spot[1])
      if (away < best.away) best = { away, foot, from, to, road, grade }
    }
  }
  // Only a knot that is really new needs joining; an existing one already has its ways.
  const count = knots.length
  const knot = knotAt(best.foot)
  if (knots.length > count) for (const end of [best.from, best.to]) join(knot, end, best.road, best.grade)
  return knot
}

/** The shortest way along the streets, cut where the street changes. Outside the town it goes straight across. */
export function findRoute(from: LngLat, to: LngLat): Leg[] {
  if (!knots.length) build()
  const [start, goal] = [from, to].map(({ lng, lat }) => stepOut(spotOf(lng, lat))) as [number, number]
  const cost = new Map([[start, 0]])
  const came = new Map<number, { from: number; road: string }>()
  const open = new Set([start])
  // The straight line never exceeds the real cost because no effort is below 1. A smaller effort
  // would break this, and stopping at the goal could then miss the cheapest way.
  const guess = (knot: number) =>
    Math.hypot(knots[knot]!.spot[0] - knots[goal]!.spot[0], knots[knot]!.spot[1] - knots[goal]!.spot[1])
  while (open.size) {
    let now = -1
    for (const knot of open) if (now < 0 || cost.get(knot)! + guess(knot) < cost.get(now)! + guess(now)) now = knot
    if (now === goal) break
    open.delete(now)
    for (const way of knots[now]!.ways) {
      const sum = cost.get(now)! + way.length * effort[way.grade]
      if (sum >= (cost.get(way.to) ?? Infinity)) continue
      cost.set(way.to, sum)
      came.set(way.to, { from: now, road: way.road })
      open.add(way.to)
    }
  }
  const way: { knot: number; road: string }[] = []
  // An unreached goal leaves this list empty, and the result is a single leg without a road name.
  for (let knot = goal; knot !== start && came.has(knot); knot = came.get(knot)!.from)
    way.unshift({ knot, road: came.get(knot)!.road })
  return legsOf(from, to, start, way)
}

function legsOf(from: LngLat, to: LngLat, start: number, way: { knot: number; road: string }[]): Leg[] {
  const point = (knot: number) => LngLat.from(lngLatOf(knots[knot]!.spot))
  const legs: Leg[] = [{ road: way[0]?.road ?? '', path: [from, point(start)], distance: 0, turn: '' }]
  for (const { knot, road } of way) {
    const leg = legs.at(-1)!
    if (leg.road === road) leg.path.push(point(knot))
    else legs.push({ road, path: [leg.path.at(-1)!, point(knot)], distance: 0, turn: '' })
  }
  legs.at(-1)!.path.push(to)
  for (const [index, leg] of legs.entries()) {
    leg.distance = leg.path.slice(1).reduce((sum, next, corner) => sum + distance(leg.path[corner]!, next), 0)
    const after = legs[index + 1]?.path
    leg.turn = after ? turnBetween(leg.path.at(-2)!, after[0]!, after[1]!) : '到达目的地'
  }
  return legs
}
function turnBetween(a: LngLat, b: LngLat, c: LngLat) {
  // Positive means a bend to the left: (0, 0), (1, 0), (1, 1) gives 1, east and then north.
  const cross = (b.lng - a.lng) * (c.lat - b.lat) - (b.lat - a.lat) * (c.lng - b.lng)
  return Math.abs(cross) < 1e-9 ? '直行' : cross > 0 ? '左转' : '右转'
}
