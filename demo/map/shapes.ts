/*
 * Holds lines and areas as lists of positions and paints them on a canvas. Each kind reads its own
 * options into such lists; the shared base turns them into world coordinates once, and the camera
 * traces these into a path for both drawing and hit tests. New options are read into points first
 * and only then passed to the overlay, so a redraw finds the new points. Circles and rectangles
 * are polygons whose ring is worked out from other options than a path.
 */
import type { Camera, Outline } from './camera'
import { Bounds, isPointInRing, lengthOf, LngLat, ringArea, xOf, yOf, type PointLike } from './geo'
import { Overlay, type OverlayOptions } from './overlay'

export interface ShapeOptions extends OverlayOptions {
  strokeColor?: string
  strokeWeight?: number
  strokeOpacity?: number
  strokeStyle?: 'solid' | 'dashed'
  strokeDasharray?: number[]
  fillColor?: string
  fillOpacity?: number
}
export interface LineOptions extends ShapeOptions {
  isOutline?: boolean
  outlineColor?: string
  borderWeight?: number
  showDir?: boolean
  dirColor?: string
  lineJoin?: CanvasLineJoin
  lineCap?: CanvasLineCap
}

/**
 * Positions become one flat run of numbers: x, y, x, y.
 */
const inWorld = (points: LngLat[]): Outline => Float64Array.from(points.flatMap(({ lng, lat }) => [xOf(lng), yOf(lat)]))
/**
 * Never shown; it only lends its path tests and line width to hit.
 */
const probe = document.createElement('canvas').getContext('2d')!

/** What is drawn into the map: lines and areas. */
export abstract class Shape<Options extends ShapeOptions = ShapeOptions> extends Overlay<Options> {
  protected abstract readonly filled: boolean
  /** The lines or rings that make up the shape. */
  protected abstract lines(): LngLat[][]
  /** Takes every point along when the shape is dragged. */
  abstract shift(lng: number, lat: number): void
  /**
   * World coordinates don't depend on the view, so moving the map reuses them. Undefined means
   * they have to be worked out again.
   */
  private drawn?: Outline[]

  protected override change(options: Partial<Options>) {
    // Dropped before the overlay reacts, so that a redraw it sets off can't use the old points.
    this.drawn = undefined
    super.change(options)
  }
  place() {}
  protected path(camera: Camera) {
    const path = new Path2D()
    for (const outline of (this.drawn ??= this.lines().map(inWorld))) {
      camera.trace(path, outline, this.filled)
      if (this.filled) path.closePath()
    }
    return path
  }

  draw(canvas: CanvasRenderingContext2D, camera: Camera) {
    const {
      strokeWeight = 2,
      strokeColor = '#3a7be0',
      strokeOpacity = 0.9,
      strokeStyle,
      strokeDasharray = [10, 6],
      fillColor = '#3a7be0',
      fillOpacity = 0.35,
    } = this.options
    const path = this.path(camera)
    // By the even-odd rule a ring inside another one is a hole, as it is in hit and in contains.
    if (this.filled) {
      canvas.globalAlpha = fillOpacity
      canvas.fillStyle = fillColor
      canvas.fill(path, 'evenodd')
    }
    canvas.lineJoin = 'round'
    canvas.lineCap = 'butt'
    // Comes after the fill and before the main stroke, so an outline shows only at the edges. It
    // also comes after the default join and cap, which a line replaces here.
    this.under(canvas, path)
    // A canvas ignores a line width of 0 and would stroke with the width set before.
    if (!strokeWeight) return
    canvas.globalAlpha = strokeOpacity
    canvas.strokeStyle = strokeColor
    canvas.lineWidth = strokeWeight
    canvas.setLineDash(strokeStyle === 'dashed' ? strokeDasharray : [])
    canvas.stroke(path)
    // The dash would otherwise carry over to the arrows and to whatever is drawn next on this
    // canvas.
    canvas.setLineDash([])
  }
  protected under(_canvas: CanvasRenderingContext2D, _path: Path2D) {}

