/*
 * Puts upright page elements on a map: markers with an icon or content and a label, text boxes,
 * and info windows. Options are the shared state; setters pass partial options through change,
 * which rebuilds the DOM in dress only when the look is affected, while place turns the position
 * into a CSS transform for a given camera. Constructors hold the map option back, so elements are
 * built before they are attached. The movement methods in walking run with a marker as their this
 * and keep one running walk per marker in moves, so a new walk replaces the old one.
 */
import type { Camera } from './camera'
import { Bounds, distance, LngLat, Pixel, Size, xOf, yOf, type PointLike } from './geo'
import { Overlay, type OverlayOptions } from './overlay'

export type Anchor =
  | 'top-left'
  | 'top-center'
  | 'top-right'
  | 'middle-left'
  | 'center'
  | 'middle-right'
  | 'bottom-left'
  | 'bottom-center'
  | 'bottom-right'
/** How much of its breadth and height an element moves back so that its anchor lies on the point. */
const anchors: Record<Anchor, [number, number]> = {
  'top-left': [0, 0],
  'top-center': [-50, 0],
  'top-right': [-100, 0],
  'middle-left': [0, -50],
  center: [-50, -50],
  'middle-right': [-100, -50],
  'bottom-left': [0, -100],
  'bottom-center': [-50, -100],
  'bottom-right': [-100, -100],
}
/**
 * A named anchor shifts by percentages of the element's own size, so it holds for content of
 * unknown size. A numeric one names a pixel inside the element: [13, 34] gives
 * translate(-13px,-34px), which puts that pixel on the point.
 */
const anchored = (anchor: Anchor | number[]) =>
  Array.isArray(anchor)
    ? `translate(${-anchor[0]!}px,${-anchor[1]!}px)`
    : `translate(${anchors[anchor].map((part) => `${part}%`).join()})`

export interface StandingOptions extends OverlayOptions {
  position?: PointLike
  offset?: Pixel | number[]
  anchor?: Anchor | number[]
  content?: string | HTMLElement
}

/** What stands on the map as an element of the page, always upright. */
export abstract class Standing<Options extends StandingOptions = StandingOptions> extends Overlay<Options> {
  readonly element = document.createElement('div')
  /**
   * The last transform written. It starts as a text that place can never produce, so the first
   * call always writes, even for a hidden element whose transform is empty.
   */
  private at = 'nowhere yet'

  getPosition() {
    return this.options.position && LngLat.from(this.options.position)
  }
  /**
   * A box of no extent at the position, undefined without one; the element's size on the page
   * plays no part.
   */
  getBounds() {
    const point = this.getPosition()
    return point && new Bounds(point, point)
  }
  getOffset() {
    return Pixel.from(this.options.offset ?? [0, 0])
  }
  setOffset(offset: Pixel | number[]) {
    this.change({ offset } as Partial<Options>)
  }
  getAnchor() {
    return this.options.anchor ?? 'top-left'
  }
  setAnchor(anchor: Anchor | number[]) {
    this.change({ anchor } as Partial<Options>)
  }
  getContent() {
    return this.options.content
  }

  /**
   * Projects the position and moves the element there. Without a position the depth counts as 0,
   * which fails the test below and hides the element. The pixel shift is rounded to whole pixels,
   * and the anchor's translate follows it, so percentages still refer to the element's size.
   */
  place(camera: Camera) {
    const point = this.getPosition()
    const [x, y, near] = point ? camera.project(xOf(point.lng), yOf(point.lat)) : [0, 0, 0]
    const seen = !!point && this.shown && near > 0.2
    const offset = this.getOffset()
    const at = seen
      ? `translate(${Math.round(x + offset.x)}px,${Math.round(y + offset.y)}px) ${anchored(this.getAnchor())}`
      : ''
    // Styles are touched only when the text differs, which spares the page work when place is
    // called and nothing has moved. The text covers offset and anchor too, so a change to either
    // gets through.
    if (at !== this.at) {
      this.element.style.transform = at
      this.element.style.display = seen ? '' : 'none'
      this.at = at
    }
  }
}

/**
 * A picture inside a clipping frame. The setters alter only the stored options; what draw returned
 * earlier keeps its look until a marker is dressed again.
 */
