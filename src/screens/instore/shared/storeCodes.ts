import { TableOrderMode } from '@/api/codes/merchant'
import type { CodeTable } from '@/core/codeTable'
import { store } from '@/store'

export const tableOrderModes: CodeTable = {
  [TableOrderMode.together]: { title: '多人' },
  [TableOrderMode.separately]: { title: '拼桌' },
}
export const orderModeTips = ['多人：同桌客人内容互相可见。', '拼桌：同桌客人内容互不可见。']

/** A table without a mode of its own follows the shop. */
export const orderModeOf = (table?: { order_mode?: number }) =>
  table?.order_mode || store.state.merchant.merchantStoreConfig.order_mode || TableOrderMode.together

/** Whether a table's guests are one party with one bill. Before the shop's settings are read, nobody pays for strangers. */
export function seatsOneParty(table?: { order_mode?: number }) {
  const areSettingsRead = Object.keys(store.state.merchant.merchantStoreConfig).length > 0
  return (!!table?.order_mode || areSettingsRead) && orderModeOf(table) === TableOrderMode.together
}

export const queueNumber = (number: number | string) => String(number).padStart(3, '0')

/** How many guests a type of table seats, which may be left open: "2~4", "2+" or "不限". */
export const guestRange = ({ min, max }: { min?: number | null; max?: number | null }, to = '~') =>
  max ? `${min ?? 0}${to}${max}` : min ? `${min}+` : '不限'
