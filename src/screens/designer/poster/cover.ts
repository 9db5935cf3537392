import { ref } from 'vue'
import { fetchUploadToken } from '@/api/FileApi'
import { notifyError } from '@/core/notice'
import { RequestError, required } from '@/core/request'
import { sleep } from '@/core/tools'
import { uploadFile } from '@/core/upload'
import { pageUuid } from '../canvas/design'
import { poster, selectWidget, updatePageData, watchOpenDesign } from '../canvas/posterStore'

const fileName = '海报.png'
const settleTime = 100

/** The canvas as a PNG of the page's own size, without grid, guides, handles and marks. */
async function drawCanvas(canvas: HTMLElement): Promise<Blob> {
  const { domToBlob } = await import('modern-screenshot')
  const { width, height, opacity } = poster.dPage
  let missesPicture = false
  const picture = await domToBlob(canvas, {
    width,
    height,
    font: false,
    style: { position: 'relative', inset: '0', transform: 'none', boxShadow: 'none', opacity: String(opacity) },
    filter: (node) => !(node instanceof Element && node.hasAttribute('data-aid')),
    onCloneEachNode: (node) => void (node instanceof HTMLElement && (node.style.outline = 'none')),
    fetch: {
      // What the page loaded as a plain picture is cached without the headers that a cross-origin read needs.
      requestInit: { cache: 'reload' },
      placeholderImage() {
        missesPicture = true
        return 'data:,'
      },
    },
  })
  if (missesPicture) throw new Error('海报中有图片加载失败')
  return picture
}

/** Draws the open poster, uploads the picture and makes it the cover. */
export function useCover() {
  const publish = ref(false)

  async function handleCover() {
    if (publish.value) return
    publish.value = true
    const isStillOpen = watchOpenDesign()
    try {
      selectWidget(pageUuid)
      await sleep(settleTime)
      const canvas = document.getElementById('poster-canvas')
      if (!canvas || !isStillOpen()) return
      const picture = await drawCanvas(canvas)
      const ticket = required(await fetchUploadToken({ name: fileName }))
      await uploadFile(picture, fileName, ticket)
      if (isStillOpen()) updatePageData({ key: 'cover', value: ticket.data.key })
    } catch (error) {
      if (!(error instanceof RequestError)) notifyError(`封面生成失败：${(error as Error).message}`)
    } finally {
      publish.value = false
    }
  }
  return { publish, handleCover }
}
