/*
 * Holds ready-made posters, each a complete design with a title and a preview picture. The small
 * helpers produce styled catalogue entries, `template` joins them with a page, and the page itself
 * starts from the same blank poster that an empty design gets. The order of entries counts: a card
 * or backdrop stands before what lies on it. Everything is built once at load, so those who use a
 * template share its layout and components and must copy them before changing anything.
 */
import { PosterType } from '@/api/codes/designer'
import { withUuids, type CatalogueEntry, type PosterPage } from '../canvas/design'
import { bound, box, disc, group, image, pictures, rounded, scanCard, text, userCard } from './newWidgets'
import { blankPoster, type PosterDesign } from './posterRecord'

/**
 * Can be passed wherever a design is wanted. When it goes through posterFields, the saved title
 * comes from `layout.name` and the saved picture from `layout.cover`, so the `title` and `thumb`
 * declared here describe the template and not the poster made from it.
 */
export interface PosterTemplate extends PosterDesign {
  /** The kinds of poster that offer it. */
  type?: number[]
  /**
   * Equal to `layout.name` at first, since `template` fills both from the same page name.
   */
  title: string
  /**
   * Derived from the template's key, so a new key needs a .webp picture of that name.
   */
  thumb: string
}

const { plain, personal, shop, goods, payment, brochure } = PosterType

/**
 * Needs at least one kind, because the first one decides the page: [brochure] gives a height of
 * 1624, the others 1080. With [personal, plain] the layout's `types` is personal, even though the
 * template lists plain too.
 */
function template(
  key: string,
  type: number[],
  page: Partial<PosterPage> & { name: string },
  entries: CatalogueEntry[],
): PosterTemplate {
  // The page is spread last, so its name replaces the blank poster's default, and background, sort
  // or mode are added where given. Width and height stay those of the blank poster unless the page
  // names them.
  const layout = { ...blankPoster(type[0]!).layout, ...page }
  // flatMap joins the lists that withUuids returns into one, so a group can contribute several
  // widgets. The uuids matter later: readPoster rejects a record in which a component has none.
  return {
    type,
    title: page.name,
    thumb: `/static/posters/${key}.webp`,
    layout,
    components: entries.flatMap(withUuids),
  }
}

/**
 * At 160 degrees the colours run downwards and slightly to the right, so `from` is at the top and
 * `to` at the bottom.
 */
const gradient = (from: string, to: string) => `linear-gradient(160deg, ${from}, ${to})`
/**
 * Without `as const` the alignment would widen to a plain string and no longer fit the widget's
 * type.
 */
const centred = (fontSize: number, color: string) => ({ fontSize, color, textAlign: 'center' as const })
/**
 * 40 + 670 + 40 = 750, so the text is centred on the page as well as within its own box.
 */
const heading = (content: string, top: number, color = '#fff', fontSize = 84) =>
  text('标题', content, [40, top, 670], { ...centred(fontSize, color), fontWeight: 'bold', icon: 'title' })
const line = (content: string, top: number, color = '#fff') =>
  text('副标题', content, [40, top, 670], centred(30, color))
/**
 * The radius of 32 is half of the line's height, 32 × 2 = 64, which rounds the ends fully. `more`
 * is spread last and can therefore override any of these styles.
 */
const pill = (content: string, top: number, background: string, color: string, more = {}) =>
  text('标签', content, [185, top, 380], { ...centred(32, color), lineHeight: 2, background, ...rounded(32), ...more })
/**
 * Half the size as radius turns a square picture into a circle. The name is checked against the
 * keys of `pictures`, so a misspelt one fails to compile.
 */
const plate = (name: keyof typeof pictures, left: number, top: number, size: number) =>
  image('配图', pictures[name], [left, top, size], { ...rounded(size / 2), borderWidth: 8, borderColor: '#fff' })
/**
 * Faint discs for the background, which is why the templates spread them before their other
 * entries. Each call makes new entries, so no two templates share them.
 */
const bubbles = (color = '#fff') => [
  disc('装饰', color, [560, 30, 160], { opacity: 0.14 }),
  disc('装饰', color, [20, 330, 90], { opacity: 0.14 }),
]

/**
 * Payment posters differ in key, name and colours alone. The card spans 115 + 520 + 115 = 750 and
 * the code 175 + 400 + 175 = 750, so both are centred; the shop's name at 786 still lies on the
 * card, which ends at 300 + 600 = 900.
 */
