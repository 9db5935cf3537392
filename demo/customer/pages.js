// The customer app's designed pages and scenes: drawn from a designer's messages, or from the stored page that the address
// names or that is in use there. A shop's ordering page comes from `shop.js`.
// To try an app that never reports, set "demo-page-ready" in the local storage to "never".
import { customer, formFields } from './formFields.js'
import { shopPage } from './shop.js'
import {
  address,
  box,
  boxStyle,
  framed,
  isVisible,
  listOf,
  picture,
  px,
  richText,
  rpx,
  shopList,
  town,
  widgets,
} from './widgets.js'

const route = location.hash.replace(/^#\/*/, '')
const isScene = route.startsWith('pages/scene/index')
const query = new URLSearchParams(route.split('?')[1])
const [nav, blocks, rest, floating] = ['', 'row wrap blocks', '', ''].map((className) => box(className))
const scroller = box('scroller', {}, nav, blocks, rest)
const app = box('app', {}, scroller, floating)
/**
 * The layout drawn last, which the navigation bar, the shops and the floating parts read. It
 * starts empty so that widgets arriving before any layout can still be drawn.
 */
let layout = {}

/**
 * Sends the place and height of every block whose id starts with `component-`. `offsetTop` is used
 * because it doesn't change as the page scrolls. Without a message only the sizes are sent, and a
 * page opened outside a frame sends nothing.
 */
function report(message) {
  const componentsRectList = [...app.querySelectorAll('[id^="component-"]')].map((block) => ({
    id: block.id,
    top: block.offsetTop,
    height: block.getBoundingClientRect().height,
  }))
  if (parent !== window) parent.postMessage({ ...message, componentsRectList }, '*')
}
const block = (name, style, ...inside) => Object.assign(box('block', style, ...inside), { id: `component-${name}` })

/** Unchanged widgets keep their elements, so that their pictures don't flicker. */
let drawn = []
/**
 * Kept beside `drawn`, which holds only texts and elements, so that the same widgets can be drawn
 * again when the address changes.
 */
let drawnList = []
/**
 * Going from A, B, C to A, C, D keeps A in place, takes C from `moved`, draws D anew and removes
 * B. An element taken from `moved` is spliced out, so two identical widgets never share one.
 */
function drawWidgets(list) {
  drawnList = listOf(list)
  const texts = drawnList.map((widget) => JSON.stringify(widget))
  const moved = drawn.filter(({ text }, index) => text !== texts[index])
  drawn = texts.map((text, index) => {
    if (drawn[index]?.text === text) return drawn[index]
    const at = moved.findIndex((one) => one.text === text)
    return at < 0 ? { text, element: drawWidget(drawnList[index]) } : moved.splice(at, 1)[0]
  })
  // Leftovers go first, since the loop below compares each element with the child at the same
  // index.
  for (const { element } of moved) element.remove()
  for (const [index, { element }] of drawn.entries()) {
    // The id follows the position, so a reused element needs a new one after a move. It is put in
    // again only if it isn't already in its place.
    element.id = `component-${index}`
    if (blocks.children[index] !== element) blocks.insertBefore(element, blocks.children[index] ?? null)
  }
}
/**
 * An invisible widget or an unknown key still gives an empty block, which keeps the numbering in
 * step with the list. Widths are in twelfths: a span of 6 gives 50%, and none gives 100%.
 */
function drawWidget({ key, data = {}, styles, layout: place = {} }) {
  const content = isVisible(place) && (widgets[key] ?? formFields[key])?.(data)
  return block(
    '',
    { width: `${(place.span || 12) / 0.12}%`, zIndex: place.zIndex },
    content && box('', boxStyle(styles), content),
  )
}

function navBar() {
  const title = box(
    'grow one-line',
    { textAlign: layout.diy ? 'left' : 'center', fontWeight: layout.titleBold && 600 },
    layout.title,
  )
  // Without a text of its own, or with "-", the bar shows the customer's address. It appears only
  // if the title is off and the location isn't banned.
  const place = box(
    'grow one-line',
    { fontWeight: 600 },
    (layout.addressText ?? '-') === '-' ? `${customer.address} ▾` : layout.addressText,
  )
  // An immersive bar takes on its background only once the page has been scrolled by
  // `layout.scroll`, which is why scrolling redraws it.
  return box(
    'row centred nav',
    {
      background: layout.immersive && scroller.scrollTop < layout.scroll ? '' : layout.navBackground,
      color: layout.navFontColor,
      borderBottom: layout.borderBottom && '1px solid #0002',
    },
    layout.isBack && box('', { color: layout.navColor }, `‹ ${layout.backText ?? ''}`),
    layout.navIcon && picture(layout.navIcon, { width: rpx(44), height: rpx(44) }, 'aspectFit'),
    layout.titleShow ? title : !layout.banLocation && place,
    layout.diy &&
      box(
        'row centred search grow',
        { background: layout.navBgColor, height: rpx(56), borderRadius: '99px', color: '#909399' },
        box('lens'),
        layout.rightText,
      ),
  )
}

function shops() {
  const data = layout.merchantList ?? {}
  const { merchant_id: ids, type_id } = data.filterForm ?? {}
  // An empty filter lets all shops through, and if both are set a shop must pass both. A type fits
  // if it is among the shop's `typeIds`.
  const listed = town.shops.filter(
    (shop) => (!ids?.length || ids.includes(shop.id)) && (!type_id || shop.typeIds.includes(type_id)),
  )
  return box(
    '',
    boxStyle(layout.merchantStyles),
    data.filter &&
      box(
        'row spread filters',
        boxStyle(data.filterStyles),
        ['综合排序 ▾', '销量', '距离', '筛选 ▾'].map((title) => box('', {}, title)),
      ),
    box(
      'row quick',
      {},
      listOf(data.quickList).map(({ title }) => box('tag', {}, title || '未命名')),
    ),
    shopList(data, listed.slice(0, 8)),
  )
}

function tabbar({ list, current = 0, ...bar }) {
  const tabs = listOf(list).map((tab, index) => {
    // Only an odd number of tabs has a middle one to raise: of 5 it is index 2, and of 4 there is
    // none.
    const isRaised = bar.midButton && list.length % 2 && index === (list.length - 1) / 2
    const size = px(isRaised ? bar.midButtonSize : bar.iconSize)
    return box(
      'tab',
      { color: index === current ? bar.activeColor : bar.color },
      picture((index === current && tab.selectedIconPath) || tab.iconPath, { width: size, height: size }, 'aspectFit'),
      tab.text,
      tab.count && box('badge', { top: '2px', right: '24%' }, tab.count),
    )
  })
  return box(
    'row tabbar',
    { height: px(bar.height), background: bar.bgColor, borderTop: bar.borderTop && '1px solid #0002' },
    tabs,
  )
}

/**
 * At the top or bottom the popup spans the full width, and elsewhere it takes its own width or
 * 75%. The document's id goes through `Number` because it is put into markup.
 */
function popup(data) {
  const side = data.popupMode ?? 'center'
  const isEdge = side === 'top' || side === 'bottom'
  return box(
    'popup',
    {
      background: data.mask && '#0008',
      alignItems: { top: 'start', bottom: 'end' }[side],
      justifyContent: { left: 'start', right: 'end' }[side],
    },
    box(
      'popup-box',
      {
        ...boxStyle(data.styles),
        width: isEdge ? '100%' : (data.width ?? '75%'),
        borderRadius: rpx(data.borderRadius),
      },
      data.mode !== 'none' && widgets[data.mode]?.(data.data ?? {}),
      data.content &&
        richText(data.contentData?.id ? `<p>文档 ${Number(data.contentData.id)} 的内容</p>` : '<p>未选择文档</p>'),
    ),
    data.closeable &&
      box(
        'close',
        { ...boxStyle(data.closeStyle), right: `${data.closeRight ?? 46}%`, bottom: `${data.closeBottom ?? 20}%` },
        '×',
      ),
  )
}

const floatingPlace = ({ size, bottom, right }) => ({
  width: rpx(size),
  height: rpx(size),
  bottom: rpx(bottom),
  right: rpx(right),
})
/**
 * Compares with the layout drawn last, by its JSON text, so it must be called before `layout` is
 * replaced.
 */
const changed = (next, ...names) => names.some((name) => JSON.stringify(next[name]) !== JSON.stringify(layout[name]))

/** While a page is edited, its popup shows only right after a change to it: it would cover everything else. */
let showsPopup = false
/**
 * Set after a change to the back-to-top button, so that an editor sees it without scrolling down
 * first.
 */
let showsToBack = false
/** The scene designer itself says when the popup is to show. */
const isSceneEdited = isScene && query.has('edit')
/**
 * Runs on every scroll, as both the back-to-top button and the bar's background depend on the
 * position. It reads `layout` and the two flags, so these must be set before the call.
 */
function drawFloating() {
  const { toBackData: toBack = {}, suspenData: suspen = {} } = layout
  const parts = [
    layout.toBack &&
      (showsToBack || scroller.scrollTop > layout.scroll) &&
      box(
        'floating',
        {
          ...floatingPlace(toBack),
          color: toBack.color,
          background: toBack.bgColor,
          borderRadius: toBack.mode === 'square' ? '4px' : '50%',
        },
        toBack.icon?.includes('.') ? picture(toBack.icon, { width: '60%' }) : '↑',
      ),
    layout.suspen &&
      isVisible(suspen) &&
      box('floating', floatingPlace(suspen), framed({ ...suspen.imageData, width: suspen.size, height: suspen.size })),
    layout.tabbar && tabbar(layout.tabbarData ?? {}),
    isScene && box('row tabbar submit', {}, box('button grow', {}, '提交订单')),
    (showsPopup || isSceneEdited) && layout.popup && isVisible(layout.popupData) && popup(layout.popupData ?? {}),
  ]
  floating.replaceChildren(...parts.filter(Boolean))
  nav.replaceChildren(navBar())
}

function drawLayout(next, isFirst) {
  // These two lines need the old layout and so come before the assignment. A first layout has
  // nothing meaningful to be compared with: its popup shows unless the page is being edited.
  showsPopup = isFirst ? !query.has('edit') : changed(next, 'popup', 'popupData')
  showsToBack = !isFirst && changed(next, 'toBack', 'toBackData')
  layout = next
  nav.className = next.immersive ? 'nav-place immersive' : 'nav-place'
  Object.assign(app.style, {
    color: next.color,
    background: `${next.pageBgImage ? `url(${JSON.stringify(address(next.pageBgImage))}) top / 100% no-repeat, ` : ''}${next.pageBgColor || '#fff'}`,
    filter: next.pageGray ? 'grayscale(1)' : '',
  })
  const tabs = next.tabs && box('', boxStyle(next.tabsData?.styles), widgets.grid({ col: 4, ...next.tabsData }))
  // Both blocks are made even if they have nothing to show, so their places are reported all the
  // same.
  rest.replaceChildren(
    block('merchant', {}, tabs, next.merchant && shops()),
    block(
      'copyright',
      {},
      next.copyright &&
        box(
          'copyright',
          boxStyle(next.copyrightStyles),
          isScene ? richText(next.copyrightData ?? '') : next.copyrightData,
        ),
    ),
  )
  drawFloating()
}

async function start() {
  const answer = await fetch(`/app/town?route=${encodeURIComponent(route)}`)
  const { page, shop, ...found } = await answer.json()
  // If the address leads to no page or shop, the document is left as it is. An editor's frame goes
  // on, because its content comes by message.
  if (!page && !shop && !query.has('edit')) return
  Object.assign(town, found)
  const stylesheet = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: '/app/pages.css' })
  // The app is added only after its stylesheet has loaded, since the sizes reported later depend
  // on it.
  const styled = new Promise((resolve) => (stylesheet.onload = resolve))
  document.head.append(stylesheet)
  await styled
  document.body.append(app)
  // A shop's page ends here: it listens to no messages and reports nothing.
  if (shop) return app.replaceChildren(shopPage(shop))
  if (page) {
    drawWidgets(JSON.parse(page.component))
    drawLayout(JSON.parse(page.layout), true)
  }

  // Stays false after a stored page is drawn, so the editor's first layout still counts as the
  // first and doesn't pass for a change.
  let hasLayout = false
  addEventListener('message', ({ source, data: message }) => {
    // Messages from any window but the parent yield no type, so none of the branches below run.
    const { type, data } = (source === parent && message?.data) || {}
    if (type === 'scroll') scroller.scrollTop = data
    if (type === 'layout') {
      drawLayout(data, !hasLayout)
      hasLayout = true
    }
    if (type === 'components') {
      showsPopup = false
      drawWidgets(data)
      drawFloating()
    }
    // Widgets may show the address although their own data hasn't changed. Overwriting the stored
    // texts makes `drawWidgets` take them all for changed and build them again.
    if (type === 'location') {
      customer.address = data.address
      for (const one of drawn) one.text = ''
      drawWidgets(drawnList)
      drawFloating()
    }
    // The answer follows the drawing, so the sizes it carries are the new ones. Scrolling changes
    // no size and gets no answer.
    if (type && type !== 'scroll') report({ msg: 'ok' })
  })
  scroller.addEventListener('scroll', drawFloating)
  // A click on any floating part closes the popup, except in the scene designer, where
  // `isSceneEdited` keeps it open.
  floating.addEventListener('click', () => {
    showsPopup = false
    drawFloating()
  })
  // Heights can still change after the answer, for instance when a picture loads, so changed sizes
  // are sent on their own.
  const sizes = new ResizeObserver(() => report())
  for (const part of [blocks, rest]) sizes.observe(part)
  if (localStorage.getItem('demo-page-ready') !== 'never') report({ msg: 'ok' })
}

// A request that is cut off by closing the frame is no fault.
if (/^$|^pages\/(scene\/index|diy\/(index|vip|sign)|index\/(index|mine)|merchant\/goodsList)(\?|$)/.test(route))
  start().catch((error) => console.warn(error))
