/*
 * Collects the rows of each sheet as they arrive in portions, then builds the workbook when the
 * plan comes, and answers with its bytes or an error text.
 */
import { buildWorkbook, type CellValue, type WorkbookPlan } from './workbook'

/** The rows come first, in portions; the plan comes last, without them. */
export type WorkerMessage = { sheet: number; rows: CellValue[][] } | { plan: WorkbookPlan }
export type WorkerAnswer = { content: ArrayBuffer } | { error: string }

const received: CellValue[][][] = []

addEventListener('message', async ({ data: message }: MessageEvent<WorkerMessage>) => {
  if ('rows' in message) {
    const rows = (received[message.sheet] ??= [])
    for (const row of message.rows) rows.push(row)
    return
  }
  try {
    // As map's callback it gets the sheet's index too; a template's rows are those of sheet 0.
    const complete = <Plan extends { data: CellValue[][] }>(plan: Plan, sheet = 0) => ({
      ...plan,
      data: received[sheet] ?? [],
    })
    const content = await buildWorkbook(
      Array.isArray(message.plan) ? message.plan.map(complete) : complete(message.plan),
    )
    // Transferred, not copied: the buffer is unusable here afterwards.
    postMessage({ content } satisfies WorkerAnswer, { transfer: [content] })
  } catch (error) {
    postMessage({ error: error instanceof Error ? error.message : String(error) } satisfies WorkerAnswer)
  }
})