const paymentCode = (key: string, name: string, from: string, to: string) =>
  template(key, [payment], { name, background: gradient(from, to) }, [
    ...bubbles(),
    heading('扫码付款', 80),
    line('支持微信、支付宝、余额支付', 210),
    group('收款码', [
      box('卡片', '#fff', [115, 300, 520, 600], rounded(36)),
      bound.qrcode([175, 350, 400]),
      bound.shopName([135, 786, 480], centred(44, '#222')),
    ]),
    line('安全 · 快捷 · 有优惠', 960),
  ])

/**
 * Takes the maker of a bound widget, not a finished widget, so that position and style are set
 * here for each figure alike. The card is 200 high and callers step by 230, which leaves a gap of
 * 30: 490, 720, 950, 1180.
 */
const billFigure = (label: string, top: number, figure: typeof bound.spent) =>
  group(label, [
    box('卡片', 'rgba(255, 255, 255, 0.12)', [75, top, 600, 200], rounded(28)),
    text('说明', label, [115, top + 26, 520], { color: '#d9d2ff' }),
    figure([115, top + 70, 520], { fontSize: 68, fontWeight: 'bold', color: '#ffd666', animation: 'animation-fade' }),
  ])
/**
 * Shared by the three bill pages, so that they look like one set.
 */
const night = gradient('#5b3fd0', '#1f1650')

/**
 * The bill pages carry falling `sort` numbers from cover to end, 99, 1 and 0, which posterFields
 * saves with the record. Links are JSON strings, not objects. Picture rows are computed: in the
 * shop template the lefts are 90, 286 and 482, and the last picture ends at 660, inside the card
 * that ends at 690. In the partners grid, index 3 lands at left 60 + 325 = 385 and top 480 + 325 =
 * 805.
 */
