/*
 * Lets shapes be drawn and polygons be reshaped by taking over the map's single tool slot. A
 * Pencil gathers clicked corners and hands them to a callback; PolygonEditor makes a polygon of
 * them and puts Grips on its corners, while MouseTool keeps the shape and starts a new Pencil. As
 * the slot holds one tool, the old one must be stopped before the next is set. Drags listen on the
 * window until the button is let go. Catching and snapping are measured in screen pixels, and the
 * results are kept as LngLat.
 */
import type { Camera } from './camera'
import { Events } from './events'
import { Bounds, distance, lengthOf, LngLat, Pixel, ringArea, xOf, yOf } from './geo'
import type { StandInMap, Whereabouts } from './map'
import { Marker, Text, type MarkerOptions } from './marker'
import {
  Circle,
  Polygon,
  Polyline,
  Rectangle,
  type CircleOptions,
  type PolygonOptions,
  type PolylineOptions,
  type RectangleOptions,
} from './shapes'

/**
 * How near in pixels the pointer must be to catch a corner, or to count as being on it.
 */
const grip = 9
/**
 * How near in pixels another polygon must be for a corner to jump to it.
 */
const pull = 10
const apart = (a: Pixel, b: Pixel) => Math.hypot(a.x - b.x, a.y - b.y)
const screen = (camera: Camera, { lng, lat }: LngLat) => {
  const [x, y] = camera.project(xOf(lng), yOf(lat))
  return new Pixel(x, y)
}

/** Corners to hold on to. Between them lie fainter ones, from which new corners are pulled. */
class Grips extends Polyline {
  /**
   * The corners come from a function rather than a list, so the grips follow a path that changes
   * while they are shown.
   */
  constructor(
    private readonly corners: () => LngLat[],
    private readonly between: boolean,
  ) {
    // Has no path of its own. It is a Polyline so that it can be put on the map and drawn like
    // one.
    super({ zIndex: 1000 })
  }

  /** What there is room for: a border with thousands of corners shows only those that can be told apart. */
  all(camera: Camera) {
    const corners = this.corners()
    const places = corners.map((corner) => screen(camera, corner))
    const seen: { index: number; middle: boolean; at: Pixel }[] = []
    let last: Pixel | undefined
    for (const [index, at] of places.entries()) {
      // Measured from the last corner kept, not the last one looked at, so a dense border still
      // shows a grip about every 12 pixels.
      if (last && apart(at, last) < grip + 3) continue
      seen.push({ index, middle: false, at })
      last = at
    }
    if (!this.between) return seen
    return seen.flatMap((one, order) => {
      // A middle is offered only where the next shown corner is also the next one of the ring,
      // told by the very same Pixel object. Otherwise it would lie across corners left out above.
      // It needs more than 34 pixels of room and carries the index of the corner before it, which
      // hold counts on.
      const next = places[(one.index + 1) % places.length]!
      const isNeighbour = seen[(order + 1) % seen.length]!.at === next
      return isNeighbour && apart(one.at, next) > 34
        ? [one, { index: one.index, middle: true, at: new Pixel((one.at.x + next.x) / 2, (one.at.y + next.y) / 2) }]
        : [one]
    })
  }
  /**
   * Where two grips overlap, the first in the order of all is taken, so a corner comes before the
   * middle that follows it.
   */
  at(camera: Camera, pixel: Pixel) {
    return this.all(camera).find(({ at }) => apart(at, pixel) <= grip)
  }
  /**
   * Grips are caught through at by the tool, not by the ordinary search for an overlay under the
   * pointer.
   */
  override hit() {
    return false
  }
  override getBounds() {
    return undefined
  }
  override draw(canvas: CanvasRenderingContext2D, camera: Camera) {
    for (const { at, middle } of this.all(camera)) {
      canvas.beginPath()
      // 7 radians is a little more than a full turn, so the circle closes.
      canvas.arc(at.x, at.y, middle ? 4.5 : 6, 0, 7)
      canvas.globalAlpha = middle ? 0.55 : 1
      canvas.fillStyle = '#ffffff'
      canvas.strokeStyle = '#2f86eb'
      canvas.lineWidth = middle ? 1.5 : 2.5
      canvas.fill()
      canvas.stroke()
    }
  }
}

