/*
 * Paints the map's ground on a canvas, from land and water up through roads and traffic to houses
 * and haze. Roads become ways, which hold their middle line, the direction to their left side and
 * a box; blocks of the town work theirs out when first asked. `paintGround` picks the blocks that
 * meet the camera's box and hands them to the painters, whose order of calls decides what covers
 * what. Road strips share one buffer, so each must be traced before the next is made.
 */
import type { Box, Camera, Outline } from './camera'
import {
  banks,
  continents,
  countryRoads,
  fields,
  greatRivers,
  lakeside,
  motorways,
  neighbours,
  railway,
  urban,
  villages,
  waters,
  woods,
} from './country'
import type { Palette } from './palette'
import {
  cells,
  mainStreets,
  onGround,
  plazas,
  type Building,
  type Cell,
  type Grade,
  type Ground,
  type Road,
} from './plan'

/**
 * Mercator stretches lengths by one over the cosine of the latitude, so the world's width counts
 * for fewer metres here than at the equator. With a camera size of 16,777,216 a metre is about
 * 0.47 pixels.
 */
const roundWorld = 2 * Math.PI * 6378137
const cosine = 0.8954
/** A metre of this town on the screen. */
export const pixelsPerMetre = (camera: Camera) => camera.size / (roundWorld * cosine)

interface Way {
  grade: Grade
  name: string
  line: Outline
  /** For each corner, where its left kerb lies at a breadth of one. */ aside: Outline
  box: Box
}

function wayOf({ grade, name, line }: Road): Way {
  const points = onGround(line)
  const aside = new Float64Array(points.length)
  for (let i = 0; i < points.length; i += 2) {
    // Points are flat pairs, so a step of 2 is one corner. An inner corner takes its direction
    // from the corner before to the one after, which averages the bend; the clamps leave the ends
    // with their single segment.
    const [a, b] = [Math.max(0, i - 2), Math.min(points.length - 2, i + 2)]
    const [dx, dy] = [points[b]! - points[a]!, points[b + 1]! - points[a + 1]!]
    // The fallback of 1 avoids NaN where the points coincide; the offset is then zero.
    const length = Math.hypot(dx, dy) || 1
    // A quarter turn to the left with y growing southwards: a road heading east, (1, 0), gets (0,
    // -1), which is north.
    aside[i] = dy / length
    aside[i + 1] = -dx / length
  }
  return { grade, name, line: points, aside, box: boxOf(points) }
}

export function boxOf(outline: Outline): Box {
  // Starts inside out, so the first corner sets all four sides and an empty outline gives a box
  // that meets nothing.
  const box = { west: Infinity, north: Infinity, east: -Infinity, south: -Infinity }
  for (let i = 0; i < outline.length; i += 2) {
    box.west = Math.min(box.west, outline[i]!)
    box.east = Math.max(box.east, outline[i]!)
    box.north = Math.min(box.north, outline[i + 1]!)
    box.south = Math.max(box.south, outline[i + 1]!)
  }
  return box
}
/**
 * Strict comparisons: boxes that merely share an edge do not meet.
 */
export const meets = (one: Box, other: Box) =>
  one.west < other.east && other.west < one.east && one.north < other.south && other.north < one.south

interface Block {
  cell: Cell
  box: Box
  ways: Way[]
}
export const blocks: Block[] = cells.map((cell) => {
  let ways: Way[] | undefined
  return {
    cell,
    box: boxOf(
      onGround([
        [cell.west, cell.south],
        [cell.east, cell.north],
      ]),
    ),
    // Worked out on first reading and then kept, so blocks that are never in view cost nothing.
    // Copying a block by spreading would trigger this at once.
    get ways() {
      return (ways ??= cell.roads.map(wayOf))
    },
  }
})
export const mainWays = mainStreets.map(wayOf)
const countryWays = [...countryRoads, ...motorways].map(wayOf)
/**
 * The grade and name just satisfy the type; painting uses the line alone.
 */
