/*
 * Holds the sheets that can be laid on a map, their options and their link to it. `setMap` signs a
 * layer off from one map and on to the next; later changes pass through `change`, which styles the
 * element, if there is one, and asks for a repaint. The map then calls `paint` with its camera.
 * Satellite, traffic and road layers paint nothing themselves: the map reads their `kind` and
 * draws the ground accordingly. `HeatMap` fills a canvas of its own, and `CustomLayer` calls the
 * page's `render`.
 */
import type { Camera } from './camera'
import { Events } from './events'
import { xOf, yOf } from './geo'
import { pixelsPerMetre } from './ground'
import type { StandInMap } from './map'

export interface LayerOptions {
  map?: StandInMap
  visible?: boolean
  opacity?: number
  zIndex?: number
  zooms?: [number, number]
}

/** A sheet between the ground and what lies on it. */
export class Layer extends Events {
  readonly kind: 'ground' | 'satellite' | 'traffic' | 'roads' | 'own' = 'ground'
  element?: HTMLElement
  protected map: StandInMap | null = null
  constructor(protected options: LayerOptions = {}) {
    super()
    // Waits until the constructors of the subclasses have run; before that `element` is not yet
    // set and the map could not take it in.
    if (options.map) queueMicrotask(() => this.setMap(options.map!))
  }

  paint(_camera: Camera) {}
  getMap() {
    return this.map
  }
  /**
   * Leaves the old map before joining the new one, as leaving removes the element from the page.
   * With null the layer only leaves.
   */
  setMap(map: StandInMap | null) {
    if (this.map === map) return
    this.map?.forgetLayer(this)
    this.map = map
    map?.keepLayer(this)
  }
  getVisible() {
    // Visible unless the option is exactly false, so a missing one means shown.
    return this.options.visible !== false
  }
  private change(options: LayerOptions) {
    // Writes into the very object that was given to the constructor.
    Object.assign(this.options, options)
    if (this.element)
      Object.assign(this.element.style, {
        display: this.getVisible() ? '' : 'none',
        opacity: String(this.options.opacity ?? 1),
        zIndex: String(this.options.zIndex ?? 0),
      })
    // Needed without an element too, because the ground depends on which layers are visible.
    this.map?.repaint()
  }
  show() {
    this.change({ visible: true })
  }
  hide() {
    this.change({ visible: false })
  }
  getOpacity() {
    return this.options.opacity ?? 1
  }
  setOpacity(opacity: number) {
    this.change({ opacity })
  }
  getzIndex() {
    return this.options.zIndex ?? 0
  }
  setzIndex(zIndex: number) {
    this.change({ zIndex })
  }
  getOptions() {
    return { ...this.options }
  }
  setOptions(options: LayerOptions) {
    this.change(options)
  }
  destroy() {
    this.setMap(null)
  }
}
class Satellite extends Layer {
  override readonly kind = 'satellite'
}
class Traffic extends Layer {
  override readonly kind = 'traffic'
}
class RoadNet extends Layer {
  override readonly kind = 'roads'
}
/**
 * Can be constructed itself and also carries the three special layers as properties.
 */
export const TileLayer = Object.assign(class extends Layer {}, { Satellite, Traffic, RoadNet })

export interface CustomLayerOptions extends LayerOptions {
  render?: () => void
  alwaysRender?: boolean
}
/** A layer that the page draws itself, such as a chart. */
export class CustomLayer extends Layer {
  override readonly kind = 'own'
  render?: () => void
  constructor(
    override element: HTMLElement,
    options: CustomLayerOptions = {},
  ) {
    super(options)
    this.render = options.render
    Object.assign(element.style, { position: 'absolute', left: '0', top: '0' })
  }
  override paint() {
    if (this.getVisible()) this.render?.()
  }
}

export interface HeatMapOptions extends LayerOptions {
  radius?: number
  gradient?: Record<string, string>
  opacity?: number
  '3d'?: object
}
interface HeatPoint {
  lng: number
  lat: number
  count?: number
}
const usualGradient = { 0.25: '#4c7df0', 0.45: '#35c0c9', 0.65: '#7ed957', 0.85: '#ffd23f', 1: '#f2513d' }

