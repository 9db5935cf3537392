// The pieces that the catalogue and the templates are made of.
import { pageUuid, type CatalogueEntry, type NewWidget, type PosterWidget } from '../canvas/design'

/**
 * Callers' fields are spread last in the builders below, so they can replace any default, even the
 * place.
 */
type Fields = Partial<CatalogueEntry>
/** Left, top, width and height. A text's height follows from its lines. */
type Place = [left: number, top: number, width: number, height?: number]

/**
 * The corners are separate fields, so one can be changed later without the others.
 */
export const rounded = (radius: number) => ({
  borderTopLeftRadius: radius,
  borderTopRightRadius: radius,
  borderBottomRightRadius: radius,
  borderBottomLeftRadius: radius,
})

/**
 * Without a height the widget is square: `[40, 60, 96]` gives 96 by 96.
 */
const placed = (title: string, [left, top, width, height = width]: Place) => ({
  title,
  name: title,
  parent: pageUuid,
  left,
  top,
  width,
  height,
  opacity: 1,
})
/**
 * Radius 0 is only a start: `rounded(...)` among the caller's fields overrides it.
 */
const unbordered = { borderWidth: 0, borderColor: '#000', ...rounded(0) }
/**
 * `least` is the smallest width and height alike: 10 for pictures, 1 for boxes.
 */
const unmeasured = (dir: PosterWidget['record']['dir'], least: number) => ({
  record: { width: 0, height: 0, minWidth: least, minHeight: least, dir },
})

/**
 * A height in the place is ignored here, since it is worked out from the content.
 */
export function text(title: string, content: string, [left, top, width]: Place, fields: Fields = {}): CatalogueEntry {
  // Read ahead of the object because the height needs them. One line at size 38 is 38 × 1.5 = 57
  // high; two lines at the default 28 are 84. Only `\n` counts as a new line, so text that wraps
  // in a narrow box isn't allowed for.
  const { fontSize = 28, lineHeight = 1.5 } = fields
  return {
    type: 'w-text',
    icon: 'parse',
    ...placed(title, [left, top, width, fontSize * lineHeight * content.split('\n').length]),
    ...unmeasured('horizontal', 0),
    ...unbordered,
    text: content,
    format: '',
    fontSize,
    lineHeight,
    lineClamp: 0,
    fontWeight: 'normal',
    textDecoration: 'none',
    textAlign: 'left',
    fontClass: '',
    color: '#222',
    background: '',
    ...fields,
  }
}

export const image = (title: string, src: string, place: Place, fields: Fields = {}): CatalogueEntry => ({
  type: 'w-image',
  icon: 'single',
  ...placed(title, place),
  ...unmeasured('all', 10),
  ...unbordered,
  src,
  objectFit: 'cover',
  format: '',
  ...fields,
})

/**
 * A box is drawn by its background alone; the corners come from `fields`.
 */
export const box = (title: string, background: string, place: Place, fields: Fields = {}): CatalogueEntry => ({
  type: 'w-view',
  icon: 'square',
  ...placed(title, place),
  ...unmeasured('all', 1),
  ...unbordered,
  background,
  ...fields,
})

/**
 * Half the width as radius makes a circle only while the height equals the width, so leave the
 * height out. The icon set here replaces that of `box`, and the caller's fields replace both.
 */
export const disc = (title: string, background: string, place: Place, fields: Fields = {}) =>
  box(title, background, place, { icon: 'circle', ...rounded(place[2] / 2), ...fields })

/** A group just large enough for its widgets. */
export function group(title: string, children: NewWidget[], fields: Fields = {}): CatalogueEntry {
  // Children keep the coordinates they were made with, on the same origin as the group. At least
  // one child is needed: `Math.min()` of nothing is Infinity.
  const left = Math.min(...children.map((child) => child.left))
  const top = Math.min(...children.map((child) => child.top))
  const right = Math.max(...children.map((child) => child.left + child.width))
  const bottom = Math.max(...children.map((child) => child.top + child.height))
  // For `scanCard(60, 1000, …)` the card spans 60 to 690 and 1000 to 1200, and the QR code ends at
  // 662 and 1176, so the group becomes `[60, 1000, 630, 200]`.
  return {
    type: 'w-group',
    icon: 'widget',
    ...placed(title, [left, top, right - left, bottom - top]),
    ...unmeasured('none', 0),
    isContainer: true,
    children,
    ...fields,
  }
}

const samplePicture = (name: string) => `assets/diy/demo/${name}.png`
/** The storage of every platform holds them, so a poster may keep them. */
export const pictures = {
  food: samplePicture('grid-01'),
  tea: samplePicture('grid-02'),
  burger: samplePicture('grid-03'),
  chicken: samplePicture('grid-04'),
  pizza: samplePicture('grid-05'),
  qrcode: samplePicture('qrcode'),
  shop: 'assets/ui/shop.png',
  none: 'assets/ui/emptyImage.png',
}