/** Collects corners, click by click. A double click, the right button or a click on the first corner ends it. */
class Pencil {
  readonly corners: LngLat[] = []
  readonly line: Polyline | Polygon
  private readonly grips = new Grips(() => this.corners, false)
  /**
   * Sits beside the pointer, so it must let mouse events through to what lies beneath.
   */
  private readonly hint = new Text({
    text: '单击开始绘制',
    anchor: 'middle-left',
    offset: [16, 0],
    zIndex: 2000,
    clickable: false,
    style: { pointerEvents: 'none' },
  })

  constructor(
    private readonly map: StandInMap,
    closed: boolean,
    style: PolygonOptions | PolylineOptions,
    private readonly done: (corners: LngLat[]) => void,
    private readonly snap: (where: Whereabouts) => LngLat = ({ lnglat }) => lnglat,
    private readonly added = () => {},
  ) {
    this.line = closed
      ? new Polygon({ ...(style as PolygonOptions), bubble: true })
      : new Polyline({ ...(style as PolylineOptions), bubble: true })
    map.tool = {
      cursor: 'crosshair',
      click: (where) => this.add(where),
      double: () => {
        this.finish()
        return true
      },
      // Ending takes the tool away, so it waits until the event now being handled is over.
      right: () => setTimeout(() => this.finish()),
      // The pointer's place is shown as one more corner but not stored, so the shape follows the
      // mouse between clicks.
      move: (where) => this.show([...this.corners, this.snap(where)]),
    }
    map.surface.style.cursor = 'crosshair'
    for (const overlay of [this.line, this.grips, this.hint]) overlay.setMap(map)
  }
  /**
   * Needs at least one corner, for the hint stands at the last.
   */
  private show(corners: LngLat[]) {
    this.line.setPath(corners)
    this.hint.setPosition(corners.at(-1)!)
  }
  /**
   * From three corners on, a click within 9 pixels of the first ends the drawing without adding
   * anything. A click on the last corner is ignored, so the second half of a double click leaves
   * no duplicate. The comparison uses the snapped place, not the raw pointer.
   */
  private add(where: Whereabouts) {
    const corner = this.snap(where)
    const isOn = (other: LngLat | undefined) =>
      !!other && apart(this.map.pixelOf(other), this.map.pixelOf(corner)) < grip
    if (this.corners.length > 2 && isOn(this.corners[0])) this.finish()
    else if (!isOn(this.corners.at(-1))) {
      this.corners.push(corner)
      this.hint.setText(this.corners.length < 3 ? '单击添加下一个点' : '单击继续添加，双击或右键结束')
      this.show(this.corners)
      this.added()
    }
    return true
  }
  /**
   * Does nothing without corners or when the map's tool no longer takes clicks, as when the grips
   * of PolygonEditor are already in place.
   */
  private finish() {
    if (!this.corners.length || !this.map.tool?.click) return
    // Must come before done, which may install the next tool; stopping afterwards would wipe that
    // one out.
    this.stop()
    this.done(this.corners)
  }
  /**
   * Also serves to give up a drawing: the corners are then dropped without a call to done.
   */
  stop() {
    for (const overlay of [this.line, this.grips, this.hint]) overlay.setMap(null)
    this.map.tool = undefined
    this.map.surface.style.cursor = ''
  }
}

interface EditorOptions {
  createOptions?: PolygonOptions
}

/** Draws a new polygon, or lets the corners of an existing one be moved, added and, by a click, taken away. */
export class PolygonEditor extends Events {
  private snapping = new Set<Polygon>()
  /**
   * At most one of pencil and grips is set: the pencil while a new polygon is drawn, the grips
   * while one is edited. With neither, the editor is closed.
   */
  private pencil?: Pencil
  private grips?: Grips
  constructor(
    private readonly map: StandInMap,
    private target?: Polygon,
    private readonly options: EditorOptions = {},
  ) {
    super()
  }

