import { blankPage, newUuid, pageUuid, type PosterPage, type PosterWidget } from '../canvas/design'
import { poster, updatePage, updateWidgets } from '../canvas/posterStore'

/** A label as it is stored and printed. Its lengths are printer dots, 8 to the millimetre. */
export interface LabelDesign {
  component: PosterWidget[]
  layout: PosterPage
}

export const blankLabel = (): LabelDesign => ({
  component: [],
  layout: blankPage({ name: '打印机', type: 'printer', width: 320, height: 240 }),
})

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Nothing for a text that is no template. One that was written for the printers alone gets what the canvas needs. */
export function parseLabelTemplate(text: string): LabelDesign | undefined {
  let stored: unknown
  try {
    stored = JSON.parse(text)
  } catch {
    return undefined
  }
  if (!isRecord(stored)) return undefined
  const blank = blankLabel().layout
  const layout = { ...blank, ...(isRecord(stored.layout) && stored.layout) }
  const widgets = Array.isArray(stored.component) ? stored.component.filter(isRecord) : []
  return {
    component: widgets.map(
      (widget) => ({ uuid: newUuid(), parent: pageUuid, left: 0, top: 0, ...widget }) as PosterWidget,
    ),
    layout: { ...layout, width: layout.width || blank.width, height: layout.height || blank.height },
  }
}

export function openLabelTemplate({ component, layout }: LabelDesign) {
  updateWidgets(component)
  updatePage(layout)
}

export const labelTemplateText = () =>
  JSON.stringify({ component: poster.dWidgets, layout: poster.dPage } satisfies LabelDesign)
