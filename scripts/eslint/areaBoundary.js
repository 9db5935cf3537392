/*
 * An ESLint rule that keeps the areas below src/screens apart. Each import or re-export is
 * resolved to a path relative to that folder, whose first part is the area and whose second is the
 * folder inside it. A target in another area is reported unless it lies in `shared` or is listed
 * in `shownElsewhere`.
 */
import { dirname, relative, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const src = fileURLToPath(new URL('../../src', import.meta.url))
/**
 * Joined with slashes on Windows too, so that results match the keys of `shownElsewhere`. A path
 * outside screens begins with `..`: src/core/a.ts gives `../core/a.ts`.
 */
const pathBelowScreens = (path) => relative(resolve(src, 'screens'), path).split(sep).join('/')

/** What other areas show whole, with the reason. It lies with its subject and may stand on its area's inner folders. */
const shownElsewhere = {
  'agents/money/AgentWithdrawList.vue': "the platform's dashboard reviews agents' withdrawals",
  'content/agreements/AgreementList.vue': "a shop's application shows and picks its contracts",
  'content/articles/useArticleActions': 'the assistant goes on with its document after a reload',
  'content/announcements/InformBoard.vue': 'the knowledge base lists the announcements',
  'delivery/statistics/DeliveryStatisticsList.vue': 'riders have the same figures as teams and buildings',
  'marketing/notifications/SendMessage.vue': 'the notification settings send a message at once',
  'marketing/packages/RedComboList.vue': 'an advertisement picks coupon packages',
  'marketing/redPackets/SendCoupon.vue': 'a member is given red packets wherever he is shown',
  'marketing/combos/ComboList.vue': 'the cashier and advertisements pick set meals',
  'members/addresses/MemberAddressList.vue': 'a building shows who lives in it',
  'merchants/onboarding/SuixingAccount.vue': "a shop's own settings show its payment account",
  'merchants/settings/ShopDeliveryForm.vue': 'the batch settings have the same form',
  'orders/detail/OrderDrawers.vue': 'an order opens beside whatever names it',
  'orders/list/OrderQueryList.vue': 'an activity lists its orders',
  'orders/send/SendOrderDrawer.vue': 'delivery orders and the queue board send riders',
  'settings/advertise/Advertise.vue': 'a designed page holds advertisements',
  'settings/advertise/AdvertiseList.vue': 'the paid promotion has its places',
}

/** An area imports from another only its shared/ folder and what is named above. */
export const areaBoundary = {
  meta: {
    messages: {
      private:
        'This is private to "{{area}}": import from its shared/ folder, or name the whole screen in scripts/eslint/areaBoundary.js.',
    },
  },
  create(context) {
    // For a file outside screens this is `..`, which equals no area, so such files are held to the
    // same rule.
    const [ownArea] = pathBelowScreens(context.filename).split('/')
    function check({ source }) {
      const path = source?.value
      // Skips packages such as `vue`, exports without a source, and dynamic imports whose path is
      // computed.
      if (typeof path !== 'string' || !/^(@\/|\.)/.test(path)) return
      // From the area `agents`, `@/screens/orders/list/OrderQueryList.vue` becomes
      // `orders/list/OrderQueryList.vue` and passes as a listed key; an unlisted neighbour in that
      // folder is reported with the area `orders`. Keys must carry the extension just as imports
      // write it.
      const file = pathBelowScreens(
        path.startsWith('@/') ? resolve(src, path.slice(2)) : resolve(dirname(context.filename), path),
      )
      const [area, folder] = file.split('/')
      if (area !== '..' && area !== ownArea && folder !== 'shared' && !(file in shownElsewhere))
        context.report({ node: source, messageId: 'private', data: { area } })
    }
    return { 'ImportDeclaration, ImportExpression, ExportNamedDeclaration, ExportAllDeclaration': check }
  },
}