  /**
   * While a new polygon is being drawn this is the pencil's provisional shape, which is replaced
   * by another object at the end.
   */
  getTarget() {
    return this.target ?? (this.pencil?.line as Polygon | undefined)
  }
  /**
   * Closes first, so that the end event still names the old target. The new one isn't opened here.
   */
  setTarget(target?: Polygon) {
    if (this.grips || this.pencil) this.close()
    this.target = target
  }
  setAdsorbPolygons(polygons: Polygon | Polygon[]) {
    this.snapping = new Set([polygons].flat())
  }
  addAdsorbPolygons(polygons: Polygon | Polygon[]) {
    for (const polygon of [polygons].flat()) this.snapping.add(polygon)
  }
  removeAdsorbPolygons(polygons: Polygon | Polygon[]) {
    for (const polygon of [polygons].flat()) this.snapping.delete(polygon)
  }
  clearAdsorbPolygons() {
    this.snapping.clear()
  }

  /**
   * Calling it again while open changes nothing. Without a target it starts drawing, and the
   * finished polygon becomes the target.
   */
  open() {
    if (this.grips || this.pencil) return
    if (this.target) return this.edit(this.target)
    const style = { strokeStyle: 'dashed' as const, fillOpacity: 0.18, ...this.options.createOptions }
    this.pencil = new Pencil(
      this.map,
      true,
      style,
      (corners) => {
        this.pencil = undefined
        this.target = new Polygon({ fillOpacity: 0.3, ...this.options.createOptions, map: this.map, path: corners })
        // Fewer than three corners get no grips. Editing begins before the event, so a listener
        // finds the editor ready.
        if (corners.length > 2) this.edit(this.target)
        this.emit('add', { target: this.target })
      },
      (where) => this.snap(where),
      () => this.emit('addnode', { target: this.pencil?.line }),
    )
  }
  /**
   * In the middle of a drawing the corners are dropped and no event is sent; the end event belongs
   * to editing. The target stays, so open can take it up again.
   */
  close() {
    this.pencil?.stop()
    this.pencil = undefined
    if (!this.grips) return
    this.grips.setMap(null)
    this.grips = undefined
    this.map.tool = undefined
    this.emit('end', { target: this.target })
  }

  /**
   * A path may be one ring or a list of rings. Either way the corners come out as one flat list,
   * which is empty for an empty path.
   */
  private ring() {
    return (this.target!.getPath() as LngLat[] | LngLat[][]).flat().length
      ? ([this.target!.getPath()].flat(2) as LngLat[])
      : []
  }
  private edit(target: Polygon) {
    // Reads the ring anew at each drawing, so the grips follow setPath without being told.
    const grips = new Grips(() => this.ring(), true)
    this.grips = grips
    grips.setMap(this.map)
    this.map.tool = {
      // Returns true only if a grip was caught, so other presses are not claimed by the editor.
      press: (where) => {
        const held = grips.at(this.map.camera, where.pixel)
        if (held) this.hold(target, held, where)
        return !!held
      },
      move: ({ pixel, originEvent }) => {
        // With a button down the cursor is left alone, or it would flicker when the pointer runs
        // ahead of the grip.
        if (!originEvent.buttons) this.map.surface.style.cursor = grips.at(this.map.camera, pixel) ? 'move' : ''
      },
    }
  }
  /** A corner is in the hand until the button is let go. */
  private hold(
    target: Polygon,
    { index, middle, at }: { index: number; middle: boolean; at: Pixel },
    from: Whereabouts,
  ) {
    // The drag works on a copy, and the polygon changes only through setPath.
    const ring = [...this.ring()]
    let moved = false
    // A middle becomes a new corner right after its own index: the one between corners 2 and 3 is
    // inserted at 3, and the one after the last corner goes to the end.
    const place = middle ? index + 1 : index
    if (middle) ring.splice(place, 0, this.map.containerToLngLat(at))
    const move = (event: PointerEvent) => {
      const where = this.map.whereabouts(event)
      // Under 3 pixels the press still counts as a click. Once that is passed, the corner follows
      // even back to where it began.
      if (!moved && apart(where.pixel, from.pixel) < 3) return
      moved = true
      ring[place] = this.snap(where, target)
      target.setPath([...ring])
    }
    // A still click on a corner removes it if more than three are there, so four become three and
    // a triangle stays whole. A middle adds its corner even without movement. Dragging one
    // therefore sends addnode and then adjust.
    const end = () => {
      removeEventListener('pointermove', move)
      removeEventListener('pointerup', end)
      this.map.markDragged()
      if (!moved && !middle && ring.length > 3) {
        ring.splice(place, 1)
        target.setPath([...ring])
        this.emit('removenode', { target, lnglat: from.lnglat })
      } else if (middle) {
        target.setPath([...ring])
        this.emit('addnode', { target, lnglat: ring[place] })
      }
      if (moved) this.emit('adjust', { target, lnglat: ring[place] })
    }
    // Listens on the window, so the drag goes on when the pointer leaves the map.
    addEventListener('pointermove', move)
    addEventListener('pointerup', end)
  }