const rail = wayOf({ grade: 'side', name: '', line: railway })

/**
 * Breadths on the ground in metres, which `breadth` turns into pixels.
 */
const metres: Record<Grade, number> = { motorway: 30, main: 25, broad: 21, side: 13, lane: 7.5 }
/** The least breadth in pixels at the zoom levels from 6 on: roads stay visible from far above. */
const least: Record<Grade, number[]> = {
  motorway: [0.7, 1, 1.3, 1.7, 2.2, 2.8, 3.4, 4, 5, 7],
  main: [0, 0, 0, 0, 0.6, 1.1, 1.9, 3, 4.4, 6.4],
  broad: [0, 0, 0, 0, 0.5, 0.9, 1.5, 2.5, 3.8, 5.6],
  side: [0, 0, 0, 0, 0.5, 0.7, 0.8, 1.1, 2, 3.6],
  lane: [0, 0, 0, 0, 0, 0, 0, 0, 0.9, 2],
}
/**
 * Takes the larger of the true breadth and the least one, read between two table steps. A main
 * street at zoom 12.5 has place 6.5, between 1.9 and 3, so 2.45 pixels; at a scale of 0.04 its
 * true 25 metres give just 1. From zoom 15 on the last step holds, and the true breadth overtakes
 * it as the map grows.
 */
function breadth(grade: Grade, zoom: number, scale: number) {
  if (zoom < 6.5) return 0
  const steps = least[grade]
  const place = Math.min(Math.max(zoom - 6, 0), steps.length - 1)
  const [low, high] = [steps[Math.floor(place)]!, steps[Math.ceil(place)]!]
  return Math.max(metres[grade] * scale, low + (high - low) * (place % 1))
}

export interface Layers {
  traffic: boolean
  /** Houses stand up when the map is tilted. */ solid: boolean
}

/** Paints what the camera sees, and `margin` pixels more on every side. */
export function paintGround(
  canvas: CanvasRenderingContext2D,
  camera: Camera,
  margin: number,
  colours: Palette,
  layers: Layers,
) {
  const { zoom, pitch } = camera.view
  // Ways are tested by the box of their middle line, so the extra 20 pixels let in roads whose
  // middle is just outside but whose side reaches in.
  const box = camera.box(margin + 20)
  // Empty below zoom 10, which also drops the town's own roads, grounds and houses from the steps
  // below.
  const seen = zoom < 10 ? [] : blocks.filter((block) => meets(block.box, box))
  const fill = (colour: string, outlines: Iterable<Outline>) => {
    canvas.beginPath()
    for (const outline of outlines) camera.trace(canvas, outline)
    canvas.fillStyle = colour
    canvas.fill()
  }

  // Far out the sheet starts as sea and the continents are laid on it; from zoom 10 it is land
  // throughout. The fill reaches into the margin on every side.
  canvas.fillStyle = zoom < 10 ? colours.sea : colours.land
  canvas.fillRect(-margin, -margin, camera.width + 2 * margin, camera.height + 2 * margin)
  if (zoom < 10) fill(colours.land, continents)
  if (zoom >= 9.5) paintFields(fill, box, zoom, colours)
  if (zoom < 10) paintLines(canvas, camera, greatRivers, colours.water, 1.6)
  if (zoom > 8.5)
    fill(
      colours.wood,
      woods.map(({ outline }) => outline),
    )
  fill(colours.urban, [urban, ...villages.map(({ outline }) => outline), ...neighbours.map(({ outline }) => outline)])
  if (zoom > 10) fill(colours.park, [lakeside.outline, banks.outline])
  if (zoom >= 12.6)
    for (const kind of ['court', 'works', 'campus', 'park', 'track'] as const)
      fill(colours[kind], groundsOf(seen, kind))
  // Stands in for the small houses until they are drawn one by one; both places ask `showsSmall`,
  // so one replaces the other at the same zoom.
  if (zoom >= 13.5 && !showsSmall(camera)) fill(colours.mass, groundsOf(seen, 'mass'))
  if (zoom >= 13.5)
    fill(
      colours.plaza,
      plazas.map(({ outline }) => outline),
    )
  // Comes after parks and plazas, so that water inside them is not covered.
  fill(colours.water, [...waters.map(({ outline }) => outline), ...(zoom > 12 ? groundsOf(seen, 'water') : [])])

  paintRail(canvas, camera, colours)
  paintRoads(canvas, camera, colours, box, seen)
  if (layers.traffic) paintTraffic(canvas, camera, box)
  // Solid houses wait for zoom 15.5 because `raise` grows them from zero height there.
  if (zoom > 15.3) paintHouses(canvas, camera, margin, colours, seen, layers.solid && pitch > 0 && zoom >= 15.5)
  if (pitch > 30) paintHaze(canvas, camera, margin, colours)
}

