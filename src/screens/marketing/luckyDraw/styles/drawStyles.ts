/*
 * Holds the look of every draw game and turns prizes into the cells that are drawn.
 * `newDrawStyles` builds a full set of defaults, `applyGameStyle` then overwrites the parts that
 * belong to one game, and `prizeCells` combines the resulting `prizesStyles` with the entries. The
 * styles object is changed in place, and its first block, first button and their first images must
 * exist. Numbers are kept without units in `prizesStyles` and `gameStyles`, and get `rpx` or `px`
 * only when written out.
 */
import { isGradient } from '@/core/background'
import { grid, hasReels, slotMachine, whatToEat, wheel } from '../drawTables'

// The options that the customer app's game components read. Sizes are numbers or texts with a unit.

type Size = number | string

/**
 * Plain numbers, so that the form can edit them; `prizeCells` adds the units.
 */
export interface PrizesStyles {
  borderRadius: number
  wheelPrizeBackground: string[]
  fontColor: string
  top: number
  fontSize: number
  wordWrap: boolean
  imgTop: number
  imgSize: number
  shadow?: string
}

export const pageColor = '#2b1a4d'
/**
 * A function, so that each set of styles owns its object and editing one cannot change another.
 */
export const activeStyle = () => ({ background: '#ffd666', fontColor: '#7a2e00' })
const picture = (name: string) => `assets/activity/${name}.png`
/**
 * The order is only a start: on saving, `drawBody` replaces it with a random one for the games
 * with reels.
 */
const reel = (speed: number, direction: number) => ({ order: [0, 1, 2, 3, 4, 5, 6, 7, 8], speed, direction })
const font = (fontSize: Size) => ({
  fontColor: '#fff',
  fontSize,
  fontStyle: 'sans-serif',
  fontWeight: 400,
  lineHeight: 22,
})

/**
 * Builds every nested object and array anew on each call. A shared constant would not do, because
 * `applyGameStyle` writes into the blocks, buttons and prize styles it receives.
 */
export const newDrawStyles = () => ({
  width: 300 as Size,
  height: 300 as Size,
  rows: 3,
  cols: 3,
  blocks: [
    {
      padding: '55rpx',
      borderRadius: 20,
      background: '',
      imgs: [{ src: picture('wheelBg'), top: 0, width: '100%', height: '100%', rotate: false }],
    },
  ],
  buttons: [
    {
      x: 1,
      y: 1,
      radius: '24rpx',
      pointer: false,
      background: '',
      fonts: [{ text: '', top: 0 as Size, ...font(16) }],
      imgs: [{ src: picture('wheelBtnBg'), top: '-125rpx', width: '200rpx', height: '200rpx' }],
    },
  ],
  defaultConfig: {
    gutter: '0px',
    stopRange: 0,
    offsetDegree: 0,
    speed: 20,
    accelerationTime: 2500,
    decelerationTime: 2500,
    rowSpacing: '10rpx',
    colSpacing: '20rpx',
  },
  defaultStyle: { background: '', ...font(22), wordWrap: true, lengthLimit: '90', lineClamp: 'infinity' },
  activeStyle: activeStyle(),
  slots: [reel(16, 1), reel(20, -1), reel(24, 1)],
  page_bg_color: pageColor,
  page_bg_img: picture('wheelPageBg'),
  share_cover: '',
  share_poster: 0,
  paddingTop: 500,
  wheelPrizeBackground: [''],
  prizesStyles: {
    borderRadius: 20,
    wheelPrizeBackground: [''],
    fontColor: '#fff',
    top: 14,
    fontSize: 16,
    wordWrap: true,
    imgTop: 80,
    imgSize: 60,
  } as PrizesStyles,
  desc_align: 'center',
  desc_font_size: 16,
  desc_top: 100,
  desc_color: '#c9c4d6',
  desc_padding_lr: 20,
  prizeModal: {
    width: 65,
    height: 0,
    background: '#fff',
    backgroundImg: '',
    headerTop: 10,
    headerWidth: 200,
    headerHeight: 50,
    headerImg: '',
    titleSize: 18,
    titleColor: '#000',
    titleTop: 20,
    imageSize: 200,
    imageTop: 20,
    buttonColor: '#000',
    buttonBackground: '#e08a1e',
    isCenter: false,
  },
  guide_url: '',
})
/**
 * Derived from the defaults, so a field added there is typed here too. The `as Size` casts above
 * keep such fields open to both numbers and texts.
 */
export type DrawStyles = ReturnType<typeof newDrawStyles>

/** A slot machine's frame: top, bottom, left, right. This is not the order of CSS. */
export type FrameSpacing = [top: number, bottom: number, left: number, right: number]
export const usualFrameSpacing: FrameSpacing = [146, 300, 96, 96]

/**
 * Each size is followed by a space, the last one included: the usual spacing becomes `146rpx
 * 300rpx 96rpx 96rpx ` with a space at its end.
 */
export const spacingText = (spacing: FrameSpacing) => spacing.map((size) => `${size}rpx `).join('')
/**
 * Reads back what `spacingText` writes. Anything but exactly four numbers gives undefined, as
 * `35rpx` does. The pattern takes a decimal as one number, and `parseInt` then cuts its fraction.
 */