  /** Near another polygon a corner jumps onto its corner or its edge, so that zones meet without a gap. */
  private snap({ pixel, lnglat }: Whereabouts, except?: Polygon): LngLat {
    // Starts from the pointer's own place at the full pull distance, so that is the answer if
    // nothing nearer is found.
    let best = { away: pull, point: lnglat }
    for (const polygon of this.snapping) {
      // A polygon must not snap to itself, and one that is off the map can't be seen to be snapped
      // to.
      if (polygon === except || polygon === this.target || !polygon.getMap()) continue
      const ring = [polygon.getPath()].flat(2) as LngLat[]
      const places = ring.map((corner) => this.map.pixelOf(corner))
      for (const [index, corner] of places.entries()) {
        // For the first corner this is the last one, so the closing edge is tried as well.
        const before = places.at(index - 1)!
        // Corners get a start of 4 pixels over edges: one 9 pixels away counts as 5 and beats an
        // edge at 6, but not one at 3. The corner's own LngLat is returned, so both zones share
        // the exact point.
        if (apart(corner, pixel) < Math.min(pull, best.away + 4))
          best = { away: Math.max(0, apart(corner, pixel) - 4), point: ring[index]! }
        // This is the squared length, which the share below divides by; 1 stands in when both
        // corners coincide. With an edge from (0, 0) to (10, 0) and the pointer at (4, 3), the
        // share is 40 / 100 and the foot (4, 0), 3 pixels away.
        const length = apart(before, corner) ** 2 || 1
        const share =
          ((pixel.x - before.x) * (corner.x - before.x) + (pixel.y - before.y) * (corner.y - before.y)) / length
        const foot = new Pixel(before.x + (corner.x - before.x) * share, before.y + (corner.y - before.y) * share)
        // A foot outside the edge doesn't count; its ends are covered by the corner test.
        if (share > 0 && share < 1 && apart(foot, pixel) < best.away)
          best = { away: apart(foot, pixel), point: this.map.containerToLngLat(foot) }
      }
    }
    return best.point
  }
}

/**
 * 999 is given in whole metres, 1250 as 1.25 公里.
 */
const inWords = (metres: number) => (metres < 1000 ? `${Math.round(metres)} 米` : `${(metres / 1000).toFixed(2)} 公里`)

/** Draws with the mouse until it is closed. */
export class MouseTool extends Events {
  /**
   * All that was put on the map, including the labels of measurements, so that close can take it
   * off again.
   */
  private drawn: { setMap: (map: null) => void }[] = []
  private stop?: () => void
  constructor(private readonly map: StandInMap) {
    super()
  }

