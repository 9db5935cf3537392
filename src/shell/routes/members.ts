/*
 * Builds the member menus of three consoles, the platform's, takeout's and a single shop's, as
 * plain route records made once when the module loads. Each menu maker fills in the frame, module
 * and sources, and the rows add screens, titles and roles. Several screens serve more than one
 * menu, and a route takes its screen's name by default, so a repeated screen gets a name of its
 * own here.
 */
import { openedFrom, page, platformMenu, shopMenu, takeoutMenu } from './rows'

/**
 * The detail page sets `hidden` itself and names no `activeMenu`. An account that may open only
 * this page keeps the route, while the menu entry is hidden, because its address needs an id.
 */
export const platformMembers = platformMenu(
  '/member',
  { name: 'Member', title: '会员管理', icon: 'member', roles: ['GetMemberList'] },
  [
    page('list', 'MemberList', '会员管理', { roles: ['GetMemberList'] }),
    page('level', 'MemberLevelList', '会员等级', { roles: ['GetLevelList'] }),
    page('group', 'MemberGroupList', '会员分组', { roles: ['GetGroupList'] }),
    page('detail/:id', 'MemberDetail', '会员详情', { roles: ['GetMemberAllInfo'], hidden: true }),
  ],
)

/**
 * `openedFrom` returns an array, hence the spread. Its path only says which entry stays marked;
 * the page's own address is still /takeout/member/detail/:id. If the list moves, that string has
 * to move with it.
 */
export const takeoutMembers = takeoutMenu('/takeout/member', { title: '会员', icon: 'member' }, [
  page('list', 'ModuleMemberList', '会员列表', { roles: ['GetMemberList'] }),
  ...openedFrom('/takeout/member/list', [
    page('detail/:id', 'MemberDetail', '会员详情', { name: 'TakeoutMemberDetail', roles: ['GetMemberAllInfo'] }),
  ]),
  page('customerFlow', 'Flow', '客群营销', { roles: ['GetMemberList'] }),
  page('address', 'MemberAddressList', '会员地址', { roles: ['GetAddressList'] }),
  page('bill', 'MemberBillList', '会员账单', { roles: ['MemberLogFilter'] }),
  page('score', 'ScoreLogList', '积分账单', { roles: ['ScoreLogFilter'] }),
  page('recharge', 'MemberRechargeList', '充值记录', { roles: ['MemberRechargeOrderFilter'] }),
  page('rechargeSetting', 'MemberRechargeSetting', '充值设置', { roles: ['UpdateTakeoutMemberRechargeConfig'] }),
])

/**
 * `MemberLevelList`, `MemberBillList` and the other screens used above are renamed with a Business
 * prefix, while `MerchantMemberDetail` and `MemberStoredValueSetting` appear in this menu alone
 * and keep their default names.
 */
export const shopMembers = shopMenu('/business/member', { title: '会员', icon: 'member' }, [
  page('list', 'ModuleMemberList', '会员列表', { name: 'BusinessMemberList', roles: ['GetMemberList'] }),
  ...openedFrom('/business/member/list', [
    page('detail/:id', 'MerchantMemberDetail', '会员详情', { roles: ['GetMerchantMember'] }),
  ]),
  page('level', 'MemberLevelList', '会员等级', { name: 'BusinessMemberLevel', roles: ['GetLevelList'] }),
  page('bill', 'MemberBillList', '会员账单', { name: 'BusinessMemberBill', roles: ['MemberLogFilter'] }),
  page('score', 'ScoreLogList', '积分账单', { name: 'BusinessScoreLog', roles: ['ScoreLogFilter'] }),
  page('recharge', 'MemberRechargeList', '充值记录', {
    name: 'BusinessMemberRecharge',
    roles: ['MemberRechargeOrderFilter'],
  }),
  page('storedValue', 'MemberStoredValueSetting', '储值设置', { roles: ['UpdateMerchantMemberRecharge'] }),
  // The SCRM module's own addresses drop the shop, so a shop opens its service here.
  page('scrm', 'ScrmIndex', 'SCRM工作台', { name: 'BusinessScrm', roles: ['GetScrmChat'], keys: ['scrm'] }),
  page('chats', 'ScrmContactIndex', '客户群', {
    name: 'BusinessScrmChats',
    roles: ['GetScrmChatList'],
    keys: ['scrm'],
  }),
])
