/*
 * Builds the marketing menus of the platform and of a shop, and the shop's promotion menu.
 * Activities that both sides run come from small builders that take a side, which begins the route
 * names and so keeps the two copies of a page apart. What a single side runs is written out in its
 * own menu. Most forms sit inside `openedFrom`, tied to the marketing centre or to the list they
 * belong to, while lists stand directly in a group or menu.
 */
import type { RouteMeta } from '@/core/routeTypes'
import { anyRightTo } from './rights'
import { group, openedFrom, page, shopMenu, shortcut, takeoutMenu } from './rows'

/**
 * The spelling counts: the value begins route names such as `TakeoutAddRedPacket`, and `redCombos`
 * lowercases it to form an address.
 */
type Side = 'Takeout' | 'Business'

/**
 * Spread into the two marketing menus, so the right sits on the menu; a page names `roles` just
 * where it asks for something else.
 */
const mayRead: RouteMeta = { roles: anyRightTo.marketing }

/** The activities that the platform and a shop run at the same paths. `side` begins each route's name. */
const commonActivities = (side: Side) => [
  page('red_packet/addRedPacket', 'EditRedPacket', '添加红包', { name: `${side}AddRedPacket`, noCache: true }),
  page('red_packet/getRedPacket/:id', 'EditRedPacket', '红包详情', { name: `${side}RedPacket` }),
  page('red_packet/addRedLog/:id', 'AddRedLog', '发放红包', {
    name: `${side}AddRedLog`,
    roles: ['AddRedPacketLogByAdmin'],
  }),
  page('bargain_price/addBargainPrice', 'EditBargainPrice', '添加商品活动', { name: `${side}AddBargainPrice` }),
  page('bargain_price/getBargainPriceDetail/:id', 'BargainPriceDetail', '商品活动详情', {
    name: `${side}BargainPrice`,
  }),
  page('full_reduction/addFullReduction', 'AddFullReduction', '添加满减', { name: `${side}AddFullReduction` }),
  page('full_reduction/getFullReduction/:id', 'FullReductionDetail', '满减详情', { name: `${side}FullReduction` }),
  page('delivery_reduction/addDeliveryReduction', 'AddDeliveryReduction', '添加配送费减免', {
    name: `${side}AddDeliveryReduction`,
  }),
  page('delivery_reduction/getDeliveryReduction/:id', 'DeliveryReductionDetail', '配送费减免详情', {
    name: `${side}DeliveryReduction`,
  }),
  page('full_present/addFullPresent', 'EditFullPresent', '添加满赠', { name: `${side}AddFullPresent` }),
  page('full_present/getFullPresent/:id', 'EditFullPresent', '满赠详情', { name: `${side}FullPresent` }),
  page('new_user/addNewUser', 'AddNewUser', '添加新用户活动', { name: `${side}AddNewUser` }),
]

/**
 * Kept apart from `commonActivities` because it is a list: both menus place it before the
 * `openedFrom` block, not within it.
 */
const bargainPriceList = (side: Side) =>
  page('bargain_price/getBargainPrice', 'BargainPriceList', '商品活动', { name: `${side}BargainPriceList` })

/**
 * `parent` is the full address of the enclosing menu or group, with no slash at the end. It has to
 * be passed because the depth differs: the platform's list is `/takeout/marketing/luckyDraw/list`,
 * the shop's is `/business/marketing/merchant/lucky/list`. A wrong `parent` would tie the forms to
 * an address that has no page.
 */
const luckyDraws = (side: Side, parent: string, path: string) =>
  group(path, { title: '抽奖活动' }, [
    page('list', 'LuckyDrawList', '抽奖活动', { name: `${side}LuckyDrawList` }),
    ...openedFrom(`${parent}/${path}/list`, [
      page('add', 'EditLuckyDraw', '添加抽奖', { name: `${side}AddLuckyDraw`, roles: ['AddActivityLuckyDraw'] }),
      page('detail/:id', 'EditLuckyDraw', '抽奖详情', { name: `${side}LuckyDraw` }),
    ]),
  ])