export class Icon {
  className = 'AMap.Icon'
  constructor(
    private options: {
      image?: string
      size?: Size | number[]
      imageSize?: Size | number[]
      imageOffset?: Pixel | number[]
    },
  ) {}
  getImage() {
    return this.options.image ?? ''
  }
  /**
   * Without a size of its own the picture fills the frame's size; with neither, it keeps its
   * natural size.
   */
  getImageSize() {
    return this.options.imageSize ?? this.options.size
  }
  getSize() {
    return this.options.size
  }
  setImage(image: string) {
    this.options.image = image
  }
  setSize(size: Size | number[]) {
    this.options.size = size
  }
  setImageSize(imageSize: Size | number[]) {
    this.options.imageSize = imageSize
  }
  /**
   * Builds new elements on every call, so one Icon can serve several markers. The frame cuts off
   * what sticks out, which allows sprite sheets: size [20, 20], imageSize [100, 20] and
   * imageOffset [-40, 0] show the sheet's columns 40 to 60.
   */
  draw() {
    const [frame, picture] = [document.createElement('div'), document.createElement('img')]
    const [size, imageSize] = [this.getSize(), this.getImageSize()].map((given) => given && Size.from(given))
    const offset = Pixel.from(this.options.imageOffset ?? [0, 0])
    picture.src = this.getImage()
    picture.alt = ''
    picture.draggable = false
    frame.style.cssText = `overflow:hidden;${size ? `width:${size.width}px;height:${size.height}px` : ''}`
    // max-width:none keeps a page style that limits images from squeezing a picture wider than its
    // frame.
    picture.style.cssText = `display:block;max-width:none;${imageSize ? `width:${imageSize.width}px;height:${imageSize.height}px;` : ''}transform:translate(${offset.x}px,${offset.y}px)`
    frame.append(picture)
    return frame
  }
}

const pin =
  '<svg width="26" height="34" viewBox="0 0 26 34"><path d="M13 33C9 25 1 20.5 1 12.5a12 12 0 0 1 24 0C25 20.5 17 25 13 33Z" fill="#2f86eb" stroke="#fff" stroke-width="1.5"/><circle cx="13" cy="12.5" r="4.6" fill="#fff"/></svg>'

export interface LabelOptions {
  content?: string
  offset?: Pixel | number[]
  direction?: 'top' | 'right' | 'bottom' | 'left' | 'center'
}
export interface MarkerOptions extends StandingOptions {
  icon?: string | Icon
  label?: LabelOptions
  title?: string
  clickable?: boolean
  topWhenClick?: boolean
  angle?: number
  animation?: 'AMAP_ANIMATION_NONE' | 'AMAP_ANIMATION_DROP' | 'AMAP_ANIMATION_BOUNCE'
  autoRotation?: boolean
}
/**
 * Times are in milliseconds for each leg, not for the whole path, and a duration wins over speed.
 */
export interface MoveOptions {
  duration?: number
  speed?: number
  autoRotation?: boolean
  aniInterval?: number
}

/**
 * Browser event names on the left, the names a marker emits on the right.
 */
const mouse: Record<string, string> = {
  click: 'click',
  dblclick: 'dblclick',
  contextmenu: 'rightclick',
  mouseenter: 'mouseover',
  mouseleave: 'mouseout',
  mousedown: 'mousedown',
  mouseup: 'mouseup',
  mousemove: 'mousemove',
  touchstart: 'touchstart',
  touchend: 'touchend',
}
/**
 * Shared by all markers and only ever counted up, so the marker raised last gets the largest
 * number; the first gets 101.
 */
let highest = 100

export class Marker<Options extends MarkerOptions = MarkerOptions> extends Standing<Options> {
  className = 'Overlay.Marker'
  private readonly body = document.createElement('div')
  private raised = 0
  protected stopMoving?: () => void

  constructor(options: Options = {} as Options) {
    // The map is withheld because fields such as body exist only once super has returned.
    // Attaching comes last, when the element is dressed and listening.
    super({ ...options, map: undefined })
    this.element.className = 'amap-marker'
    this.element.append(this.body)
    this.dress()
    for (const [native, type] of Object.entries(mouse))
      this.element.addEventListener(native, (event) => this.hear(type, event))
    this.element.addEventListener('pointerdown', (event) => {
      if (this.options.draggable) this.drag(event)
    })
    this.setMap(options.map)
  }

