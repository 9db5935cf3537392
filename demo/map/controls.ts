/*
 * Widgets laid over the corners of a map, some driving it and some reporting on it. addTo places
 * the element with CSS offsets and then calls build, where subclasses add their buttons, inputs
 * and map listeners; remove empties the element again, so that build can run afresh on another
 * map. Listeners are kept in fields, because on and off must be given the same function.
 * Subclasses that clean up do so before calling super.remove, which forgets the map.
 */
import { Camera, type View } from './camera'
import { Events } from './events'
import type { Pixel } from './geo'
import { paintGround } from './ground'
import { TileLayer, type Layer } from './layers'
import type { StandInMap } from './map'
import { Marker } from './marker'
import { paletteOf } from './palette'
import { areaOf } from './places'
import { here, regeocode } from './services'
import { Circle } from './shapes'

/**
 * Letters name two edges in either case. A record instead holds ready CSS distances, which go onto
 * the style as they are, and the offset is then not used.
 */
export type Corner =
  'LT' | 'RT' | 'LB' | 'RB' | 'lt' | 'rt' | 'lb' | 'rb' | Partial<Record<'top' | 'right' | 'bottom' | 'left', string>>
/**
 * An offset gives the distance from the side first and the distance from top or bottom second.
 * Only an explicit false for visible hides the control at the start.
 */
export interface ControlOptions {
  position?: Corner
  offset?: Pixel | [number, number]
  visible?: boolean
}

/**
 * The text is set as innerHTML, so a plain sign and a whole SVG drawing both work, and anything
 * passed here is parsed as markup. The type keeps a press from submitting a form around the map.
 */
function button(text: string, title: string, act: () => void) {
  const made = document.createElement('button')
  Object.assign(made, { type: 'button', innerHTML: text, title, onclick: act })
  return made
}

/** Something to read or press at the edge of a map. */
export class Control extends Events {
  /**
   * Set from addTo until remove. Code that may run outside that time has to check it.
   */
  protected map?: StandInMap
  readonly element = document.createElement('div')
  /**
   * Where the control goes when the options don't say. Subclass fields are filled after super()
   * returns, so this can't be read in the constructor; addTo reads it later.
   */
  protected readonly usual: { position: Corner; offset: [number, number] } = { position: 'LT', offset: [10, 10] }
  constructor(protected options: ControlOptions = {}) {
    super()
  }

  /**
   * A control sits on one map at a time. The old map is left first, while this.map still names it,
   * since subclasses unsubscribe through that field.
   */
  addTo(map: StandInMap) {
    if (this.map) this.remove()
    this.map = map
    this.element.classList.add('amap-control')
    this.element.hidden = this.options.visible === false
    const { position = this.usual.position, offset = this.usual.offset } = this.options
    const [across, along] = Array.isArray(offset) ? offset : [offset.x, offset.y]
    // Without a t the place is at the bottom, without an l it is on the right. 'RB' with offset
    // [10, 30] becomes bottom 30px and right 10px.
    const place =
      typeof position === 'string'
        ? {
            [/t/i.test(position) ? 'top' : 'bottom']: `${along}px`,
            [/l/i.test(position) ? 'left' : 'right']: `${across}px`,
          }
        : position
    Object.assign(this.element.style, place)
    map.corners.append(this.element)
    // Comes last, because building may need this.map and an element already in place: HawkEye
    // measures its frame here.
    this.build(map)
  }
  protected build(_map: StandInMap) {}
  removeFrom() {
    this.remove()
  }
  /**
   * Emptying the element keeps a later build from adding its buttons a second time.
   */
  remove() {
    this.element.remove()
    this.element.replaceChildren()
    this.map = undefined
  }
  show() {
    this.element.hidden = false
  }
  hide() {
    this.element.hidden = true
  }
}

