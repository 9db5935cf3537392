/*
 * Writes the names of places and streets on a canvas, as far as they fit without overlapping.
 * Labels come from a fixed list built on loading and, from zoom 15, from the blocks in sight,
 * whose labels are made when first needed and then kept. `paintLabels` picks those that suit the
 * zoom, sorts them by rank and lets each claim a rectangle; whoever comes first keeps the room.
 * Street names claim from the same list, after the ranks up to 3 and before the others. All
 * lettering goes through `Pen`, which stamps ready-drawn texts.
 */
import { town } from '../town'
import type { Camera } from './camera'
import { cities, neighbours, riverLine, villages } from './country'
import { xOf, yOf } from './geo'
import { blocks, mainWays, meets } from './ground'
import type { Palette } from './palette'
import { landmarks, onGround, pieces, type PlaceKind, type Spot } from './plan'

type Tone = 'text' | 'strong' | 'faint' | 'onWater' | 'onPark'
/**
 * `x` and `y` are places on the ground, not on the screen. A fixed label shows from zoom `from` up
 * to but not including `to`; a lower `rank` is written earlier and so wins the room.
 */
interface Label {
  text: string
  x: number
  y: number
  from: number
  to: number
  rank: number
  size: number
  tone: Tone
  dot?: string
  /** Pixels between the letters. */ wide?: number
}

const dots: Partial<Record<PlaceKind, string>> = {
  shop: '#e8925a',
  food: '#e0795f',
  school: '#7b94cf',
  health: '#d9707c',
  office: '#7d8a99',
  station: '#4f8fd0',
  park: '#62a862',
  landmark: '#b08a4e',
}
/**
 * What `label` holds goes over the defaults, as it is spread last.
 */
const place = (text: string, spot: Spot, label: Partial<Label>): Label => {
  const [x, y] = onGround([spot])
  return { text, x: x!, y: y!, from: 0, to: 30, rank: 5, size: 12, tone: 'text', ...label }
}

/**
 * Lesser names wait for a closer zoom. A landmark other than a quarter takes its start from its
 * rank, so rank 2 appears at 13.8. The river is named at its points 20, 60, 100 and so on.
 */
const fixed: Label[] = [
  { text: town.city, x: xOf(town.lng), y: yOf(town.lat), from: 4.5, to: 12.2, rank: 0, size: 15, tone: 'strong' },
  ...cities.map(([text, , lng, lat]): Label => ({
    text,
    x: xOf(lng),
    y: yOf(lat),
    from:
      text.length === 2 ||
      ['北京市', '上海市', '广州市', '成都市', '武汉市', '西安市', '乌鲁木齐市', '拉萨市', '哈尔滨市'].includes(text)
        ? 3
        : 4.4,
    to: 11,
    rank: 1,
    size: 12,
    tone: 'text',
    dot: '#8a94a0',
  })),
  ...neighbours.map(({ name, spot }) =>
    place(name, spot, { from: name.endsWith('市') ? 6.5 : 8.5, to: 13, rank: 1, size: 13, tone: 'strong' }),
  ),
  ...villages.map(({ name, spot, town: large }) =>
    place(name, spot, {
      from: large ? 10.4 : 11.6,
      to: 16,
      rank: 3,
      size: large ? 12 : 11,
      tone: large ? 'text' : 'faint',
    }),
  ),
  ...landmarks.map(({ name, kind, spot, rank }) =>
    kind === 'quarter'
      ? place(name, spot, { from: 12.2, to: 14.9, rank: 1, size: 14, tone: 'faint', wide: 4 })
      : place(name, spot, {
          from: [0, 12.8, 13.8, 14.8][rank],
          rank,
          tone: kind === 'park' ? 'onPark' : 'text',
          dot: dots[kind],
        }),
  ),
  ...riverLine
    .filter((_, index) => index % 40 === 20)
    .map((spot) => place('青江', spot, { from: 12.5, rank: 2, tone: 'onWater', size: 13, wide: 10 })),
  place('南湖', [1.3, -5.35], { from: 11.6, rank: 1, tone: 'onWater', size: 14, wide: 10 }),
  place('镜湖', [2.51, -2.28], { from: 13.6, rank: 2, tone: 'onWater', size: 12, wide: 4 }),
  place('松涛山', [-1.2, 6.6], { from: 11.8, rank: 2, tone: 'onPark', size: 13, wide: 6 }),
]
/**
 * Keyed by the block object itself, so a block's labels are made once, however often the map is
 * painted.
 */
const inBlocks = new Map<(typeof blocks)[number], Label[]>()
function labelsIn(block: (typeof blocks)[number]): Label[] {
  const known = inBlocks.get(block)
  if (known) return known
  // Homes with a name of three letters come first, at 15. Of the other places those at index 0, 3,
  // 6 and so on show from 16.6 and the rest from 17.6, which thins them out.
  const made = block.cell.places.map(({ name, kind, spot }, index) =>
    place(
      name,
      spot,
      kind === 'home'
        ? { from: name.length === 3 ? 15 : 15.7, rank: 4, size: 11.5, tone: 'text' }
        : { from: index % 3 ? 17.6 : 16.6, rank: 6, size: 11, tone: 'faint', dot: dots[kind] },
    ),
  )
  inBlocks.set(block, made)
  return made
}

