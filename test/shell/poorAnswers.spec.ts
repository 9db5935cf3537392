/*
 * Runs a table of cases through one loop at the end. For each case the loop rewrites the named
 * answers on their way from the demo platform, has the forbidden paths refused, opens the address
 * as the given account and hands over to `works`. Afterwards it checks that no refusal was shown
 * and that the answers listed were really asked for, so a case can't pass because its path went
 * unused. The helpers before the table find records in the demo's data and place an order at the
 * counter.
 */
import type { Page } from '@playwright/test'
import type { Fields } from '../../demo/kit'
import { TableOrderMode, TableState } from '../../src/api/codes/merchant'
import { formItem, storedPage } from '../designer/helpers'
import { chooseOption, expect, goTo, test, type AccountName } from '../fixtures'
import { counterOf, paymentCode, tableWhere } from '../instore/counter'
import { scan } from '../instore/scan'
import type { Demo } from '../signIn'
import { button, confirm, notice, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

// A back end may answer less than the demo platform does, or in another form. The screens go on with that.

interface PoorAnswer {
  /**
   * Serves as the test's title, so it must be unique: Playwright refuses two tests of the same
   * name in one file.
   */
  what: string
  as: AccountName
  /** The screen's address, or how to find it. */
  address: string | ((demo: Demo) => string)
  /** By path: makes the poor answer from the data that the demo platform gives. */
  answers?: Record<string, (data: Fields) => unknown>
  /** What this person may not read. Nobody hears of it. */
  forbidden?: string[]
  /**
   * Called when the page has been opened at the address. It may look into the demo's records, or
   * change them, while the page is in use.
   */
  works: (page: Page, demo: Demo) => Promise<unknown>
}

/**
 * Relies on the demo having an order for that shop; without one it throws while the address is
 * being built.
 */
const firstOrderOf = (demo: Demo, shop: number) =>
  demo.platform.records.orders.rows.find(({ merchant_id }) => merchant_id === shop)!.order_number

/**
 * JSON leaves out keys that are `undefined`, so the page receives a team without `area_id`, not
 * one with an empty value.
 */
const withoutAreaId = (team: Fields) => ({ ...team, area_id: undefined })

/** The same one, also when it is free no longer. */
const freeTable = (demo: Demo) => tableWhere(demo, ({ title }) => title === 'A01')
/**
 * The counter without a table: 0 stands in the place of the table as well as of the order.
 */
const counter = '/business/store/cashier/order/0?mid=1&order_id=0'
/**
 * Orders a single dish and returns the counter's handles, so that a case can go on to the payment.
 * The page must already be at a cashier's address.
 */
async function orderEgg(page: Page, demo: Demo) {
  const cashier = counterOf(page, demo)
  await cashier.add('溏心卤蛋')
  await cashier.press('下单')
  return cashier
}

const cases: PoorAnswer[] = [
  {
    what: "a shop writes in an order's group whose members have no user ids",
    as: 'merchant',
    // The conversation is named after an order, whose number is looked up when the test runs.
    address: (demo) => `/message/index?mid=1&conversation_id=sg_${firstOrderOf(demo, 1)}`,
    answers: {
      'im/groupMemberList': ({ items }) => ({ items: (items as Fields[]).map(({ title }) => ({ title })) }),
    },
    async works(page) {
      // Writing has to work although no member can be recognised by an id: the poor answer keeps
      // just their titles.
      await page.getByRole('textbox', { name: '输入消息' }).fill('马上送到')
      await button(page, '发送').click()
      await expect(page.getByRole('log').getByText('马上送到')).toBeVisible()
    },
  },
  {
    what: "without storage settings, the apps' navigation is saved with the icons that they bring along",
    as: 'admin',
    address: '/takeout/app/takeout_diy/tabbar',
    answers: { 'config/baseConfig': ({ storage: _, ...rest }) => rest },
    // The storage settings are taken out of the answer by destructuring; the rest of the
    // configuration arrives as usual.
    async works(page) {
      await button(page, '保存').click()
      await expect(notice(page, '保存成功')).toBeVisible()
    },
  },
  {
    what: 'without a page in use, each kind is shown with its standard page',
    as: 'admin',
    address: '/takeout/app/takeout_diy/pages',
    answers: { 'diy/diyPagesListByStatus': () => undefined },
    // An answer of `undefined` removes `data` from the JSON altogether, which is less than an
    // empty object.
    async works(page) {
      await expect(page.getByRole('article').first()).toContainText('系统默认')
    },
  },
  {
    what: 'a design to which the back end has added a field is saved again without a question',
    as: 'admin',
    // A poster that the demo already holds; its id goes into the address.
    address: (demo) => `/takeout/poster/index?id=${storedPage(demo, '招牌菜海报').id}`,
    answers: {
      'diy/diyPages': ({ item, ...rest }) => {
        // Answers on this path that carry no `item` are passed on as they are.
        const { layout, ...design } = (item ?? {}) as Fields
        // The extra field appears once the stored layout holds the first new name, that is, after
        // the first save. The layout is JSON text, and only its first brace is replaced: `{"a":2}`
        // becomes `{"added":1,"a":2}`. The page thus gets back something other than what it sent,
        // and the second save must not take that for somebody else's change.
        const hasField = String(layout).includes('第一次')
        return item
          ? { item: { ...design, layout: hasField ? String(layout).replace('{', '{"added":1,') : layout } }
          : rest
      },
    },
    async works(page, demo) {
      await button(page, '设置').first().click()
      // Fetched before the loop, because the title by which it is found is about to change. The
      // same record is then read after each save.
      const design = storedPage(demo, '招牌菜海报')
      for (const name of ['第一次', '第二次']) {
        await formItem(page, '名称').getByRole('textbox').fill(name)
        await outwaitClickGuard(page)
        await button(page, '保存海报').click()
        // Nobody answers a dialog here, so a question before the second save would keep the title
        // at 第一次 and fail the poll.
        await expect.poll(() => design.title).toBe(name)
      }
    },
  },
  {
    what: 'a module whose agent switches were never saved gets them',
    as: 'admin',
    address: '/agent/config/setMod/2',
    answers: { 'agent/modConfig': () => ({}) },
    // The answer is empty, so the id that is sent has to come from the end of the address, and the
    // switch starts from off.
    async works(page) {
      await page.getByRole('switch', { name: '是否开启代理' }).press('Space')
      expect(await sentBy(page, 'agent/modConfig', () => button(page, '保存配置').click())).toEqual({
        id: 2,
        is_agent: 1,
      })
    },
  },
  {
    what: 'a premium is changed beside others, though the answer names the owner as the item',
    as: 'admin',
    address: '/system/abilityAccount',
    answers: { 'mod/abilityAccount': (data) => ({ ...data, item: { id: 1, title: '城西' } }) },
    // The item in the poor answer has an id and a title but no values. A dialog that took its
    // premiums from there would send 41 alone and lose the others, which the comparison with
    // `before` would show.
    async works(page, demo) {
      const { abilityAccounts, areas } = demo.platform.records
      const account = abilityAccounts.rows.find(({ source }) => source === 2)!
      const before = account.values.ability
      await button(row(page, areas.get(account.user_id).title).first(), '策略').click()
      await page.getByLabel('语音业务溢价比例').fill('5')
      const sent = await sentBy(page, 'mod/abilityAccount', () => button(page, '确认').click())
      expect(sent.values.ability).toEqual({ ...before, 41: 5 })
    },
  },
  {
    what: "an agent's balance is found where the list isn't limited to him",
    as: 'admin',
    address: '/agent/list',
    answers: {
      'agent/list': ({ items }) => ({ items: [{ id: 99, real_name: '新代理' }, ...(items as Fields[])], total: 9 }),
    },
    // A stranger without a balance is put in front of the list. Whoever takes the first item for
    // the agent asked about gets the wrong one.
    async works(page) {
      const balance = page.getByRole('button', { name: /余额 ￥/ }).first()
      // Cuts the amount out of the button's text: from `余额 ￥12` it takes `￥12`, which the dialog
      // has to repeat.
      const amount = /￥.+/.exec(await balance.innerText())![0]
      await balance.click()
      await expect(page.getByRole('dialog', { name: '充值' }).locator('strong')).toHaveText(amount)
    },
  },
  {
    what: 'a rider whose mobile comes as a number is changed',
    as: 'admin',
    address: '/takeout/delivery/account/list',
    answers: {
      'delivery/deliverer': ({ item }) => ({ item: { ...(item as Fields), mobile: Number((item as Fields).mobile) } }),
    },
    // Code that treats the mobile as text, to trim or measure it, would stumble over a number. The
    // test edits the name alone, so the mobile goes through the form as it came.
    async works(page) {
      await button(page, '编辑').first().click()
      const form = page.getByRole('dialog', { name: /编辑配送员/ })
      await form.getByLabel('用户名').fill('陈师傅')
      expect(await sentBy(page, 'delivererAccount', () => button(form, '保存').click())).toMatchObject({
        names: '陈师傅',
      })
    },
  },
  {
    what: "an agent changes his area's team that has no area id",
    as: 'agent',
    address: '/takeout/delivery/team/teamList?area=1',
    answers: {
      'delivery/teamList': ({ items, total }) => ({ total, items: (items as Fields[]).map(withoutAreaId) }),
      'delivery/team': ({ item } = {}) => ({ item: withoutAreaId(item as Fields) }),
    },
    // Both the list and the single team come without `area_id`. The 1 that is sent must therefore
    // be taken from `area=1` in the address.
    async works(page) {
      await button(row(page, '城西专送队'), '团队编辑').click()
      const form = page.getByRole('dialog', { name: '编辑团队' })
      await form.getByLabel('负责人').fill('林晓')
      const sent = await sentBy(page, 'delivery/team', () => button(form, '提交').click())
      expect(sent).toMatchObject({ id: 1, area_id: 1, principal: '林晓' })
    },
  },
  {
    what: "the payouts' settings are saved by somebody without a right to the promoters', and begin with the usual ones",
    as: 'admin',
    address: '/takeout/config/pay/withdraw',
    answers: { 'config/takeoutWithdraw': () => ({ item: {} }) },
    forbidden: ['config/distributorWithdraw'],
    // The answer holds no settings at all, so the two ways of payment that are sent as 1 come from
    // the form's own defaults, beside the 300 typed here. The outer comparison is exact: nothing
    // but `item` may be sent.
    async works(page) {
      await page.getByLabel('免审阈值').fill('300')
      expect(await sentBy(page, 'config/takeoutWithdraw', () => button(page, '保存设置').click())).toEqual({
        item: expect.objectContaining({ merchant_check: 300, merchant_bank: 1, delivery_aliPay: 1 }),
      })
    },
  },
  {
    what: 'a refund is approved by somebody who may not read orders',
    as: 'admin',
    address: '/store/order/refundList?status=1',
    forbidden: ['order/order'],
    // The approval has to manage with what the list of refunds tells, since the order behind it
    // can't be read.
    async works(page) {
      await button(page, '通过').first().click()
      await confirm(page)
      await expect(notice(page, '操作成功')).toBeVisible()
    },
  },
  {
    what: "an agent's employee opens orders, members and a shop's goods without a right to what stands beside them",
    as: 'agent',
    address: '/takeout/order/list?area=1',
    forbidden: ['config/distribute', 'config/merchantPermission', 'member/groupList', 'member/levelList'],
    // Three screens are opened in one window, and each is judged by its main content: the order's
    // log, a member's row, a dish. Missing groups, levels or settings must not keep that from
    // showing.
    async works(page, demo) {
      await goTo(page, `/takeout/order/detail?area=1&order_number=${firstOrderOf(demo, 1)}`)
      await expect(page.getByText('订单日志')).toBeVisible()
      await goTo(page, '/takeout/member/list?area=1')
      await expect(page.getByRole('row').nth(1)).toBeVisible()
      await goTo(page, '/business/goods/list/allGoods?area=1&mid=1')
      await expect(row(page, '葱油拌面')).toBeVisible()
    },
  },
  {
    what: "a shop's employee enters it, sees its figures and opens its settings without a right to chain and account",
    as: 'merchant',
    address: '/dashboard',
    forbidden: ['Chain', 'AccountConfig', 'TypeList'].map((name) => `merchant/fetchMerchant${name}`),
    // Enters by a click on the shop and not by its address, so the way from the workbench is
    // covered too.
    async works(page) {
      await page.getByText('老街牛肉面（总店）').click()
      await expect(page.getByRole('region', { name: '配送员概况' })).toBeVisible()
      await goTo(page, '/business/finance/daily?mid=1')
      await expect(page.getByRole('row').nth(1)).toBeVisible()
      await goTo(page, '/business/config/index/baseConfig?mid=1')
      await expect(page.getByRole('textbox', { name: '店铺名称' })).toHaveValue('老街牛肉面（总店）')
    },
  },
  {
    what: 'orders are accepted and numbers called by somebody who may read neither counts nor help nor in-store settings',
    as: 'merchant',
    address: '/business/store/queue/board?mid=1',
    forbidden: ['order/survey', 'file/informs', 'merchant/storeConfig'],
    async works(page) {
      // A count that can't be read ends in a dash. A 0 would claim that nothing is waiting.
      await expect(page.getByRole('tab').first()).toHaveText(/ -$/)
      await page.getByRole('tab', { name: /待接单/ }).click()
      await button(page, '确认接单').first().click()
      await expect(page.getByText('接单成功')).toBeVisible()
      await button(page, '桌台模式').click()
      // Calling the next number moves this table type on from 004 to 005, without the in-store
      // settings.
      await button(page.getByRole('article', { name: '小桌004' }), '下一位').click()
      await expect(page.getByRole('article', { name: '小桌005' })).toBeVisible()
      await goTo(page, '/business/order/handle?mid=1')
      await expect(page.getByRole('article').first()).toBeVisible()
    },
  },
  {
    what: "a shop's money is withdrawn by somebody who may not read its other accounts and the open ways",
    as: 'merchant',
    address: '/business/finance/wallet?mid=1',
    forbidden: ['merchant/fetchDeliveryAccountBalance', 'config/promotionMerchant', 'config/checkWithdraw'],
    async works(page) {
      // Balances that may not be read show a dash, and the withdrawal from the readable account
      // goes on beside them.
      for (const account of ['运营账户', '配送余额'])
        await expect(page.getByRole('article', { name: account })).toContainText('-')
      await button(page, '提现').click()
      await page.getByPlaceholder('请输入提现金额').fill('20')
      await page.getByRole('dialog').getByText('银行卡', { exact: true }).click()
      // Of the 20 asked for, 19 arrive: the deduction is shown before confirming, even though the
      // open ways are unread.
      await expect(page.getByText('实际到账 ￥19')).toBeVisible()
      await button(page, '确认提现').click()
      await expect(notice(page, '提现申请已提交')).toBeVisible()
    },
  },
  {
    what: 'a module is chosen by an operator who may not read whether there are updates',
    as: 'admin',
    address: '/dashboard',
    forbidden: ['system/cli'],
    // Not knowing about updates must not hold up the list of modules beside it.
    async works(page) {
      await page.getByRole('region', { name: '模块管理' }).getByText('外卖', { exact: true }).click()
      await expect(page).toHaveURL(/#\/takeout/)
    },
  },
  {
    what: 'the announcements stay for somebody who may not read the documents to choose from',
    as: 'merchant',
    address: '/business/config/inform/list?mid=1',
    forbidden: ['file/articleGroupList'],
    async works(page) {
      // The documents are a side matter of this screen: their refusal is told in place, and the
      // address stays. The next case shows the opposite.
      await button(page, '选择文档').click()
      await expect(page.getByText('文档加载失败')).toBeVisible()
      await expect(page).toHaveURL(/inform\/list/)
    },
  },
  {
    what: 'whoever may not read what a screen is there for is led away',
    as: 'merchant',
    address: '/business/order/handle?mid=1',
    answers: {},
    async works(page, demo) {
      // Put in here and not under `forbidden`, for that would apply while the first screen opens
      // and would have the loop insist that nobody hears of it. Here the wallet is the very
      // purpose of the screen, so its refusal leads to /401.
      demo.platform.troubles.push({ path: 'merchant/fetchMerchantWallet', times: 1, code: 40003, msg: '没有权限' })
      await goTo(page, '/business/finance/wallet?mid=1')
      await expect(page).toHaveURL(/#\/401/)
    },
  },
  {
    what: "a shop's delivery balance is changed by somebody who may not read it",
    as: 'admin',
    address: '/takeout/merchant/base/account',
    forbidden: ['merchant/fetchDeliveryAccountBalance'],
    async works(page) {
      await button(page, '系统余额').first().click()
      const drawer = page.getByRole('dialog', { name: '调整余额' })
      await drawer.getByText('配送余额').click()
      // The balance before the change reads as a lone dash; adding 3 works all the same, because
      // the new sum needn't be known to the page.
      await expect(drawer.getByText(/^-$/)).toBeVisible()
      await drawer.getByPlaceholder('请输入金额').fill('3')
      await button(drawer, '确认').click()
      await expect(notice(page, '操作成功')).toBeVisible()
    },
  },
  {
    what: 'cash is taken for an order whose price names no payment number; a payment code needs one',
    as: 'merchant',
    address: counter,
    answers: { 'order/orderPayPrice': ({ pay_number: _, ...price }) => price },
    // Two ways to pay are tried on the same order. The scanned code is turned down for want of a
    // payment number, and this must leave the order open for cash.
    async works(page, demo) {
      const { press, pay, due, lastOrder } = await orderEgg(page, demo)
      await expect(due).toContainText('￥')
      await scan(page, paymentCode)
      await expect(notice(page, '未获取到支付单号')).toBeVisible()
      await press('现金收款', pay)
      await expect(notice(page, '已确认付款')).toBeVisible()
      expect(lastOrder()).toMatchObject({ pay_types: 9, behind_pay_price: 0 })
    },
  },
  {
    what: 'nothing is taken for an order whose price is empty',
    as: 'merchant',
    address: counter,
    answers: { 'order/orderPayPrice': () => ({}) },
    // An empty price must not pass for 0, which would let the order be settled for nothing. The
    // payment therefore stays hidden, and the order has no time of payment.
    async works(page, demo) {
      const { pay, lastOrder } = await orderEgg(page, demo)
      await expect(notice(page, '应收金额加载失败')).toBeVisible()
      await expect(pay).toBeHidden()
      expect(lastOrder().pay_at).toBe(0)
    },
  },
  {
    what: 'a shared table that names none of its orders is cleared after its guests have paid',
    as: 'merchant',
    // Besides building the address this prepares the table. It runs just before the page opens, so
    // the first reading finds the changed mode.
    address: (demo) => {
      const table = freeTable(demo)
      table.order_mode = TableOrderMode.separately
      return `/business/store/cashier/order/${table.id}?mid=1&order_id=new`
    },
    answers: {
      'merchant/table': ({ item }) => ({ item: { ...(item as Fields), order_id: undefined, order: undefined } }),
    },
    async works(page, demo) {
      // This is the live record, so its status can be followed as the platform changes it: in use
      // after the order, free after the payment.
      const table = freeTable(demo)
      const { press, pay } = await orderEgg(page, demo)
      // Clearing is ticked beforehand; the test leaves it so and relies on it for the last step.
      await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
      expect(table.table_status).toBe(TableState.inUse)
      await press('现金收款', pay)
      await expect.poll(() => table.table_status).toBe(TableState.free)
    },
  },
  {
    what: 'a guest pays for no stranger at his table where the in-store settings are unread',
    as: 'merchant',
    address(demo) {
      // The shop's setting says that guests order separately, but the next line keeps the page
      // from reading it. The page has to do without knowing.
      demo.platform.settings.set('storeConfig:1', { order_mode: TableOrderMode.separately })
      demo.platform.troubles.push({ path: 'merchant/storeConfig', times: 9, code: 50000, msg: '稍后再试' })
      // Picks a table that has an order already and marks it with mode 0, by which `works` finds
      // it again.
      tableWhere(demo, ({ order_status, order_mode }) => order_status === 1 && order_mode === 1).order_mode = 0
      return '/business/store/table/board?mid=1'
    },
    async works(page, demo) {
      const table = tableWhere(demo, ({ order_mode }) => order_mode === 0)
      await page.locator('.floor').getByRole('button', { name: table.title }).click()
      await button(page, '新开一单').click()
      const { pay, due } = await orderEgg(page, demo)
      await expect(pay).toBeVisible()
      // 3.00 is the price of the new order by itself. If the order already at the table were
      // added, the sum would be higher.
      await expect(due).toHaveText(/￥3\.00/)
    },
  },
  {
    what: 'a batch of tables is made for parties where the in-store settings are unread',
    as: 'merchant',
    address: '/business/store/table/list?mid=1',
    forbidden: ['merchant/storeConfig'],
    // A range from 71 to 71 makes a single table, which is then the last record. With the settings
    // unread it is made for a party that orders together.
    async works(page, demo) {
      await button(page, '批量新增桌台').click()
      const drawer = page.getByRole('dialog', { name: '批量添加' })
      await chooseOption(drawer, '区域', '大厅')
      await chooseOption(drawer, '类型', '小桌')
      await drawer.getByPlaceholder('起始号码').fill('71')
      await drawer.getByPlaceholder('结束号码').fill('71')
      await button(drawer, '确认').click()
      await expect(page.getByText('批量添加成功')).toBeVisible()
      expect(demo.platform.records.diningTables.rows.at(-1)).toMatchObject({ order_mode: TableOrderMode.together })
    },
  },
  {
    what: "whoever may not read tables collects a table's bill at the counter",
    as: 'clerk',
    address(demo) {
      // Needs a table with an order under way. Just the order's id goes into the address, with 0
      // for the table, so the bill must be found by the order.
      const { order_id } = tableWhere(demo, ({ order_status, order_mode }) => order_status === 1 && order_mode === 1)
      return `/business/store/cashier/order/0?mid=1&order_id=${order_id}`
    },
    forbidden: ['merchant/table'],
    async works(page, demo) {
      const { press, pay, ordered } = counterOf(page, demo)
      await expect(ordered).toBeVisible()
      await press('结算')
      await press('现金收款', pay)
      await expect(notice(page, '已确认付款')).toBeVisible()
    },
  },
  {
    what: 'whoever may not read tables opens and clears them on the board',
    as: 'merchant',
    address: '/business/store/table/board?mid=1',
    forbidden: ['merchant/table'],
    async works(page, demo) {
      // Chosen while it waits to be cleared, so a click on its card asks about clearing; A01 is
      // free, so the same click offers to open it. Both decisions must come from what the board
      // itself knows.
      const used = tableWhere(demo, ({ table_status }) => table_status === TableState.clearing)
      const card = (title: string) => page.locator('.floor').getByRole('button', { name: title })
      await card(used.title).click()
      await button(page, '确定').click()
      await expect(notice(page, '已清台完成')).toBeVisible()
      await card('A01').click()
      await expect(page.getByRole('dialog', { name: /开台/ })).toBeVisible()
    },
  },
  {
    what: 'a price is corrected in the list, and the board stays, for somebody who may read neither activities nor orders',
    as: 'merchant',
    address: '/business/goods/list/allGoods?mid=1',
    forbidden: ['merchant/goodsActivity', 'order/order'],
    async works(page) {
      await button(page, '修改价格').first().click()
      await page.getByRole('row').getByRole('textbox', { name: '价格' }).first().fill('6.51')
      await button(page, '确认').click()
      // The row is found by its new price, which shows that the list took over the correction.
      await expect(row(page, '￥6.51')).toBeVisible()
      await goTo(page, '/business/order/handle?mid=1')
      await button(page, '查看详细').first().click()
      // On the board an order's details are a side matter too: the failure is told there, and the
      // address stays.
      await expect(page.getByText('订单加载失败')).toBeVisible()
      await expect(page).toHaveURL(/order\/handle/)
    },
  },
  {
    what: 'the assistant is asked beside the orders by somebody who may read neither chats nor models',
    as: 'merchant',
    address: '/business/order/handle?mid=1',
    forbidden: ['ai/models', 'im/pullMsgBySeq', 'im/conversationListBySorted'],
    async works(page) {
      await button(page, '帮助与助手').click()
      // The history fails visibly, yet the box below must still take a question and show it in the
      // log.
      await expect(page.getByText('聊天记录加载失败')).toBeVisible()
      await page.getByRole('textbox', { name: '输入消息' }).fill('今天有多少订单')
      await button(page, '发送').click()
      await expect(page.getByRole('log').getByText('今天有多少订单')).toBeVisible()
      await expect(page).toHaveURL(/order\/handle/)
    },
  },
  {
    what: "counts and amounts that are missing on a shop's home read as unknown",
    as: 'merchant',
    address: '/business/index?mid=1',
    answers: { 'delivery/survey': () => ({}), 'merchant/fetchDeliveryAccountBalance': () => ({ item: {} }) },
    // Empty answers leave both the riders' count and the last amount without a value. They must
    // read as a dash: 0 would be taken for a fact.
    async works(page) {
      await expect(page.getByRole('region', { name: '配送员概况' }).getByRole('listitem').first()).toHaveText(
        '- 配送员',
      )
      await expect(page.getByRole('definition').last()).toHaveText('-')
    },
  },
  {
    what: 'a business group of which nothing is told can be made and made anew',
    as: 'admin',
    address: '/scrm/index',
    answers: { 'scrm/scrmChat': ({ item }) => ({ item: { ...(item as Fields), chat_id: undefined } }) },
    // Without a `chat_id` the page can't tell whether a group exists, so both ways have to stay
    // open.
    async works(page) {
      for (const name of ['创建业务群', '重建业务群']) await expect(button(page, name)).toBeEnabled()
    },
  },
]

for (const { what, as, address, answers = {}, forbidden = [], works } of cases)
  test(what, async ({ open, page, demo }) => {
    // Collects the paths whose answer was really rewritten. Being a set, it counts a path once,
    // however often the page asks.
    const given = new Set<string>()
    // The pattern ends at a question mark or at the end of the address. Otherwise `delivery/team`
    // would also catch `delivery/teamList` and rewrite it with the wrong function.
    for (const [path, poor] of Object.entries(answers))
      await page.route(new RegExp(`/sys/${path}(\\?|$)`), async (route) => {
        const response = await route.fetch()
        const answer = (await response.json()) as { data: Fields }
        given.add(path)
        await route.fulfill({ response, json: { ...answer, data: poor(answer.data) } })
      })
    // Refused without limit, so that a repeated request doesn't get through after all.
    for (const path of forbidden) demo.platform.troubles.push({ path, times: Infinity, code: 40003, msg: '没有权限' })
    // Notices go by themselves: afterwards the early ones would not be found.
    const refusal = page.getByText('没有权限').first()
    let isTold = false
    const hear = () => (isTold = true)
    // Started before the page opens and not awaited, so it listens during the whole case. A
    // timeout of 0 means no limit; when the page closes without a refusal, the wait is rejected,
    // and the empty handler keeps that from failing the test.
    if (forbidden.length) refusal.waitFor({ timeout: 0 }).then(hear, () => {})
    // An address given as a function is called here, when answers and refusals are in place, so
    // its changes to the demo's data precede the page's first request.
    await open(typeof address === 'string' ? address : address(demo), { as })
    await works(page, demo)
    // The wait above looks only twice a second.
    if (forbidden.length) isTold ||= (await refusal.count()) > 0
    expect(isTold, 'whether somebody hears of what he may not read').toBe(false)
    // Sorted on both sides, since requests may come in another order than the case lists them. A
    // case without `answers` compares two empty lists.
    expect([...given].sort()).toEqual(Object.keys(answers).sort())
  })
