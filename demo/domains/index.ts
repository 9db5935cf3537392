import type { Domain } from '../kit'
import { accounts } from './system/accounts'
import { agents } from './agents/agents'
import { clerks } from './merchants/clerks'
import { combos } from './marketing/combos'
import { abilities } from './system/abilities'
import { designedPages } from './designer/pages'
import { designer } from './designer/designer'
import { openPlatform } from './system/openPlatform'
import { sorvina } from './aggregator/sorvina'
import { payment } from './settings/payment'
import { clientApps } from './settings/clientApps'
import { takeoutConfig } from './settings/takeoutConfig'
import { clientUse } from './statistics/clientUse'
import { config } from './system/config'
import { filing } from './finance/filing'
import { ledgers } from './finance/ledgers'
import { members } from './members/members'
import { goods } from './goods/goods'
import { unfinishedGoods } from './goods/unfinishedGoods'
import { merchantAccounts } from './merchants/merchantAccounts'
import { merchantMoney } from './finance/merchantMoney'
import { merchants } from './merchants/merchants'
import { mod } from './system/mod'
import { games } from './marketing/games'
import { promotion } from './marketing/promotion'
import { printTemplates } from './merchants/ticketTemplates'
import { onboarding } from './merchants/onboarding'
import { suixing } from './merchants/suixing'
import { ratings } from './merchants/ratings'
import { shopSettings } from './merchants/shopSettings'
import { delivery } from './delivery/delivery'
import { teams } from './delivery/teams'
import { cashier } from './instore/cashier'
import { comboCoupons } from './instore/comboCoupons'
import { counterGoods } from './instore/counterGoods'
import { payments } from './instore/payments'
import { store } from './instore/store'
import { linkCodes } from './marketing/linkCodes'
import { bargainPrices } from './marketing/bargainPrices'
import { marketing } from './marketing/marketing'
import { couponPackages } from './marketing/couponPackages'
import { redPackets } from './marketing/redPackets'
import { superMembers } from './marketing/superMembers'
import { im } from './messaging/im'
import { files } from './content/files'
import { distribution } from './scrm/distribution'
import { deliveryNetwork } from './delivery/deliveryNetwork'
import { buildings } from './delivery/buildings'
import { orders } from './orders/orders'
import { orderStatistics } from './statistics/orderStatistics'
import { riders } from './riders/riders'
import { smsService } from './system/smsService'
import { server } from './system/server'

/** In the order in which they are seeded: a later domain may build on the records of an earlier one. */
export const domains: Domain[] = [
  accounts,
  config,
  smsService,
  mod,
  agents,
  members,
  merchants,
  merchantAccounts,
  clerks,
  goods,
  combos,
  shopSettings,
  printTemplates,
  onboarding,
  suixing,
  riders,
  orders,
  merchantMoney,
  ratings,
  delivery,
  teams,
  deliveryNetwork,
  buildings,
  orderStatistics,
  store,
  im,
  marketing,
  bargainPrices,
  games,
  redPackets,
  couponPackages,
  superMembers,
  distribution,
  files,
  ledgers,
  filing,
  clientUse,
  abilities,
  promotion,
  linkCodes,
  takeoutConfig,
  clientApps,
  payment,
  sorvina,
  designer,
  designedPages,
  openPlatform,
  server,
  unfinishedGoods,
  counterGoods,
  comboCoupons,
  cashier,
  payments,
]
