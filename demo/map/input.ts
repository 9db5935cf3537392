/*
 * Turns what hands and keys do on the container into movements of the map and events for shapes
 * and map. `listen` attaches the container's listeners under one abort signal; a pointerdown goes
 * on to `press`, which chooses a `Movement` and follows that pointer on the window until release.
 * The pressed pointers share one `fingers` map, so a second finger makes the gesture a pinch. A
 * tool on the map is asked first at presses, clicks and double clicks, and can keep them to
 * itself.
 */
import { worldSize } from './geo'
import type { StandInMap, Whereabouts } from './map'
import type { Shape } from './shapes'

/**
 * Pixels from the place of the press; a shorter way is still a click.
 */
const farEnough = 4
const heard = {
  mousedown: 'mousedown',
  mouseup: 'mouseup',
  touchstart: 'touchstart',
  touchend: 'touchend',
  touchmove: 'touchmove',
}

/** Hands and keys on the map: drag, turn, wheel, pinch, and what is told to shapes and to the map. */
export function listen(map: StandInMap, container: HTMLElement, signal: AbortSignal) {
  const on = <K extends keyof HTMLElementEventMap>(
    type: K,
    run: (event: HTMLElementEventMap[K]) => void,
    options: AddEventListenerOptions = {},
  ) => container.addEventListener(type, run, { signal, ...options })
  const within = (event: Event, names: string) => event.target instanceof Element && !!event.target.closest(names)
  const isElsewhere = (event: Event) => within(event, '.amap-controls, .amap-marker, .amap-info')
  // A plain div has a tabIndex of -1 and would never get the key events; a higher value set by the
  // page is kept.
  container.tabIndex = Math.max(0, container.tabIndex)

  /** The shape under the mouse hears it first; the map hears it when the shape lets it through. */
  const tell = (type: string, event: MouseEvent) => {
    const where = map.whereabouts(event)
    const shape = map.shapeAt(where.pixel)
    shape?.emit(type, where)
    if (!shape || shape.bubbles) map.emit(type, where)
  }

  on('click', (event) => {
    // The browser also sends a click at the end of a drag, and `wasDragged` is still true then.
    if (isElsewhere(event) || map.wasDragged) return
    if (map.tool?.click?.(map.whereabouts(event))) return
    tell('click', event)
    map.closeWindows()
  })
  on('dblclick', (event) => {
    if (isElsewhere(event)) return
    if (map.tool?.double?.(map.whereabouts(event))) return
    tell('dblclick', event)
    // Rounding leads to a whole level: from 13.4 the map goes to 14, from 13.6 to 15.
    if (map.status.doubleClickZoom && map.status.zoomEnable)
      map.glide({ zoom: Math.round(map.view.zoom + 1) }, false, 260, map.whereabouts(event).pixel)
  })
  on('contextmenu', (event) => {
    if (within(event, '.amap-controls, .amap-info')) return
    event.preventDefault()
    if (map.wasDragged || within(event, '.amap-marker')) return
    // Taken before the event goes out, so that the same tool gets `right` even if a listener
    // replaces `map.tool`.
    const { tool } = map
    if (tool?.right) map.emit('rightclick', map.whereabouts(event))
    else tell('rightclick', event)
    tool?.right?.()
  })
  for (const [native, type] of Object.entries(heard))
    on(native as 'mousedown', (event) => {
      if (!isElsewhere(event) && 'clientX' in event) tell(type, event)
    })

  // A map that is taken by a marker's picture moves; the browser would carry the picture away.
  on('dragstart', (event) => event.preventDefault())

  let hovered: Shape | undefined
  on('mousemove', (event) => {
    const where = map.whereabouts(event)
    map.tool?.move?.(where)
    // While a button is held nothing counts as hovered, so dragging across shapes sends them no
    // mouseover.
    const shape = isElsewhere(event) || event.buttons ? undefined : map.shapeAt(where.pixel)
    if (shape !== hovered) {
      hovered?.emit('mouseout', where)
      shape?.emit('mouseover', where)
      hovered = shape
      map.surface.style.cursor =
        map.tool?.cursor ??
        (shape ? (shape.getCursor() ?? (shape.hasEvents('click') ? 'pointer' : '')) : map.getDefaultCursor())
    }
    shape?.emit('mousemove', where)
    map.emit('mousemove', where)
  })

  // The zoom the wheel has asked for and when it last turned. The view lags behind while it
  // glides, so quick turns add to `wanted` instead.
  let [wanted, turned] = [0, 0]
  on(
    'wheel',
    (event) => {
      if (within(event, '.amap-controls, .amap-info') || !map.status.scrollWheel || !map.status.zoomEnable) return
      event.preventDefault()
      map.emit('mousewheel', { originEvent: event })
      // Scrolling up gives a negative deltaY, hence the minus. 100 pixels or 3 lines make one
      // notch, and one event counts for one notch at most.
      const notches = Math.max(-1, Math.min(1, -event.deltaY / (event.deltaMode ? 3 : 100)))
      // From zoom 13, one notch asks for 13.6; a second within 300 ms asks for 14.2, even if the
      // view has only reached 13.3.
      wanted = (performance.now() - turned < 300 ? wanted : map.view.zoom) + notches * (event.ctrlKey ? 0.4 : 0.6)
      const [nearest, furthest] = map.getZooms()
      // Without this limit, turns beyond the end would pile up and have to be turned back first.
      wanted = Math.min(furthest, Math.max(nearest, wanted))
      turned = performance.now()
      map.glide({ zoom: wanted }, false, 220, map.whereabouts(event).pixel)
    },
    { passive: false },
  )

  on('keydown', (event) => {
    // Keys pressed in a field inside the container are left to that field.
    if (!map.status.keyboardEnable || event.target !== container) return
    // Pixels by which the picture moves: the left arrow pushes it to the right, which shows more
    // of what lies on the left.
    const way = { ArrowLeft: [100, 0], ArrowRight: [-100, 0], ArrowUp: [0, 100], ArrowDown: [0, -100] }[event.key]
    if (way) map.panBy(way[0]!, way[1]!)
    else if (event.key === '+' || event.key === '=') map.zoomIn()
    else if (event.key === '-') map.zoomOut()
    else return
    event.preventDefault()
  })

  const fingers = new Map<number, PointerEvent>()
  // Caught on the way down, so the flag is reset before the elements inside handle the press.
  on(
    'pointerdown',
    () => {
      map.wasDragged = false
    },
    { capture: true },
  )
  on('pointerdown', (event) => {
    if (!within(event, '.amap-controls, .amap-info')) press(map, event, fingers, signal)
  })
}

