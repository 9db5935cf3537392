// The customer app's game pages, drawn from an editor's messages.
// To try a slow app, set "demo-game-ready" in the local storage to the milliseconds before it reports, or to "never".
;(() => {
  // The hash picks the page: `#/activity/lucky` gives "lucky" and `#/activity/pointCard` gives
  // "pointCard". At any other address the script stops here, before it adds an element or a
  // listener.
  const game = /activity\/(lucky|pointCard)/.exec(location.hash)?.[1]
  if (!game) return

  /** The screen is 750 rpx wide, and stands for a phone of 375 px. */
  const rpx = (size) => `${(Number(size) || 0) / 7.5}vw`
  // A value that ends in "rpx" counts as it stands, and any other is taken as px and doubled,
  // since 375 px fill 750 rpx. So 20 and "20px" both give 40, "20rpx" gives 20, and what can't be
  // read as a number gives 0.
  const toRpx = (size) => (Number.parseFloat(size) || 0) * (String(size).endsWith('rpx') ? 1 : 2)
  // A percentage stays relative to the box around it. Everything else becomes a share of the
  // screen's width: "75px" is 150 rpx, and so 20vw.
  const length = (size) => (String(size).endsWith('%') ? size : rpx(toRpx(size)))
  const address = (key) => (/^(https?:)?\//.test(key) ? key : `/storage/${key}`)
  // The colour has to come last, because CSS accepts a plain colour only in the final layer of a
  // background. The picture lies on top of it.
  const layered = (picture, color, size) =>
    `${picture ? `url(${JSON.stringify(address(picture))}) top / ${size} no-repeat, ` : ''}${color || 'none'}`

  // Falsy children are dropped, so callers can write `condition && box(...)`. Arrays are flattened
  // by one level, and strings are appended as text, not parsed as markup.
  function box(style, ...inside) {
    const element = document.createElement('div')
    Object.assign(element.style, { boxSizing: 'border-box' }, style)
    element.append(...inside.flat().filter(Boolean))
    return element
  }
  const centred = { position: 'absolute', left: '50%', translate: '-50%' }
  const filling = { position: 'absolute', inset: 0 }
  // Without a key this returns the falsy key itself, which `box` then leaves out.
  const picture = (key, style) =>
    key && box({ ...style, background: `url(${JSON.stringify(address(key))}) center / contain no-repeat` })

  /** The pictures and texts of a cell or a button, measured from `origin`. */
  const content = ({ imgs = [], fonts = [] }, origin = '0px') => [
    ...imgs.map(({ src, top, width, height }) =>
      picture(src, {
        ...centred,
        top: `calc(${origin} + ${length(top)})`,
        width: length(width),
        height: length(height),
      }),
    ),
    ...fonts.map(({ text, top, fontSize, fontColor }) =>
      box(
        {
          ...centred,
          top: `calc(${origin} + ${length(top)})`,
          color: fontColor,
          fontSize: length(fontSize),
          whiteSpace: 'nowrap',
        },
        text,
      ),
    ),
  ]
  // The relative position makes the cell's pictures and texts measure from the tile itself.
  // `style` is spread last so that a caller can override the rest, as the grid's button does with
  // `overflow`.
  const tile = (cell, style) =>
    box(
      {
        position: 'relative',
        overflow: 'hidden',
        background: cell.background,
        borderRadius: length(cell.borderRadius),
        ...style,
      },
      content(cell),
    )
  function pressable(element) {
    Object.assign(element, { role: 'button', ariaLabel: '抽奖', onclick: play })
    element.style.cursor = 'pointer'
    return element
  }

  // Each prize is a layer as large as the whole disc, cut to a wedge that points up and then
  // turned to its place. Its content can therefore be laid out as if it stood at the top. With 8
  // prizes `half` is 22.5°, and the layers are 45° apart.
  function wheel({ width, blocks: [frame], buttons: [button], prizes, defaultConfig }) {
    const half = Math.PI / prizes.length
    // Moving a wedge's tip outwards by this much leaves half a gutter between its edge and the
    // dividing line, and its neighbour leaves the other half. With 6 prizes and a gutter of 20
    // rpx, it is 10 / sin 30° = 20 rpx.
    const inset = toRpx(defaultConfig.gutter) / 2 / Math.sin(half)
    // The wedge reaches a full wheel's width from its tip, twice the radius, so that its straight
    // outer edges lie beyond the circle and the disc does the rounding.
    const reach = toRpx(width)
    const corner = (angle) =>
      `calc(50% + ${rpx(reach * Math.sin(angle))}) calc(50% - ${rpx(reach * Math.cos(angle) + inset)})`
    // The middle corner keeps the wedge from collapsing: with two prizes the outer corners lie at
    // -90° and 90°, in one line with the tip. A single prize is not clipped at all, as sin(half)
    // is then practically zero and the inset has no usable size.
    const wedge = `polygon(50% calc(50% - ${rpx(inset)}), ${corner(-half)}, ${corner(0)}, ${corner(half)})`
    // A prize without a colour of its own gets one of two faint whites in turn, so that its sector
    // still stands out from the next.
    const sectors = prizes.map((cell, index) =>
      box(
        {
          ...filling,
          rotate: `${index * 2 * half}rad`,
          clipPath: prizes.length > 1 ? wedge : '',
          background: ['', 'transparent'].includes(cell.background ?? '')
            ? ['#fff1', '#fff3'][index % 2]
            : cell.background,
        },
        content(cell),
      ),
    )
    // The round, clipped disc cuts the sectors to a circle. Only this element carries the class
    // that `play` turns, so the button, which is its sibling, stands still.
    const disc = box({ ...filling, inset: length(frame.padding), borderRadius: '50%', overflow: 'hidden' }, sectors)
    disc.className = 'turning'
    const radius = toRpx(button.radius)
    // Centres in both directions, where `centred` does so only sideways. The pointer is four radii
    // high around the same middle and clipped to its upper half, so its tip shows one radius
    // beyond the round button, which is drawn over its base.
    const hub = { ...centred, top: '50%', translate: '-50% -50%', background: button.background }
    return [
      disc,
      pressable(
        box(
          { ...filling, inset: '35%' },
          button.pointer &&
            box({
              ...hub,
              width: rpx(radius * 2),
              height: rpx(radius * 4),
              clipPath: 'polygon(50% 0, 100% 50%, 0 50%)',
            }),
          box({ ...hub, width: rpx(radius * 2), height: rpx(radius * 2), borderRadius: '50%' }),
          content(button, '50%'),
        ),
      ),
    ]
  }

  function grid({ rows, cols, blocks: [frame], buttons: [button], prizes, defaultConfig }) {
    // Cells count from 0 and CSS grid lines from 1: `{ x: 1, y: 2 }` goes to column 2, row 3. A
    // missing coordinate counts as 0.
    const place = ({ x, y }) => ({ gridColumn: (x || 0) + 1, gridRow: (y || 0) + 1 })
    // The order of the prizes is also the order in which `play` lights them, because it takes the
    // cells as they stand in the document.
    return box(
      {
        ...filling,
        inset: length(frame.padding),
        display: 'grid',
        gridTemplate: `repeat(${rows}, 1fr) / repeat(${cols}, 1fr)`,
        gap: length(defaultConfig.gutter),
      },
      prizes.map((cell) => Object.assign(tile(cell, place(cell)), { className: 'flashing' })),
      pressable(tile(button, { ...place(button), overflow: 'visible', borderRadius: rpx(28) })),
    )
  }

  function reels({ blocks: [frame], buttons: [button], prizes, slots, defaultConfig }) {
    // The parts are read as top, bottom, left, right, which isn't the order of the CSS shorthand,
    // and a missing part takes the top's value. "10px 20px" thus gives 20px at the bottom and 10px
    // on the other three sides.
    const [top, bottom = top, left = top, right = top] = String(frame.padding).trim().split(/\s+/).map(length)
    const gap = length(defaultConfig.rowSpacing)
    // A reel shows three prizes in a row, starting at its own index and wrapping round: with 6
    // prizes, reel 5 shows prizes 5, 0 and 1. Tiles of 72% height, centred, leave the middle one
    // whole and a slice of the others. Without prizes the tiles stay blank.
    const reel = (first) => {
      const cells = [0, 1, 2].map((step) => prizes[(first + step) % prizes.length] ?? {})
      const strip = box(
        { ...filling, display: 'flex', flexDirection: 'column', justifyContent: 'center', gap },
        cells.map((cell) => tile(cell, { flex: '0 0 72%' })),
      )
      strip.className = 'rolling'
      // The outer box clips while the strip inside it moves. `play` therefore animates the strip
      // and not the reel.
      return box({ position: 'relative', flex: 1, overflow: 'hidden' }, strip)
    }
    // The button stands 80 rpx above the board's bottom edge, so `100% + 80 rpx` from its top is
    // that edge, and its pictures are measured from there. Its texts are measured from the middle
    // of the button.
    return [
      box(
        { position: 'absolute', top, bottom, left, right, display: 'flex', gap: length(defaultConfig.colSpacing) },
        slots.map((_, index) => reel(index)),
      ),
      pressable(
        box(
          {
            ...centred,
            bottom: rpx(80),
            width: '55%',
            height: rpx(110),
            borderRadius: rpx(55),
            background: button.background,
          },
          content({ imgs: button.imgs }, `100% + ${rpx(80)}`),
          content({ fonts: button.fonts }, '30%'),
        ),
      ),
    ]
  }

  function winDialog({ prizeModal: modal, prizes }) {
    // The dialog shows the first prize, whatever the board displayed. If there is none, the title
    // has no name and a default picture is used.
    const prize = prizes[0] ?? {}
    const dialog = box(
      {
        position: 'relative',
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: modal.isCenter ? 'center' : 'flex-start',
        width: `${modal.width}%`,
        height: modal.height ? `${modal.height}%` : '',
        minHeight: rpx(440),
        paddingBottom: rpx(30),
        borderRadius: rpx(24),
        background: layered(modal.backgroundImg, modal.background, '100% 100%'),
      },
      picture(modal.headerImg, {
        marginTop: rpx(modal.headerTop),
        width: rpx(modal.headerWidth),
        height: rpx(modal.headerHeight),
      }),
      box(
        { marginTop: rpx(modal.titleTop), color: modal.titleColor, fontSize: length(modal.titleSize) },
        `恭喜获得${prize.fonts?.[0].text ?? ''}`,
      ),
      picture(prize.imgs?.[0].src ?? 'assets/activity/type-14.png', {
        margin: `${rpx(modal.imageTop)} 0 ${rpx(30)}`,
        width: rpx(modal.imageSize),
        height: rpx(modal.imageSize),
      }),
      box(
        {
          padding: `${rpx(14)} ${rpx(90)}`,
          borderRadius: rpx(40),
          color: modal.buttonColor,
          background: modal.buttonBackground,
        },
        '收下',
      ),
    )
    const mask = box(
      { position: 'fixed', inset: 0, display: 'grid', placeItems: 'center', background: '#000a' },
      dialog,
    )
    // A click anywhere, on the dialog as well as beside it, redraws the page without the dialog.
    return Object.assign(mask, { role: 'dialog', onclick: () => draw(false) })
  }

  function luckyPage({ drawStyles: styles, form }, showsDialog) {
    const frame = styles.blocks[0]
    const backdrop = picture(frame.imgs[0].src, filling)
    // Only the wheel's backdrop can turn, and only if its picture is set to rotate.
    if (backdrop && form.types === 1 && frame.imgs[0].rotate) backdrop.className = 'turning'
    // Types 1 and 2 are the wheel and the grid, 3 and 4 both use the reels, and any other value
    // falls back to the wheel.
    const board = [wheel, grid, reels, reels][form.types - 1] ?? wheel
    // The boards place their parts absolutely, so the middle box here must keep its relative
    // position and its size. The cost in points is added on a line of its own only if it is above
    // 0.
    return box(
      {
        minHeight: '100%',
        padding: `${rpx(styles.paddingTop)} 0 ${rpx(40)}`,
        background: layered(styles.page_bg_img, styles.page_bg_color, '100% auto'),
      },
      box({ ...centred, top: rpx(24), color: '#fff', whiteSpace: 'nowrap' }, form.title),
      box(
        {
          position: 'relative',
          margin: 'auto',
          width: length(styles.width),
          height: length(styles.height),
          borderRadius: board === wheel ? '50%' : length(frame.borderRadius),
          background: frame.background,
        },
        backdrop,
        board(styles),
      ),
      box(
        {
          padding: `${rpx(styles.desc_top)} ${rpx(styles.desc_padding_lr)} 0`,
          color: styles.desc_color,
          fontSize: length(styles.desc_font_size),
          textAlign: styles.desc_align,
          whiteSpace: 'pre-wrap',
        },
        [form.desc, form.score > 0 && `每次消耗 ${form.score} 积分`].filter(Boolean).join('\n'),
      ),
      showsDialog && winDialog(styles),
    )
  }

  function cardPage({ styles, form: { title, times, bonus } }) {
    // A value that isn't a number gives an empty card, and the cap keeps a large one from filling
    // the page with more than 100 cells.
    const total = Math.min(100, Number(times) || 0)
    // A third of the card is shown as stamped, rounded down: of 10 cells 3 are stamped, and the
    // text asks for 7 more.
    const stamped = Math.floor(total / 3)
    const cell = (isStamped) =>
      box(
        {
          display: 'grid',
          placeItems: 'center',
          width: rpx(styles.cell_size),
          height: rpx(styles.cell_size),
          borderRadius: rpx(styles.cell_border_radius),
          background: isStamped ? styles.cell_active_bg_color : styles.cell_bg_color,
        },
        picture(isStamped ? styles.cell_active_img : styles.cell_img, {
          width: rpx(styles.cell_img_size),
          height: rpx(styles.cell_img_size),
        }),
      )
    const count = box(
      {
        display: 'inline',
        margin: `0 ${rpx(8)}`,
        color: styles.number_color,
        fontSize: rpx(styles.number_size),
        fontWeight: 700,
      },
      `${total - stamped}`,
    )
    return box(
      { minHeight: '100%', padding: `${rpx(120)} ${rpx(40)} ${rpx(40)}`, background: styles.page_bg_color },
      box(
        {
          padding: `${rpx(styles.card_padding_tb)} ${rpx(styles.card_padding_lr)}`,
          borderRadius: rpx(styles.card_border_radius),
          background: styles.card_bg_color,
          color: styles.font_color,
          textAlign: 'center',
        },
        box({ fontSize: rpx(styles.title_font_size), fontWeight: 700 }, title || '集点卡'),
        box(
          { margin: `${rpx(10)} 0 ${rpx(40)}`, fontSize: rpx(styles.desc_font_size) },
          '再集',
          count,
          `${styles.unit}即可领取奖励`,
        ),
        box(
          {
            display: 'grid',
            gridTemplateColumns: `repeat(${styles.cell_cols}, minmax(0, 1fr))`,
            justifyItems: 'center',
            rowGap: rpx(30),
          },
          Array.from({ length: total }, (_, index) => cell(index < stamped)),
        ),
      ),
      box(
        { marginTop: rpx(40), color: styles.article_color, lineHeight: 1.8 },
        `每完成一单集一点，集满 ${total} ${styles.unit}可得${bonus?.red?.title ?? '奖励红包'}。`,
      ),
    )
  }

  // Holds the latest data of each message type under that type's name. A page needs several of
  // them, and they may arrive in any order.
  const received = {}
  const screen = box({
    position: 'fixed',
    inset: 0,
    zIndex: 1,
    overflow: 'hidden auto',
    scrollbarWidth: 'none',
    background: '#f4f4f6',
    fontSize: rpx(28),
    lineHeight: 1.3,
  })
  screen.id = 'game'
  document.body.append(screen)

  // Nothing is drawn until the form and the matching styles are both there. Each call rebuilds the
  // whole page, which also ends running animations and closes the dialog unless `showsDialog` is
  // set.
  function draw(showsDialog) {
    if (!received.form) return
    if (game === 'pointCard' && received.styles) screen.replaceChildren(cardPage(received))
    else if (received.drawStyles) screen.replaceChildren(luckyPage(received, showsDialog))
  }

  // The board in use decides which of the three classes are found, so one function serves all
  // games. No winner is worked out: the wheel makes three full turns back to where it began, and
  // then the dialog opens.
  function play() {
    const duration = 1600
    const { background } = received.drawStyles.activeStyle
    const each = (name, move) => screen.querySelectorAll(`.${name}`).forEach(move)
    each('turning', (part) => part.animate({ rotate: ['0turn', '3turn'] }, { duration, easing: 'ease-in-out' }))
    each('rolling', (part) =>
      part.animate({ translate: ['0 -75%', '0 75%'] }, { duration: duration / 8, iterations: 8 }),
    )
    // The light moves on every 180 ms: the fourth cell is lit from 540 to 720 ms. Both keyframes
    // are the same colour, so a cell is lit evenly and returns to its own background afterwards.
    each('flashing', (part, index) =>
      part.animate({ background: [background, background] }, { duration: 180, delay: index * 180 }),
    )
    setTimeout(() => draw(true), duration)
  }

  addEventListener('message', ({ source, data: { data: message } }) => {
    if (source !== parent || !message?.type) return
    // The dialog shows while its looks are being changed.
    const dialogBefore = JSON.stringify(received.drawStyles?.prizeModal)
    // The old dialog settings must be read before this line replaces them, or the comparison below
    // would find no difference.
    received[message.type] = message.data
    // The first styles to arrive open no dialog, as there is nothing to compare them with. A
    // message that leaves the dialog's settings alone redraws the page without it.
    draw(!!dialogBefore && dialogBefore !== JSON.stringify(received.drawStyles.prizeModal))
  })

  // The listener is already in place when the page reports, so an answer to the report can't be
  // missed. Without the setting the delay is 0.
  const delay = localStorage.getItem('demo-game-ready')
  if (delay !== 'never') setTimeout(() => parent.postMessage({ msg: 'ok' }, '*'), Number(delay))
})()