type Fill = (colour: string, outlines: Iterable<Outline>) => void
const groundsOf = (seen: Block[], kind: Ground['kind']) =>
  seen.flatMap(({ cell }) => cell.grounds.filter((ground) => ground.kind === kind).map(({ outline }) => outline))

function paintFields(fill: Fill, box: Box, zoom: number, colours: Palette) {
  const size = zoom >= 12 ? 2.6e-5 : 1.1e-4
  const patches = [...fields(box, size)]
  // Sorts shades into bands about 0.15 wide from 0.55 up: a shade of 0.8 gives 0.25 * 6.6 = 1.65,
  // so colour 1. A shade outside the bands matches no index and leaves the land showing.
  for (const [index, colour] of colours.fields.entries())
    fill(
      colour,
      patches.filter(({ shade }) => Math.floor((shade - 0.55) * 6.6) === index).map(({ outline }) => outline),
    )
}

function paintLines(
  canvas: CanvasRenderingContext2D,
  camera: Camera,
  lines: Outline[],
  colour: string,
  width: number,
  dash: number[] = [],
) {
  canvas.beginPath()
  for (const line of lines) camera.trace(canvas, line, false)
  canvas.strokeStyle = colour
  canvas.lineWidth = width
  canvas.setLineDash(dash)
  canvas.lineJoin = 'round'
  canvas.stroke()
  // The dash belongs to the canvas state and would otherwise break up later strokes, such as the
  // edges of houses.
  canvas.setLineDash([])
}

function paintRail(canvas: CanvasRenderingContext2D, camera: Camera, colours: Palette) {
  if (camera.view.zoom < 9) return
  const width = camera.view.zoom < 13 ? 1.4 : 3
  paintLines(canvas, camera, [rail.line], colours.rail, width)
  // Dashes 1.6 pixels wide over a line of 3 leave 0.7 pixels of the rail colour along both sides.
  if (width > 2) paintLines(canvas, camera, [rail.line], colours.sleeper, width - 1.4, [9, 9])
}

/**
 * Each corner takes four numbers in a strip, so there is room for ways of up to 500 corners.
 * Writes past the end of a typed array are dropped silently; longer ways need a larger buffer.
 */
const kept = new Float64Array(2000)
/** The strip of ground that a road covers, to both sides of its middle. The next strip is written over it. */
function strip({ line, aside }: Way, half: number) {
  const count = line.length
  const outline = kept.subarray(0, count * 2)
  for (let i = 0; i < count; i += 2) {
    outline[i] = line[i]! + aside[i]! * half
    outline[i + 1] = line[i + 1]! + aside[i + 1]! * half
    // The right side is filled in from the end, so the outline runs out along the left and back
    // along the right. With two corners, the first goes to places 6 and 7 and the second to 4 and
    // 5.
    outline[count * 2 - 2 - i] = line[i]! - aside[i]! * half
    outline[count * 2 - 1 - i] = line[i + 1]! - aside[i + 1]! * half
  }
  return outline
}

