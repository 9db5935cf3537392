/*
 * Builds the fixed list of widgets that can be put on a poster, sorted into titled groups. The
 * makers from newWidgets turn a name, a content and a position into an entry, and the whole list
 * is evaluated once, when the module loads. A position reads left, top, width and, where a fourth
 * number stands, height, on a page 750 wide. Groups with a `type` name the poster kinds they
 * belong to, while the first two groups carry none.
 */
import { PosterType } from '@/api/codes/designer'
import type { CatalogueGroup } from '../canvas/design'
import { bound, box, disc, image, pictures, rounded, scanCard, text, userCard } from './newWidgets'

const { plain, personal, shop, goods, payment, brochure } = PosterType
/**
 * The first phrase doubles as the sample text of the random widget, so the list must not become
 * empty. Its options take their index as value, here 0, 1 and 2, so reordering the phrases changes
 * which number means which.
 */
const greetings = ['今天也要好好吃饭', '唯有美食不可辜负', '吃饱了才有力气追梦']

/**
 * A width of 600 from 75 is centred, as 75 + 600 + 75 = 750. The payment kind is missing from both
 * the user group's `type` and the user card's `available`; keep these two lists alike when a kind
 * is added.
 */
export const posterWidgetCatalogue: CatalogueGroup[] = [
  {
    title: '基础组件',
    widget: [
      text('标题', '好味道 送到家', [75, 100, 600], {
        icon: 'title',
        fontSize: 72,
        fontWeight: 'bold',
        textAlign: 'center',
      }),
      text('文本', '在右侧输入文本内容', [75, 240, 600]),
      image('图片', pictures.pizza, [225, 320, 300]),
      bound.qrcode([275, 760, 200]),
      box('矩形', '#fead00', [175, 360, 400, 240], rounded(16)),
      disc('圆形', 'linear-gradient(135deg, #fed000, #f37b1d)', [255, 400, 240]),
      box('分割线', '#909399', [75, 540, 600, 4], { icon: 'remove' }),
      text('标签', '限时特惠', [275, 660, 200], {
        icon: 'tags',
        lineHeight: 2,
        textAlign: 'center',
        color: '#fff',
        background: '#fa3534',
        ...rounded(28),
      }),
      text('随机文案', greetings[0]!, [75, 300, 600], {
        icon: 'refresh',
        fontSize: 36,
        textAlign: 'center',
        format: 'rand',
        formatOptions: greetings.map((label, value) => ({ value, label })),
      }),
    ],
  },
  {
    title: '常用组合',
    widget: [
      scanCard(60, 820, '长按识别二维码', '美味马上送到家'),
      { ...userCard(60, 60, '向你推荐'), available: [plain, personal, shop, goods, brochure] },
    ],
  },
  {
    title: '商品信息',
    type: [goods],
    widget: [
      bound.goodsPicture([125, 180, 500], rounded(24)),
      bound.goodsName([75, 700, 600], { fontSize: 44 }),
      bound.price([75, 780, 260], { fontSize: 56 }),
      bound.originalPrice([340, 808, 200]),
    ],
  },
  {
    title: '商户信息',
    type: [shop, goods, payment],
    widget: [
      bound.shopLogo([295, 160, 160], rounded(24)),
      bound.shopName([75, 340, 600], { fontSize: 48, textAlign: 'center' }),
      bound.shopNotice([75, 420, 600], { textAlign: 'center' }),
      bound.shopAddress([75, 470, 600], { textAlign: 'center' }),
      bound.shopPhone([75, 520, 600], { textAlign: 'center' }),
    ],
  },
  {
    title: '账单数据',
    type: [brochure],
    widget: [
      bound.orderCount([75, 400, 300], { fontSize: 72 }),
      bound.spent([75, 520, 400], { fontSize: 72 }),
      bound.favouriteShop([75, 640, 600], { fontSize: 48 }),
      bound.latestOrder([75, 730, 300], { fontSize: 48 }),
      bound.daysTogether([75, 820, 300], { fontSize: 48 }),
      bound.rank([75, 910, 400], { fontSize: 48 }),
    ],
  },
  {
    title: '用户信息',
    type: [plain, personal, shop, goods, brochure],
    widget: [
      bound.avatar([60, 60, 120], rounded(60)),
      bound.userName([200, 70, 360], { fontSize: 32 }),
      bound.inviteCode([200, 124, 240]),
      bound.joined([60, 200, 300]),
    ],
  },
]