/**
 * Left, top, right and bottom in pixels of the screen.
 */
type Rect = [number, number, number, number]

/** Writes what there is room for, the well-known places first. */
export function paintLabels(
  canvas: CanvasRenderingContext2D,
  camera: Camera,
  margin: number,
  colours: Palette,
  ratio: number,
) {
  const { zoom } = camera.view
  const box = camera.box(margin)
  const taken: Rect[] = []
  // Asks and claims in one: a rectangle that fits is taken from then on, so call it only for what
  // will be written. Rectangles that merely touch do not collide.
  const free = (rect: Rect) => {
    if (taken.some((other) => rect[0] < other[2] && other[0] < rect[2] && rect[1] < other[3] && other[1] < rect[3]))
      return false
    taken.push(rect)
    return true
  }
  const seen = fixed.filter((label) => zoom >= label.from && zoom < label.to)
  // No label of a block starts before 15, so the blocks need not be searched below that.
  const close =
    zoom < 15
      ? []
      : blocks
          .filter((block) => meets(block.box, box))
          .flatMap((block) => labelsIn(block).filter((label) => zoom >= label.from))
  // Sorting keeps the order of equals, so at the same rank fixed labels come before those of
  // blocks.
  const ordered = [...seen, ...close].sort((a, b) => a.rank - b.rank)
  const pen = new Pen(canvas, colours, ratio)

  const write = (label: Label) => {
    const [sx, sy, near] = camera.project(label.x, label.y)
    if (near < 0.5 || sx < -margin || sy < -margin || sx > camera.width + margin || sy > camera.height + margin) return
    // Reckons each letter as wide as the type is high. Two letters at size 12 make 24; with a dot
    // the rectangle runs from 7 pixels left of the place to 34 right of it.
    const wide = (label.size + (label.wide ?? 0)) * label.text.length
    if (label.dot) {
      if (!free([sx - 7, sy - 9, sx + 10 + wide, sy + 9])) return
      pen.dot(sx, sy, label.dot)
      pen.write(label.text, sx + 9 + wide / 2, sy, label)
    } else if (free([sx - wide / 2 - 4, sy - label.size * 0.8, sx + wide / 2 + 4, sy + label.size * 0.8]))
      pen.write(label.text, sx, sy, label)
  }
  for (const label of ordered) if (label.rank <= 3) write(label)
  // In between, so that streets give way to the well-known places but not to homes and shops.
  writeStreets(camera, pen, free, box)
  for (const label of ordered) if (label.rank > 3) write(label)
}

function writeStreets(camera: Camera, pen: Pen, free: (rect: Rect) => boolean, box: ReturnType<Camera['box']>) {
  const { zoom } = camera.view
  if (zoom < 12.6) return
  // Further out, only every fourth or every second stretch of a street bears its name.
  const skip = zoom < 13.6 ? 4 : zoom < 14.6 ? 2 : 1
  for (const [index, way] of mainWays.entries()) {
    if (!meets(way.box, box)) continue
    // `corner` counts in a flat list of x and y, two numbers to a point. The start differs from
    // street to street, so that names do not line up: with a `skip` of 4, streets 0 to 3 begin at
    // 3, 5, 7 and 9 times `pieces`.
    for (
      let corner = (1 + (index % skip)) * pieces * 2 + pieces;
      corner + 2 * pieces < way.line.length;
      corner += 2 * pieces * skip
    )
      alongStreet(camera, pen, free, way.name, way.line, corner, 12, 'text')
  }
  if (zoom < 15.2) return
  for (const block of blocks) {
    if (!meets(block.box, box)) continue
    // The name goes on the middle stretch, at an even index where an x stands: a line of 20
    // numbers gives 8, the fifth of its ten points.
    for (const { name, line, grade } of block.ways)
      if (name && (grade === 'side' || zoom > 16))
        alongStreet(camera, pen, free, name, line, Math.floor(line.length / 4) * 2 - 2, 11, 'faint')
  }
}

