// How the customer app draws each widget of a designed page.

/** The screen is 750 rpx wide, and stands for a phone of 375 px. */
export const rpx = (size) => `${(Number(size) || 0) / 7.5}vw`
/**
 * Doubles the size because 375 px fill the same width as 750 rpx: px(10) is rpx(20), about 2.67vw.
 * A missing or non-numeric size gives '0vw', a non-empty string that box still writes.
 */
export const px = (size) => rpx((Number(size) || 0) * 2)
export const address = (key = '') => (/^((https?:)?\/|data:)/.test(key) ? key : `/storage/${key}`)
export const listOf = (list) => (Array.isArray(list) ? list : [])
/**
 * The lists below look these up at the moment they are drawn, so a widget drawn while they are
 * empty stays without those entries until it is drawn again.
 */
export const town = { shops: [], goods: [], meals: [] }

/**
 * Nearly everything here is built through this helper. Strings go in through append and become
 * text nodes, so markup in a title shows as plain characters.
 */
export function box(className, style, ...inside) {
  const element = Object.assign(document.createElement('div'), { className })
  // Falsy values are skipped, which lets callers write `condition && value` for a property. A
  // numeric 0 is skipped too, so a real zero has to come as a string such as '0vw'.
  for (const [name, value] of Object.entries(style ?? {})) if (value) element.style[name] = value
  // Lists are flattened by one level only; a list nested deeper would be turned into text by
  // append. The number 0 is kept as content, while false, null, undefined and '' are dropped.
  element.append(...inside.flat().filter((part) => part || part === 0))
  return element
}

/**
 * A mode that is neither listed here nor a crop position falls back to 'cover' in picture.
 */
const fits = { scaleToFill: 'fill', aspectFit: 'contain', heightFix: 'contain' }
/**
 * Without a key the result is an empty box in the same style, so the place keeps the size it was
 * given.
 */
export function picture(key, style, mode = 'aspectFill') {
  if (!key) return box('picture empty', style)
  const image = Object.assign(document.createElement('img'), { src: address(key), alt: '' })
  // These modes show the image at its natural size and use the mode itself as the position, so
  // 'top' shows the upper part of a tall image.
  const isCrop = ['top', 'bottom', 'center', 'left', 'right'].includes(mode)
  Object.assign(image.style, {
    objectFit: isCrop ? 'none' : (fits[mode] ?? 'cover'),
    objectPosition: isCrop ? mode : '',
  })
  // 'widthFix' must come after the spread style, since it replaces the stored height to let the
  // image keep its own proportions.
  return box('picture', mode === 'widthFix' ? { ...style, height: 'auto' } : style, image)
}

/** A stored box style as CSS. */
export function boxStyle(styles = {}) {
  // Converts each length inside a longer value: '20rpx 10px' becomes two equal lengths of about
  // 2.67vw. Text without px, such as a colour, passes unchanged.
  const inUnits = (value) => String(value).replace(/(-?[\d.]+)(r?)px/g, (_, size, r) => (r ? rpx : px)(size))
  // The background values are taken out before the conversion, so a px within them, for instance
  // in an image address, stays as written. bgMove is a switch and must not end up among the CSS
  // properties.
  const { bgMove, background, backgroundSize, ...lengths } = styles
  return {
    ...Object.fromEntries(Object.entries(lengths).map(([name, value]) => [name, value && inUnits(value)])),
    background,
    backgroundSize: bgMove ? '200% 200%' : backgroundSize,
    animation: bgMove && 'drift 4s ease infinite alternate',
  }
}

/** The preview is the web client, at the present hour. */
export function isVisible({ channel, time } = {}) {
  const hour = new Date().getHours()
  // Without a time the range is 0 to 24, which holds every hour. The start counts and the end does
  // not: [9, 21] shows from 9:00 until 20:59 local time.
  const [from = 0, to = 24] = listOf(time)
  // An empty or missing channel list means every channel. That test comes first, so includes is
  // called only on a filled list.
  return (!listOf(channel).length || channel.includes('h5')) && hour >= from && hour < to
}
/**
 * Filtering comes before any counting or paging, so slide numbers and page marks refer to visible
 * entries only.
 */
