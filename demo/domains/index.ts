import type { Domain } from '../kit'
import { accounts } from './accounts'
import { agents } from './agents'
import { clerks } from './clerks'
import { combos } from './combos'
import { abilities } from './abilities'
import { designer } from './designer'
import { openPlatform } from './openPlatform'
import { sorvina } from './sorvina'
import { takeoutConfig } from './takeoutConfig'
import { clientUse } from './clientUse'
import { config } from './config'
import { ledgers } from './ledgers'
import { members } from './members'
import { goods } from './goods'
import { merchantAccounts } from './merchantAccounts'
import { merchantMoney } from './merchantMoney'
import { merchants } from './merchants'
import { mod } from './mod'
import { promotion } from './promotion'
import { onboarding } from './onboarding'
import { ratings } from './ratings'
import { shopSettings } from './shopSettings'
import { delivery } from './delivery'
import { store } from './store'
import { marketing } from './marketing'
import { im } from './im'
import { files } from './files'
import { distribution } from './distribution'
import { deliveryNetwork } from './deliveryNetwork'
import { orders } from './orders'
import { orderStatistics } from './orderStatistics'
import { riders } from './riders'
import { server } from './server'

/** In the order in which they are seeded: a later domain may build on the records of an earlier one. */
export const domains: Domain[] = [
  accounts,
  config,
  mod,
  agents,
  members,
  merchants,
  merchantAccounts,
  clerks,
  goods,
  combos,
  shopSettings,
  onboarding,
  riders,
  orders,
  merchantMoney,
  ratings,
  delivery,
  deliveryNetwork,
  orderStatistics,
  store,
  im,
  marketing,
  distribution,
  files,
  promotion,
  ledgers,
  clientUse,
  abilities,
  takeoutConfig,
  sorvina,
  designer,
  openPlatform,
  server,
]
