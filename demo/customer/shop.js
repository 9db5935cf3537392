// The page on which a customer orders at one shop.
import { box, picture, price, rpx, town } from './widgets.js'

const thumb = (key, size) => picture(key, { width: rpx(size), height: rpx(size), borderRadius: rpx(12) })

/**
 * Missing sales are shown as 0. The automatic margin pushes the price and the button down to the
 * foot of the row, level with the picture's lower edge.
 */
const goodsRow = ({ title, thumb: key, price: amount, sales }) =>
  box(
    'row shop-row',
    {},
    thumb(key, 168),
    box(
      'column grow',
      {},
      box('one-line shop-name', {}, title),
      box('quiet', {}, `月售${sales ?? 0}`),
      box('row centred spread', { marginTop: 'auto' }, price(amount), box('buy', {}, '+')),
    ),
  )

/**
 * Reads the goods from the shared `town`, which must be filled before this is called.
 */
export function shopPage({ title, thumb: logo, score, said, offers, styles = {}, categories }) {
  // Goods are matched by category alone, which is enough because the categories passed in are the
  // shop's own. A category without goods is dropped from both the side list and the shelves: of
  // three with one empty, two remain.
  const shelves = categories
    .map((category) => ({ title: category.title, goods: town.goods.filter(({ type_id }) => type_id === category.id) }))
    .filter(({ goods }) => goods.length)
  const background = styles.layout?.navBackground || 'linear-gradient(45deg, #fed000, #fead00)'
  const search = box('row centred search grow', { background: '#fff', height: rpx(56), borderRadius: '99px' })
  search.append(box('lens'), '搜索店内商品')
  // The first category is marked as the current one, and a shop without a score is called new.
  // Each shelf gives an array of its heading and its rows, so the list of shelves is flattened
  // before it is passed on.
  return box(
    'column shop',
    {},
    box('row shop-top', { background }, '‹', search, styles.btn?.label && box('', {}, styles.btn.label)),
    box(
      'shop-card',
      {},
      box(
        'row',
        { gap: rpx(20) },
        thumb(logo, 108),
        box(
          'column grow',
          { gap: rpx(6) },
          box('one-line shop-name', {}, title),
          box('quiet', {}, `${score ? `★ ${score}` : '新店'}  约30分钟`),
          box(
            'row wrap marks',
            {},
            offers.map((offer) => box('', {}, offer)),
          ),
        ),
      ),
      said && box('one-line quiet', { marginTop: rpx(14) }, `公告：${said}`),
    ),
    box('row shop-tabs', {}, box('on', {}, '点单'), box('', {}, '评价'), box('', {}, '商家')),
    box(
      'row grow',
      {},
      box(
        'shop-categories',
        {},
        shelves.map((shelf, at) => box(at ? '' : 'on', {}, shelf.title)),
      ),
      box(
        'grow shop-shelves',
        {},
        shelves.map((shelf) => [box('quiet', {}, shelf.title), ...shelf.goods.map(goodsRow)]).flat(),
      ),
    ),
    box('row centred shop-cart', {}, box('grow', {}, '未选购商品'), '￥15起送'),
  )
}
