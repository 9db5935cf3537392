/*
 * Keeps the view of one map, paints it and moves it. Hands and glides alike pass through `show`,
 * which limits the view, makes a new camera from it and asks for a frame; that frame moves the
 * last picture along or paints a new one. `grab` and `release` enclose each movement and send its
 * first and last events. Overlays, layers and controls are held in sets, and `listen` brings in
 * mouse, touch and keys. After `destroy` the abort signal keeps late calls from asking for frames.
 */
import { Camera, type View } from './camera'
import type { Control } from './controls'
import { Events } from './events'
import { Bounds, LngLat, latOf, lngOf, Pixel, pointAtWorld, Size, worldSize, xOf, yOf, type PointLike } from './geo'
import { paintGround } from './ground'
import { listen } from './input'
import { paintLabels } from './labels'
import type { Layer } from './layers'
import { InfoWindow, Standing } from './marker'
import type { Overlay } from './overlay'
import { isDark, paletteOf } from './palette'
import { areaOf, findPlace } from './places'
import { Shape } from './shapes'

export interface MapOptions {
  center?: PointLike
  zoom?: number
  zooms?: [number, number]
  rotation?: number
  pitch?: number
  viewMode?: '2D' | '3D'
  mapStyle?: string
  layers?: Layer[]
  showLabel?: boolean
  showBuildingBlock?: boolean
  defaultCursor?: string
  dragEnable?: boolean
  zoomEnable?: boolean
  doubleClickZoom?: boolean
  scrollWheel?: boolean
  keyboardEnable?: boolean
  jogEnable?: boolean
  rotateEnable?: boolean
  pitchEnable?: boolean
  animateEnable?: boolean
  touchZoom?: boolean
}
type Status = Pick<
  MapOptions,
  | 'dragEnable'
  | 'zoomEnable'
  | 'doubleClickZoom'
  | 'scrollWheel'
  | 'keyboardEnable'
  | 'jogEnable'
  | 'rotateEnable'
  | 'pitchEnable'
  | 'animateEnable'
  | 'touchZoom'
>
type Feature = Overlay | Layer | Control
/** Something that for now sees the mouse before everything else, such as a pencil. What it answers with true, nobody else hears. */
export interface Tool {
  cursor?: string
  press?: (event: Whereabouts) => boolean
  click?: (event: Whereabouts) => boolean
  double?: (event: Whereabouts) => boolean
  move?: (event: Whereabouts) => void
  right?: () => void
}
export interface Whereabouts {
  lnglat: LngLat
  pixel: Pixel
  originEvent: MouseEvent
}

const steepest = 60
/** Pixels painted beyond each edge of the screen, to have something to show when the map is dragged. */
const margin = 160
/**
 * Asked anew at each glide, so a change of the system setting counts at once.
 */
const still = matchMedia('(prefers-reduced-motion: reduce)')
const canvasIn = (parent: HTMLElement) => parent.appendChild(document.createElement('canvas'))
const boxIn = (parent: HTMLElement, name: string) => {
  const box = parent.appendChild(document.createElement('div'))
  box.className = name
  return box
}

export class StandInMap extends Events {
  readonly className = 'AMap.Map'
  readonly surface: HTMLElement
  readonly corners: HTMLElement
  /**
   * True for a moment after a drag, so that the click which ends it can be told from a real one.
   */
  wasDragged = false
  tool?: Tool
  view: View
  /**
   * Replaced with every new view, so `painted` can hold on to the camera its picture was made
   * with.
   */
  camera: Camera
  status: Status
  private readonly container: HTMLElement
  /** Everything painted. While the map moves, the last picture is moved along, and painted anew now and then. */
  private readonly sheet: HTMLElement
  private readonly ground: HTMLCanvasElement
  private readonly under: HTMLElement
  private readonly drawing: HTMLCanvasElement
  private readonly names: HTMLCanvasElement
  private readonly standing: HTMLElement
  /**
   * The order of adding counts: among shapes of one level the later one is drawn on top and hit
   * first.
   */
  private readonly overlays = new Set<Overlay>()
  private layers = new Set<Layer>()
  private readonly controls = new Set<Control>()
  private readonly watcher: ResizeObserver
  private readonly leave = new AbortController()
  /**
   * The number of the frame that has been asked for, or 0 when none is waiting.
   */
  private frame = 0
  private ratio = 1
  /**
   * The camera of the last picture, when it was begun and how many milliseconds it took. Undefined
   * forces a new one.
   */
  private painted?: { camera: Camera; at: number; cost: number }
  private shapesStale = false
  /**
   * Whether the canvas of shapes holds anything that would have to be wiped.
   */
  private hasDrawing = false
  /**
   * The glide under way, or a jump whose end is still to be told. `grab` drops it.
   */
  private motion?: { frame: number; done: () => void }
  private moving = false
  /**
   * Whether this movement has already sent zoomstart and so owes a zoomend.
   */
  private zooming = false