const shown = (list) => listOf(list).filter(isVisible)
/**
 * Spans count twelfths of the row: 6 / 0.12 gives 50%. A missing or zero span takes the full 12.
 */
const share = (span) => `${(Number(span) || 12) / 0.12}%`
/**
 * The size is a finished CSS length, such as the result of rpx, not a bare number.
 */
const icon = (key, size) => picture(key, { width: size, height: size }, 'aspectFit')
/**
 * A dot or slash tells an image path from the bare name of an icon; callers draw a sign of their
 * own for a name.
 */
const isFile = (key) => /[./]/.test(key ?? '')

/**
 * The colours are ordered idle, then active, and are picked by turning the comparison with the
 * current index into 0 or 1. Other modes than 'none' and 'number' become a class name on the row
 * of marks.
 */
function indicator(mode, count, current, style, colors = ['#ffffff80', '#fff']) {
  if (mode === 'none' || !count) return undefined
  // The index counts from zero, so the first of three slides reads '1/3'.
  if (mode === 'number') return box('indicator number', style, `${current + 1}/${count}`)
  const marks = Array.from({ length: count }, (_, at) =>
    box(at === current ? 'on' : '', { background: colors[Number(at === current)] }),
  )
  return box(`indicator ${mode}`, style, marks)
}
/**
 * Marks for rows that do not report their position: the first one stays active. The colours use ||
 * so that an empty stored string also gets the default.
 */
const slideMarks = (data, mode, count = 2) =>
  indicator(mode, count, 0, { position: 'static', justifyContent: 'center', paddingBottom: rpx(10) }, [
    data.indicatorColor || '#f2f2f2',
    data.indicatorActiveColor || '#ff9900',
  ])

/**
 * The default key applies when the second argument is undefined, so a banner slide without a thumb
 * falls back to the banner's own src. An unset width is left out, while an unset height becomes
 * 200 rpx.
 */
export const framed = (data, key = data.src) =>
  picture(
    key,
    {
      height: rpx(data.height ?? 200),
      width: data.width && rpx(data.width),
      borderRadius: data.shape === 'circle' ? '50%' : rpx(data.borderRadius),
      background: data.bgColor,
    },
    data.mode,
  )

/**
 * Keeps one frame element and refills it for each slide, so the element handed to the caller stays
 * the same while the slides change.
 */
function banner(data) {
  const slides = shown(data.list)
  if (!slides.length) return undefined
  const frame = box('banner', { padding: data.effect3d && `0 ${rpx(data.effect3dPreviousMargin ?? 50)}` })
  // The position is read from its spelling: 'topRight' starts with 'top', and its first capital
  // among L, C and R is R, which gives 'end'.
  const place = data.indicatorPos ?? 'bottomCenter'
  const markPlace = {
    [place.startsWith('top') ? 'top' : 'bottom']: rpx(14),
    justifyContent: { L: 'start', C: 'center', R: 'end' }[/[LCR]/.exec(place)?.[0]],
  }
  // Draws one slide and, with autoplay, sets the timer for the next, so a single chain of timers
  // runs per banner.
  function show(index) {
    const slide = slides[index] ?? slides[0]
    // JSON.stringify puts the address in quotes, so a bracket or space in it does not break url().
    // The empty string clears the background left by the slide before.
    frame.style.background = slide.bg ? `url(${JSON.stringify(address(slide.bg))}) center / cover` : ''
    const parts = [
      framed({ ...data, mode: data.imgMode }, slide.thumb),
      slide.video && box('play', {}, '▶'),
      data.title && box('slide-title', {}, slide.title),
      indicator(data.mode ?? 'round', slides.length, index, markPlace),
    ]
    // Absent parts have to be filtered out here, because replaceChildren would write false or
    // undefined as text.
    frame.replaceChildren(...parts.filter(Boolean))
    // With three slides, a circular banner goes from index 2 to (2 + 1) % 3 = 0; otherwise next
    // becomes 3 and the timer is not set again.
    const next = data.circular ? (index + 1) % slides.length : index + 1
    // The connection is tested when the timer fires, not when it is set, since the first call runs
    // before the frame is in the document. A frame removed in the meantime ends its own chain.
    if (data.autoplay && next < slides.length) setTimeout(() => frame.isConnected && show(next), data.interval ?? 2500)
  }
  // A stored start beyond the visible slides, for instance after some were filtered out, is moved
  // back to the last one.
  show(Math.min(data.current ?? 0, slides.length - 1))
  return frame
}