/** A street's name lies on the street, letter by letter, and its letters stay upright. */
function alongStreet(
  camera: Camera,
  pen: Pen,
  free: (rect: Rect) => boolean,
  name: string,
  line: ArrayLike<number>,
  corner: number,
  size: number,
  tone: Tone,
) {
  const [from, to] = [
    camera.project(line[corner]!, line[corner + 1]!),
    camera.project(line[corner + 2]!, line[corner + 3]!),
  ]
  if (Math.min(from[2], to[2]) < 0.55) return
  const [x, y] = [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2]
  if (x < -200 || y < -200 || x > camera.width + 200 || y > camera.height + 200) return
  let angle = Math.atan2(to[1] - from[1], to[0] - from[0])
  // A name that would read from right to left is turned by half a circle: 150 degrees become -30.
  if (Math.abs(angle) > Math.PI / 2) angle -= Math.sign(angle) * Math.PI
  const upright = Math.abs(angle) > 0.9
  // On streets steeper than about 52 degrees the letters run downwards one below the other: -80
  // degrees become 100, and each letter then leans by only 10.
  if (upright && angle < 0) angle += Math.PI
  const step = size + (size > 11 ? 5 : 2)
  const letters = [...name].map((letter, index) => {
    // Spreads the letters evenly around the middle: three letters of size 12 stand at -17, 0 and
    // 17.
    const along = (index - (name.length - 1) / 2) * step
    return { letter, x: x + Math.cos(angle) * along, y: y + Math.sin(angle) * along }
  })
  const [first, last] = [letters[0]!, letters.at(-1)!]
  const room = size * 0.7
  // One rectangle for the whole name, so it is written entirely or not at all.
  if (
    !free([
      Math.min(first.x, last.x) - room,
      Math.min(first.y, last.y) - room,
      Math.max(first.x, last.x) + room,
      Math.max(first.y, last.y) + room,
    ])
  )
    return
  for (const letter of letters)
    pen.write(letter.letter, letter.x, letter.y, { size, tone }, upright ? angle - Math.PI / 2 : angle)
}

/**
 * Shared by all pens, since `paintLabels` makes a new one for each painting.
 */
const written = new Map<string, HTMLCanvasElement>()

/** Every text is drawn once and then stamped, which keeps dragging smooth. */
class Pen {
  constructor(
    private canvas: CanvasRenderingContext2D,
    private colours: Palette,
    private ratio: number,
  ) {}

  write(
    text: string,
    x: number,
    y: number,
    { size, tone, wide = 0 }: Pick<Label, 'size' | 'tone' | 'wide'>,
    angle = 0,
  ) {
    // Has to name all that changes the look of a stamp; anything new that `draw` depends on
    // belongs here too, or old pictures would be reused.
    const key = [text, size, wide, this.colours[tone], this.colours.halo, this.ratio].join()
    const stamp = written.get(key) ?? this.draw(text, size, wide, this.colours[tone])
    if (!written.has(key)) written.set(key, stamp)
    const [width, height] = [stamp.width / this.ratio, stamp.height / this.ratio]
    // Level text is set on whole device pixels, which keeps it sharp: at a ratio of 2, 10.3
    // becomes 10.5.
    if (Math.abs(angle) < 0.01)
      return void this.canvas.drawImage(
        stamp,
        Math.round((x - width / 2) * this.ratio) / this.ratio,
        Math.round((y - height / 2) * this.ratio) / this.ratio,
        width,
        height,
      )
    this.canvas.save()
    this.canvas.translate(x, y)
    this.canvas.rotate(angle)
    this.canvas.drawImage(stamp, -width / 2, -height / 2, width, height)
    this.canvas.restore()
  }

  dot(x: number, y: number, colour: string) {
    this.canvas.beginPath()
    // 7 radians are a little more than a full turn, so the circle closes.
    this.canvas.arc(x, y, 4.2, 0, 7)
    this.canvas.fillStyle = colour
    this.canvas.strokeStyle = this.colours.halo
    this.canvas.lineWidth = 1.8
    // The outline comes first; the filling then covers its inner half and leaves a thin halo.
    this.canvas.stroke()
    this.canvas.fill()
  }

  private draw(text: string, size: number, wide: number, colour: string) {
    const stamp = document.createElement('canvas')
    stamp.width = Math.ceil((text.length * (size + wide) + 8) * this.ratio)
    stamp.height = Math.ceil((size + 8) * this.ratio)
    // Sized before this, because setting a canvas's width or height resets its pen.
    const ink = stamp.getContext('2d')!
    ink.scale(this.ratio, this.ratio)
    ink.font = `500 ${size}px "PingFang SC","Microsoft YaHei","Noto Sans SC","Noto Sans CJK SC",sans-serif`
    ink.textAlign = 'center'
    ink.textBaseline = 'middle'
    ink.lineJoin = 'round'
    ink.lineWidth = 3
    ink.strokeStyle = this.colours.halo
    ink.fillStyle = colour
    // A canvas sets the text in one go, so spaced letters are drawn singly: at size 14 with 4
    // between, their middles lie at 13, 31 and so on.
    const letters = wide ? [...text] : [text]
    // All outlines before all fillings, or the halo of one letter would cover part of its
    // neighbour.
    for (const act of ['strokeText', 'fillText'] as const)
      letters.forEach((letter, index) =>
        ink[act](letter, 4 + (wide ? (index + 0.5) * (size + wide) : (text.length * size) / 2), size / 2 + 4.5),
      )
    return stamp
  }
}
