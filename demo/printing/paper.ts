import { drawCode } from './codes'

interface Item {
  kind: string
  top: string | number
  left: string
  width: string
  height: string
  text: string
  style: Record<string, string | number>
}
/** What a page sent to be printed. Sizes are tenths of a millimetre; without a height the paper is as long as what stands on it. */
export interface Job {
  id: number
  at: number
  title: string
  printer: number
  orientation: number
  width: number
  height: number
  pages: Item[][]
}

const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`)

/** Receipt printers leave a border free; letters of this size fill the rest with 32 or 44 columns. */
const borders: Record<number, { border: number; letter: number }> = {
  58: { border: 4, letter: 3 },
  80: { border: 3, letter: 3.27 },
}

/** The fonts that tickets ask for, from whatever this computer has with letters half as wide as Chinese characters. */
const font = (weight: string, ...names: string[]) =>
  ['仿宋_GB2312', 'FangSong_GB2312']
    .map(
      (family) =>
        `@font-face{font-family:'${family}';font-weight:${weight};src:${names.map((name) => `local('${name}')`).join()}}`,
    )
    .join('')
const fonts =
  font('400', 'FangSong', 'NotoSansMonoCJKsc-Regular', 'Noto Sans Mono CJK SC') +
  font('700', 'FangSong', 'NotoSansMonoCJKsc-Bold', 'Noto Sans Mono CJK SC Bold')

async function draw({ kind, top, left, width, height, text, style }: Item): Promise<string> {
  if (kind === 'html') return `<div style="padding:${top || 0} 0 5mm ${left}">${text}</div>`
  const place = `top:${top};left:${left};width:${width};height:${height}`
  if (kind === 'text')
    return `<div class="item" style="${place};font-size:${style.FontSize ?? 9}pt">${escaped(text)}</div>`
  return `<div class="item code" style="${place}">${await drawCode(kind, text)}</div>`
}

/** A job as the paper that comes out of the printer, at its true width. */
export async function drawPaper({ title, orientation, width, height, pages }: Job): Promise<string> {
  const [wide, high] = [width / 10, height / 10]
  const { border, letter } = borders[wide] ?? { border: 0, letter: 3.2 }
  const size = orientation === 3 ? `padding:3mm ${border + 1}mm 0 ${border}mm` : `height:${high}mm`
  const drawn = await Promise.all(
    pages
      .filter((page) => page.length)
      .map(async (page) => `<section>${(await Promise.all(page.map(draw))).join('')}</section>`),
  )
  return `<!doctype html><html lang="zh"><meta charset="utf-8"><link rel="icon" href="data:,"><title>${escaped(title)}</title><style>
${fonts}
:root{color-scheme:light dark}
body{margin:0;width:${wide}mm;color:#000;font-family:'仿宋_GB2312',monospace;text-rendering:geometricPrecision}
section{position:relative;box-sizing:border-box;width:${wide}mm;${size};margin-bottom:2mm;background:#fff;overflow:hidden;font-size:${letter}mm;line-height:1.4}
.item{position:absolute;line-height:1.15;white-space:pre-wrap;word-break:break-all;overflow:hidden}
.item:not(.code){min-height:1lh}
.code svg{display:block;height:100%;max-width:100%}
@media print{section{break-after:page;margin:0}}
</style>${drawn.join('')}`
}