function badge(item) {
  const place = { top: rpx(item.offsetTop), right: rpx(item.offsetRight) }
  if (item.badge === 'image' && item.badgeImage)
    return picture(item.badgeImage, {
      ...place,
      position: 'absolute',
      width: px(item.badgeWidth),
      height: px(item.badgeHeight),
    })
  // An image badge without an image gets here too and is treated as a text badge.
  const look = { ...place, color: item.badgeColor, background: item.badgeBgColor }
  if (item.badge === 'dot') return box('badge dot', look)
  // A text of '0' draws no badge, as does a missing one; the result is then falsy and box leaves
  // it out.
  return item.badgeContent && item.badgeContent !== '0' && box(`badge ${item.badgeSize}`, look, item.badgeContent)
}

/**
 * Returns a list, not one element. A scroll of 1 makes a single sliding row, 2 shows just the
 * first page, and other values wrap all items.
 */
function grid(data = {}) {
  const all = shown(data.list)
  const perPage = (data.col ?? 5) * (data.row ?? 1)
  const isSliding = data.scroll === 1
  // The order follows the CSS margin shorthand; a side that is not set becomes '0vw', so the four
  // values stay in place.
  const pictureMargin = ['Top', 'Right', 'Bottom', 'Left'].map((side) => rpx(data[`image${side}`])).join(' ')
  // With 5 columns each item is at least 20% wide. A content of 2 leaves out the picture and 0
  // leaves out the title.
  const items = (data.scroll === 2 ? all.slice(0, perPage) : all).map((item) =>
    box(
      `grid-item ${data.border && !isSliding ? 'bordered' : ''}`,
      {
        minWidth: `${100 / (data.col ?? 5)}%`,
        padding: `${rpx(data.gridTB)} ${rpx(data.gridLR)}`,
        background: data.bgColor,
        borderRadius: isSliding && rpx(data.borderRadius),
      },
      data.content !== 2 &&
        box('', { margin: pictureMargin }, framed({ height: 88, width: 88, ...data.imageData }, item.thumb)),
      data.content !== 0 && item.title,
      item.subTitle &&
        box('', { color: data.subColor, fontSize: rpx(Math.max(18, data.subFontSize ?? 22)) }, item.subTitle),
      badge(item),
    ),
  )
  const justifyContent = { center: 'center', right: 'end' }[data.align]
  // Pages are counted from all items, not from the cut list: 10 items at 4 columns and 2 rows give
  // ceil(10 / 8) = 2 marks.
  return [
    box(isSliding ? 'row' : 'row wrap', { justifyContent, height: data.scroll === 2 && rpx(data.height - 20) }, items),
    data.scroll > 0 && slideMarks(data, data.mode, isSliding ? 2 : Math.ceil(all.length / perPage)),
  ]
}

/** Goods and shops share their card: a picture, a name and some lines. */
function cardList(data, entries) {
  // As a block, the picture stands above the text and the width follows the span; otherwise the
  // picture stands beside the text and each entry fills the row.
  const isBlock = !!data.card
  // Half the gutter goes on either side of a card, so two neighbours with a gutter of 20 stand 10
  // + 10 apart.
  const cards = entries.map(({ thumb, title, lines, under }) =>
    box(
      'list-place',
      {
        width: isBlock ? share(data.span) : '100%',
        padding: `0 ${rpx(isBlock ? data.gutter / 2 : 0)} ${rpx(data.marginBottom)}`,
      },
      box(
        'list-card',
        { padding: rpx(data.padding), borderRadius: rpx(data.borderRadius), background: data.bgColor },
        box(
          isBlock ? 'column' : 'row',
          { gap: rpx(14) },
          picture(thumb, {
            width: isBlock ? '100%' : rpx(data.thumbWidth),
            height: rpx(data.thumbHeight),
            borderRadius: rpx(data.thumbBorderRadius),
          }),
          box(
            'column grow',
            { gap: rpx(data.lineMargin), color: data.descColor, fontSize: px(data.descFontSize ?? 10) },
            box(
              'one-line',
              { color: data.titleColor || '#000', fontSize: px(data.titleFontSize ?? 16), fontWeight: 600 },
              title,
            ),
            lines,
          ),
        ),
        under,
      ),
    ),
  )
  const isSliding = isBlock && data.scroll === 1
  // No entries give undefined instead of an empty row, so the widget takes no space.
  return cards.length
    ? [box(isSliding ? 'row' : 'row wrap', {}, cards), isSliding && slideMarks(data, data.indicator ?? 'none')]
    : undefined
}