  constructor(
    container: string | HTMLElement,
    private readonly options: MapOptions = {},
  ) {
    super()
    const found = typeof container === 'string' ? document.getElementById(container) : container
    if (!found) throw new Error('Map container div not exist')
    this.container = found
    const {
      dragEnable = true,
      zoomEnable = true,
      doubleClickZoom = true,
      scrollWheel = true,
      keyboardEnable = true,
      jogEnable = true,
      rotateEnable = true,
      pitchEnable = true,
      animateEnable = true,
      touchZoom = true,
    } = options
    this.status = {
      dragEnable,
      zoomEnable,
      doubleClickZoom,
      scrollWheel,
      keyboardEnable,
      jogEnable,
      rotateEnable,
      pitchEnable,
      animateEnable,
      touchZoom,
    }
    found.classList.add('amap-container')
    this.surface = boxIn(found, 'amap-maps')
    this.sheet = boxIn(this.surface, 'amap-sheet')
    // Appended from the bottom to the top: ground, layers, shapes, names.
    this.ground = canvasIn(this.sheet)
    this.under = boxIn(this.sheet, 'amap-layers')
    this.drawing = canvasIn(this.sheet)
    this.names = canvasIn(this.sheet)
    this.standing = boxIn(this.surface, 'amap-markers')
    this.corners = boxIn(found, 'amap-controls')
    boxIn(found, 'amap-copyright').textContent = '示意地图'
    const middle = LngLat.from(options.center ?? [106.67347, 26.443786])
    this.view = this.allowed({
      x: xOf(middle.lng),
      y: yOf(middle.lat),
      zoom: options.zoom ?? 13,
      rotation: options.rotation ?? 0,
      pitch: options.pitch ?? 0,
    })
    // Begins without a size, so that the `resize` at the end finds a difference, sizes the
    // canvases and paints.
    this.camera = new Camera(this.view, 0, 0)
    found.toggleAttribute('data-dark', isDark(this.getMapStyle()))
    for (const layer of options.layers ?? []) layer.setMap(this)
    listen(this, found, this.leave.signal)
    let complete = false
    // An observer also reports once at the start, so a container that has a size completes without
    // being changed. One that is hidden completes when it is first shown; only later reports are
    // told as resize.
    this.watcher = new ResizeObserver(() => {
      this.resize()
      if (!found.clientWidth || !found.clientHeight) return
      if (complete) return void this.emit('resize', { size: this.getSize() })
      complete = true
      setTimeout(() => {
        if (!this.leave.signal.aborted) this.emit('complete')
      }, 30)
    })
    this.watcher.observe(found)
    this.resize()
  }

  destroy() {
    // First of all, since `later` and `release` look at this signal: the clearing below then
    // neither asks for new frames nor tells of a moveend.
    this.leave.abort()
    this.watcher.disconnect()
    this.motion = void cancelAnimationFrame(this.motion?.frame ?? 0)
    cancelAnimationFrame(this.frame)
    this.clearMap()
    for (const control of this.controls) control.remove()
    this.container.replaceChildren()
    this.container.classList.remove('amap-container')
    // Before the listeners are cleared, or nobody would hear it.
    this.emit('destroy')
    this.clearEvents()
  }

  // Drawing