/** From the press of a button to its release. */
function press(map: StandInMap, down: PointerEvent, fingers: Map<number, PointerEvent>, signal: AbortSignal) {
  fingers.set(down.pointerId, down)
  const start = map.whereabouts(down)
  // A pointer that is not followed must leave `fingers`, or the next press would be taken for the
  // second finger of a pinch.
  if (down.button === 0 && map.tool?.press?.(start)) return void fingers.delete(down.pointerId)
  // With a tool that wants clicks, shapes stay put and the press moves the map.
  const shape = down.button === 0 && !map.tool?.click ? map.shapeAt(start.pixel) : undefined
  const move = shape?.getDraggable()
    ? dragShape(shape, start)
    : down.button === 2
      ? turnMap(map, start)
      : dragMap(map, start)
  if (!move) return void fingers.delete(down.pointerId)
  const done = new AbortController()
  // Ends the gesture when the map is destroyed. Its own signal removes this listener after a
  // normal release, so none pile up on the long-lived one.
  signal.addEventListener('abort', () => done.abort(), { signal: done.signal })
  const listening = { signal: done.signal }
  let moved = false
  // On the window, so that a pointer that leaves the container is still followed and its release
  // noticed.
  addEventListener(
    'pointermove',
    (event) => {
      if (event.pointerId !== down.pointerId) return
      const where = map.whereabouts(event)
      if (fingers.size === 2) {
        moved = true
        pinch(map, fingers, event)
      }
      // Only after `pinch`, which reads this finger's previous position from the map.
      fingers.set(event.pointerId, event)
      if (
        fingers.size > 1 ||
        (!moved && Math.hypot(where.pixel.x - start.pixel.x, where.pixel.y - start.pixel.y) < farEnough)
      )
        return
      if (!moved) move.start(where)
      moved = true
      move.to(where)
    },
    listening,
  )
  const end = (event: PointerEvent) => {
    if (event.pointerId !== down.pointerId) return
    fingers.delete(event.pointerId)
    done.abort()
    if (!moved) return
    // Set before the click that follows the release, so that the click handler ignores it.
    map.markDragged()
    move.end(map.whereabouts(event))
  }
  addEventListener('pointerup', end, listening)
  addEventListener('pointercancel', end, listening)
}