  private keep(obj: Marker | Polyline | Polygon | Circle | Rectangle) {
    this.drawn.push(obj)
    this.emit('draw', { obj })
  }
  /** Puts down whatever was in the hand. */
  private begin(stop: () => void) {
    // The old tool is stopped before its successor is set up, since stopping clears the map's
    // slot.
    this.stop?.()
    this.stop = stop
  }

  /**
   * Stays in the hand after a click, so several markers can be set one after another.
   */
  marker(options: MarkerOptions = {}) {
    this.begin(() => {
      this.map.tool = undefined
    })
    this.map.tool = {
      cursor: 'crosshair',
      click: ({ lnglat }) => {
        this.keep(new Marker({ ...options, map: this.map, position: lnglat }))
        return true
      },
    }
  }
  private sketch(closed: boolean, style: PolygonOptions | PolylineOptions, make: (path: LngLat[]) => void) {
    // The pencil is looked up when this runs, not now, so it may be named before it exists.
    this.begin(() => pencil.stop())
    const pencil = new Pencil(this.map, closed, style, (path) => {
      make(path)
      // Starts over with the same settings until close or another tool ends it. The finished
      // pencil is stopped once more on the way, which does no harm as it happens before the new
      // one is made.
      this.sketch(closed, style, make)
    })
  }
  polyline(options: PolylineOptions = {}) {
    this.sketch(false, options, (path) => this.keep(new Polyline({ ...options, map: this.map, path })))
  }
  polygon(options: PolygonOptions = {}) {
    this.sketch(true, options, (path) => this.keep(new Polygon({ ...options, map: this.map, path })))
  }
  rule(options: PolylineOptions = {}) {
    this.sketch(false, options, (path) =>
      this.measured(
        new Polyline({ strokeColor: '#e2574c', ...options, map: this.map, path }),
        path,
        inWords(lengthOf(path)),
      ),
    )
  }
  measureArea(options: PolygonOptions = {}) {
    this.sketch(true, options, (path) =>
      this.measured(
        new Polygon({ ...options, map: this.map, path }),
        path,
        `${(ringArea(path) / 1e6).toFixed(3)} 平方公里`,
      ),
    )
  }
  /**
   * The label stands at the last corner and is recorded without an event, so a measurement sends
   * one draw event, for its shape.
   */
  private measured(shape: Polyline | Polygon, path: LngLat[], text: string) {
    this.drawn.push(new Text({ map: this.map, position: path.at(-1), text, offset: [0, -18] }))
    this.keep(shape)
  }

  /** From one corner to the other, or from the middle outwards, while the button is held. */
  private pull<Made extends Circle | Rectangle>(make: (from: LngLat, to: LngLat) => Made) {
    this.begin(() => {
      this.map.tool = undefined
    })
    this.map.tool = {
      cursor: 'crosshair',
      click: () => true,
      press: ({ lnglat }) => {
        let made: Made | undefined
        // The shape is made anew with every movement and the previous one taken off, so make has
        // to put it on the map itself. A press without movement makes nothing and sends no event.
        const move = (event: PointerEvent) => {
          made?.setMap(null)
          made = make(lnglat, this.map.whereabouts(event).lnglat)
        }
        addEventListener('pointermove', move)
        addEventListener(
          'pointerup',
          () => {
            removeEventListener('pointermove', move)
            this.map.markDragged()
            if (made) this.keep(made)
          },
          { once: true },
        )
        return true
      },
    }
  }
  circle(options: CircleOptions = {}) {
    this.pull((center, to) => new Circle({ ...options, map: this.map, center, radius: distance(center, to) }))
  }
  rectangle(options: RectangleOptions = {}) {
    this.pull((from, to) => new Rectangle({ ...options, map: this.map, bounds: Bounds.around([from, to]) }))
  }
  /**
   * Without clear the finished shapes stay on the map and are still remembered, so a later
   * close(true) removes them too.
   */
  close(clear = false) {
    this.stop?.()
    this.stop = undefined
    if (!clear) return
    for (const overlay of this.drawn) overlay.setMap(null)
    this.drawn = []
  }
}