  private resize() {
    const { clientWidth, clientHeight } = this.container
    if (clientWidth === this.camera.width && clientHeight === this.camera.height) return
    this.painted = undefined
    // At most 2, because the number of pixels to paint grows with its square.
    this.ratio = Math.min(2, devicePixelRatio || 1)
    for (const canvas of [this.ground, this.drawing, this.names])
      Object.assign(canvas, {
        width: (clientWidth + 2 * margin) * this.ratio,
        height: (clientHeight + 2 * margin) * this.ratio,
      })
    this.look()
    // At once instead of in the next frame: canvases that have just been sized are empty.
    this.paint()
  }
  private look() {
    this.camera = new Camera(this.view, this.container.clientWidth, this.container.clientHeight)
    this.later()
  }
  private later() {
    // However many changes come before the next frame, they ask for only one painting.
    if (!this.leave.signal.aborted) this.frame ||= requestAnimationFrame(() => this.paint())
  }
  redraw(overlay?: Overlay) {
    // Markers and windows are elements and merely need placing; the canvases stay as they are.
    if (overlay instanceof Standing) return overlay.place(this.camera)
    this.shapesStale = true
    this.later()
  }
  /** For what changes the ground itself: its style and its layers. */
  repaint() {
    this.painted = undefined
    this.later()
  }

  /** Whether the last picture still does: it has to cover the screen and be about as large as it should. */
  private get isFresh() {
    if (!this.painted) return false
    const { camera, cost, at } = this.painted
    // `over` gives the transform that lays the old picture over the present view; if there is
    // nothing to transform, the picture will do.
    if (!this.camera.over(camera)) return true
    // Only a moving map makes do with an old picture, and only if painting is slow. One that took
    // 40 ms serves for 320 ms, a faster one for 200; under 6 ms it is simply painted anew.
    if (!this.moving || cost < 6 || performance.now() - at > Math.max(200, cost * 8)) return false
    const { width, height } = this.camera
    // Takes each corner of the screen to the ground and from there into the old picture, where it
    // has to lie within the painted margin.
    const covered = [
      [0, 0],
      [width, 0],
      [width, height],
      [0, height],
    ].every(([sx, sy]) => {
      const [x, y] = camera.project(...this.camera.unproject(sx!, sy!))
      return x >= -margin && y >= -margin && x <= width + margin && y <= height + margin
    })
    // When zooming out the old picture soon grows too small; bare edges are accepted until its
    // time is up.
    return covered || this.view.zoom < camera.view.zoom
  }