export const price = (amount) => box('price', {}, `￥${amount}`)
/**
 * Each name in texts is what hideMap refers to, so renaming one here breaks the stored settings
 * that hide it. The order of the names is the order on screen.
 */
const facts = (data, texts) =>
  box(
    'one-line',
    {},
    Object.entries(texts)
      .flatMap(([name, text]) => (listOf(data.hideMap).includes(name) ? [] : text))
      .join('  '),
  )
/**
 * A list such as a shop's offers is flattened into one label per text, and falsy texts give no
 * label.
 */
const marks = (data, texts) =>
  box(
    'row wrap marks',
    {},
    Object.entries(texts)
      .flatMap(([name, text]) => (listOf(data.hideMap).includes(name) ? [] : text))
      .map((text) => text && box('', {}, text)),
  )
/**
 * The result follows the order of the ids, not of the rows. Stored ids may be strings; unknown
 * ones vanish through the empty list, and repeated ones appear again.
 */
const byIds = (rows, ids) => listOf(ids).flatMap((id) => rows.find((row) => row.id === Number(id)) ?? [])

export function shopList(data, shops) {
  return cardList(
    data,
    shops.map(({ id, title, thumb, score, type, status, deliveryFee, offers }) => {
      // At most four goods are taken, and the row under the card appears only if they number more
      // than showGoodsLimit, so by default a shop needs two.
      const goods = town.goods.filter((one) => one.merchant_id === id).slice(0, 4)
      // Derived from the id, so the figure is the same at each draw: id 5 gives 380 + 3065 % 2400
      // = 1045. With a showSaleLimit of 999 that is shown as '999+'; without a limit it is shown
      // in full.
      const sales = 380 + ((id * 613) % 2400)
      const goodsStyle = {
        width: rpx(data.goodsThumbWidth ?? 140),
        height: rpx(data.goodsThumbHeight ?? 120),
        borderRadius: rpx(8),
      }
      // Distance and time come from the id as well: id 6 gives 0.4 + 6 / 4 = 1.9 km and 25 + 2 * 5
      // = 35 minutes.
      return {
        thumb,
        title,
        lines: [
          facts(data, {
            rate: score ? `★ ${score}` : '新店',
            sales: `月售${sales > data.showSaleLimit ? `${data.showSaleLimit}+` : sales}`,
            type,
          }),
          facts(data, {
            delivery: `起送￥15 配送￥${deliveryFee}`,
            td: `${(0.4 + (id % 9) / 4).toFixed(1)}km ${25 + (id % 4) * 5}分钟`,
          }),
          marks(data, { status, typeTag: '品牌', tags: '回头客多', activity: offers }),
        ],
        under:
          data.showGoods &&
          goods.length > (data.showGoodsLimit ?? 1) &&
          box(
            'row shop-goods',
            { marginLeft: rpx(data.card ? 0 : data.offset) },
            goods.map((one) =>
              box(
                '',
                { width: goodsStyle.width },
                picture(one.thumb, goodsStyle),
                box('one-line', {}, one.title),
                price(one.price),
              ),
            ),
          ),
      }
    }),
  )
}

/** Hills under a sun or moon, in the colours of one hue. */
const filmPoster = (hue) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 40" preserveAspectRatio="xMidYMid slice">
      <linearGradient id="sky" x2="0" y2="1">
        <stop stop-color="hsl(${hue} 60% 40%)"/><stop offset="1" stop-color="hsl(${hue + 40} 80% 75%)"/>
      </linearGradient>
      <path fill="url(#sky)" d="M0 0h30v40H0z"/><circle cx="20" cy="13" r="5" fill="#fffc"/>
      <path fill="hsl(${hue} 50% 25%)" d="m0 30 9-10 8 9 6-5 7 7v9H0z"/>
    </svg>`,
  )}`