  /** Whether a place on the screen lies on the shape, or close enough for a hand. */
  hit(camera: Camera, x: number, y: number) {
    const path = this.path(camera)
    // Widens the line by 4 on each side: a stroke of 2 is tested as 10.
    probe.lineWidth = (this.options.strokeWeight ?? 2) + 8
    return (this.filled && probe.isPointInPath(path, x, y, 'evenodd')) || probe.isPointInStroke(path, x, y)
  }
  getBounds() {
    return Bounds.around(this.lines().flat())
  }
}

type Path = PointLike[] | PointLike[][] | PointLike[][][]
/**
 * Tells a pair of numbers from a list of points, which decides how deep a path is nested. [[1, 2],
 * [3, 4]] is one line, because its first entry is a point; one more pair of brackets makes it a
 * list of lines, which is taken apart until points come up.
 */
const isPoint = (value: unknown): value is PointLike =>
  value instanceof LngLat ||
  (Array.isArray(value) ? typeof value[0] === 'number' : !!value && typeof value === 'object' && 'lng' in value)
/** A path may hold points, lines of points, or lists of such lines. */
const linesOf = (path: Path = []): LngLat[][] =>
  !path.length
    ? []
    : isPoint(path[0])
      ? [(path as PointLike[]).map(LngLat.from)]
      : (path as PointLike[][]).flatMap((part) => linesOf(part))

export interface PolylineOptions extends LineOptions {
  path?: PointLike[] | PointLike[][]
}
export class Polyline<Options extends LineOptions = PolylineOptions> extends Shape<Options> {
  className = 'Overlay.Polyline'
  protected readonly filled = false
  private parts: LngLat[][]
  constructor(options: Options = {} as Options) {
    // The map is held back until the points are read, because the base constructor runs before
    // parts exists and a shape on the map may be drawn.
    super({ ...options, map: undefined })
    this.parts = this.read(options)
    this.setMap(options.map)
  }
  protected read(options: Partial<Options>): LngLat[][] {
    return linesOf((options as PolylineOptions).path)
  }
  protected lines() {
    return this.parts
  }

  override setOptions(options: Partial<Options>) {
    // Only a given path replaces the points, so a change of colour keeps them. A path given as
    // undefined empties the line.
    if ('path' in options) this.parts = this.read(options)
    super.setOptions(options)
  }
  getPath(): LngLat[] | LngLat[][] {
    // A single line comes back as a plain list of points, several as a list of lines, and none as
    // an empty list.
    return this.parts.length > 1 ? this.parts : (this.parts[0] ?? [])
  }
  setPath(path: PointLike[] | PointLike[][]) {
    this.setOptions({ path } as unknown as Partial<Options>)
  }
  getLength() {
    return this.parts.reduce((sum, part) => sum + lengthOf(part), 0)
  }
  shift(lng: number, lat: number) {
    this.setPath(this.parts.map((part) => part.map((point) => new LngLat(point.lng + lng, point.lat + lat))))
  }