/**
 * Returns a builder that waits for the place. Later spreads win: the single-line clamp gives way
 * to the widget's own fields, and those to the caller's.
 */
const boundText =
  (title: string, data: string, sample: string, own: Fields) =>
  (place: Place, fields: Fields = {}) =>
    text(title, sample, place, { data, lineClamp: 1, ...own, ...fields })
/**
 * Works as `boundText` does, but without a clamp, and the place may carry a height.
 */
const boundImage =
  (title: string, data: string, sample: string, own: Fields) =>
  (place: Place, fields: Fields = {}) =>
    image(title, sample, place, { data, ...own, ...fields })

/**
 * Thresholds go from the highest down, as in the ranks of the test; keep that order when adding
 * one.
 */
const titles = [
  { value: 200, label: '资深美食家' },
  { value: 50, label: '干饭达人' },
  { value: 0, label: '尝鲜新人' },
]

/**
 * Widgets that the client app fills with its own data. One that doesn't know a value prints the sample, so no sample may pass
 * for a real value.
 */
export const bound = {
  qrcode: boundImage('二维码', 'qrcode', pictures.qrcode, { icon: 'qrcode', qrType: 'default', color: '#000' }),
  avatar: boundImage('用户头像', 'member.avatar', pictures.none, { icon: 'b-mine' }),
  userName: boundText('用户昵称', 'member.user_name', '用户昵称', { icon: 'user' }),
  inviteCode: boundText('邀请码', 'member.invite_code', '邀请码', { icon: 'b-share' }),
  joined: boundText('注册时间', 'member.created_at', '注册日期', { icon: 'form-calendar', format: 'yyyy-mm-dd' }),
  shopLogo: boundImage('商户LOGO', 'merchant.thumb', pictures.shop, { icon: 'b-merchant' }),
  shopName: boundText('商户名称', 'merchant.title', '商户名称', { icon: 'title', fontWeight: 'bold' }),
  shopAddress: boundText('商户地址', 'merchant.address', '商户地址', { icon: 'b-location' }),
  shopPhone: boundText('商户电话', 'merchant.mobile', '商户电话', { icon: 'b-tel' }),
  shopNotice: boundText('商户简介', 'merchant.seller_said', '商户简介', { icon: 'notice' }),
  goodsPicture: boundImage('商品图片', 'goods.thumb', pictures.none, { icon: 'b-goods' }),
  goodsName: boundText('商品名称', 'goods.title', '商品名称', { icon: 'title', fontWeight: 'bold' }),
  price: boundText('商品价格', 'goods.price', '￥0.00', { icon: 'b-price', color: '#f0412d', fontWeight: 'bold' }),
  originalPrice: boundText('商品原价', 'goods.original_price', '￥0.00', {
    icon: 'line',
    color: '#999',
    textDecoration: 'line-through',
  }),
  orderCount: boundText('下单次数', 'bill.order_count', '0', { icon: 'b-order' }),
  spent: boundText('消费金额', 'bill.pay_price', '0.00', { icon: 'b-wallet' }),
  favouriteShop: boundText('最爱店铺', 'bill.merchant_title', '商户名称', { icon: 'b-collect' }),
  latestOrder: boundText('最晚一单', 'bill.latest_at', '下单时间', { icon: 'form-time', format: 'hh:MM' }),
  daysTogether: boundText('相伴天数', 'member.created_at', '天数', { icon: 'b-sign-in', format: 'days' }),
  rank: boundText('吃货称号', 'bill.order_count', '0', { icon: 'b-vip', format: 'rank', formatOptions: titles }),
}

/**
 * The offsets are relative to the card's corner. The texts end at `left + 430`, which leaves a gap
 * of 20 before the QR code.
 */
export const scanCard = (left: number, top: number, heading: string, line: string) =>
  group(
    '扫码引导',
    [
      box('卡片', '#fff', [left, top, 630, 200], rounded(28)),
      text('引导语', heading, [left + 40, top + 46, 390], { fontSize: 38, fontWeight: 'bold' }),
      text('说明', line, [left + 40, top + 110, 390], { fontSize: 26, color: '#888' }),
      bound.qrcode([left + 450, top + 24, 152]),
    ],
    { icon: 'b-scan' },
  )

/**
 * The avatar's radius of 48 is half its width, which makes it round. The group comes out 476 wide
 * and 96 high, as the second text ends at 52 + 24 × 1.5 = 88, above the avatar's lower edge.
 * `color` applies to both texts.
 */
export const userCard = (left: number, top: number, line: string, color = '#222') =>
  group(
    '用户名片',
    [
      bound.avatar([left, top, 96], { ...rounded(48), borderWidth: 4, borderColor: '#fff' }),
      bound.userName([left + 116, top + 4, 360], { fontSize: 32, fontWeight: 'bold', color }),
      text('推荐语', line, [left + 116, top + 52, 360], { fontSize: 24, color, opacity: 0.8 }),
    ],
    { icon: 'card' },
  )