function paintRoads(canvas: CanvasRenderingContext2D, camera: Camera, colours: Palette, box: Box, seen: Block[]) {
  const { zoom } = camera.view
  const scale = pixelsPerMetre(camera)
  const ways = [...seen.flatMap((block) => block.ways), ...mainWays, ...countryWays].filter((way) =>
    meets(way.box, box),
  )
  // Grows from 0.5 pixels at zoom 13 to 1.2 at 16.5; zero switches the separate kerb passes off.
  const kerb = zoom < 13 ? 0 : Math.min(1.2, 0.5 + (zoom - 13) * 0.2)
  // One path takes all ways of the given grades. Every strip runs round the same way, so crossings
  // stay filled under the canvas's nonzero rule and junctions show no seams.
  const fillWays = (grades: Grade[], colour: string, more: number) => {
    canvas.beginPath()
    for (const way of ways) {
      const wide = grades.includes(way.grade) ? breadth(way.grade, zoom, scale) : 0
      // Pixels are divided by the camera's size to match the units of the line; `more` widens each
      // side. Ways under half a pixel are left out.
      if (wide >= 0.5) camera.trace(canvas, strip(way, (wide / 2 + more) / camera.size))
    }
    canvas.fillStyle = colour
    canvas.fill()
  }
  if (kerb) fillWays(['lane', 'side'], colours.kerb, kerb)
  fillWays(['lane'], colours.lane, 0)
  fillWays(['side'], zoom < 13 ? colours.kerb : colours.side, 0)
  // Kerbs of broad and main streets both go down before either is filled, so no kerb line cuts
  // across the mouth of a junction.
  if (kerb) fillWays(['broad'], colours.kerb, kerb)
  if (kerb) fillWays(['main'], colours.mainKerb, kerb)
  fillWays(['broad'], zoom < 12.5 ? colours.kerb : colours.side, 0)
  fillWays(['main'], zoom < 12 ? colours.mainKerb : colours.main, 0)
  fillWays(['motorway'], colours.motorwayKerb, kerb)
  fillWays(['motorway'], colours.motorway, 0)
}

const flow = ['#4fbf67', '#4fbf67', '#4fbf67', '#f2b136', '#4fbf67', '#e2574c', '#f2b136']
function paintTraffic(canvas: CanvasRenderingContext2D, camera: Camera, box: Box) {
  const width = Math.max(2, Math.min(5, breadth('main', camera.view.zoom, pixelsPerMetre(camera)) * 0.36))
  for (const [index, way] of mainWays.entries()) {
    if (!meets(way.box, box)) continue
    for (let corner = 0; corner + 3 < way.line.length; corner += 2) {
      // Four numbers are two neighbouring corners, so each segment is stroked alone. The colour
      // depends on street and position and stays the same at every repaint: street 1 at corner 8
      // gives (5 + 2) % 7 = 0. It changes after every second segment.
      const piece = Array.from({ length: 4 }, (_, part) => way.line[corner + part]!)
      paintLines(canvas, camera, [piece], flow[(index * 5 + Math.floor(corner / 4)) % flow.length]!, width)
    }
  }
}

/** The houses of the old quarters are many: a tilted map, which shows more ground, draws them later. */
const showsSmall = ({ view }: Camera) => view.zoom >= (view.pitch ? 16.3 : 15.9)