  protected override under(canvas: CanvasRenderingContext2D, path: Path2D) {
    const {
      isOutline,
      outlineColor = '#ffffff',
      borderWeight = 1,
      strokeWeight = 2,
      lineJoin = 'round',
      lineCap = 'round',
      strokeOpacity = 0.9,
      strokeStyle,
    } = this.options
    canvas.lineJoin = lineJoin
    // Round caps would reach into the gaps of a dashed line.
    canvas.lineCap = strokeStyle === 'dashed' ? 'butt' : lineCap
    if (!isOutline) return
    canvas.globalAlpha = strokeOpacity
    canvas.strokeStyle = outlineColor
    // The border shows on both sides: 6 wide with a border of 1 is stroked at 8, then covered by
    // 6.
    canvas.lineWidth = strokeWeight + borderWeight * 2
    canvas.stroke(path)
  }
  override draw(canvas: CanvasRenderingContext2D, camera: Camera) {
    super.draw(canvas, camera)
    if (this.options.showDir) for (const part of this.parts) this.drawArrows(canvas, camera, part)
  }
  private drawArrows(canvas: CanvasRenderingContext2D, camera: Camera, line: LngLat[]) {
    const { strokeWeight = 2, strokeColor = '#3a7be0', dirColor } = this.options
    // From a width of 5 the arrows fit inside the line and are white unless dirColor is given. At
    // 10 they get size 3.2 and width 2; thinner lines use a fixed size in their own colour.
    const broad = strokeWeight >= 5
    const size = broad ? strokeWeight * 0.32 : 4
    canvas.strokeStyle = dirColor ?? (broad ? '#ffffff' : strokeColor)
    canvas.lineWidth = broad ? Math.max(1.4, strokeWeight * 0.2) : 1.4
    canvas.beginPath()
    let since = 0
    let last: [number, number, number] | undefined
    for (const { lng, lat } of line) {
      const next = camera.project(xOf(lng), yOf(lat))
      if (last) {
        const length = Math.hypot(next[0] - last[0], next[1] - last[1])
        const [dx, dy] = [(next[0] - last[0]) / length, (next[1] - last[1]) / length]
        // Puts the first arrow 60 along the line and then one every 70, with the remainder carried
        // over corners. A stretch of 200 gets arrows at 60 and 130 and leaves 60. A repeated point
        // gives a length of 0 and a direction of NaN, but since is then at most 60, so no arrow
        // uses it.
        for (since += length; since > 60; since -= 70) {
          const [x, y] = [next[0] - dx * (since - 60), next[1] - dy * (since - 60)]
          canvas.moveTo(x - dx * size - dy * size, y - dy * size + dx * size)
          canvas.lineTo(x + dx * size * 0.4, y + dy * size * 0.4)
          canvas.lineTo(x - dx * size + dy * size, y - dy * size - dx * size)
        }
      }
      last = next
    }
    canvas.stroke()
  }
}

/** Start, then for each stop its control points and itself, as pairs or as one flat list of numbers. */
export interface BezierCurveOptions extends LineOptions {
  path?: (number[] | number[][])[]
}
export class BezierCurve extends Polyline<BezierCurveOptions> {
  override className = 'Overlay.BezierCurve'
  protected override read({ path = [] }: Partial<BezierCurveOptions>) {
    const stops = path.map((stop) => {
      // Flattening lets [[1, 2], [3, 0]] and [1, 2, 3, 0] both become two pairs.
      const flat = stop.flat()
      return Array.from({ length: flat.length / 2 }, (_, index) => [flat[index * 2]!, flat[index * 2 + 1]!])
    })
    const curve: LngLat[] = stops.length ? [LngLat.from(stops[0]![0]!)] : []
    for (const stop of stops.slice(1)) {
      // Each arc starts where the last one ended, so that point isn't added twice. From [0, 0]
      // with control point [1, 2] to [3, 0], step 16 of 32 gives [1.25, 1].
      const corners = [curve.at(-1)!.toArray() as number[], ...stop]
      for (let step = 1; step <= 32; step++) curve.push(LngLat.from(pointOnCurve(corners, step / 32)))
    }
    return [curve]
  }
  override getPath() {
    // Gives back the stops and control points as set, not the points worked out along the curve.
    return this.options.path as unknown as LngLat[]
  }
}
/**
 * Moves each pair of neighbouring corners together by the share, which leaves one corner fewer,
 * and repeats until a single point remains.
 */
const pointOnCurve = (corners: number[][], share: number): number[] =>
  corners.length === 1
    ? corners[0]!
    : pointOnCurve(
        corners.slice(1).map((to, index) => to.map((end, axis) => corners[index]![axis]! * (1 - share) + end * share)),
        share,
      )

