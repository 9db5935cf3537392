import type { OpenMap } from '@/components/map/useMap'
import { colourOf, fitMargins, pathOf, pointsOf, shapeLook } from '@/components/zones/zone'
import { isClosed, type AreaCanvas, type AreaRow } from './areaEditor'

/** The map service's side of the area editor: one polygon for each closed outline. */
export function createAreaCanvas({ map, service }: OpenMap, clicked: (row: AreaRow) => void): AreaCanvas {
  const shapes = new Map<AreaRow, AMap.Polygon>()
  let shown: AreaRow[] = []

  function addShape(row: AreaRow, look: AMap.PolygonOptions) {
    // The map hears clicks on its areas too, or no outline could begin or end there.
    const shape = new service.Polygon({ ...look, bubble: true })
    shape.on('click', () => clicked(row))
    shapes.set(row, shape)
    map.add(shape)
  }

  function openEditor(row: AreaRow) {
    const colour = colourOf(shown.indexOf(row))
    const editor = new service.PolygonEditor(map, shapes.get(row), {
      createOptions: { strokeColor: colour, fillColor: colour },
    })
    editor.setAdsorbPolygons([...shapes.values()])
    editor.open()
    return editor
  }

  return {
    show(rows) {
      shown = rows
      for (const [row, shape] of shapes) {
        if (rows.includes(row) && isClosed(row)) continue
        map.remove(shape)
        shapes.delete(row)
      }
      for (const [index, row] of rows.entries()) {
        if (!isClosed(row)) continue
        const look = shapeLook(row.zone.area, index)
        if (shapes.has(row)) shapes.get(row)!.setOptions(look)
        else addShape(row, look)
      }
    },

    draw(row, changed, finished) {
      const pencil = openEditor(row)
      let isOpen = true
      pencil.on('addnode', ({ target }: { target: AMap.Polygon }) => isOpen && changed(pointsOf(target)))
      pencil.on('add', ({ target }: { target: AMap.Polygon }) => {
        if (isOpen) changed(pointsOf(target))
        if (isOpen) finished()
        map.remove(target)
      })
      return () => {
        isOpen = false
        pencil.close()
      }
    },

    adjust(row, changed) {
      const handles = openEditor(row)
      const report = () => changed(pointsOf(shapes.get(row)!))
      for (const change of ['adjust', 'addnode', 'removenode'] as const) handles.on(change, report)
      return () => {
        handles.close()
        report()
      }
    },

    fit(rows) {
      const wanted = rows.flatMap((row) => shapes.get(row) ?? [])
      if (wanted.length) map.setFitView(wanted, false, fitMargins)
    },
    squareMetres: (ring) => service.GeometryUtil.ringArea(pathOf(ring)),
    centre: () => map.getCenter(),
  }
}