interface Movement {
  start: (where: Whereabouts) => void
  to: (where: Whereabouts) => void
  end: (where: Whereabouts) => void
}

function dragMap(map: StandInMap, from: Whereabouts): Movement | undefined {
  if (!map.status.dragEnable) return undefined
  const held = map.camera.unproject(from.pixel.x, from.pixel.y)
  const trail: { x: number; y: number; time: number }[] = []
  return {
    start: () => {
      map.grab()
      map.emit('dragstart')
      map.surface.classList.add('dragged')
    },
    to: ({ pixel }) => {
      const [x, y] = map.camera.unproject(pixel.x, pixel.y)
      // Shifts the view by the gap between the ground first taken hold of and the ground now under
      // the pointer, so the held place stays under the hand.
      map.drag({ x: map.view.x + held[0] - x, y: map.view.y + held[1] - y })
      map.emit('dragging')
      trail.push({ x: map.view.x, y: map.view.y, time: performance.now() })
    },
    end: () => {
      map.surface.classList.remove('dragged')
      map.emit('dragend')
      // A hand that rests before letting go leaves no recent steps, and the map stays where it is.
      const recent = trail.filter(({ time }) => performance.now() - time < 90)
      const [first, last] = [recent[0], recent.at(-1)]
      const time = first && last ? last.time - first.time : 0
      // The speed over the last steps, carried on for 130 ms.
      const throwBy = (axis: 'x' | 'y') => ((last![axis] - first![axis]) / time) * 130
      // The time is tested first: with no steps or a single one it is 0, and `throwBy` would have
      // nothing to divide by. A throw under 12 pixels is not worth a glide.
      if (time < 15 || !map.status.jogEnable || Math.hypot(throwBy('x'), throwBy('y')) * worldSize(map.view.zoom) < 12)
        map.release()
      else map.glide({ x: map.view.x + throwBy('x'), y: map.view.y + throwBy('y') }, false, 420)
    },
  }
}

/** The right button turns and tilts a map in 3D. */
function turnMap(map: StandInMap, from: Whereabouts): Movement | undefined {
  if (map.getViewMode() !== '3D') return undefined
  const { rotation, pitch } = map.view
  return {
    start: () => map.grab(),
    // Counted from the press, not from the last step: 100 pixels to the right turn by 40 degrees,
    // 100 pixels down lower the pitch by 30.
    to: ({ pixel }) =>
      map.drag({
        ...(map.status.rotateEnable && { rotation: rotation + (pixel.x - from.pixel.x) * 0.4 }),
        ...(map.status.pitchEnable && { pitch: pitch - (pixel.y - from.pixel.y) * 0.3 }),
      }),
    end: () => map.release(),
  }
}

function dragShape(shape: Shape, from: Whereabouts): Movement {
  let last = from.lnglat
  return {
    start: (where) => {
      shape.emit('dragstart', where)
    },
    to: (where) => {
      // `shift` gets only the step since the last call, so `last` has to follow each time.
      shape.shift(where.lnglat.lng - last.lng, where.lnglat.lat - last.lat)
      last = where.lnglat
      shape.emit('dragging', where)
    },
    end: (where) => {
      shape.emit('dragend', where)
    },
  }
}

function pinch(map: StandInMap, fingers: Map<number, PointerEvent>, event: PointerEvent) {
  if (!map.status.touchZoom) return
  const other = [...fingers.values()].find(({ pointerId }) => pointerId !== event.pointerId)!
  const before = fingers.get(event.pointerId)!
  // At least 20 pixels, so that fingers almost touching cause neither a division by zero nor a
  // leap in zoom.
  const apart = (one: PointerEvent) =>
    Math.max(20, Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY))
  const middle = map.whereabouts(event).pixel.add(map.whereabouts(other).pixel).multiplyBy(0.5)
  const ground = map.camera.unproject(middle.x, middle.y)
  map.grab()
  // Fingers going from 100 to 200 pixels apart add one level, as the logarithm of 2 is 1.
  map.drag({ zoom: map.view.zoom + Math.log2(apart(event) / apart(before)) })
  // Asked again after the zoom has changed the camera; the difference brings the ground between
  // the fingers back to its place.
  const [x, y] = map.camera.unproject(middle.x, middle.y)
  map.drag({ x: map.view.x + ground[0] - x, y: map.view.y + ground[1] - y })
}