/** Warm where many points lie close together. */
export class HeatMap extends Layer {
  override readonly kind = 'own'
  override element = document.createElement('canvas')
  private data: { data: HeatPoint[]; max: number } = { data: [], max: 1 }
  private colours?: Uint8ClampedArray
  constructor(
    map: StandInMap,
    protected override options: HeatMapOptions = {},
  ) {
    super(options)
    this.element.style.cssText = 'position:absolute;left:0;top:0;width:100%;height:100%'
    this.setMap(map)
  }
  getDataSet() {
    return this.data
  }
  /**
   * `max` is the count that gives full warmth at the middle of a point: with a `max` of 10, a
   * count of 5 gives half.
   */
  setDataSet({ data, max = 1 }: { data: HeatPoint[]; max?: number }) {
    this.data = { data, max }
    this.map?.repaint()
  }
  addDataPoint(lng: number, lat: number, count = 1) {
    this.data.data.push({ lng, lat, count })
    this.map?.repaint()
  }
  override setOptions(options: HeatMapOptions) {
    // Lets the next painting build the colour table from the new options.
    this.colours = undefined
    super.setOptions(options)
  }

  /**
   * Works in two passes: the points first add up as mere opacity, then each pixel's opacity is
   * exchanged for a colour.
   */
  override paint(camera: Camera) {
    // One pixel of this canvas stands for 4 by 4 on the screen, and the element's style stretches
    // it again. Blurred spots lose little by it, and the loop below has a sixteenth of the work.
    const coarse = 4
    const [width, height] = [Math.ceil(camera.width / coarse), Math.ceil(camera.height / coarse)]
    // Setting the size also empties the canvas, so the early return below leaves nothing old
    // behind.
    Object.assign(this.element, { width, height })
    const pen = this.element.getContext('2d')!
    if (!this.getVisible() || !this.data.data.length) return
    // With a 3D look the radius counts metres on the ground, otherwise pixels.
    const radius = (this.options.radius ?? 30) * (this.options['3d'] ? pixelsPerMetre(camera) : 1)
    for (const { lng, lat, count = 1 } of this.data.data) {
      const [x, y, near] = camera.project(xOf(lng), yOf(lat))
      const reach = (Math.max(12, radius) * near) / coarse
      const warmth = pen.createRadialGradient(x / coarse, y / coarse, 0, x / coarse, y / coarse, reach)
      // Opacity builds up where spots overlap: two of 0.5 make 0.75.
      warmth.addColorStop(0, `rgba(0,0,0,${Math.min(1, count / this.data.max)})`)
      warmth.addColorStop(1, 'rgba(0,0,0,0)')
      pen.fillStyle = warmth
      pen.fillRect(x / coarse - reach, y / coarse - reach, reach * 2, reach * 2)
    }
    const picture = pen.getImageData(0, 0, width, height)
    const colours = (this.colours ??= gradient(this.options.gradient ?? usualGradient))
    for (let i = 0; i < picture.data.length; i += 4) {
      const warmth = picture.data[i + 3]!
      // The table has four bytes for each of 256 steps, so a warmth of 128 reads from byte 512.
      for (let channel = 0; channel < 3; channel++) picture.data[i + channel] = colours[warmth * 4 + channel]!
      // A warmth of 100 gives an opacity of 140; from 118 on it stays at 165, so that the ground
      // shows through even the hottest spots.
      picture.data[i + 3] = Math.min(warmth * 1.4, 165)
    }
    pen.putImageData(picture, 0, 0)
  }
}

/**
 * Paints the stops on a strip 256 pixels wide and reads it back as a table. The keys must be
 * numbers from 0 to 1, as `addColorStop` throws on others.
 */
function gradient(stops: Record<string, string>) {
  const strip = document.createElement('canvas')
  Object.assign(strip, { width: 256, height: 1 })
  const pen = strip.getContext('2d')!
  const ramp = pen.createLinearGradient(0, 0, 256, 0)
  for (const [at, colour] of Object.entries(stops)) ramp.addColorStop(Number(at), colour)
  pen.fillStyle = ramp
  pen.fillRect(0, 0, 256, 1)
  return pen.getImageData(0, 0, 256, 1).data
}