/**
 * The list's address is derived from the side: `Takeout` becomes
 * `/takeout/marketing/redCombo/list`. That holds while the group stands directly in the marketing
 * menu; nested in another group, it would need the parent's path, as `luckyDraws` does.
 */
const redCombos = (side: Side) =>
  group('redCombo', { title: '券包' }, [
    page('list', 'RedComboList', '券包列表', { name: `${side}RedComboList` }),
    page('logList', 'RedComboLogList', '券包记录', { name: `${side}RedComboLogList` }),
    ...openedFrom(`/${side.toLowerCase()}/marketing/redCombo/list`, [
      page('addCombo', 'EditRedCombo', '添加券包', { name: `${side}AddRedCombo`, noCache: true }),
      page('getCombo/:id', 'EditRedCombo', '券包详情', { name: `${side}RedCombo` }),
    ]),
  ])

/**
 * Opens the same form as the plain red packets, with `expanding` to tell it so. The full name is
 * passed in because just the platform's menu uses this.
 */
const expandingRedPacket = (path: string, title: string, name: string) =>
  page(path, 'EditRedPacket', title, { name, props: { expanding: true } })

/**
 * Adding and viewing share one form for both kinds, so `kind` must agree with the path: `order`
 * for `vip_order_platform`, `delivery` for `vip_delivery_platform`.
 */
const vipRedPacket = (path: string, title: string, name: string, kind: 'order' | 'delivery') =>
  page(path, 'EditVipRedPacket', title, { name, props: { kind } })

/**
 * The sign-in shortcut leads to the `list` page further down in this menu, with `types=8` in the
 * query, so it depends on that page's path. `ActivityList` fills two rows, and `owner` tells it
 * whether to deal with the activities of the platform or of merchants.
 */
export const takeoutMarketing = takeoutMenu('/takeout/marketing', { title: '营销', icon: 'marketing', ...mayRead }, [
  group('platform', { title: '营销活动' }, [
    page('allActivity', 'PlatformMarketingCenter', '营销中心'),
    bargainPriceList('Takeout'),
    ...openedFrom('/takeout/marketing/platform/allActivity', [
      ...commonActivities('Takeout'),
      expandingRedPacket('expand_red/addExpandRed', '添加膨胀红包', 'AddExpandRed'),
      expandingRedPacket('expand_red/getExpandRed/:id', '膨胀红包详情', 'EditExpandRed'),
      page('new_user_platform/addNewUser', 'AddNewUserPlatform', '添加平台首单'),
      page('new_user_platform/getNewUser/:id', 'NewUserDetail', '新用户活动详情'),
      page('sign_in/addSignIn', 'EditSignIn', '添加签到活动', { name: 'AddSignIn', noCache: true }),
      page('sign_in/getSignIn/:id', 'EditSignIn', '签到活动详情'),
      page('pointCard/add', 'EditPointCard', '添加集点卡', { name: 'TakeoutAddPointCard' }),
      page('pointCard/detail/:id', 'EditPointCard', '集点卡详情'),
      page('scoreExchange/add', 'EditScoreExchange', '添加积分抵现', { name: 'TakeoutAddScoreExchange' }),
      page('scoreExchange/detail/:id', 'EditScoreExchange', '积分抵现详情', { name: 'TakeoutScoreExchange' }),
      vipRedPacket('vip_order_platform/addVipOrderPlatform', '添加会员红包', 'AddVipOrderPlatform', 'order'),
      vipRedPacket('vip_order_platform/getVipOrderPlatform/:id', '会员红包详情', 'VipOrderPlatform', 'order'),
      vipRedPacket(
        'vip_delivery_platform/addVipDeliveryPlatform',
        '添加会员配送红包',
        'AddVipDeliveryPlatform',
        'delivery',
      ),
      vipRedPacket(
        'vip_delivery_platform/getVipDeliveryPlatform/:id',
        '会员配送红包详情',
        'VipDeliveryPlatform',
        'delivery',
      ),
      page('merchantSubsidy', 'MerchantSubsidy', '商家补贴', { noCache: true }),
    ]),
    shortcut('sign_in/signIn', '/takeout/marketing/list?types=8'),
  ]),
  page('list', 'ActivityList', '平台活动', { name: 'TakeoutPlatformActivityList', props: { owner: 'platform' } }),
  page('merchantList', 'ActivityList', '商户活动', {
    name: 'TakeoutPlatformMerchantActivityList',
    props: { owner: 'merchant' },
  }),
  luckyDraws('Takeout', '/takeout/marketing', 'luckyDraw'),
  redCombos('Takeout'),
  page('redLog', 'RedLogList', '红包记录'),
])

