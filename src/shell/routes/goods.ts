/*
 * Builds the goods menus: a single price review page for the platform, and the whole catalogue
 * with its import tools for a shop.
 */
import { anyRightTo } from './rights'
import { group, openedFrom, page, shopMenu, takeoutMenu } from './rows'

export const takeoutGoods = takeoutMenu('/takeout/goods', { title: '商品', icon: 'goods' }, [
  page('priceReview', 'GoodsPriceReviewList', '改价审核', { roles: ['GetApplyList', 'PlatformCheckPurchasePrice'] }),
])

/**
 * `MerchantGoodsList` fills three rows: one without a preset, one with `up` and one with `down`.
 * Adding and editing share a screen too, and the edit path brings an `:id`. The right on the menu
 * covers the section, while pages that change goods in bulk or add them ask for
 * `UpdateGoodsDetails` as well.
 */
export const shopGoods = shopMenu('/business/goods', { title: '商品', icon: 'goods', roles: anyRightTo.goods }, [
  group('list', { title: '商品管理' }, [
    page('allGoods', 'MerchantGoodsList', '全部商品'),
    page('upGoods', 'MerchantGoodsList', '售卖中', { name: 'BusinessUpGoods', props: { preset: 'up' } }),
    page('downGoods', 'MerchantGoodsList', '库存不足', { name: 'BusinessDownGoods', props: { preset: 'down' } }),
    page('add', 'MerchantGoodsEditPage', '添加商品', { name: 'BusinessAddGoods', roles: ['UpdateGoodsDetails'] }),
    ...openedFrom('/business/goods/list/allGoods', [page('edit/:id', 'MerchantGoodsEditPage', '编辑商品')]),
  ]),
  page('types/list', 'GoodsTypeList', '商品分类'),
  group('assistant', { title: '商品助手' }, [
    page('attrLibraryList', 'AttrLibraryList', '规格库'),
    page('optimize', 'GoodsOptimizeList', '商品优化'),
    page('excel', 'GoodsExcelImport', '表格导入', { roles: ['UpdateGoodsDetails'] }),
    page('platform', 'GoodsPlatformImport', '平台导入', { roles: ['UpdateGoodsDetails'] }),
  ]),
])
