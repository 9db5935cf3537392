/** The whole world as a square from 0 to 1, x to the east and y to the south. */
export const xOf = (lng: number) => lng / 360 + 0.5
/**
 * Web Mercator: the equator lies at 0.5 and the poles run off to infinity, so the square ends near
 * 85.05 degrees. For 45 degrees, asinh(tan) is 0.8814, and 0.5 - 0.8814 / 6.2832 gives 0.3597.
 */
export const yOf = (lat: number) => 0.5 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / (2 * Math.PI)
export const lngOf = (x: number) => (x - 0.5) * 360
/**
 * Undoes the steps of `yOf` in reverse order; the two must change together.
 */
export const latOf = (y: number) => (Math.atan(Math.sinh((0.5 - y) * 2 * Math.PI)) * 180) / Math.PI
/** Pixels around the world at a zoom level. */
export const worldSize = (zoom: number) => 256 * 2 ** zoom

const earth = 6378137
const radians = Math.PI / 180
/**
 * Six decimals of a degree are about 0.11 metres on the ground; `toFixed` gives text, hence the
 * conversion back.
 */
const six = (degrees: number) => Number(degrees.toFixed(6))

export type Pair = [number, number]
export type PointLike = LngLat | Pair | number[] | { lng: number; lat: number }

export class LngLat {
  className = 'AMap.LngLat'
  lng: number
  lat: number
  constructor(lng: number | string, lat: number | string) {
    this.lng = Number(lng)
    this.lat = Number(lat)
    // Numeric text is accepted above; what does not convert stops here instead of spreading NaN
    // through later sums.
    if (Number.isNaN(this.lng) || Number.isNaN(this.lat)) throw new Error(`Invalid Object: LngLat(${lng}, ${lat})`)
  }
  static from(point: PointLike): LngLat {
    // An existing point is returned itself, not copied, so a later `setLng` or `setLat` shows
    // wherever it is held, such as in the corners of a `Bounds`.
    if (point instanceof LngLat) return point
    return Array.isArray(point) ? new LngLat(point[0]!, point[1]!) : new LngLat(point.lng, point.lat)
  }
  getLng() {
    return this.lng
  }
  getLat() {
    return this.lat
  }
  setLng(lng: number) {
    this.lng = lng
    return this
  }
  setLat(lat: number) {
    this.lat = lat
    return this
  }
  equals(other: PointLike) {
    const { lng, lat } = LngLat.from(other)
    // Both differences must stay under a millionth of a degree, which absorbs floating point
    // noise.
    return Math.abs(lng - this.lng) < 1e-6 && Math.abs(lat - this.lat) < 1e-6
  }
  add(other: LngLat) {
    return new LngLat(this.lng + other.lng, this.lat + other.lat)
  }
  subtract(other: LngLat) {
    return new LngLat(this.lng - other.lng, this.lat - other.lat)
  }
  /** Metres to the east and to the north of here. */
  offset(east: number, north: number) {
    // A degree of longitude shrinks with the cosine of the latitude. At 60 degrees it is about
    // 55,660 metres, so 1000 metres east add 0.017966 degrees. The cosine is taken at the starting
    // point, which suits short distances.
    return new LngLat(
      six(this.lng + east / (earth * radians * Math.cos(this.lat * radians))),
      six(this.lat + north / (earth * radians)),
    )
  }
  /** Metres to a point, or to the nearest point of a line. */
  distance(other: PointLike | PointLike[]) {
    // A pair starts with a number and counts as one point; another array is taken as a line and
    // needs at least one point.
    return Array.isArray(other) && typeof other[0] !== 'number'
      ? distanceToLine(this, other as PointLike[])
      : distance(this, other as PointLike)
  }
  distanceTo(other: PointLike) {
    return distance(this, other)
  }
  toArray(): Pair {
    return [this.lng, this.lat]
  }
  toJSON(): Pair {
    return [this.lng, this.lat]
  }
  toString() {
    return `${this.lng},${this.lat}`
  }
}
export const pointAtWorld = (x: number, y: number) => new LngLat(six(lngOf(x)), six(latOf(y)))

export class Pixel {
  className = 'AMap.Pixel'
  constructor(
    public x: number,
    public y: number,
    round = false,
  ) {
    if (round) {
      this.x = Math.round(x)
      this.y = Math.round(y)
    }
  }
  static from(pixel: Pixel | number[]): Pixel {
    return Array.isArray(pixel) ? new Pixel(pixel[0]!, pixel[1]!) : pixel
  }
  getX() {
    return this.x
  }
  getY() {
    return this.y
  }
  round() {
    return new Pixel(this.x, this.y, true)
  }
  add(other: Pixel) {
    return new Pixel(this.x + other.x, this.y + other.y)
  }
  subtract(other: Pixel) {
    return new Pixel(this.x - other.x, this.y - other.y)
  }
  multiplyBy(factor: number) {
    return new Pixel(this.x * factor, this.y * factor)
  }
  equals(other: Pixel) {
    return this.x === other.x && this.y === other.y
  }
  toArray(): Pair {
    return [this.x, this.y]
  }
  toJSON(): Pair {
    return [this.x, this.y]
  }
  toString() {
    return `${this.x},${this.y}`
  }
}

