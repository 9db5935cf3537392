/** Parses a large JSON text in a worker. Resolves `undefined` when it is no JSON. */
export function parseInWorker<Value>(file: Blob): Promise<Value | undefined> {
  const worker = new Worker(new URL('./parseJson.worker.ts', import.meta.url), { type: 'module' })
  return new Promise<Value | undefined>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Value | undefined>) => resolve(data)
    worker.onerror = () => reject(new Error('响应加载失败，请稍后重试'))
    worker.postMessage(file)
  }).finally(() => worker.terminate())
}
