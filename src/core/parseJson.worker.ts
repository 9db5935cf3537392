addEventListener('message', async ({ data: file }: MessageEvent<Blob>) => {
  try {
    postMessage(JSON.parse(await file.text()))
  } catch {
    postMessage(undefined)
  }
})
