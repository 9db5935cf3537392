import { buildWorkbook, type WorkbookPlan } from './workbook'

export type WorkerAnswer = { content: ArrayBuffer } | { error: string }

addEventListener('message', async ({ data: plan }: MessageEvent<WorkbookPlan>) => {
  try {
    const content = await buildWorkbook(plan)
    postMessage({ content } satisfies WorkerAnswer, { transfer: [content] })
  } catch (error) {
    postMessage({ error: error instanceof Error ? error.message : String(error) } satisfies WorkerAnswer)
  }
})