export class Size {
  className = 'AMap.Size'
  constructor(
    public width: number,
    public height: number,
  ) {}
  static from(size: Size | number[]): Size {
    return Array.isArray(size) ? new Size(size[0]!, size[1]!) : size
  }
  getWidth() {
    return this.width
  }
  getHeight() {
    return this.height
  }
  toArray(): Pair {
    return [this.width, this.height]
  }
  toString() {
    return `${this.width},${this.height}`
  }
}

export class Bounds {
  className = 'AMap.Bounds'
  southWest: LngLat
  northEast: LngLat
  constructor(...given: [PointLike, PointLike] | [number, number, number, number] | [number[]]) {
    // Three forms are brought to two corners: two points, four numbers, or one array of four
    // numbers. The numbers run west, south, east, north. The corners are not sorted, so a swapped
    // pair would make `contains` fail for points between them.
    const corners = (
      given.length === 2
        ? given
        : typeof given[0] === 'number'
          ? [given.slice(0, 2), given.slice(2)]
          : [(given[0] as number[]).slice(0, 2), (given[0] as number[]).slice(2)]
    ) as [PointLike, PointLike]
    this.southWest = LngLat.from(corners[0])
    this.northEast = LngLat.from(corners[1])
  }
  /** The smallest bounds around some points. */
  static around(points: PointLike[]): Bounds | undefined {
    if (!points.length) return undefined
    const all = points.map(LngLat.from)
    const [lngs, lats] = [all.map(({ lng }) => lng), all.map(({ lat }) => lat)]
    return new Bounds([least(lngs), least(lats)], [most(lngs), most(lats)])
  }
  getSouthWest() {
    return this.southWest
  }
  getNorthEast() {
    return this.northEast
  }
  getNorthWest() {
    return new LngLat(this.southWest.lng, this.northEast.lat)
  }
  getSouthEast() {
    return new LngLat(this.northEast.lng, this.southWest.lat)
  }
  getCenter() {
    return new LngLat((this.southWest.lng + this.northEast.lng) / 2, (this.southWest.lat + this.northEast.lat) / 2)
  }
  contains(point: PointLike) {
    // Points on the edge count as inside.
    const { lng, lat } = LngLat.from(point)
    return (
      lng >= this.southWest.lng && lng <= this.northEast.lng && lat >= this.southWest.lat && lat <= this.northEast.lat
    )
  }
  toString() {
    return `${this.southWest};${this.northEast}`
  }
}
/**
 * Reducing pair by pair avoids spreading a long list into the arguments of `Math.min`, which can
 * exceed the engine's limit. Without a starting value an empty list would throw, so `around`
 * returns before it gets here.
 */
const least = (numbers: number[]) => numbers.reduce((a, b) => Math.min(a, b))
const most = (numbers: number[]) => numbers.reduce((a, b) => Math.max(a, b))

/** Metres between two points. */
export function distance(from: PointLike, to: PointLike) {
  const [a, b] = [LngLat.from(from), LngLat.from(to)]
  // The haversine formula: sines of half the differences stay accurate for points close together.
  // The `Math.min(1, ...)` below keeps rounding from pushing the root above 1 for opposite points,
  // where `asin` would give NaN.
  const [north, east] = [Math.sin(((b.lat - a.lat) * radians) / 2), Math.sin(((b.lng - a.lng) * radians) / 2)]
  return (
    2 *
    earth *
    Math.asin(
      Math.min(1, Math.sqrt(north * north + Math.cos(a.lat * radians) * Math.cos(b.lat * radians) * east * east)),
    )
  )
}

/** Square metres inside a ring on the globe. */
export function ringArea(ring: PointLike[]) {
  const points = ring.map(LngLat.from)
  // Each edge adds a signed strip, so the total's sign depends on the ring's direction and is
  // dropped at the end. The modulo joins the last corner to the first; a ring that already repeats
  // its first corner gains an edge of zero width, which adds nothing.
  const sum = points.reduce((total, a, index) => {
    const b = points[(index + 1) % points.length]!
    return total + (b.lng - a.lng) * radians * (2 + Math.sin(a.lat * radians) + Math.sin(b.lat * radians))
  }, 0)
  return Math.abs((sum * earth * earth) / 2)
}

export function isPointInRing(point: PointLike, ring: PointLike[]) {
  const { lng, lat } = LngLat.from(point)
  const points = ring.map(LngLat.from)
  // Counts the edges crossed on the way east; an odd count means inside. In a square from 0 to 2,
  // the point (1, 1) has edges at 0 and 2 on its latitude, and just the one at 2 lies east, so it
  // is inside. The strict comparison on both ends counts a shared corner once and skips level
  // edges, which would divide by zero.
  return points.reduce((inside, a, index) => {
    const b = points[(index + 1) % points.length]!
    return a.lat > lat !== b.lat > lat && lng < ((b.lng - a.lng) * (lat - a.lat)) / (b.lat - a.lat) + a.lng
      ? !inside
      : inside
  }, false)
}