/**
 * Paths here do not mirror the platform's throughout: `point_card` and `score_exchange` stand
 * where the platform has `pointCard` and `scoreExchange`, so an address cannot be had by swapping
 * the first segment. The `bargain_price` shortcut points at a form that comes from
 * `commonActivities`, and breaks if that path changes. Lucky draws sit inside the `merchant`
 * group, one level deeper than on the platform.
 */
export const shopMarketing = shopMenu('/business/marketing', { title: '营销', icon: 'marketing', ...mayRead }, [
  group('merchant', { title: '营销活动' }, [
    page('allActivity', 'MerchantMarketingCenter', '营销中心'),
    bargainPriceList('Business'),
    shortcut('bargain_price', '/business/marketing/merchant/bargain_price/addBargainPrice'),
    luckyDraws('Business', '/business/marketing/merchant', 'lucky'),
    ...openedFrom('/business/marketing/merchant/allActivity', [
      ...commonActivities('Business'),
      page('bargain_price/updateBargainPrice/:id', 'EditMerchantBargainPrice', '编辑商品活动'),
      page('new_user/getNewUser/:id', 'NewUserDetail', '新用户活动详情', { name: 'BusinessNewUser' }),
      page('vip_order_merchant/updateVipOrderMerchant', 'EditVipOrderMerchant', '会员升级红包'),
      page('vip_order_merchant/getVipOrderMerchant/:id', 'EditVipOrderMerchant', '会员升级红包详情', {
        name: 'VipOrderMerchant',
      }),
      page('point_card/add', 'EditPointCard', '添加集点卡', { name: 'BusinessAddPointCard' }),
      page('point_card/detail/:id', 'EditPointCard', '集点卡详情', { name: 'BusinessPointCard' }),
      page('score_exchange/add', 'EditScoreExchange', '添加积分抵现', { name: 'BusinessAddScoreExchange' }),
      page('score_exchange/detail/:id', 'EditScoreExchange', '积分抵现详情', { name: 'BusinessScoreExchange' }),
    ]),
  ]),
  page('list', 'ActivityList', '我的活动', { name: 'BusinessMerchantActivityList', props: { owner: 'merchant' } }),
  page('combo', 'ComboList', '套餐管理'),
  redCombos('Business'),
  page('redLog', 'RedLogList', '红包记录', { name: 'BusinessRedLogList' }),
])

/**
 * Asks for the promotion rights instead of the marketing ones, and for the key
 * `takeout_recommend`, which is also the key of the platform's promotion app. That app shows
 * `PromotionLogList` too, but under the name `TakeoutPromotionLogList`, which keeps it apart from
 * the row here.
 */
export const shopPromotion = shopMenu(
  '/business/promotion',
  { title: '推广', icon: 'zuzhi', roles: anyRightTo.promotion, keys: ['takeout_recommend'] },
  [
    page('index', 'PromotionIndex', '推广中心'),
    page('rank', 'BiddingRank', '竞价排行'),
    page('logList', 'PromotionLogList', '推广账单'),
  ],
)