  private paint() {
    // `resize` calls this directly, so a frame still waiting would paint a second time.
    cancelAnimationFrame(this.frame)
    this.frame = 0
    if (!this.camera.width || !this.camera.height) return
    // `paintGround` also draws the shapes and sets `painted`, which the next line relies on.
    if (!this.isFresh) this.paintGround()
    else if (this.shapesStale) this.paintShapes()
    this.sheet.style.transform = this.camera.over(this.painted!.camera)
    // Markers lie outside the sheet and do not move with its transform, so each painting places
    // them by the present camera.
    for (const overlay of this.overlays) if (overlay instanceof Standing) overlay.place(this.camera)
  }
  private clean(canvas: HTMLCanvasElement) {
    const pen = canvas.getContext('2d')!
    // Set afresh each time, or the shift below would add up. Afterwards 0, 0 is the corner of the
    // screen, and the margin lies at negative places.
    pen.setTransform(this.ratio, 0, 0, this.ratio, 0, 0)
    pen.clearRect(0, 0, this.camera.width + 2 * margin, this.camera.height + 2 * margin)
    pen.translate(margin, margin)
    return pen
  }
  private paintGround() {
    const at = performance.now()
    const { camera } = this
    const has = (kind: string) => [...this.layers].some((layer) => layer.kind === kind && layer.getVisible())
    // A visible satellite or road layer changes the colours of the ground and the names.
    const colours = paletteOf(this.getMapStyle(), { fromAbove: has('satellite'), roads: has('roads') })
    paintGround(this.clean(this.ground), camera, margin, colours, {
      traffic: has('traffic'),
      solid: this.options.viewMode === '3D' && this.options.showBuildingBlock !== false,
    })
    const pen = this.clean(this.names)
    if (this.options.showLabel !== false) paintLabels(pen, camera, margin, colours, this.ratio)
    for (const layer of this.layers) layer.paint(camera)
    const painted = { camera, at, cost: performance.now() - at }
    this.painted = painted
    // Without a graphics card the picture is only worked out after this; two frames pass in any case.
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        // Takes off about two frames of waiting: if 80 ms have passed, the cost is 46. It is
        // written to this picture's own record, even if a newer one has replaced it.
        painted.cost = Math.max(painted.cost, performance.now() - at - 34)
      }),
    )
    this.paintShapes()
  }
  private paintShapes() {
    this.shapesStale = false
    // The picture's camera, not the present one: the sheet's transform moves the shapes together
    // with the ground.
    const { camera } = this.painted!
    const shapes = [...this.overlays]
      .filter((overlay): overlay is Shape => overlay instanceof Shape && overlay.shown)
      .sort((a, b) => a.level - b.level)
    // Without shapes the canvas is wiped once after the last has gone, and then left alone.
    if (!shapes.length && !this.hasDrawing) return
    this.hasDrawing = shapes.length > 0
    const pen = this.clean(this.drawing)
    for (const shape of shapes) {
      pen.save()
      shape.draw(pen, camera)
      pen.restore()
    }
  }

  // Moving

  private allowed(view: View): View {
    // Keeps every view within bounds: the zoom within `getZooms`, the rotation from 0 up to but
    // not including 360, so -30 becomes 330, and no pitch outside 3D.
    const [nearest, furthest] = this.getZooms()
    return {
      x: view.x,
      y: Math.min(0.95, Math.max(0.05, view.y)),
      zoom: Math.min(furthest, Math.max(nearest, view.zoom)),
      rotation: ((view.rotation % 360) + 360) % 360,
      pitch: this.options.viewMode === '3D' ? Math.min(steepest, Math.max(0, view.pitch)) : 0,
    }
  }
  /** Shows another view at once. */
  private show(next: Partial<View>) {
    const before = this.view
    this.view = this.allowed({ ...before, ...next })
    // Before the events, so that their listeners already find the new camera.
    this.look()
    if (before.x !== this.view.x || before.y !== this.view.y) this.emit('mapmove')
    if (before.zoom !== this.view.zoom) {
      // Told once for a movement, however many steps of zoom follow.
      if (!this.zooming) this.emit('zoomstart')
      this.zooming = true
      this.emit('zoomchange')
    }
    if (before.rotation !== this.view.rotation) this.emit('rotatechange', { rotation: this.view.rotation })
    if (before.pitch !== this.view.pitch) this.emit('pitchchange', { pitch: this.view.pitch })
  }
  /** A hand moves the map: everything between `grab` and `release` is one movement. */
  grab() {
    // Takes over from a glide under way. As the map is moving already, listeners hear no second
    // movestart.
    cancelAnimationFrame(this.motion?.frame ?? 0)
    this.motion = undefined
    if (this.moving) return
    this.moving = true
    this.emit('movestart')
  }
  release() {
    if (!this.moving || this.leave.signal.aborted) return
    // Cleared before the events go out, so that a listener may start the next movement.
    this.moving = false
    if (this.zooming) this.emit('zoomend')
    this.zooming = false
    // A map at rest no longer makes do with a shifted picture, so this frame paints a sharp one.
    this.later()
    this.emit('moveend')
  }
  drag(next: Partial<View>) {
    this.show(next)
  }

  /** Glides to another view; `hold` keeps that place of the screen over the same ground. */
  glide(next: Partial<View>, immediately = false, duration = 260, hold?: Pixel) {
    const from = this.view
    const to = this.allowed({ ...from, ...next })
    // The ground under `hold` before anything moves; every step is then shifted so that it stays
    // there.
    const kept = hold && this.camera.unproject(hold.x, hold.y)
    const at = (share: number) => {
      const mix = (key: keyof View) => from[key] + (to[key] - from[key]) * share
      // The shorter way round: from 350 to 10 degrees this gives 20, from 10 to 350 it gives -20.
      const turn = ((to.rotation - from.rotation + 540) % 360) - 180
      const view = {
        x: mix('x'),
        y: mix('y'),
        zoom: mix('zoom'),
        pitch: mix('pitch'),
        rotation: from.rotation + turn * share,
      }
      // Only a camera of the view in between can tell what ground would lie under `hold`.
      const [x, y] =
        hold && kept ? new Camera(view, this.camera.width, this.camera.height).unproject(hold.x, hold.y) : [0, 0]
      this.show(kept ? { ...view, x: view.x + kept[0] - x, y: view.y + kept[1] - y } : view)
    }
    // With nothing to change, no movement is begun and no event sent.
    if ((Object.keys(to) as (keyof View)[]).every((key) => to[key] === from[key])) return
    this.grab()
    // More than three screens away the map jumps, as a glide would have to paint much ground that
    // nobody can follow.
    const far =
      Math.hypot(to.x - from.x, to.y - from.y) * this.camera.size > Math.max(this.camera.width, this.camera.height) * 3
    if (immediately || far || still.matches || !this.status.animateEnable || !this.camera.width) {
      at(1)
      this.motion = { frame: 0, done: () => this.release() }
      const motion = this.motion
      // The end is told later, so the caller can still add a listener for it after this call. If
      // another movement has taken over by then, the timer does nothing.
      return void setTimeout(() => {
        if (this.motion === motion) {
          this.motion = undefined
          motion.done()
        }
      })
    }
    const start = performance.now()
    const step = () => {
      const share = Math.min(1, (performance.now() - start) / duration)
      // Fast at first and slow at the end: after half the time seven eighths of the way are done.
      at(1 - (1 - share) ** 3)
      if (share < 1) this.motion = { frame: requestAnimationFrame(step), done: () => {} }
      else {
        this.motion = undefined
        this.release()
      }
    }
    this.motion = { frame: requestAnimationFrame(step), done: () => {} }
  }

  getCenter() {
    return pointAtWorld(this.view.x, this.view.y)
  }
  setCenter(center: PointLike, immediately = false, duration?: number) {
    this.setZoomAndCenter(this.view.zoom, center, immediately, duration)
  }
  getZoom(digits = 2) {
    return Number(this.view.zoom.toFixed(digits))
  }
  setZoom(zoom: number, immediately = false, duration?: number) {
    this.glide({ zoom }, immediately, duration)
  }
  setZoomAndCenter(zoom: number, center: PointLike, immediately = false, duration?: number) {
    const { lng, lat } = LngLat.from(center)
    this.glide({ zoom, x: xOf(lng), y: yOf(lat) }, immediately, duration)
  }
  zoomIn() {
    // The hundredth counts a zoom just short of a level as that level: from 13 and from 13.4 it
    // goes to 14, from 13.995 to 15. `zoomOut` mirrors this.
    this.setZoom(Math.floor(this.view.zoom + 1.01))
  }
  zoomOut() {
    this.setZoom(Math.ceil(this.view.zoom - 1.01))
  }
  getZooms(): [number, number] {
    return this.options.zooms ?? [2, 20]
  }
  setZooms(zooms: [number, number]) {
    this.options.zooms = zooms
    // Sends the present zoom through the new limits, which moves the map if it now lies outside.
    this.setZoom(this.view.zoom)
  }
  panTo(point: PointLike, duration?: number) {
    this.setCenter(point, false, duration)
  }
  panBy(right: number, down: number, duration?: number) {
    // To push the picture to the right and down, the middle has to move to the left and up.
    const [x, y] = this.camera.unproject(this.camera.width / 2 - right, this.camera.height / 2 - down)
    this.glide({ x, y }, false, duration)
  }
  getPitch() {
    return this.view.pitch
  }
  setPitch(pitch: number, immediately = false, duration?: number) {
    this.glide({ pitch }, immediately, duration)
  }
  getRotation() {
    return this.view.rotation
  }
  setRotation(rotation: number, immediately = false, duration?: number) {
    this.glide({ rotation }, immediately, duration)
  }

  getBounds() {
    const { west, east, north, south } = this.camera.box()
    // World y grows towards the south, so `south` is the larger y but gives the smaller latitude.
    return new Bounds([lngOf(west), latOf(south)], [lngOf(east), latOf(north)])
  }
  setBounds(bounds: Bounds | number[], immediately = false, avoid?: number[]) {
    const [zoom, center] = this.getFitZoomAndCenterByBounds(bounds, avoid)
    this.setZoomAndCenter(zoom, center, immediately)
  }
  /** `avoid` holds pixels to keep free: top, bottom, left, right. */
  getFitZoomAndCenterByBounds(
    given: Bounds | number[],
    avoid: number[] = [60, 60, 60, 60],
    maxZoom = 18,
  ): [number, LngLat] {
    const { southWest, northEast } = given instanceof Bounds ? given : new Bounds(given)
    const [top = 0, bottom = 0, left = 0, right = 0] = avoid
    const [west, east, north, south] = [xOf(southWest.lng), xOf(northEast.lng), yOf(northEast.lat), yOf(southWest.lat)]
    const { width, height } = this.camera
    // Pixels there are for one unit of the world, across and down. The floors keep this usable
    // when `avoid` leaves hardly any screen or the bounds are a single point.
    const room = [
      Math.max(60, width - left - right) / Math.max(east - west, 1e-9),
      Math.max(60, height - top - bottom) / Math.max(south - north, 1e-9),
    ]
    // Rounded down to a hundredth so that nothing sticks out: 512 pixels for a width of 0.001 give
    // 10.96.
    const zoom = this.allowed({
      ...this.view,
      zoom: Math.min(maxZoom, Math.floor(Math.log2(Math.min(...room) / 256) * 100) / 100),
    }).zoom
    // The middle moves away from the wider border: with 300 kept free on the left and 100 on the
    // right, the bounds appear 100 pixels further right.
    let view = {
      ...this.view,
      zoom,
      x: (west + east) / 2 + (right - left) / 2 / worldSize(zoom),
      y: (north + south) / 2 + (bottom - top) / 2 / worldSize(zoom),
    }
    // Tilted, the far ground shrinks and the near one grows: the view steps back until everything is inside.
    for (let step = 0; (view.pitch || view.rotation) && width && step < 30; step++) {
      const camera = new Camera(view, width, height)
      const corners = [
        [west, north],
        [east, north],
        [east, south],
        [west, south],
      ].map(([x, y]) => camera.project(x!, y!))
      const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)]
      const box = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)] as const
      // One pixel of tolerance, so that rounding does not force another step back.
      const fits = box[1] - box[0] <= width - left - right + 1 && box[3] - box[2] <= height - top - bottom + 1
      const [x, y] = camera.unproject((box[0] + box[1] - left + right) / 2, (box[2] + box[3] - top + bottom) / 2)
      // Moves to the middle of what was measured and, if it does not fit, a tenth of a level out;
      // 30 rounds give three levels at most.
      view = this.allowed({ ...view, x, y, zoom: fits ? view.zoom : view.zoom - 0.1 })
      // Under a tilt each move changes the measured box again, so at least four rounds are made.
      if (fits && step > 2) break
    }
    return [view.zoom, pointAtWorld(view.x, view.y)]
  }
  getFitZoomAndCenterByOverlays(overlays: Overlay[], avoid?: number[], maxZoom?: number) {
    const bounds = around(overlays)
    return bounds && this.getFitZoomAndCenterByBounds(bounds, avoid, maxZoom)
  }
  setFitView(overlays?: Overlay | Overlay[] | null, immediately = false, avoid?: number[], maxZoom?: number) {
    // Without a list, all visible overlays count except info windows.
    const bounds = around(
      overlays
        ? [overlays].flat()
        : [...this.overlays].filter((overlay) => overlay.getVisible() && !(overlay instanceof InfoWindow)),
    )
    if (!bounds) return
    const [zoom, center] = this.getFitZoomAndCenterByBounds(bounds, avoid, maxZoom)
    this.setZoomAndCenter(zoom, center, immediately)
    return bounds
  }
  /** Moves the map just so far that an element on it is wholly seen. */
  reveal(element: HTMLElement, avoid: number[] = [20, 20, 20, 20]) {
    const [inner, outer] = [element.getBoundingClientRect(), this.container.getBoundingClientRect()]
    // What is missing on the left pushes to the right, what is missing on the right pushes back.
    // An element 5 pixels from the left edge with 20 to keep free gives 15.
    const right = Math.max(0, outer.left + avoid[2]! - inner.left) - Math.max(0, inner.right - outer.right + avoid[3]!)
    const down = Math.max(0, outer.top + avoid[0]! - inner.top) - Math.max(0, inner.bottom - outer.bottom + avoid[1]!)
    // A width of 0 means that the element is not laid out, so there is nothing to reveal.
    if (inner.width && (right || down)) this.panBy(right, down)
  }

  // Places on the screen and on the ground

  pixelOf(point: PointLike) {
    const { lng, lat } = LngLat.from(point)
    const [x, y] = this.camera.project(xOf(lng), yOf(lat))
    return new Pixel(x, y)
  }
  lngLatToContainer(point: PointLike) {
    return this.pixelOf(point).round()
  }
  containerToLngLat(pixel: Pixel | number[]) {
    const { x, y } = Pixel.from(pixel)
    return pointAtWorld(...this.camera.unproject(x, y))
  }
  /**
   * Pixels on the whole flat world at that zoom, regardless of centre, rotation and pitch;
   * `lngLatToContainer` gives the place on the screen.
   */
  lngLatToPixel(point: PointLike, zoom = this.view.zoom) {
    const { lng, lat } = LngLat.from(point)
    return new Pixel(xOf(lng) * worldSize(zoom), yOf(lat) * worldSize(zoom))
  }
  pixelToLngLat(pixel: Pixel | number[], zoom = this.view.zoom) {
    const { x, y } = Pixel.from(pixel)
    return pointAtWorld(x / worldSize(zoom), y / worldSize(zoom))
  }
  getResolution(point: PointLike = this.getCenter()) {
    // Metres on the ground for one pixel: the girth of the earth at this latitude over the width
    // of the world in pixels. At 60 degrees that is half as much as at the equator.
    return (2 * Math.PI * 6378137 * Math.cos((LngLat.from(point).lat * Math.PI) / 180)) / this.camera.size
  }
  getScale(dotsPerInch = 96) {
    // An inch has 0.0254 metres, so 1 metre a pixel at 96 dots gives a scale of about 1 to 3780.
    return (this.getResolution() * dotsPerInch) / 0.0254
  }
  whereabouts(originEvent: MouseEvent): Whereabouts {
    const { left, top } = this.container.getBoundingClientRect()
    // From the window to the container, whose upper left corner is 0, 0 for the camera.
    const pixel = new Pixel(originEvent.clientX - left, originEvent.clientY - top)
    return { pixel, lnglat: this.containerToLngLat(pixel), originEvent }
  }
  markDragged() {
    this.wasDragged = true
    // A timer, because the click follows right after the release and must still find the flag set.
    setTimeout(() => {
      this.wasDragged = false
    })
  }
  getCity(answer: (area: ReturnType<typeof areaOf>) => void, point: PointLike = this.getCenter()) {
    // The point is fixed at the call, so the map may move on before the answer comes.
    setTimeout(() => answer(areaOf(LngLat.from(point))), 20)
  }
  setCity(name: string, answer?: (center: [number, number] | null, zoom: number | null) => void) {
    const found = findPlace(name)
    if (found) this.setZoomAndCenter(12, found.location)
    // Answers at once, while the map may still be gliding. An unknown name leaves the map alone
    // and gives null twice.
    answer?.(found ? found.location.toArray() : null, found ? 12 : null)
  }

  // What lies on the map

  keep(overlay: Overlay) {
    this.overlays.add(overlay)
    if (overlay instanceof Standing) this.standing.append(overlay.element)
    // A marker is placed straight away; a shape waits for the next frame.
    this.redraw(overlay)
  }
  forget(overlay: Overlay) {
    this.overlays.delete(overlay)
    if (overlay instanceof Standing) overlay.element.remove()
    else this.redraw()
  }
  add(features: Feature | Feature[]) {
    for (const feature of [features].flat())
      if ('addTo' in feature) feature.addTo(this)
      else (feature as Layer).setMap(this)
  }
  remove(features: Feature | Feature[]) {
    for (const feature of [features].flat())
      if ('removeFrom' in feature) feature.remove()
      else feature.setMap(null)
  }
  clearMap() {
    for (const overlay of this.overlays) overlay.setMap(null)
  }
  /** A click beside everything closes the windows that want it so. */
  closeWindows() {
    for (const overlay of this.overlays) if (overlay instanceof InfoWindow && overlay.closesOnClick) overlay.close()
  }
  clearInfoWindow(except?: InfoWindow) {
    for (const overlay of this.overlays) if (overlay instanceof InfoWindow && overlay !== except) overlay.close()
  }
  getAllOverlays(type?: string) {
    // The type is compared with the last part of the class name whatever the case, so "map" would
    // match AMap.Map.
    return [...this.overlays].filter(
      (overlay) =>
        !(overlay instanceof InfoWindow) &&
        (!type || overlay.className.toLowerCase().endsWith(`.${type.toLowerCase()}`)),
    )
  }
  /** The uppermost shape under a place on the screen that the mouse means anything to. */
  shapeAt(pixel: Pixel) {
    // Reversed first and then sorted by level, which keeps the order of equals: of two shapes on
    // one level the one added later is found, as it is also drawn on top. A shape that lets events
    // through and has no listener, drag or cursor is passed over.
    return [...this.overlays]
      .reverse()
      .filter(
        (overlay): overlay is Shape =>
          overlay instanceof Shape &&
          overlay.shown &&
          (!overlay.bubbles || overlay.isHeard || overlay.getDraggable() || !!overlay.getCursor()),
      )
      .sort((a, b) => b.level - a.level)
      .find((shape) => shape.hit(this.camera, pixel.x, pixel.y))
  }

  addLayer(layer: Layer) {
    layer.setMap(this)
  }
  removeLayer(layer: Layer) {
    layer.setMap(null)
  }
  getLayers() {
    return [...this.layers]
  }
  setLayers(layers: Layer[]) {
    // Layers that stay are not taken off first, and `setMap` then does nothing for them.
    for (const layer of this.layers) if (!layers.includes(layer)) layer.setMap(null)
    for (const layer of layers) layer.setMap(this)
  }
  keepLayer(layer: Layer) {
    this.layers.add(layer)
    if (layer.element) this.under.append(layer.element)
    // Every kind needs this, since even a layer without an element can change the ground.
    this.repaint()
  }
  forgetLayer(layer: Layer) {
    this.layers.delete(layer)
    layer.element?.remove()
    this.repaint()
  }

  addControl(control: Control) {
    this.controls.add(control)
    control.addTo(this)
  }
  removeControl(control: Control) {
    this.controls.delete(control)
    control.remove()
  }

  // Settings

  getMapStyle() {
    return this.options.mapStyle ?? 'amap://styles/normal'
  }
  setMapStyle(mapStyle: string) {
    this.options.mapStyle = mapStyle
    this.container.toggleAttribute('data-dark', isDark(mapStyle))
    this.repaint()
  }
  getStatus() {
    return { ...this.status }
  }
  setStatus(status: Status) {
    // Settings that are left out keep their value. The input handlers read the status as events
    // arrive, so a change holds from the next one.
    Object.assign(this.status, status)
  }
  getContainer() {
    return this.container
  }
  getSize() {
    // Measured at the call, so after a change of the container it can be ahead of the camera,
    // which waits for the observer.
    return new Size(this.container.clientWidth, this.container.clientHeight)
  }
  getViewMode() {
    return this.options.viewMode ?? '2D'
  }
  getDefaultCursor() {
    return this.options.defaultCursor ?? 'grab'
  }
  setDefaultCursor(cursor: string) {
    this.options.defaultCursor = cursor
    this.surface.style.cursor = cursor
  }
}

/**
 * Overlays without bounds are skipped; the others count with two opposite corners, which are
 * enough to enclose them.
 */
function around(overlays: Overlay[]) {
  return Bounds.around(
    overlays.flatMap((overlay) => {
      const bounds = overlay.getBounds()
      return bounds ? [bounds.southWest, bounds.northEast] : []
    }),
  )
}