export interface PolygonOptions extends ShapeOptions {
  path?: Path
}
export class Polygon<Options extends ShapeOptions = PolygonOptions> extends Shape<Options> {
  className = 'Overlay.Polygon'
  protected readonly filled = true
  private rings: LngLat[][]
  constructor(options: Options = {} as Options) {
    super({ ...options, map: undefined })
    this.rings = this.read(this.options)
    this.setMap(options.map)
  }
  protected read(options: Partial<Options>): LngLat[][] {
    return linesOf((options as PolygonOptions).path)
  }
  protected lines() {
    return this.rings
  }

  override setOptions(options: Partial<Options>) {
    // Reads from old and new options together, since a circle given only a new radius still needs
    // its center.
    this.rings = this.read({ ...this.options, ...options })
    super.setOptions(options)
  }
  getPath(): LngLat[] | LngLat[][] {
    return this.rings.length > 1 ? this.rings : (this.rings[0] ?? [])
  }
  setPath(path: Path) {
    this.setOptions({ path } as unknown as Partial<Options>)
  }
  getArea() {
    // The first ring counts in full and later ones are taken off as holes.
    return this.rings.reduce((sum, ring, index) => sum + (index ? -1 : 1) * ringArea(ring), 0)
  }
  contains(point: PointLike) {
    // Inside the outer ring alone is 1 and so contained; inside a hole as well is 2 and not.
    return this.rings.filter((ring) => isPointInRing(point, ring)).length % 2 === 1
  }
  shift(lng: number, lat: number) {
    this.setPath(this.rings.map((ring) => ring.map((point) => new LngLat(point.lng + lng, point.lat + lat))))
  }
}

export interface CircleOptions extends ShapeOptions {
  center?: PointLike
  radius?: number
}
/** A circle of so many metres on the ground. */
export class Circle extends Polygon<CircleOptions> {
  override className = 'Overlay.Circle'
  protected override read({ center, radius = 10 }: CircleOptions) {
    const middle = center && LngLat.from(center)
    // The ring has 72 corners, 5 degrees apart, and index 18 is a quarter turn. Without a center
    // there is no ring.
    return middle
      ? [
          Array.from({ length: 72 }, (_, index) =>
            middle.offset(radius * Math.sin((index / 72) * 2 * Math.PI), radius * Math.cos((index / 72) * 2 * Math.PI)),
          ),
        ]
      : []
  }
  getCenter() {
    return LngLat.from(this.options.center!)
  }
  setCenter(center: PointLike) {
    this.setOptions({ center })
  }
  getRadius() {
    return this.options.radius ?? 10
  }
  setRadius(radius: number) {
    this.setOptions({ radius })
  }
  override shift(lng: number, lat: number) {
    const center = this.getCenter()
    // Moves the center and has the ring worked out anew. Setting a path, as a polygon does, would
    // change nothing, because a circle's points aren't read from it.
    this.setCenter([center.lng + lng, center.lat + lat])
  }
}

export interface RectangleOptions extends ShapeOptions {
  bounds?: Bounds
}
export class Rectangle extends Polygon<RectangleOptions> {
  override className = 'Overlay.Rectangle'
  protected override read({ bounds }: RectangleOptions) {
    // The corners go round in order, so the ring doesn't cross itself.
    return bounds ? [[bounds.getSouthWest(), bounds.getSouthEast(), bounds.getNorthEast(), bounds.getNorthWest()]] : []
  }
  override getBounds() {
    return this.options.bounds
  }
  setBounds(bounds: Bounds) {
    this.setOptions({ bounds })
  }
  override shift(lng: number, lat: number) {
    // Shifts the bounds for the same reason as a circle its center, and needs them to be set.
    const { southWest, northEast } = this.options.bounds!
    this.setBounds(new Bounds([southWest.lng + lng, southWest.lat + lat], [northEast.lng + lng, northEast.lat + lat]))
  }
}