/**
 * The hues run 200, 265, 330 and 395, the last wrapping round to 35. The score also marks an entry
 * as a film in goodsGroup, which then shows it in place of sales.
 */
const films = ['山海之间', '深夜食堂记', '追风少年', '小城春事'].map((title, at) => ({
  title,
  thumb: filmPoster(200 + at * 65),
  price: 35,
  score: 9.2 - at / 5,
}))

/**
 * Films ignore the mode. For the rest, an unknown or missing mode falls through to a selection:
 * meals whose id divides by 4, or goods flagged isSpecial.
 */
function goodsOf(data) {
  if (data.type === 'movie') return films
  const offered = data.type === 'meal' ? town.meals : town.goods
  if (data.mode === 'ids') return byIds(offered, data.ids)
  if (data.mode === 'type') return offered.filter((one) => one.type_id === data.type_id)
  if (data.mode === 'merchant') return offered.filter((one) => listOf(data.merchant_id).includes(one.merchant_id))
  return offered.filter(({ id, isSpecial }) => (data.type === 'meal' ? id % 4 === 0 : isSpecial))
}

function packages(data) {
  const backdrop = (key, color) => (key ? `url(${JSON.stringify(address(key))}) center / cover` : color)
  // The stored ids serve only for their number: two ids show two coupons, and more than four still
  // show four, as there are four amounts.
  const count = data.mode === 'ids' ? listOf(data.ids).length : 3
  // The price to pay is a fifth of the value, so 24 is offered at 4.8.
  const coupons = [15, 24, 40, 60].slice(0, count).map((amount) =>
    box(
      'coupon',
      {
        background: backdrop(data.comboCardBg, '#fff0ec'),
        height: rpx(data.goodsThumbHeight ?? 130),
        width: data.goodsThumbWidth && rpx(data.goodsThumbWidth),
      },
      price(amount),
      `￥${amount / 5} 抢购`,
    ),
  )
  return box(
    'list-card',
    {
      background: backdrop(data.cardBg, data.bgColor),
      padding: rpx(data.padding),
      borderRadius: rpx(data.borderRadius),
    },
    box(
      'row centred',
      { gap: rpx(12), marginBottom: rpx(14) },
      data.thumb && icon(data.thumb, rpx(44)),
      box('', { color: data.titleColor, fontSize: px(data.titleFontSize ?? 16), fontWeight: 600 }, data.title),
      box('', { color: data.descColor, fontSize: px(data.descFontSize ?? 10) }, data.subTitle),
    ),
    box('row', { gap: rpx(data.gutter ?? 10) }, coupons),
  )
}

function goodsGroup(data) {
  if (data.type === 'combo') return packages(data)
  const limit = data.limit ?? 4
  // Pages count from 1: page 2 with a limit of 4 starts at index 4 and takes entries 4 to 7.
  const first = ((data.page ?? 1) - 1) * limit
  const buttonLook = { background: data.btnBackground, color: data.btnColor, borderColor: data.btnBorderColor }
  // The spread keeps the title and thumb that cardList reads. Hiding 'activity' in hideMap removes
  // the buy button here, not a line of text.
  const entries = goodsOf(data)
    .slice(first, first + limit)
    .map((goods) => ({
      ...goods,
      lines: [
        data.showGoods && box('one-line', {}, town.shops.find(({ id }) => id === goods.merchant_id)?.title),
        facts(
          data,
          goods.score
            ? { sales: `${goods.score.toFixed(1)}分`, delivery: '118分钟' }
            : { sales: `月售${goods.sales}`, delivery: data.type === 'meal' ? '到店使用' : '30分钟送达' },
        ),
        marks(data, {
          typeTag: { meal: '套餐', movie: '热映' }[data.type] ?? (goods.isSpecial && '特价'),
          tags: '好评',
        }),
        box(
          'row centred spread',
          {},
          price(goods.price),
          !listOf(data.hideMap).includes('activity') && box('buy', buttonLook, data.btnText || '+'),
        ),
      ],
    }))
  return cardList(data, entries)
}

/**
 * Looked up by the card's mode and placed between its head and its items; a mode without an entry
 * adds nothing.
 */
