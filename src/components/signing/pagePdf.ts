import { cleanHtml } from '@/core/html'

/** A4 in portrait, in millimetres. */
const page = { width: 210, height: 297 }

interface PdfOptions {
  /** Of the running text, in pixels. */
  fontSize: number
  /** Picture pixels for each CSS pixel. */
  scale: number
  format: 'PNG' | 'JPEG'
  /** Restyles the cleaned content for print before it is drawn. */
  prepare?: (content: HTMLElement) => void
}

/** Where a picture of this height starts on each page, so that the pages show consecutive slices of it. */
export const pageOffsets = (height: number) =>
  Array.from({ length: Math.max(1, Math.ceil(height / page.height)) }, (_, index) => 0 - index * page.height)

/** HTML as a PDF of A4 pages: one tall picture, cut without regard to lines. The HTML is cleaned first. */
export async function htmlToPdf(html: string, options: PdfOptions): Promise<Blob> {
  const [canvas, { jsPDF }] = await Promise.all([draw(html, options), import('jspdf')])
  const picture = canvas.toDataURL(`image/${options.format.toLowerCase()}`, 1)
  const height = (canvas.height * page.width) / canvas.width
  const pdf = new jsPDF({ orientation: 'portrait', unit: 'mm', format: 'a4' })
  for (const [index, top] of pageOffsets(height).entries()) {
    if (index) pdf.addPage()
    // The alias stores the picture once for all pages.
    pdf.addImage(picture, options.format, 0, top, page.width, height, 'content', 'FAST')
  }
  return pdf.output('blob')
}

async function draw(html: string, { fontSize, scale, prepare }: PdfOptions) {
  const { domToCanvas } = await import('modern-screenshot')
  const content = document.createElement('div')
  content.style.cssText = `box-sizing:border-box;width:${page.width}mm;padding:25px 20px;font-size:${fontSize}px;color:#000;color-scheme:light`
  content.innerHTML = cleanHtml(html)
  prepare?.(content)

  // The picture copies its element's position, so a wrapper keeps it out of sight. Fixed, so it adds no scroll range.
  const hidden = document.createElement('div')
  hidden.className = 'pdf-source'
  hidden.inert = true
  hidden.style.cssText = 'position:fixed;top:-9999px;left:-9999px;contain:paint'
  hidden.append(content)
  document.body.append(hidden)
  try {
    return await domToCanvas(content, { scale, backgroundColor: '#fff' })
  } finally {
    hidden.remove()
  }
}