function paintHouses(
  canvas: CanvasRenderingContext2D,
  camera: Camera,
  margin: number,
  colours: Palette,
  seen: Block[],
  solid: boolean,
) {
  const { zoom } = camera.view
  const high: { house: Building; near: number }[] = []
  // Fades houses in between zoom 15.3 and 15.8. It must return to 1 before the solid houses and
  // the haze are painted.
  canvas.globalAlpha = Math.min(1, (zoom - 15.3) / 0.5)
  canvas.fillStyle = colours.roof
  canvas.strokeStyle = colours.roofEdge
  canvas.lineWidth = 0.7
  const small = showsSmall(camera)
  // One path for each block: a canvas is slow with very long ones.
  for (const { cell } of seen) {
    canvas.beginPath()
    for (const house of cell.buildings) {
      if (house.small && !small) continue
      // One corner stands for the whole house, so the limits below allow for its extent. Solid
      // houses get 200 pixels at the bottom, since a tall one can rise into view from a foot below
      // the edge.
      const [sx, sy, near] = camera.project(house.outline[0]!, house.outline[1]!)
      if (
        sx < -margin - 60 ||
        sx > camera.width + margin + 60 ||
        sy < -margin - 40 ||
        sy > camera.height + margin + (solid ? 200 : 40) ||
        near < 0.35
      )
        continue
      // Houses too far away, and small ones, stay flat roofs in the block's path.
      if (solid && near > 0.6 && !house.small) high.push({ house, near })
      else camera.trace(canvas, house.outline)
    }
    canvas.fill()
    if (zoom >= 16.4) canvas.stroke()
  }
  canvas.globalAlpha = 1
  raise(
    canvas,
    camera,
    colours,
    high.sort((a, b) => a.near - b.near),
  )
}

/** Draws houses as solid bodies, the far ones first. */
function raise(canvas: CanvasRenderingContext2D, camera: Camera, colours: Palette, houses: { house: Building }[]) {
  // Three metres a storey, growing from nothing at zoom 15.5 to full height at 16.2, so houses
  // rise smoothly instead of jumping up.
  const storey = 3 * pixelsPerMetre(camera) * Math.min(1, (camera.view.zoom - 15.5) / 0.7)
  const edges = camera.view.zoom > 16.4
  canvas.lineWidth = 0.7
  canvas.strokeStyle = colours.roofEdge
  for (const {
    house: { outline, storeys },
  } of houses) {
    // Reads exactly four corners, so an outline must hold at least eight numbers.
    const foot = [0, 2, 4, 6].map((i) => camera.project(outline[i]!, outline[i + 1]!))
    const top = [0, 2, 4, 6].map((i) => camera.project(outline[i]!, outline[i + 1]!, storeys * storey))
    for (let i = 0; i < 4; i++) {
      const next = (i + 1) % 4
      // A wall is seen when its foot runs from left to right in front of its top.
      if (
        (foot[next]![0] - foot[i]![0]) * (top[i]![1] - foot[i]![1]) -
          (foot[next]![1] - foot[i]![1]) * (top[i]![0] - foot[i]![0]) >=
        0
      )
        continue
      canvas.beginPath()
      for (const [sx, sy] of [foot[i]!, foot[next]!, top[next]!, top[i]!]) canvas.lineTo(sx, sy)
      // Opposite walls share a colour and neighbouring ones differ, which keeps the corner between
      // two visible walls clear.
      canvas.fillStyle = i % 2 ? colours.shade : colours.wall
      canvas.fill()
    }
    // The roof comes after the walls, so it covers their upper edges.
    canvas.beginPath()
    for (const [sx, sy] of top) canvas.lineTo(sx, sy)
    canvas.closePath()
    canvas.fillStyle = colours.roof
    canvas.fill()
    if (edges) canvas.stroke()
  }
}

function paintHaze(
  canvas: CanvasRenderingContext2D,
  { view, width, height }: Camera,
  margin: number,
  { haze }: Palette,
) {
  // Begins above a pitch of 30 and reaches its full 24 percent of the height at 55: at 42.5 on a
  // height of 1000 it ends at 120 pixels.
  const reach = height * 0.24 * Math.min(1, (view.pitch - 30) / 25)
  // A canvas gradient holds its end colours beyond its ends, so the upper half of the margin has
  // the full haze.
  const air = canvas.createLinearGradient(0, -margin / 2, 0, reach)
  air.addColorStop(0, `rgba(${haze},.85)`)
  air.addColorStop(1, `rgba(${haze},0)`)
  canvas.fillStyle = air
  canvas.fillRect(-margin, -margin, width + 2 * margin, margin + reach)
}