const boundCards = {
  pointCard: () =>
    box(
      'row spread stamps',
      {},
      [1, 2, 3, 4, 5, 6].map((at) => box(at < 4 ? 'on' : '', {}, at < 4 ? '✓' : at)),
    ),
  ticket: () =>
    box(
      'row',
      { gap: rpx(10) },
      [5, 8, 10].map((amount) => box('coupon', { height: rpx(110) }, price(amount), '立即领取')),
    ),
  // An id that matches no shop falls back to a general member title.
  merchant: (data) =>
    box(
      'member-card',
      {},
      town.shops.find(({ id }) => id === data.merchant_id)?.title ?? '平台会员',
      box('', { fontSize: px(11) }, '余额 128.00 · 积分 860'),
    ),
}

function card(data) {
  const rule = '1px solid #eee'
  // An item without a type, or with type 0, is a picture; 1 is a button, and 2 is text with an
  // icon and subtitle. The entries are not filtered by channel or time.
  const items = listOf(data.list).map((item) => {
    const look = { background: item.bgColor, color: item.color, borderRadius: rpx(item.borderRadius) }
    const content = item.type
      ? box(
          item.type === 1 ? 'card-button' : 'card-text',
          look,
          item.type === 2 && icon(item.icon, rpx(44)),
          item.title,
          item.type === 2 && item.subTitle,
        )
      : picture(item.thumb, { ...look, height: rpx(item.height ?? 200) })
    return box('', { width: share(item.span), padding: rpx(data.bodyPadding) }, content)
  })
  // The odd places in the list are right and left, so a full card loses its side margins and keeps
  // those above and below.
  const margin = ['Top', 'Right', 'Bottom', 'Left']
    .map((side, at) => rpx(data.full && at % 2 ? 0 : data[`margin${side}`]))
    .join(' ')
  return box(
    'list-card',
    {
      margin,
      background: data.background,
      borderRadius: rpx(data.borderRadius),
      border: data.full && data.border && rule,
    },
    data.showHead &&
      box(
        'row centred',
        { gap: rpx(10), padding: rpx(data.padding), borderBottom: data.headBorderBottom && rule },
        data.thumb &&
          picture(data.thumb, {
            width: rpx(data.thumbWidth),
            height: rpx(data.thumbWidth),
            borderRadius: data.thumbCircle && '50%',
          }),
        box(
          'grow',
          { color: data.titleColor, fontSize: rpx(data.titleSize), fontWeight: data.titleBold && 600 },
          data.title,
        ),
        box('', { color: data.subTitleColor, fontSize: rpx(data.subTitleSize) }, data.subTitle),
      ),
    boundCards[data.mode] &&
      box('', { padding: `0 ${rpx(data.padding)} ${rpx(data.padding)}` }, boundCards[data.mode](data)),
    box('row wrap', { background: data.bodyBgColor, padding: `${rpx(data.paddingTB)} ${rpx(data.paddingLR)}` }, items),
    data.showFoot &&
      box(
        'row centred',
        { gap: rpx(8), color: data.footColor, padding: rpx(data.padding), borderTop: data.footBorderTop && rule },
        isFile(data.footIcon) ? icon(data.footIcon, rpx(30)) : '✓',
        data.footContent,
      ),
  )
}

/** Whatever the text holds, nothing in it runs. */
export function richText(html) {
  // Scripts stay off because the sandbox does not list allow-scripts. allow-same-origin is needed
  // for onload to read the frame's document. The flow-root style keeps the margins of the content
  // inside the measured height.
  const frame = Object.assign(document.createElement('iframe'), {
    sandbox: 'allow-same-origin',
    srcdoc: `<style>html{display:flow-root}body{margin:0;font:13px/1.7 system-ui,sans-serif}img,video{max-width:100%}</style>${html}`,
    title: '正文',
    height: 20,
    // The height is measured once, after the content's images have loaded; until then the frame is
    // 20 high.
    onload: () => (frame.height = frame.contentDocument.documentElement.offsetHeight),
  })
  return frame
}

/**
 * These must stay six-digit hex colours, because alertTips appends two digits of opacity to them.
 */
const alertColors = { success: '#19be6b', warning: '#ff9900', primary: '#2979ff', error: '#fa3534', info: '#909399' }
const tagCorners = { square: '3px', circleLeft: '99px 0 0 99px', circleRight: '0 99px 99px 0' }
const memberFigures = { balance: '128.00', score: '860', red: '3', collect: '12' }

