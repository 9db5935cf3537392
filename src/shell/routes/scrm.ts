import type { RouteRecord } from './types'

export const scrmRoutes: RouteRecord[] = [
  {
    path: '/scrm',
    name: 'Scrm',
    frame: 'ModuleLayout',
    redirect: '/scrm/index',
    meta: { title: '概况', icon: 'computer', roles: ['GetScrmChat'], mod: 'scrm', keys: ['scrm'] },
    children: [{ path: 'index', name: 'ScrmIndex', screen: 'ScrmIndex', meta: { title: 'SCRM工作台' } }],
  },
  {
    path: '/scrm/department',
    name: 'ScrmDepartment',
    frame: 'ModuleLayout',
    redirect: '/scrm/department/index',
    meta: { title: '部门', icon: 'role', mod: 'scrm', keys: ['scrm'] },
    children: [
      { path: 'index', name: 'ScrmDepartmentIndex', screen: 'ScrmDepartmentIndex', meta: { title: '部门管理' } },
    ],
  },
  {
    path: '/scrm/promotion',
    name: 'ScrmPromotion',
    frame: 'ModuleLayout',
    redirect: '/scrm/promotion/distributor/list',
    meta: { title: '推广', icon: 'zuzhi', mod: 'scrm', keys: ['scrm'] },
    children: [
      {
        path: 'distributor',
        name: 'ScrmPromotionDistributor',
        frame: 'NestedRouteView',
        meta: { title: '推广员', roles: ['GetDistributorList'] },
        children: [
          {
            path: 'list',
            name: 'ScrmPromotionDistributorList',
            screen: 'ScrmPromotionDistributorList',
            meta: { title: '推广员列表', roles: ['GetDistributorList'] },
          },
          {
            path: 'checkDistributor',
            name: 'ScrmPromotionisitributorCheckList',
            screen: 'ScrmPromotionisitributorCheckList',
            meta: { title: '待审核列表', roles: ['GetDistributorList'] },
          },
        ],
      },
      {
        path: 'level',
        name: 'ScrmPromotionDistributorLevel',
        screen: 'ScrmPromotionDistributorLevel',
        meta: { title: '推广等级', roles: ['GetDistributorLevelList'] },
        children: [
          {
            path: 'list',
            name: 'ScrmPromotionisitributorLevelList',
            screen: 'ScrmPromotionDistributorLevel',
            meta: { title: '推广等级', roles: ['GetDistributorLevelList'] },
          },
        ],
      },
      {
        path: 'orderList',
        name: 'ScrmDepartmentLogList',
        screen: 'ScrmDepartmentLogList',
        meta: { title: '推广订单', roles: ['GetDistributorOrderListByAdmin'] },
      },
      {
        path: 'logList',
        name: 'ScrmDepartmentBalanceLogList',
        screen: 'ScrmDepartmentBalanceLogList',
        meta: { title: '推广账单', roles: ['GetDistributorLogListByAdmin'] },
      },
      {
        path: 'withdrawList',
        name: 'ScrmDepartmentWithdrawList',
        screen: 'ScrmDepartmentWithdrawList',
        meta: { title: '提现历史', roles: ['GetDistributorBalanceOrderListByAdmin'] },
      },
    ],
  },
  {
    path: '/scrm/contact',
    name: 'ScrmContact',
    frame: 'ModuleLayout',
    redirect: '/scrm/contact/index',
    meta: { title: '客户', icon: 'member', mod: 'scrm', keys: ['scrm'] },
    children: [
      {
        path: 'index',
        name: 'ScrmContactIndex',
        screen: 'ScrmContactIndex',
        meta: { title: '客户群', roles: ['GetScrmChatList'] },
      },
      {
        path: 'moment',
        name: 'ScrmContactMoment',
        screen: 'UnderConstruction',
        hidden: true,
        meta: { title: '朋友圈' },
      },
      { path: 'msg', name: 'ScrmContactMsg', screen: 'TakeoutMessageNotify', meta: { title: '群发助手' } },
    ],
  },
  {
    path: '/scrm/customer',
    name: 'ScrmCustomer',
    frame: 'ModuleLayout',
    redirect: '/scrm/customer/index',
    meta: { title: '客服', icon: 'clerk', mod: 'scrm', keys: ['scrm'] },
    children: [
      {
        path: 'index',
        name: 'ScrmCustomerServiceAccountList',
        screen: 'WxKfList',
        meta: { title: '客服账号', roles: ['GetWxKfAccountList'] },
      },
    ],
  },
  {
    path: '/scrm/data',
    name: 'ScrmData',
    frame: 'ModuleLayout',
    hidden: true,
    redirect: '/scrm/data/contact',
    meta: { title: '数据', icon: 'data', roles: ['admin'], mod: 'scrm', keys: ['scrm'] },
    children: [
      {
        path: 'contact',
        name: 'ScrmContactData',
        screen: 'UnderConstruction',
        meta: { title: '客户数据', roles: ['admin'], mod: 'scrm' },
      },
      {
        path: 'customer',
        name: 'ScrmCustomerData',
        screen: 'UnderConstruction',
        meta: { title: '客服数据', roles: ['admin'], mod: 'scrm' },
      },
    ],
  },
  {
    path: '/scrm/config',
    name: 'ScrmConfig',
    frame: 'ModuleLayout',
    redirect: '/scrm/config/fee',
    meta: { title: '设置', icon: 'setting', roles: ['GetScrmRakeConfig'], mod: 'scrm', keys: ['scrm'] },
    children: [
      {
        path: 'fee',
        name: 'ScrmFeeConfig',
        frame: 'NestedRouteView',
        redirect: '/scrm/config/fee/vipConfig',
        meta: { title: '费用设置' },
        children: [
          {
            path: 'vipConfig',
            name: 'ScrmVipConfig',
            screen: 'ScrmVipConfig',
            meta: { title: '会员设置', roles: ['GetScrmRakeConfig'] },
          },
          {
            path: 'vipConfigList',
            name: 'ScrmVipConfigList',
            screen: 'ScrmVipConfigList',
            meta: { title: '批量设置', roles: ['GetDistributeConfig', 'GetScrmRakeConfig'] },
          },
        ],
      },
      {
        path: 'base',
        name: 'ScrmDistributeConfig',
        screen: 'ScrmDistributeConfig',
        meta: { title: '推广设置', roles: ['GetScrmBaseConfig'] },
      },
      { path: 'app', name: 'ScrmAppConfig', screen: 'UnderConstruction', hidden: true, meta: { title: '应用设置' } },
    ],
  },
]