  /**
   * With clickable false, every event of the table is silenced, not only clicks; dragging has its
   * own listener and goes on working. A click is also dropped while the map says it was dragged.
   */
  private hear(type: string, originEvent: Event) {
    if (this.options.clickable === false || (type === 'click' && this.map?.wasDragged)) return
    if (type === 'click' && this.options.topWhenClick) this.rise()
    if (type === 'rightclick') originEvent.preventDefault()
    this.emit(type, { ...this.map?.whereabouts(originEvent as MouseEvent), originEvent })
  }
  private rise() {
    this.raised = ++highest
    this.dress()
  }
  /**
   * The larger of the two counts, so a raised marker at 101 still lies below one whose zIndex is
   * 150.
   */
  override get level() {
    return Math.max(this.options.zIndex ?? 12, this.raised)
  }

  /** Builds the marker's look from its options. */
  protected dress() {
    const { content, icon, label, title, animation, angle = 0, cursor } = this.options
    this.element.title = title ?? ''
    this.element.style.zIndex = String(this.level)
    this.element.style.cursor = cursor ?? 'pointer'
    this.body.className = `amap-marker-content ${animation ? animation.toLowerCase() : ''}`
    this.body.style.rotate = angle ? `${angle}deg` : ''
    // An element given as content is left alone if it is already in place, so dressing again does
    // not detach it. A string is parsed anew each time, which replaces the nodes made from it
    // before.
    if (content instanceof HTMLElement) {
      if (this.body.firstChild !== content) this.body.replaceChildren(content)
    } else if (content) this.body.innerHTML = content
    else
      this.body.replaceChildren(
        icon ? (typeof icon === 'string' ? new Icon({ image: icon }) : icon).draw() : fragment(pin),
      )
    // The old label goes before the early return, so a label without content clears it. The
    // selector looks at direct children only and leaves a like-named element inside the content
    // alone.
    this.element.querySelector(':scope > .amap-marker-label')?.remove()
    if (!label?.content) return
    const tag = document.createElement('div')
    const offset = Pixel.from(label.offset ?? [0, 0])
    tag.className = `amap-marker-label ${label.direction ?? 'none'}`
    tag.style.translate = `${offset.x}px ${offset.y}px`
    tag.innerHTML = label.content
    this.element.append(tag)
  }
  /**
   * The listed keys do not alter what dress builds. Skipping it for them matters most in a drag,
   * which sets the position on each pointer move.
   */
  protected override change(options: Partial<Options>) {
    super.change(options)
    if (Object.keys(options).some((key) => !['position', 'offset', 'visible', 'anchor', 'extData'].includes(key)))
      this.dress()
  }
  /** Without content of its own, a marker is the service's pin, whose tip marks the point. */
  override getAnchor() {
    // The 26 by 34 pin moves 13 pixels left and 34 up. Content, an icon or merely an offset
    // switches to the top left corner, from which the offset then counts.
    return (
      this.options.anchor ??
      (this.options.content || this.options.icon || this.options.offset ? 'top-left' : 'bottom-center')
    )
  }

  setPosition(position: PointLike) {
    this.change({ position } as Partial<Options>)
  }
  setContent(content: string | HTMLElement) {
    this.change({ content } as Partial<Options>)
  }
  getContentDom() {
    return this.body
  }
  getIcon() {
    return this.options.icon
  }
  setIcon(icon: string | Icon) {
    this.change({ icon } as Partial<Options>)
  }
  getLabel() {
    return this.options.label
  }
  setLabel(label: LabelOptions) {
    this.change({ label } as Partial<Options>)
  }
  getTitle() {
    return this.options.title
  }
  setTitle(title: string) {
    this.change({ title } as Partial<Options>)
  }
  getClickable() {
    return this.options.clickable !== false
  }
  setClickable(clickable: boolean) {
    this.change({ clickable } as Partial<Options>)
  }
  getAngle() {
    return this.options.angle ?? 0
  }
  setAngle(angle: number) {
    this.change({ angle } as Partial<Options>)
  }
  getTop() {
    return this.raised > 0
  }
  setTop(top = true) {
    if (top) this.rise()
    else {
      this.raised = 0
      this.dress()
    }
  }
  /**
   * Dropping the raise lets level follow the given zIndex again, even one lower than the raise
   * was.
   */
  override setzIndex(zIndex: number) {
    this.raised = 0
    super.setzIndex(zIndex)
  }