export function parseSpacing(padding: Size): FrameSpacing | undefined {
  const sizes = String(padding).match(/-?\d+(\.\d+)?/g)
  return sizes?.length === 4 ? (sizes.map((size) => Number.parseInt(size, 10)) as FrameSpacing) : undefined
}

const reelStyle = {
  frame: 'tigerMachineBg',
  button: 'tigerMachineBtnBg',
  paddingTop: 300,
  blockPadding: 35,
  gutter: 8,
  prizeColor: '#fff7e6',
  prizes: { fontColor: '#8c3a00', borderRadius: 10, fontSize: 13, top: 60, imgSize: 60, imgTop: 14 },
  buttonSize: 360,
  buttonTop: -360,
}
/**
 * `prizes` is copied over `prizesStyles` as it stands, so its keys must match the fields there.
 */
const gameStyles: Record<number, typeof reelStyle & { page: string; pageColor: string }> = {
  [wheel]: {
    page: 'wheelPageBg',
    pageColor,
    frame: 'wheelBg',
    button: 'wheelBtnBg',
    paddingTop: 500,
    blockPadding: 55,
    gutter: 5,
    prizeColor: 'transparent',
    prizes: { fontColor: '#fff', borderRadius: 20, fontSize: 16, top: 14, imgSize: 60, imgTop: 80 },
    buttonSize: 200,
    buttonTop: -125,
  },
  [grid]: {
    page: 'gridPageBg',
    pageColor: '#8f1d21',
    frame: 'gridBg',
    button: 'gridBtnBg',
    paddingTop: 640,
    blockPadding: 35,
    gutter: 3,
    prizeColor: '#fff7e6',
    prizes: { fontColor: '#8c3a00', borderRadius: 15, fontSize: 14, top: 120, imgSize: 75, imgTop: 30 },
    buttonSize: 176,
    buttonTop: 0,
  },
  [slotMachine]: { ...reelStyle, page: 'tigerMachinePageBg', pageColor: '#17275c' },
  [whatToEat]: { ...reelStyle, page: 'eatWhatPageBg', pageColor: '#0f4a45' },
}

/** Puts a game's own looks into the styles. A gradient behind the page stays. */
export function applyGameStyle(styles: DrawStyles, game: number, spacing = usualFrameSpacing): DrawStyles {
  // An unknown game looks like the wheel.
  const own = gameStyles[game] ?? gameStyles[wheel]!
  const frame = styles.blocks[0]!
  const size = `${own.buttonSize}rpx`
  styles.page_bg_img = picture(own.page)
  // A plain colour is replaced even if it was chosen by hand.
  if (!isGradient(styles.page_bg_color)) styles.page_bg_color = own.pageColor
  styles.paddingTop = own.paddingTop
  styles.defaultConfig.gutter = `${own.gutter}px`
  frame.background = 'transparent'
  frame.imgs[0]!.src = picture(own.frame)
  // Only the games with reels use `spacing`; the others have one padding for all sides.
  frame.padding = hasReels(game) ? spacingText(spacing) : `${own.blockPadding}rpx`
  // The palette shrinks to the game's single colour, so earlier wheel colours are lost. `shadow`
  // is not among the game's own values and stays.
  Object.assign(styles.prizesStyles, own.prizes, { wheelPrizeBackground: [own.prizeColor] })
  Object.assign(styles.buttons[0]!.imgs[0]!, {
    src: picture(own.button),
    width: size,
    height: size,
    top: `${own.buttonTop}rpx`,
  })
  // The same object that was passed in, not a copy.
  return styles
}

/** How many colours a wheel needs so that no two neighbours share one. */
export const calculateMinColors = (count: number) => (count <= 1 ? 1 : count % 2 ? 3 : 2)

/** What a cell shows: a prize, a shop or a dish. */
export interface CellEntry {
  title?: string
  image?: string
  values?: { x?: number; y?: number }
}

/**
 * Repeats the colours around the wheel, where the last cell touches the first.
 */
function wheelColors(colors: string[], count: number) {
  const cells = Array.from({ length: count }, (_, index) => colors[index % colors.length])
  // Takes the colour that would come next. With three colours and four cells the last is A like
  // the first, and index 4 % 3 = 1 makes it B.
  if (count > 1 && cells.at(-1) === cells[0]) cells[count - 1] = colors[count % colors.length]
  return cells
}

/**
 * The cells keep the order of the entries. Only the wheel colours them one by one; elsewhere all
 * share the first colour and have rounded corners and a shadow. Positions are written for the grid
 * alone.
 */
export function prizeCells(entries: CellEntry[], game: number, look: PrizesStyles) {
  const colors = wheelColors(look.wheelPrizeBackground, entries.length)
  const imageSize = `${look.imgSize}rpx`
  return entries.map(({ title, image, values }, index) => ({
    fonts: [
      {
        text: title || `${index + 1}号奖品`,
        fontColor: look.fontColor,
        fontSize: `${look.fontSize * 2}rpx`,
        top: `${look.top}rpx`,
      },
    ],
    ...(image && { imgs: [{ src: image, top: `${look.imgTop}rpx`, width: imageSize, height: imageSize }] }),
    background: game === wheel ? colors[index] : look.wheelPrizeBackground[0],
    ...(game === grid && { x: values?.x, y: values?.y }),
    ...(game !== wheel && { borderRadius: `${look.borderRadius}px`, shadow: look.shadow }),
  }))
}