export class Scale extends Control {
  protected override readonly usual = { position: 'LB' as const, offset: [6, 26] as [number, number] }
  /**
   * Finds the longest round length that fits into 100 pixels. At a resolution of 3.7 the room is
   * 370 and the power 100; 500 is too long, 200 fits, and the bar becomes 200 / 3.7, about 54
   * pixels wide. Step 1 fits at the latest, as the power is the room rounded down to a power of
   * ten.
   */
  private readonly update = () => {
    if (!this.map) return
    const room = this.map.getResolution() * 100
    const power = 10 ** Math.floor(Math.log10(room))
    const length = [5, 2, 1].find((step) => step * power <= room)! * power
    this.element.textContent = length >= 1000 ? `${length / 1000} 公里` : `${length} 米`
    this.element.style.width = `${length / this.map.getResolution()}px`
  }
  protected override build(map: StandInMap) {
    this.element.classList.add('amap-scale')
    map.on(['zoomchange', 'moveend', 'complete', 'resize'], this.update)
    // The events tell of later changes, so the first reading is taken by hand.
    this.update()
  }
  override remove() {
    this.map?.off(['zoomchange', 'moveend', 'complete', 'resize'], this.update)
    super.remove()
  }
}

export class ToolBar extends Control {
  protected override readonly usual = { position: 'RB' as const, offset: [10, 30] as [number, number] }
  /**
   * The buttons hold on to the map given here. They go with the element's children, so there is
   * nothing more to undo in remove.
   */
  protected override build(map: StandInMap) {
    this.element.classList.add('amap-toolbar')
    this.element.append(
      button('+', '放大', () => map.zoomIn()),
      button('−', '缩小', () => map.zoomOut()),
    )
  }
}

/** A compass: its needle shows the north, its buttons turn and tilt the map. */
export class ControlBar extends Control {
  protected override readonly usual = { position: 'RT' as const, offset: [8, 8] as [number, number] }
  /**
   * Made once and appended again by each build, so it looks up the current map when pressed
   * instead of keeping one.
   */
  private readonly needle = button(
    '<svg width="14" height="34" viewBox="0 0 14 34"><path d="M7 1l5.5 16h-11z" fill="#e2574c"/><path d="M7 33l5.5-16h-11z" fill="#aab2bb"/></svg>',
    '恢复朝北',
    () => this.map?.glide({ rotation: 0, pitch: 0 }),
  )
  /**
   * CSS applies the right-hand transform first: the needle turns within its own plane and is then
   * tilted. It needs a map, which holds because it is subscribed in build and unsubscribed before
   * the map is forgotten.
   */
  private readonly turn = () => {
    this.needle.style.transform = `rotateX(${this.map!.getPitch()}deg) rotate(${this.map!.getRotation()}deg)`
  }
  protected override build(map: StandInMap) {
    // The angles are read at the moment of the press, so repeated presses add up: two on the
    // second button ask for 60 degrees more.
    const turnBy = (rotation: number, pitch: number) => () =>
      map.glide({ rotation: map.getRotation() + rotation, pitch: map.getPitch() + pitch })
    this.needle.className = 'needle'
    this.element.classList.add('amap-controlbar')
    this.element.append(
      this.needle,
      button('↺', '逆时针旋转', turnBy(-30, 0)),
      button('↻', '顺时针旋转', turnBy(30, 0)),
      button('⌃', '减小倾斜', turnBy(0, -10)),
      button('⌄', '增大倾斜', turnBy(0, 10)),
    )
    map.on(['rotatechange', 'pitchchange'], this.turn)
    this.turn()
  }
  override remove() {
    this.map?.off(['rotatechange', 'pitchchange'], this.turn)
    super.remove()
  }
}