export const posterPageTemplates: PosterTemplate[] = [
  template('invite', [personal, plain], { name: '邀请有礼', background: gradient('#ff9a3d', '#e8352c') }, [
    ...bubbles(),
    userCard(60, 56, '送你一份见面礼', '#fff'),
    heading('请你吃顿好的', 200),
    group('红包', [
      box('红包底', '#fff4dc', [135, 370, 480, 380], rounded(40)),
      text('金额', '￥15', [155, 400, 440], { ...centred(140, '#e8352c'), fontWeight: 'bold' }),
      pill('新人专享红包', 636, '#e8352c', '#fff'),
    ]),
    plate('burger', 40, 590, 170),
    plate('tea', 560, 330, 150),
    scanCard(60, 820, '长按扫码 立即领取', '首单立减，最快 30 分钟送达'),
  ]),
  template('daily', [personal, plain], { name: '每日一餐', background: '#f6efe3' }, [
    box('底色', '#dfe8d3', [0, 0, 750, 560]),
    plate('tea', 60, 270, 190),
    plate('pizza', 500, 270, 190),
    plate('food', 205, 100, 340),
    heading('今天也要好好吃饭', 590, '#33502f', 68),
    line('三餐四季，都有人为你送到', 700, '#7d8a6f'),
    box('分割线', '#d8ceb9', [60, 800, 630, 2]),
    userCard(60, 886, '邀你一起尝鲜'),
    bound.qrcode([540, 856, 156], rounded(12)),
  ]),
  template('shop', [shop], { name: '好店推荐', background: gradient('#3bbf9c', '#126b5d') }, [
    ...bubbles(),
    heading('发现一家好店', 60, '#fff', 76),
    box('卡片', '#fff', [60, 300, 630, 490], rounded(28)),
    bound.shopLogo([285, 210, 180], { ...rounded(36), borderWidth: 8, borderColor: '#fff' }),
    bound.shopName([90, 404, 570], centred(48, '#222')),
    bound.shopNotice([90, 478, 570], centred(26, '#888')),
    ...[pictures.food, pictures.chicken, pictures.tea].map((picture, index) =>
      image('配图', picture, [90 + index * 196, 570, 178], rounded(20)),
    ),
    scanCard(60, 820, '扫码进店点餐', '新客下单更优惠'),
  ]),
  template('opening', [shop], { name: '盛大开业', background: gradient('#d42a2a', '#7d1018') }, [
    box('边框', '', [24, 24, 702, 1032], { borderWidth: 3, borderColor: '#f3cf8b', ...rounded(20) }),
    bound.shopName([75, 70, 600], centred(40, '#f3cf8b')),
    heading('盛大开业', 130, '#ffe9bd', 120),
    bound.shopLogo([220, 325, 310], { ...rounded(155), borderWidth: 8, borderColor: '#fff' }),
    pill('全场 8 折 进店有礼', 660, '#f3cf8b', '#7d1018', { fontWeight: 'bold' }),
    bound.qrcode([285, 770, 180], rounded(16)),
    bound.shopAddress([75, 974, 600], centred(26, '#f3cf8b')),
  ]),
  template('goods', [goods], { name: '今日招牌', background: '#fff' }, [
    bound.goodsPicture([0, 0, 750, 680]),
    text('标签', '今日招牌', [40, 40, 180], {
      ...centred(28, '#fff'),
      lineHeight: 2,
      background: '#f0412d',
      ...rounded(28),
    }),
    bound.goodsName([50, 716, 650], { fontSize: 48 }),
    bound.price([50, 800, 260], { fontSize: 60 }),
    bound.originalPrice([310, 832, 160]),
    bound.shopLogo([50, 950, 72], rounded(16)),
    bound.shopName([138, 964, 340], { fontSize: 30 }),
    bound.qrcode([520, 810, 180]),
    text('说明', '长按识别下单', [500, 996, 220], centred(22, '#999')),
  ]),
  template('sale', [goods], { name: '限时特价', background: gradient('#ffd93b', '#ff9f1a') }, [
    ...bubbles(),
    heading('限时特价', 40, '#4a2600', 96),
    bound.goodsPicture([175, 200, 400], { ...rounded(200), borderWidth: 12, borderColor: '#fff' }),
    bound.goodsName([75, 614, 600], centred(44, '#4a2600')),
    bound.price([225, 696, 300], { ...centred(56, '#fff'), background: '#f0412d', ...rounded(42) }),
    scanCard(60, 820, '扫码抢购', '数量有限，售完即止'),
  ]),
  paymentCode('payBlue', '收款码 · 晴空', '#5b9df0', '#2152b3'),
  paymentCode('payOrange', '收款码 · 暖橙', '#ffab3d', '#ef541e'),
  template('billCover', [brochure], { name: '年度账单 · 首页', background: night, sort: 99, mode: 1 }, [
    ...bubbles(),
    heading('我的年度\n美食账单', 220, '#fff', 104),
    line('这一年，每一口都算数', 560, '#d9d2ff'),
    plate('burger', 60, 860, 220),
    plate('tea', 480, 900, 200),
    plate('food', 205, 700, 340),
    pill('开启我的账单', 1280, '#ffd666', '#2c1d70', { fontWeight: 'bold', link: '{ "type": "auth" }' }),
  ]),
  template('billFigures', [brochure], { name: '年度账单 · 中间页', background: night, sort: 1 }, [
    ...bubbles(),
    userCard(75, 160, '这一年的足迹', '#fff'),
    heading('好好吃饭的一年', 310, '#fff', 72),
    billFigure('一共下单（次）', 490, bound.orderCount),
    billFigure('为美食花了（元）', 720, bound.spent),
    billFigure('最常光顾', 950, bound.favouriteShop),
    billFigure('最晚的一单', 1180, bound.latestOrder),
  ]),
  template('billEnd', [brochure], { name: '年度账单 · 尾页', background: night, sort: 0 }, [
    ...bubbles(),
    bound.avatar([265, 260, 220], { ...rounded(110), borderWidth: 8, borderColor: '#fff' }),
    line('你的年度称号是', 540, '#d9d2ff'),
    bound.rank([40, 600, 670], { ...centred(110, '#ffd666'), fontWeight: 'bold' }),
    scanCard(60, 900, '看看你的账单', '长按识别二维码'),
    pill('保存到相册', 1200, '#ffd666', '#2c1d70', { fontWeight: 'bold', link: '{ "type": "save" }' }),
    pill('再看一遍', 1296, 'rgba(255, 255, 255, 0.12)', '#fff', { link: '{ "type": "back" }' }),
  ]),
  template('partners', [brochure], { name: '合作手册', background: '#fff6ea', sort: 99, mode: 0 }, [
    box('页眉', gradient('#ff9a3d', '#f0541e'), [0, 0, 750, 620]),
    heading('合作手册', 170, '#fff', 110),
    line('把好味道送到更多人手里', 350),
    ...[pictures.food, pictures.pizza, pictures.chicken, pictures.tea].map((picture, index) =>
      image('配图', picture, [60 + (index % 2) * 325, 480 + Math.floor(index / 2) * 325, 305], rounded(28)),
    ),
    line('零门槛入驻 · 专人辅导 · 次日结算', 1170, '#a8541c'),
    scanCard(60, 1280, '扫码申请入驻', '一个工作日内与您联系'),
  ]),
]