export function closestOnSegment(point: PointLike, from: PointLike, to: PointLike): LngLat {
  const [p, a, b] = [LngLat.from(point), LngLat.from(from), LngLat.from(to)]
  // Shortens degrees of longitude to the scale of latitude here, so that the projection works on
  // nearly true proportions.
  const narrow = Math.cos(p.lat * radians)
  const [east, north] = [(b.lng - a.lng) * narrow, b.lat - a.lat]
  const length = east * east + north * north
  // The share of the way from `a` to `b`, held between 0 and 1 so the result stays on the segment.
  // When both ends coincide the length is 0, and the share becomes 0 instead of NaN.
  const share = length
    ? Math.min(1, Math.max(0, ((p.lng - a.lng) * narrow * east + (p.lat - a.lat) * north) / length))
    : 0
  return new LngLat(a.lng + (b.lng - a.lng) * share, a.lat + (b.lat - a.lat) * share)
}
const segments = (line: PointLike[]) => line.slice(1).map((to, index) => [line[index]!, to] as const)
/**
 * Starts from the first corner, so a line of one point, which has no segments, still has an
 * answer. An empty line throws.
 */
export const closestOnLine = (point: PointLike, line: PointLike[]) =>
  segments(line)
    .map(([from, to]) => closestOnSegment(point, from, to))
    .reduce((best, next) => (distance(point, next) < distance(point, best) ? next : best), LngLat.from(line[0]!))
export const distanceToSegment = (point: PointLike, from: PointLike, to: PointLike) =>
  distance(point, closestOnSegment(point, from, to))
export const distanceToLine = (point: PointLike, line: PointLike[]) => distance(point, closestOnLine(point, line))
export const lengthOf = (line: PointLike[]) => segments(line).reduce((sum, [from, to]) => sum + distance(from, to), 0)

function doSegmentsCross(a: PointLike, b: PointLike, c: PointLike, d: PointLike) {
  // The sign tells on which side of the line from `p` to `q` the point `r` lies; 0 means on it.
  const turn = (p: LngLat, q: LngLat, r: LngLat) =>
    Math.sign((q.lng - p.lng) * (r.lat - p.lat) - (q.lat - p.lat) * (r.lng - p.lng))
  const [p, q, r, s] = [a, b, c, d].map(LngLat.from) as [LngLat, LngLat, LngLat, LngLat]
  // Each segment must part the ends of the other. An end that just touches gives 0 against 1 or -1
  // and counts as crossing; segments along one common line give 0 throughout and do not.
  return turn(p, q, r) !== turn(p, q, s) && turn(r, s, p) !== turn(r, s, q)
}
const closed = (ring: PointLike[]) => [...ring, ring[0]!]
const doLinesCross = (one: PointLike[], other: PointLike[]) =>
  segments(one).some(([a, b]) => segments(other).some(([c, d]) => doSegmentsCross(a, b, c, d)))

export const GeometryUtil = {
  distance,
  ringArea,
  isPointInRing,
  closestOnSegment,
  closestOnLine,
  distanceToSegment,
  distanceToLine,
  distanceOfLine: lengthOf,
  // A positive sum means clockwise with north up: (0,0), (0,1), (1,1), (1,0) adds 0 + 2 + 0 + 0. A
  // ring without area gives false.
  isClockwise: (ring: PointLike[]) => {
    const points = ring.map(LngLat.from)
    return (
      points.reduce((sum, a, index) => {
        const b = points[(index + 1) % points.length]!
        return sum + (b.lng - a.lng) * (b.lat + a.lat)
      }, 0) > 0
    )
  },
  // Tolerances here and below are metres, since they are compared with `distance`.
  isPointOnSegment: (point: PointLike, from: PointLike, to: PointLike, tolerance = 1) =>
    distanceToSegment(point, from, to) <= tolerance,
  isPointOnLine: (point: PointLike, line: PointLike[], tolerance = 1) => distanceToLine(point, line) <= tolerance,
  isPointOnRing: (point: PointLike, ring: PointLike[], tolerance = 1) =>
    distanceToLine(point, closed(ring)) <= tolerance,
  // Corners alone are not enough: an edge between two inner corners can still leave an outer ring
  // that bends inwards.
  isRingInRing: (inner: PointLike[], outer: PointLike[]) =>
    inner.every((point) => isPointInRing(point, outer)) && !doLinesCross(closed(inner), closed(outer)),
  doesSegmentsIntersect: doSegmentsCross,
  doesLineLineIntersect: doLinesCross,
  doesLineRingIntersect: (line: PointLike[], ring: PointLike[]) => doLinesCross(line, closed(ring)),
  // When no edges cross, one ring may still lie wholly within the other; testing one corner of
  // each then settles it.
  doesRingRingIntersect: (one: PointLike[], other: PointLike[]) =>
    doLinesCross(closed(one), closed(other)) || isPointInRing(one[0]!, other) || isPointInRing(other[0]!, one),
}
