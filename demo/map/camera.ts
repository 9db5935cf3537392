import { worldSize } from './geo'

const openingAngle = 0.6435
/** Ground further towards the viewer than this many screen heights would fold over behind the eye. */
const behind = 1.35

export interface View {
  x: number
  y: number
  zoom: number
  rotation: number
  pitch: number
}
/** Corners one after another, x and y in turn, in parts of the world. */
export type Outline = ArrayLike<number>
export interface Box {
  west: number
  north: number
  east: number
  south: number
}

/** Where points of the ground appear on a screen that is turned and tilted over them. */
export class Camera {
  readonly size: number
  private readonly cos: number
  private readonly sin: number
  private readonly flat: number
  private readonly steep: number
  private readonly eye: number
  private readonly limit: number
  private readonly level: boolean

  constructor(
    readonly view: View,
    readonly width: number,
    readonly height: number,
  ) {
    this.size = worldSize(view.zoom)
    const turn = (view.rotation * Math.PI) / 180
    const tilt = (view.pitch * Math.PI) / 180
    this.cos = Math.cos(turn)
    this.sin = Math.sin(turn)
    this.flat = Math.cos(tilt)
    this.steep = Math.sin(tilt)
    this.eye = height / 2 / Math.tan(openingAngle / 2)
    this.limit = height * behind
    this.level = view.pitch === 0
  }

  /** The place of a ground point on the screen and how much nearer than the centre it is. */
  project(x: number, y: number, up = 0): [number, number, number] {
    const dx = (x - this.view.x) * this.size
    const dy = (y - this.view.y) * this.size
    const right = dx * this.cos - dy * this.sin
    const down = dx * this.sin + dy * this.cos
    if (this.level) return [this.width / 2 + right, this.height / 2 + down, 1]
    const near = this.eye / Math.max(this.eye - down * this.steep - up * this.flat, 1)
    return [this.width / 2 + right * near, this.height / 2 + (down * this.flat - up * this.steep) * near, near]
  }

  /** The ground point under a place of the screen. */
  unproject(sx: number, sy: number): [number, number] {
    const across = sx - this.width / 2
    const below = sy - this.height / 2
    const down = this.level ? below : (below * this.eye) / (this.eye * this.flat + below * this.steep)
    const right = this.level ? across : (across * (this.eye - down * this.steep)) / this.eye
    return [
      this.view.x + (right * this.cos + down * this.sin) / this.size,
      this.view.y + (down * this.cos - right * this.sin) / this.size,
    ]
  }

  /** The ground that the screen shows, with a margin in pixels. */
  box(margin = 0): Box {
    const corners = [
      [-margin, -margin],
      [this.width + margin, -margin],
      [this.width + margin, this.height + margin],
      [-margin, this.height + margin],
    ].map(([sx, sy]) => this.unproject(sx!, sy!))
    const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)]
    return { west: Math.min(...xs), east: Math.max(...xs), north: Math.min(...ys), south: Math.max(...ys) }
  }

  /** Adds an outline to the path that is being drawn. Thousands a picture: hence the plain arithmetic. */
  trace(path: CanvasPath, outline: Outline, close = true) {
    const corners = this.level ? outline : this.before(outline, close)
    if (!corners.length) return
    const { x, y } = this.view
    const [cos, sin, left, top] = [this.cos * this.size, this.sin * this.size, this.width / 2, this.height / 2]
    // Back to the first corner with a line: closePath measures the whole path each time.
    for (let i = 0; i < corners.length + (close ? 2 : 0); i += 2) {
      const dx = corners[i % corners.length]! - x
      const dy = corners[(i + 1) % corners.length]! - y
      const down = dx * sin + dy * cos
      const near = this.level ? 1 : this.eye / (this.eye - down * this.steep)
      const sx = left + (dx * cos - dy * sin) * near
      const sy = top + down * this.flat * near
      if (i) path.lineTo(sx, sy)
      else path.moveTo(sx, sy)
    }
  }

  private depth(x: number, y: number) {
    return ((x - this.view.x) * this.sin + (y - this.view.y) * this.cos) * this.size
  }

  /** Cuts off what lies behind the eye. */
  private before(outline: Outline, close: boolean): Outline {
    let whole = true
    for (let i = 0; i < outline.length && whole; i += 2) whole = this.depth(outline[i]!, outline[i + 1]!) <= this.limit
    if (whole) return outline
    const kept: number[] = []
    const count = outline.length / 2
    for (let i = close ? 0 : 1; i < count; i++) {
      const a = ((i + count - 1) % count) * 2
      const b = i * 2
      const [from, to] = [this.depth(outline[a]!, outline[a + 1]!), this.depth(outline[b]!, outline[b + 1]!)]
      if (!close && i === 1 && from <= this.limit) kept.push(outline[a]!, outline[a + 1]!)
      if (from <= this.limit !== to <= this.limit) {
        const share = (this.limit - from) / (to - from)
        kept.push(
          outline[a]! + (outline[b]! - outline[a]!) * share,
          outline[a + 1]! + (outline[b + 1]! - outline[a + 1]!) * share,
        )
      }
      if (to <= this.limit) kept.push(outline[b]!, outline[b + 1]!)
    }
    return kept
  }

  /** How a picture taken through another camera must be laid over the screen to fit this one, as a CSS transform. */
  over(other: Camera): string {
    if (
      this.view.x === other.view.x &&
      this.view.y === other.view.y &&
      this.size === other.size &&
      this.view.rotation === other.view.rotation &&
      this.view.pitch === other.view.pitch
    )
      return ''
    const [a, b, c, d, e, f, g, h, i] = times(this.matrix(other.view), inverse(other.matrix(other.view)))
    return `matrix3d(${[a, d, 0, g, b, e, 0, h, 0, 0, 1, 0, c, f, 0, i].map((part) => (part! / i!).toFixed(12)).join()})`
  }
  /** From the ground around a point to the screen, with the depth as third part. */
  private matrix({ x, y }: View): number[] {
    const [cos, sin] = [this.cos * this.size, this.sin * this.size]
    const [dx, dy] = [x - this.view.x, y - this.view.y]
    const screen = [
      this.eye,
      (-this.width / 2) * this.steep,
      (this.width / 2) * this.eye,
      0,
      this.flat * this.eye - (this.height / 2) * this.steep,
      (this.height / 2) * this.eye,
      0,
      -this.steep,
      this.eye,
    ]
    return times(screen, [
      cos / grain,
      -sin / grain,
      dx * cos - dy * sin,
      sin / grain,
      cos / grain,
      dx * sin + dy * cos,
      0,
      0,
      1,
    ])
  }
}
/** Ground is counted in small parts of the world here, to keep the numbers of one size. */
const grain = 1e5

function times(a: number[], b: number[]) {
  return a.map((_, index) =>
    [0, 1, 2].reduce((sum, k) => sum + a[Math.floor(index / 3) * 3 + k]! * b[k * 3 + (index % 3)]!, 0),
  )
}
function inverse(m: number[]) {
  const [a, b, c, d, e, f, g, h, i] = m as [number, number, number, number, number, number, number, number, number]
  const size = a * (e * i - f * h) - b * (d * i - f * g) + c * (d * h - e * g)
  return [
    e * i - f * h,
    c * h - b * i,
    b * f - c * e,
    f * g - d * i,
    a * i - c * g,
    c * d - a * f,
    d * h - e * g,
    b * g - a * h,
    a * e - b * d,
  ].map((part) => part / size)
}
