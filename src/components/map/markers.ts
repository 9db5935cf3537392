import { loadMapPlugins } from './amap'
import type { MapService, MarkerOptions, Point } from './mapService'

/** The markers of a map by name. A name that is put again changes its marker in place, so nothing flickers when lists are read anew. */
export class MarkerRegistry {
  private readonly markers = new Map<string, { marker: AMap.Marker; click?: () => void }>()
  constructor(
    private readonly map: AMap.Map,
    private readonly service: MapService,
  ) {}

  get(name: string): AMap.Marker | undefined {
    return this.markers.get(name)?.marker
  }

  put(name: string, options: MarkerOptions, click?: () => void): AMap.Marker {
    const known = this.markers.get(name)
    if (known) {
      known.click = click
      change(known.marker, options)
      return known.marker
    }
    const marker = new this.service.Marker({ ...options, map: this.map })
    this.markers.set(name, { marker, click })
    marker.on('click', () => this.markers.get(name)?.click?.())
    return marker
  }
  remove(name: string) {
    this.get(name)?.remove()
    this.markers.delete(name)
  }
  /** Removes every marker of a kind ("deliverer_") that isn't named. */
  keep(prefix: string, names: Iterable<string>) {
    const kept = new Set(names)
    for (const name of this.markers.keys()) if (name.startsWith(prefix) && !kept.has(name)) this.remove(name)
  }
  clear() {
    for (const name of [...this.markers.keys()]) this.remove(name)
  }
}

function change(
  marker: AMap.Marker,
  { position, content, icon, label, offset, zIndex, extData, title, angle }: MarkerOptions,
) {
  if (position) marker.setPosition(position as [number, number])
  if (content && content !== marker.getContent()) marker.setContent(content)
  if (icon) marker.setIcon(icon)
  if (label) marker.setLabel(label)
  if (offset) marker.setOffset(offset)
  if (zIndex !== undefined) marker.setzIndex(zIndex)
  if (extData !== undefined) marker.setExtData(extData)
  if (title !== undefined) marker.setTitle(title)
  if (angle !== undefined) marker.setAngle(angle)
}

/** Lets a marker walk to a point, turned into its direction. Kilometres an hour. */
export async function walkTo(marker: AMap.Marker, point: Point, speed: number) {
  await loadMapPlugins(['AMap.MoveAnimation'])
  marker.moveTo(point, { speed, autoRotation: true })
}

const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)')
/** Lets a marker glide to a point, upright. Who wants no motion sees it there at once. */
export async function glideTo(marker: AMap.Marker, point: [number, number], duration = 1000) {
  if (reducedMotion.matches) return marker.setPosition(point)
  await loadMapPlugins(['AMap.MoveAnimation'])
  marker.moveTo(point, { duration, autoRotation: false })
}