  /**
   * Follows the main button from press to release. Listening on the window keeps the drag going
   * when the pointer leaves the marker. The marker must have a position.
   */
  private drag(down: PointerEvent) {
    if (down.button !== 0 || !this.map) return
    down.stopPropagation()
    down.preventDefault()
    const map = this.map
    // The gap between marker and pointer, added back on each move so the marker does not jump to
    // the pointer. Marker at (100, 80) and press at (104, 70) give (-4, 10); a pointer at (124,
    // 75) then puts the marker at (120, 85).
    const grip = map.pixelOf(this.getPosition()!).subtract(map.whereabouts(down).pixel)
    let moved = false
    const report = (type: string, originEvent: Event) =>
      this.emit(type, { lnglat: this.getPosition(), pixel: map.pixelOf(this.getPosition()!), originEvent })
    const move = (event: PointerEvent) => {
      // Less than 3 pixels from the press still counts as a click. Once the drag has begun this
      // test no longer applies, so the marker can be brought back to its start.
      if (!moved && Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY) < 3) return
      if (!moved) report('dragstart', event)
      moved = true
      this.setPosition(map.containerToLngLat(map.whereabouts(event).pixel.add(grip)))
      report('dragging', event)
    }
    const end = (event: PointerEvent) => {
      removeEventListener('pointermove', move)
      removeEventListener('pointerup', end)
      if (!moved) return
      // Comes before the click that the browser sends after the release, since hear consults the
      // map's drag state to drop it.
      map.markDragged()
      report('dragend', event)
    }
    addEventListener('pointermove', move)
    addEventListener('pointerup', end)
  }
}
const fragment = (html: string) => document.createRange().createContextualFragment(html)

/** What the plugin "AMap.MoveAnimation" teaches markers. Speeds are in kilometres an hour. */
export const walking = {
  moveTo(this: Marker, target: PointLike, options: MoveOptions | number = {}) {
    walking.moveAlong.call(this, [this.getPosition()!, target], options)
  },
  // Walks the marker through the stops, of which there must be at least one. A bare number is the
  // speed. A stop's duration is the time of the leg that leads to it, so the first stop's is not
  // used.
  moveAlong(
    this: Marker,
    path: PointLike[] | { position: PointLike; duration?: number }[],
    given: MoveOptions | number = {},
  ) {
    const options = typeof given === 'number' ? { speed: given } : given
    const stops = path.map((stop) =>
      typeof stop === 'object' && 'position' in stop
        ? { at: LngLat.from(stop.position), duration: stop.duration }
        : { at: LngLat.from(stop as PointLike), duration: undefined },
    )
    const legs = stops.slice(1).map(({ at, duration }, index) => {
      const from = stops[index]!.at
      return {
        from,
        to: at,
        lasts: duration ?? options.duration ?? (distance(from, at) / ((options.speed ?? 100) / 3.6)) * 1000,
      }
    })
    walking.stopMove.call(this)
    // since is the moment the current leg began, not the whole walk.
    let [leg, since, paused, frame] = [0, performance.now(), 0, 0]
    const passed = stops.slice(0, 1).map(({ at }) => at)
    const step = () => {
      // A late frame may span several legs, and the surplus time carries over: with legs of 100
      // ms, a frame at 250 ms lands halfway along the third. A leg lasting 0 is passed here too,
      // so the division below never meets a zero.
      while (leg < legs.length && performance.now() - since >= legs[leg]!.lasts) {
        since += legs[leg]!.lasts
        passed.push(legs[leg++]!.to)
      }
      const now = legs[leg]
      const share = now ? (performance.now() - since) / now.lasts : 1
      const at = now
        ? new LngLat(
            now.from.lng + (now.to.lng - now.from.lng) * share,
            now.from.lat + (now.to.lat - now.from.lat) * share,
          )
        : passed.at(-1)!
      // After the last leg its direction is kept, so the marker does not turn back on arrival.
      const heading = now ?? legs.at(-1)
      const turn =
        options.autoRotation && heading && distance(heading.from, heading.to) > 1
          ? {
              angle: (Math.atan2(heading.to.lng - heading.from.lng, heading.to.lat - heading.from.lat) * 180) / Math.PI,
            }
          : {}
      this.setOptions({ position: at, ...turn })
      this.emit('moving', { passedPos: at, pos: at, passedPath: [...passed, at], index: leg })
      if (now) frame = requestAnimationFrame(step)
      else {
        // The entry goes before the events, so a listener that starts another walk does not have
        // its new entry deleted.
        moves.delete(this)
        this.emit('movealong')
        this.emit('moveend')
      }
    }
    moves.set(this, {
      stop: () => cancelAnimationFrame(frame),
      pause: () => {
        cancelAnimationFrame(frame)
        paused = performance.now()
      },
      resume: () => {
        // Moves the leg's start on by the length of the pause. Stopped 400 ms into a leg for 5
        // seconds, the walk goes on at 400 ms.
        since += performance.now() - paused
        step()
      },
    })
    frame = requestAnimationFrame(step)
  },
  // Leaves the marker where it is and emits nothing; without a walk it does nothing.
  stopMove(this: Marker) {
    moves.get(this)?.stop()
    moves.delete(this)
  },
  pauseMove(this: Marker) {
    moves.get(this)?.pause()
  },
  resumeMove(this: Marker) {
    moves.get(this)?.resume()
  },
}
/**
 * Weak keys, so an entry alone does not keep a marker in memory.
 */
