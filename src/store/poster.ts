/*
 * Registers a store module that consists of initial state alone: its mutations and actions are
 * empty, so it defines no commit or dispatch of its own.
 */
import { defineModule } from './define'

interface Size {
  width: number
  height: number
}
interface Position {
  x: number
  y: number
}

/** The canvas of the poster and label designers. Never saved. */
export interface PosterState {
  dZoom: number
  dScreen: Size
  gridSize: Size
  dActiveWidgetXY: Position
  dMouseXY: Position
  dMoving: boolean
  dResizing: boolean
  dShowRefLine: boolean
  dActiveElement: object
  dCopyElement: object[]
  dHoverUuid: string
  dPage: object
  dWidgets: object[]
  /**
   * With a length of 0 no zero-based index is valid, so -1 marks that there is no current entry.
   */
  dHistoryParams: { index: number; length: number }
  dSelectWidgets: object[]
}

export const poster = defineModule({
  // Being a function, it builds new nested objects and arrays at each call.
  state: (): PosterState => ({
    dZoom: 100,
    dScreen: { width: 0, height: 0 },
    gridSize: { width: 0, height: 0 },
    dActiveWidgetXY: { x: 0, y: 0 },
    dMouseXY: { x: 0, y: 0 },
    dMoving: false,
    dResizing: false,
    dShowRefLine: true,
    dActiveElement: {},
    dCopyElement: [],
    dHoverUuid: '-1',
    dPage: {},
    dWidgets: [],
    dHistoryParams: { index: -1, length: 0 },
    dSelectWidgets: [],
  }),
  mutations: {},
  actions: {},
})
