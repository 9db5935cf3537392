/*
 * Builds the merchant menus for takeout and for in-store dining from one shared set of pages.
 * `merchantPages` takes a prefix and the list rows that differ, puts those rows first in the base
 * group and then adds accounts, types, tags, settlement, appraisals and clerks. The prefix makes
 * the route names differ between the two menus, and in lower case it also forms the addresses that
 * the opened pages mark in the menu.
 */
import { group, openedFrom, page, storeMenu, takeoutMenu } from './rows'
import type { RouteRecord } from './types'

/**
 * One screen serves several lists: `variant` reaches it as a prop and tells them apart. The name
 * is a required argument because the default, `MerchantList`, would be the same for each row.
 */
const merchantList = (path: string, title: string, name: string, variant: string) =>
  page(path, 'MerchantList', title, { name, roles: ['GetMerchantList'], props: { variant } })

/** Takeout and in-store dining keep their shops with the same screens. `mod` begins each route's name. */
const merchantPages = (mod: 'Takeout' | 'Store', lists: RouteRecord[]) => [
  group('base', { name: `${mod}MerchantBase`, title: '商户管理', roles: ['GetMerchantList'] }, [
    ...lists,
    page('account', 'MerchantAccountList', '商户账户', {
      name: `${mod}MerchantAccountList`,
      roles: ['GetMerchantAccountList'],
    }),
    page('merchantTypes', 'MerchantTypeList', '商户分类', {
      name: `${mod}MerchantTypesList`,
      roles: ['GetMerchantType'],
    }),
    page('merchantTags', 'MerchantTagList', '商户标签', {
      name: `${mod}MerchantTagsList`,
      roles: ['GetMerchantTagList'],
    }),
    page('recycle', 'MerchantRecycleList', '商户回收站', { name: `${mod}MerchantRecycleList`, roles: ['admin'] }),
    ...openedFrom(`/${mod.toLowerCase()}/merchant/base/list`, [
      page('add', 'AddMerchantForm', '添加商户', { name: `${mod}AddMerchant`, roles: ['AddMerchant'] }),
      page('bind', 'BindMerchantForm', '绑定商户', { name: `${mod}BindMerchant`, roles: ['BindMerchant'] }),
    ]),
    ...openedFrom(`/${mod.toLowerCase()}/merchant/base/account`, [
      page('accountConfig/:id', 'AccountConfig', '商户设置', {
        name: `${mod}UpdateAccountConfig`,
        roles: ['GetAccountDetail'],
      }),
      page('logList', 'MerchantLogList', '商户明细', {
        name: `${mod}AccountOrderList`,
        roles: ['AccountLogFilter'],
        noCache: true,
      }),
      page('logDetail', 'OrderDetailPage', '详细信息', {
        name: `${mod}AccountOrderDetail`,
        roles: ['GetOrderDetail'],
        noCache: true,
      }),
    ]),
  ]),
  group('settled', { name: `${mod}MerchantSettled`, title: '商户入驻', roles: ['GetEnterMerchantAccountList'] }, [
    page('list', 'MerchantSettledList', '入驻列表', {
      name: `${mod}MerchantSettledList`,
      roles: ['GetEnterMerchantAccountList'],
    }),
  ]),
  group('appraise', { name: `${mod}MerchantAppraise`, title: '商户评价', roles: ['GetMerchantAppraiseListByAdmin'] }, [
    page('list', 'MerchantAppraiseList', '商户评价', {
      name: `${mod}MerchantAppraiseList`,
      roles: ['GetMerchantAppraiseListByAdmin'],
    }),
  ]),
  group('clerk', { name: `${mod}MerchantClerk`, title: '店员管理', roles: ['SelectClerkList'] }, [
    page('list', 'ClerkAccountList', '店员账号', { name: `${mod}MerchantClerkList`, roles: ['SelectClerkList'] }),
    page('edit', 'ClerkEdit', '编辑店员', {
      name: `${mod}EditMerchantClerkAccount`,
      roles: ['UpdateMerchantClerk'],
      hidden: true,
      noCache: true,
    }),
  ]),
  page('merchantEntrance', 'MerchantConsoleEntrance', '商户入口', { name: `${mod}MerchantEntrance` }),
]

/**
 * The path must agree with the prefix: 'Takeout' becomes /takeout/merchant/base/list inside
 * `merchantPages`, which the add and bind pages mark as their menu entry. That also means one of
 * the rows passed in must have the path 'list'. It stands first, so the base group leads there
 * when the account may open it.
 */
export const takeoutMerchants = takeoutMenu(
  '/takeout/merchant',
  { title: '商户', icon: 'store', roles: ['GetMerchantList'] },
  merchantPages('Takeout', [
    merchantList('list', '商户列表', 'TakeoutMerchantList', 'all'),
    merchantList('purchaseList', '供货商户', 'TakeoutPurchaseMerchantList', 'purchase'),
    merchantList('complianceList', '商户合规', 'TakeoutMerchantComplianceList', 'compliance'),
  ]),
)

/**
 * Only the full list is passed, so the in-store menu has no purchase or compliance rows. The other
 * pages are the same as takeout's, with names that begin with Store, such as
 * StoreMerchantClerkList.
 */
export const storeMerchants = storeMenu(
  '/store/merchant',
  { name: 'StoreMerchant', title: '商户', icon: 'store', roles: ['GetMerchantList'] },
  merchantPages('Store', [merchantList('list', '商户列表', 'StoreMerchantList', 'all')]),
)