/**
 * Each function takes a widget's stored data and returns an element, a list, or a falsy value for
 * nothing to draw; box accepts all three as content.
 */
export const widgets = {
  banner,
  grid,
  card,
  goodsGroup,
  // Passes the data alone, so that a further argument from a caller cannot become the picture's
  // key.
  single: (data) => framed(data),
  parse: (data) => data.content && richText(data.content),
  // The inner widget is looked up at the call, when this object is complete. An unknown mode is
  // drawn as a single picture.
  advertise: (data) => box('', boxStyle(data.styles), (widgets[data.mode] ?? widgets.single)(data.data ?? {})),
  vip: (data) => [
    box('member-card', { margin: rpx(20) }, '超级会员', box('', { fontSize: px(11) }, '每月立省 30 元起')),
    ...grid(data.grid),
  ],
  // The limit is applied after the choice, so with 'ids' the first ids in stored order win.
  merchantGroup(data) {
    const ofType = () => town.shops.filter(({ typeIds }) => typeIds.includes(data.type_id))
    const shops = data.mode === 'ids' ? byIds(town.shops, data.ids) : data.mode === 'type' ? ofType() : town.shops
    return shopList(data, shops.slice(0, data.limit ?? 4))
  },
  gap(data) {
    // The stroke is in real px, not in vw, so its thickness does not grow with the screen.
    const stroke = `${data.hairLine ? 0.5 : 2}px ${data.borderStyle ?? 'solid'} ${data.color || '#dcdfe6'}`
    const line =
      data.direction === 'col'
        ? { height: `${data.length}%`, borderLeft: stroke }
        : { width: `${data.length}%`, borderTop: stroke }
    return box('gap', {}, data.line && box('', line))
  },
  // The border width follows the spread, so hairLine wins over a width in the stored styles.
  bBtn: (data) =>
    box('button', { ...boxStyle(data.styles), borderWidth: data.hairLine ? '0.5px' : '1px' }, data.content || '按钮'),
  titleBar: (data) =>
    box(
      'row centred',
      { gap: rpx(10) },
      data.showLine &&
        (isFile(data.icon) ? icon(data.icon, rpx(data.fontSize)) : box('title-line', { background: data.lineColor })),
      box('grow', { color: data.color, fontSize: rpx(data.fontSize), fontWeight: data.bold && 600 }, data.title),
      data.right && box('', { color: data.subColor, fontSize: px(12) }, data.subTitle, data.arrow && ' ›'),
    ),
  tags: (data) =>
    box(
      'row wrap',
      { gap: rpx(12) },
      shown(data.tags).map(({ text, shape, color, bgColor, borderColor }) =>
        box(
          `tag ${data.size}`,
          { color, background: bgColor, borderColor, borderRadius: tagCorners[shape] ?? '99px' },
          text,
        ),
      ),
    ),
  noticeBar(data) {
    const titles = shown(data.list).map(({ title }) => title)
    // Only a circular, non-vertical notice with autoplay runs, with all titles joined; otherwise
    // just the first title shows. A speed of 160 gives 1500 / 160, about 9.4 seconds a pass, and a
    // higher speed a shorter one.
    const runs = data.autoplay && data.mode !== 'vertical' && data.isCircular
    const look = {
      color: data.color,
      background: data.bgColor,
      fontSize: rpx(data.fontSize ?? 26),
      borderRadius: rpx(data.borderRadius),
    }
    // An empty list makes this expression 0, which box would print as a digit; the closing
    // fallback turns it into undefined.
    return (
      (titles.length &&
        box(
          'row centred',
          { ...look, gap: rpx(10), padding: `${rpx(data.paddingTB)} ${rpx(data.paddingLR)}` },
          data.volumeIcon &&
            (isFile(data.icon)
              ? icon(data.icon, rpx(data.volumeSize ?? 34))
              : box('', { fontSize: rpx(data.volumeSize ?? 30), lineHeight: 1 }, '◀')),
          box(
            'grow one-line',
            {},
            box(
              '',
              { animation: runs && `pass ${1500 / (data.speed ?? 160)}s linear infinite` },
              runs ? titles.join('　') : titles[0],
            ),
          ),
          data.moreIcon && box('', {}, '›'),
          data.closeIcon && box('', {}, '×'),
        )) ||
      undefined
    )
  },
  alertTips(data) {
    // An unknown type looks like a warning. The tints reuse the colour with opacity added:
    // '#ff9900' becomes '#ff99001a', about 10%, for the background and '#ff990066', 40%, for the
    // border.
    const color = alertColors[data.type] ?? alertColors.warning
    return box(
      'row alert',
      {
        background: data.bgColor || `${color}1a`,
        borderColor: data.borderColor || `${color}66`,
        borderRadius: rpx(data.borderRadius ?? 8),
      },
      data.showIcon &&
        (data.icon
          ? icon(data.icon, px(data.iconFontSize))
          : box('', { color: data.iconColor || color, fontSize: px(data.iconFontSize) }, 'ⓘ')),
      box(
        'grow',
        {},
        box('', { color: data.titleColor, fontSize: px(data.titleFontSize), fontWeight: 600 }, data.title),
        box(
          '',
          { color: data.descColor || '#606266', fontSize: px(data.descFontSize), whiteSpace: 'pre-line' },
          data.description,
        ),
      ),
      data.closeAble && box('', { color: '#909399' }, data.closeText || '×'),
    )
  },
  search: (data) =>
    box(
      'row centred',
      { ...boxStyle(data.styles), gap: rpx(16) },
      box(
        'row centred grow search',
        {
          height: rpx(data.height ?? 64),
          background: data.bgColor,
          borderColor: data.borderColor,
          borderRadius: data.shape === 'square' ? rpx(10) : '99px',
          justifyContent: data.inputAlign,
          color: data.placeholderColor,
        },
        isFile(data.searchIcon) ? icon(data.searchIcon, rpx(32)) : box('lens', { color: data.searchIconColor }),
        data.placeholder,
      ),
      data.showAction && data.actionText,
    ),
  // The stored styles are spread first, so the title's own width, if set, and the right alignment
  // of the value override them.
  cell: (data) =>
    box(
      'cells',
      { border: data.border && '1px solid #eee' },
      shown(data.list).map((item) =>
        box(
          'row cell',
          {
            background: item.bgColor,
            alignItems: item.center ? 'center' : 'start',
            borderTop: data.borderTop && '1px solid #f2f2f2',
            borderBottom: data.borderBottom && '1px solid #f2f2f2',
          },
          item.icon && box('', boxStyle(data.iconStyle), icon(item.icon, rpx(data.iconSize ?? 40))),
          box(
            '',
            { ...boxStyle(data.titleStyle), width: data.titleWidth && rpx(data.titleWidth) },
            item.title,
            box('quiet', boxStyle(data.labelStyle), item.label),
          ),
          box('grow quiet', { ...boxStyle(data.valueStyle), textAlign: 'right' }, item.value),
          item.arrow &&
            box('', { color: data.arrowColor, rotate: { up: '-90deg', down: '90deg' }[item.arrowDirection] }, '›'),
        ),
      ),
    ),
  // The figures are looked up by each entry's type; an unknown type leaves the number blank above
  // its title.
  info: (data) => [
    box(
      'row centred',
      { gap: rpx(20), fontSize: px(17), fontWeight: 600 },
      picture('demo/avatar-03.webp', { width: rpx(110), height: rpx(110), borderRadius: '50%' }),
      '青禾食客',
    ),
    box(
      'row figures',
      {},
      listOf(data.list).map(({ title, type }) =>
        box('', {}, box('', { fontSize: px(17), fontWeight: 600 }, memberFigures[type]), title),
      ),
    ),
  ],
  // The days marked as done, those below 3, must agree with the two days named in the heading. The
  // rewards rise by 5 a day, from +5 to +35.
  sign: () =>
    box(
      'column',
      { gap: rpx(24), padding: rpx(24) },
      box('', { fontSize: px(16), fontWeight: 600 }, '已连续签到 2 天'),
      box(
        'row spread stamps',
        {},
        [1, 2, 3, 4, 5, 6, 7].map((day) => box(day < 3 ? 'on' : '', {}, `+${day * 5}`)),
      ),
      box('button', { height: rpx(76), background: '#fead00', borderRadius: '99px' }, '立即签到'),
    ),
}
