import type { DevicePortInfo } from '@/store/merchant'
import { store } from '@/store'

export type DeviceKind = 'scale' | 'display' | 'cashBox'

/** How the log calls them. */
export const deviceNames: Record<DeviceKind, string> = { scale: '[电子秤]', display: '[客显屏]', cashBox: '[钱箱]' }

/** The ports of the Android application's own machine, where none is saved. */
export const appShellPortDefaults = {
  scale: { path: '/dev/ttyS2', title: 'Android App 默认电子秤', baudRate: 9600 },
  display: { path: '/dev/ttyS3', title: 'Android App 默认客显屏', baudRate: 2400 },
  cashBox: { path: '/dev/ttyS1', title: 'Android App 默认钱箱', baudRate: 9600 },
} as const

const usual = { dataBits: 8, parity: 'none', stopBits: 1 } as const
export const serialPortOptions = {
  scale: { ...usual, baudRate: 9600, flowControl: 'none', bufferSize: 8192 },
  display: { ...usual, baudRate: 2400 },
  cashBox: { ...usual, baudRate: 9600 },
} as const

/** How many times in a row the scale's port is opened anew because its text came too fast. */
export const scaleReconnectLimit = 3

/** The port that is bound to a device, as it is kept across restarts. */
export const savedPort = {
  scale: {
    get: () => store.state.merchant.scalePortInfo,
    set: (port: DevicePortInfo) => store.dispatch('merchant/setScalePortInfo', port),
    forget: () => store.dispatch('merchant/clearScalePortInfo'),
  },
  display: {
    get: () => store.state.merchant.displayPortInfo,
    set: (port: DevicePortInfo) => store.dispatch('merchant/setDisplayPortInfo', port),
    forget: () => store.dispatch('merchant/clearDisplayPortInfo'),
  },
  cashBox: {
    get: () => store.state.merchant.cashBoxPortInfo,
    set: (port: DevicePortInfo) => store.dispatch('merchant/setCashBoxPortInfo', port),
    forget: () => store.dispatch('merchant/clearCashBoxPortInfo'),
  },
}

/** Trace lines of the cash box: shops that can't open theirs are asked for them. */
export const traceCashBox = (what: string, details?: unknown) => console.log(`[钱箱][调试] ${what}`, details ?? '')