const moves = new WeakMap<Marker, { stop: () => void; pause: () => void; resume: () => void }>()

export interface TextOptions extends MarkerOptions {
  text?: string
  style?: Partial<CSSStyleDeclaration>
}
export class Text extends Marker<TextOptions> {
  override className = 'Overlay.Text'
  /**
   * Runs first from within the Marker constructor, before this class's own fields are set, so it
   * may rely on the options only.
   */
  protected override dress() {
    const box = document.createElement('div')
    box.className = 'amap-text'
    box.innerHTML = this.options.text ?? ''
    // setProperty wants hyphenated names: backgroundColor becomes background-color, and names
    // already hyphenated pass unchanged.
    for (const [name, value] of Object.entries(this.options.style ?? {}))
      box.style.setProperty(
        name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`),
        String(value),
      )
    // Written straight to the options, since change would call dress again without end. It
    // replaces any content given by the caller.
    this.options.content = box
    super.dress()
  }
  override getAnchor() {
    return this.options.anchor ?? 'center'
  }
  getText() {
    return this.options.text ?? ''
  }
  setText(text: string) {
    this.change({ text })
  }
  /**
   * Merges with the earlier style, so properties not named here stay as they were.
   */
  setStyle(style: Partial<CSSStyleDeclaration>) {
    this.change({ style: { ...this.options.style, ...style } })
  }
}

export interface InfoWindowOptions extends StandingOptions {
  isCustom?: boolean
  autoMove?: boolean
  closeWhenClickMap?: boolean
  size?: Size | number[]
  avoid?: number[]
}
export class InfoWindow extends Standing<InfoWindowOptions> {
  className = 'Overlay.InfoWindow'
  constructor(options: InfoWindowOptions = {}) {
    super({ ...options, map: undefined })
    this.element.className = 'amap-info'
    this.dress()
  }
  /**
   * Of size only the width is used; the height follows the content. A custom window gets no close
   * button, so its content has to offer its own way to call close.
   */
  private dress() {
    const { content = '', isCustom, size } = this.options
    const box = document.createElement('div')
    box.className = isCustom ? 'amap-info-custom' : 'amap-info-content'
    if (size) box.style.width = `${Size.from(size).width}px`
    box.append(content instanceof HTMLElement ? content : fragment(content))
    if (!isCustom) {
      const close = document.createElement('button')
      close.className = 'amap-info-close'
      close.textContent = '×'
      close.ariaLabel = '关闭'
      close.onclick = () => this.close()
      box.append(close)
    }
    this.element.replaceChildren(box)
  }
  protected override change(options: Partial<InfoWindowOptions>) {
    super.change(options)
    if ('content' in options || 'size' in options) {
      this.dress()
      // Emitted after the rebuild, so listeners find the new content in the element.
      this.emit('change')
    }
  }
  override getAnchor() {
    return this.options.anchor ?? 'bottom-center'
  }
  get closesOnClick() {
    return !!this.options.closeWhenClickMap
  }

  /**
   * The map's call to clear info windows comes first, then this one is attached and made visible,
   * which undoes an earlier hiding. Without a position the previous one stays. Revealing comes
   * last, once the element has been attached, and happens unless autoMove is false.
   */
  open(map: NonNullable<ReturnType<InfoWindow['getMap']>>, position?: PointLike) {
    map.clearInfoWindow(this)
    if (position) this.options.position = position
    this.setMap(map)
    this.change({ visible: true })
    this.emit('open')
    if (this.options.autoMove !== false) map.reveal(this.element, this.options.avoid)
  }
  close() {
    // Closing a window that has no map emits no 'close'.
    if (!this.map) return
    this.setMap(null)
    this.emit('close')
  }
  getIsOpen() {
    return !!this.map
  }
  setPosition(position: PointLike) {
    this.change({ position })
  }
  setContent(content: string | HTMLElement) {
    this.change({ content })
  }
  setSize(size: Size | number[]) {
    this.change({ size })
  }
}