interface HawkEyeOptions extends ControlOptions {
  isOpen?: boolean
  opened?: boolean
  showButton?: boolean
  showRectangle?: boolean
  width?: string
  height?: string
  borderStyle?: string
  borderColor?: string
  borderWidth?: string
}
/** The surroundings in a small frame. */
export class HawkEye extends Control {
  protected override readonly usual = { position: 'RB' as const, offset: [0, 0] as [number, number] }
  private readonly frame = document.createElement('div')
  private readonly picture = document.createElement('canvas')
  /**
   * isOpen wins over opened, and with neither the frame starts open.
   */
  private opened: boolean
  constructor(protected override options: HawkEyeOptions = {}) {
    super(options)
    this.opened = options.isOpen ?? options.opened ?? true
  }
  /**
   * Nothing is drawn while closed, since a hidden frame has no size to measure.
   */
  private readonly update = () => {
    if (!this.map || !this.opened) return
    const [width, height] = [this.frame.clientWidth, this.frame.clientHeight]
    // Setting the size also wipes the canvas, so the last picture doesn't shine through.
    Object.assign(this.picture, { width, height })
    const pen = this.picture.getContext('2d')!
    // Four levels further out than the map but not below 2: zoom 15 gives 11, zoom 5 gives 2. With
    // no turn and no tilt, west and north meet at the top left of the rectangle below.
    const view: View = { ...this.map.view, zoom: Math.max(2, this.map.view.zoom - 4), rotation: 0, pitch: 0 }
    const camera = new Camera(view, width, height)
    paintGround(pen, camera, 0, paletteOf(this.map.getMapStyle()), { traffic: false, solid: false })
    if (this.options.showRectangle === false) return
    // For a turned or tilted map this is the upright box around the visible ground, not its exact
    // outline.
    const { west, east, north, south } = this.map.camera.box()
    const [left, top] = camera.project(west, north)
    const [right, bottom] = camera.project(east, south)
    pen.strokeStyle = '#3a7be0'
    pen.strokeRect(left, top, right - left, bottom - top)
  }
  protected override build(map: StandInMap) {
    // The height follows the width, so giving a width alone keeps the frame square.
    const {
      width = '180px',
      height = width,
      borderStyle = 'solid',
      borderColor = '#b8bec6',
      borderWidth = '1px',
      showButton = true,
    } = this.options
    this.element.classList.add('amap-hawkeye')
    this.frame.style.cssText = `width:${width};height:${height};border:${borderWidth} ${borderStyle} ${borderColor}`
    this.frame.hidden = !this.opened
    this.frame.append(this.picture)
    this.element.append(this.frame)
    if (showButton)
      this.element.append(
        button('◢', '鹰眼', () => {
          if (this.opened) this.close()
          else this.open()
        }),
      )
    map.on(['moveend', 'complete', 'resize'], this.update)
    this.update()
  }
  /**
   * The frame has to be shown before update measures it. Without a map just the state is kept, and
   * build picks it up.
   */
  open() {
    this.opened = true
    this.frame.hidden = false
    this.update()
  }
  close() {
    this.opened = false
    this.frame.hidden = true
  }
  override remove() {
    this.map?.off(['moveend', 'complete', 'resize'], this.update)
    super.remove()
  }
}

interface SwitcherOptions extends ControlOptions {
  defaultType?: 0 | 1
  showTraffic?: boolean
  showRoad?: boolean
}
/** Chooses what the ground looks like and what is laid over it. */
export class MapType extends Control {
  protected override readonly usual = { position: 'RT' as const, offset: [10, 10] as [number, number] }
  /**
   * The first entry has no layer: choosing it takes the others off and leaves the map's own
   * ground.
   */
  protected readonly grounds: { text: string; layer?: Layer }[] = [
    { text: '标准', layer: undefined },
    { text: '卫星', layer: new TileLayer.Satellite() },
  ]
  protected readonly sheets = [{ text: '实时路况', layer: new TileLayer.Traffic() as Layer }]
  constructor(protected override options: SwitcherOptions = {}) {
    super(options)
  }
  protected override build(map: StandInMap) {
    this.element.classList.add('amap-maptype')
    // Radio buttons with one name form a group across the page, so a name of its own keeps two
    // switchers from unchecking each other.
    const name = `ground${Math.random()}`
    const row = (type: string, text: string, checked: boolean, act: (checked: boolean) => void) => {
      const [label, input] = [document.createElement('label'), document.createElement('input')]
      Object.assign(input, { type, name, checked, onchange: () => act(input.checked) })
      label.append(input, text)
      return label
    }
    const { defaultType = 0, showTraffic = false } = this.options
    // Lays the chosen ground and takes off the rest, so at most one of these layers is on the map.
    const lay = (index: number) => {
      for (const [place, { layer }] of this.grounds.entries()) layer?.setMap(place === index ? map : null)
    }
    this.element.append(
      ...this.grounds.map(({ text }, index) => row('radio', text, index === defaultType, () => lay(index))),
      ...this.sheets.map(({ text, layer }) =>
        row('checkbox', text, showTraffic, (checked) => layer.setMap(checked ? map : null)),
      ),
    )
    // Setting checked from code fires no change event, so the defaults are put into effect here.
    if (defaultType) lay(defaultType)
    if (showTraffic) this.sheets[0]!.layer.setMap(map)
  }
}

