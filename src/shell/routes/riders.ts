import { group, openedFrom, page } from './rows'

/** The riders' share of the menu "配送". */
export const riderPages = [
  group('account', { title: '骑手管理', roles: ['SelectDelivererList'] }, [
    page('list', 'DelivererAccountList', '骑手账号'),
    page('logList', 'DelivererLogList', '骑手账单', { roles: ['AlterDeliveryBalance'] }),
    page('appraiseList', 'DelivererAppraiseList', '骑手评价'),
    page('entrance', 'DelivererEntrance', '骑手入口'),
    ...openedFrom('/takeout/delivery/account/list', [
      page('healthList/:id', 'HealthList', '健康列表', { roles: ['GetHealthList'] }),
    ]),
  ]),
  ...openedFrom('/takeout/delivery/account/list', [
    page('add', 'DelivererRegister', '添加骑手', { roles: ['SelectDelivererList'], noCache: true }),
  ]),
  group('insurance', { title: '骑手保险', roles: ['UpdateAreaDelivererStatus'] }, [
    page('index', 'Insurance', '保险数据', { name: 'TakeoutDeliveryInsuranceIndex', roles: ['admin'] }),
    page('statistics', 'InsuranceStatistics', '投保统计'),
    page('order', 'InsuranceOrderList', '保单列表'),
    page('list', 'InsuranceList', '投保记录'),
    page('config', 'InsuranceConfig', '保险设置'),
    page('introduction', 'InsuranceIntroduction', '保险介绍'),
  ]),
  page('config/index', 'TakeoutDeliveryConfigIndex', '骑手批量设置', {
    name: 'TakeoutDeliverySettings',
    roles: ['GetTakeoutBaseConfig'],
  }),
]

/** A shop's own riders, in its settings. */
export const shopRiders = group('delivery', { title: '自配送', roles: ['SelectDelivererList'] }, [
  page('list', 'MerchantDelivererList', '配送员'),
  page('entrance', 'DelivererEntrance', '配送员入口', { name: 'BusinessDelivererEntrance' }),
  ...openedFrom('/business/config/delivery/list', [
    page('add', 'AddDeliverer', '新增配送员', { roles: ['AddMerchantDeliverer'] }),
  ]),
])
