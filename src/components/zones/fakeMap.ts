import type { OpenMap } from '../map/useMap'
import type { RingPoint } from './zone'

class Polygon {
  ring: RingPoint[] = []
  click = () => {}
  constructor(look = {}) {
    this.setOptions(look)
  }
  setOptions({ path = [] }: { path?: [number, number][] }) {
    this.ring = path.map(([lng, lat]) => ({ lng, lat }))
  }
  getPath() {
    return this.ring
  }
  on(_type: 'click', listener: () => void) {
    this.click = listener
  }
}

/** For unit tests: a map without a picture. Its `tool` is what a person draws or adjusts an outline with. */
export function fakeMap() {
  const shapes = new Set<Polygon>()
  const tools = new Set<PolygonEditor>()

  class PolygonEditor {
    private readonly listeners: Record<string, (event: { target: Polygon }) => void> = {}
    constructor(
      _map: unknown,
      private readonly target = new Polygon(),
    ) {}
    setAdsorbPolygons() {}
    on(type: string, listener: (event: { target: Polygon }) => void) {
      this.listeners[type] = listener
    }
    open() {
      tools.add(this)
      if (tools.size > 1) throw new Error('The tool before is still open')
    }
    close() {
      tools.delete(this)
    }
    changed(ring: RingPoint[]) {
      this.target.ring = ring
      this.listeners.addnode!({ target: this.target })
    }
    /** The map's own way to end a drawing. */
    finished() {
      this.listeners.add!({ target: this.target })
    }
  }

  const map = {
    on() {},
    add: (shape: Polygon) => shapes.add(shape),
    remove: (shape: Polygon) => shapes.delete(shape),
    setFitView() {},
    getCenter: () => ({ lng: 0, lat: 0 }),
  }
  const service = { Polygon, PolygonEditor, GeometryUtil: { ringArea: () => 1234567 } }
  const markers = { remove() {} }
  return {
    open: { map, service, markers } as unknown as OpenMap,
    shapes: () => [...shapes],
    tool: () => [...tools][0]!,
  }
}
