/*
 * Defines the top-level menus of the scrm module: overview, departments, promotion, contacts,
 * customer service, data and settings. The shared maker gives each its module, key and sources,
 * and the rows below add pages and two levels of grouping where needed.
 */
import { group, menusWith, operators, page } from './rows'

/**
 * Without a `frame` of its own, each menu gets `ModuleLayout`, and records in that frame must name
 * a module.
 */
const scrmMenu = menusWith({ mod: 'scrm', keys: ['scrm'], sources: operators })

/**
 * /scrm/department and the rest are records beside /scrm, not children of it, so each is an entry
 * in the menu's first column. `UnderConstruction` serves four pages, which therefore need names of
 * their own; two are hidden singly and two by their hidden menu. The level group is already named
 * `ScrmPromotionDistributorLevel`, so the page with the screen of that name takes another. Groups
 * give no redirect: `settledRoutes` adds one, such as /scrm/promotion/distributor/list for an
 * account that may open that list.
 */
export const scrmRoutes = [
  scrmMenu('/scrm', { name: 'Scrm', title: '概况', icon: 'computer', roles: ['GetScrmChat'] }, [
    page('index', 'ScrmIndex', 'SCRM工作台'),
  ]),
  scrmMenu('/scrm/department', { name: 'ScrmDepartment', title: '部门', icon: 'role' }, [
    page('index', 'ScrmDepartmentIndex', '部门管理'),
  ]),
  scrmMenu('/scrm/promotion', { name: 'ScrmPromotion', title: '推广', icon: 'zuzhi' }, [
    group('distributor', { name: 'ScrmPromotionDistributor', title: '推广员', roles: ['GetDistributorList'] }, [
      page('list', 'ScrmPromotionDistributorList', '推广员列表', { roles: ['GetDistributorList'] }),
      page('checkDistributor', 'ScrmPromotionisitributorCheckList', '待审核列表', { roles: ['GetDistributorList'] }),
    ]),
    group('level', { name: 'ScrmPromotionDistributorLevel', title: '推广等级', roles: ['GetDistributorLevelList'] }, [
      page('list', 'ScrmPromotionDistributorLevel', '推广等级', {
        name: 'ScrmPromotionisitributorLevelList',
        roles: ['GetDistributorLevelList'],
      }),
    ]),
    page('orderList', 'ScrmDepartmentLogList', '推广订单', { roles: ['GetDistributorOrderListByAdmin'] }),
    page('logList', 'ScrmDepartmentBalanceLogList', '推广账单', {
      roles: ['GetDistributorLogListByAdmin'],
      noCache: true,
    }),
    page('withdrawList', 'ScrmDepartmentWithdrawList', '提现历史', {
      roles: ['GetDistributorBalanceOrderListByAdmin'],
    }),
  ]),
  scrmMenu('/scrm/contact', { name: 'ScrmContact', title: '客户', icon: 'member' }, [
    page('index', 'ScrmContactIndex', '客户群', { roles: ['GetScrmChatList'] }),
    page('moment', 'UnderConstruction', '朋友圈', { name: 'ScrmContactMoment', hidden: true }),
    page('msg', 'TakeoutMessageNotify', '群发助手', { name: 'ScrmContactMsg' }),
  ]),
  scrmMenu('/scrm/customer', { name: 'ScrmCustomer', title: '客服', icon: 'clerk' }, [
    page('index', 'WxKfList', '客服账号', { name: 'ScrmCustomerServiceAccountList', roles: ['GetWxKfAccountList'] }),
  ]),
  scrmMenu('/scrm/data', { name: 'ScrmData', title: '数据', icon: 'data', roles: ['admin'], hidden: true }, [
    page('contact', 'UnderConstruction', '客户数据', { name: 'ScrmContactData', roles: ['admin'], mod: 'scrm' }),
    page('customer', 'UnderConstruction', '客服数据', { name: 'ScrmCustomerData', roles: ['admin'], mod: 'scrm' }),
  ]),
  scrmMenu('/scrm/config', { name: 'ScrmConfig', title: '设置', icon: 'setting', roles: ['GetScrmRakeConfig'] }, [
    group('fee', { name: 'ScrmFeeConfig', title: '费用设置' }, [
      page('vipConfig', 'ScrmVipConfig', '会员设置', { roles: ['GetScrmRakeConfig'] }),
      page('vipConfigList', 'ScrmVipConfigList', '批量设置', { roles: ['GetDistributeConfig', 'GetScrmRakeConfig'] }),
    ]),
    page('base', 'ScrmDistributeConfig', '推广设置', { roles: ['GetScrmBaseConfig'] }),
    page('app', 'UnderConstruction', '应用设置', { name: 'ScrmAppConfig', hidden: true }),
  ]),
]