interface GeolocationOptions extends ControlOptions {
  enableHighAccuracy?: boolean
  timeout?: number
  buttonPosition?: Corner
  buttonOffset?: Pixel | [number, number]
  showButton?: boolean
  showMarker?: boolean
  showCircle?: boolean
  panToLocation?: boolean
  zoomToAccuracy?: boolean
}
type PositionAnswer = (status: 'complete' | 'error', result: object) => void
/**
 * Reports the fixed place here as the current position, without asking the browser for one.
 */
export class Geolocation extends Control {
  protected override readonly usual = { position: 'RB' as const, offset: [10, 110] as [number, number] }
  /**
   * The order counts: getCurrentPosition takes the circle as 0 and the marker as 1. The pair is
   * reused, so repeated calls don't pile up marks.
   */
  private readonly marks = [
    new Circle({
      center: here,
      radius: 60,
      strokeWeight: 1,
      strokeColor: '#3a7be0',
      fillColor: '#3a7be0',
      fillOpacity: 0.12,
      bubble: true,
      zIndex: 5,
    }),
    new Marker({ position: here, content: '<div class="amap-here"></div>', anchor: 'center', title: '当前位置' }),
  ]
  constructor(protected override options: GeolocationOptions = {}) {
    // The options are spread last, so a plain position or offset wins over buttonPosition or
    // buttonOffset.
    super({ position: options.buttonPosition, offset: options.buttonOffset, ...options })
  }
  protected override build() {
    if (this.options.showButton === false) return
    this.element.classList.add('amap-geolocation')
    this.element.append(
      button(
        '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" stroke="currentColor" stroke-width="1.5"><circle cx="9" cy="9" r="5"/><circle cx="9" cy="9" r="1.5" fill="currentColor"/><path d="M9 1v3M9 14v3M1 9h3M14 9h3"/></svg>',
        '定位',
        () => this.getCurrentPosition(),
      ),
    )
  }
  /**
   * Answers after 60 milliseconds, so a listener added right after the call still hears it. The
   * map is looked up after the wait: if the control has been removed meanwhile, nothing moves, but
   * the answer still comes.
   */
  getCurrentPosition(reply?: PositionAnswer) {
    setTimeout(() => {
      const { map } = this
      const { panToLocation = true, zoomToAccuracy = false, showMarker = true, showCircle = true } = this.options
      if (map) {
        this.marks[0]!.setMap(showCircle ? map : null)
        this.marks[1]!.setMap(showMarker ? map : null)
        if (zoomToAccuracy) map.setZoomAndCenter(17, here)
        else if (panToLocation) map.panTo(here)
      }
      const result = {
        info: 'SUCCESS',
        status: 1,
        message: 'Get geolocation success.',
        position: here,
        accuracy: 60,
        location_type: 'html5',
        isConverted: true,
        ...regeocode(here),
      }
      this.emit('complete', result)
      reply?.('complete', result)
    }, 60)
  }
  /**
   * Needs no map and emits no event; the reply alone carries the answer.
   */
  getCityInfo(reply?: PositionAnswer) {
    setTimeout(() => reply?.('complete', { info: 'SUCCESS', ...areaOf(here), center: here.toArray() }))
  }
  /**
   * The marks hang on the map and not in the element, so they have to be taken off separately.
   */
  override remove() {
    for (const mark of this.marks) mark.setMap(null)
    super.remove()
  }
}
