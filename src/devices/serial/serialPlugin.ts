import type { store as consoleStore } from '@/store'
import type { SerialDevices } from '@/store/serial'
import { isAppShell } from '../appShell'

type Operation = {
  [Name in keyof SerialDevices]: ReturnType<SerialDevices[Name]> extends Promise<unknown> ? Name : never
}[keyof SerialDevices]

/** Puts the shop's devices on the store. What drives them is loaded when somebody turns to one. */
export function serialPlugin(store: typeof consoleStore) {
  let devices: SerialDevices | undefined
  let loading: Promise<SerialDevices> | undefined

  const load = () =>
    (loading ??= (isAppShell() ? import('./appShellDevices') : import('./pageDevices')).then(
      ({ createSerialDevices }) => (devices = createSerialDevices()),
      (error: unknown) => {
        loading = undefined
        throw error
      },
    ))
  const later = <Name extends Operation>(name: Name) => (async () => (await load())[name]()) as SerialDevices[Name]

  store.$serial = {
    initScale: later('initScale'),
    initDisplay: later('initDisplay'),
    initCashBox: later('initCashBox'),
    reopenAll: later('reopenAll'),
    reSelectScale: later('reSelectScale'),
    reSelectDisplay: later('reSelectDisplay'),
    reSelectCashBox: later('reSelectCashBox'),
    triggerCashBox: later('triggerCashBox'),
    triggerCashBoxByDisplay: later('triggerCashBoxByDisplay'),
    closeScale: later('closeScale'),
    closeDisplay: later('closeDisplay'),
    closeCashBox: later('closeCashBox'),
    closeAll: later('closeAll'),
    // What was never opened shows nothing and has no listeners.
    sendToDisplay: async (amount) => (await loading)?.sendToDisplay(amount),
    removeScaleListeners: () => devices?.removeScaleListeners(),
    removeDisplayListeners: () => devices?.removeDisplayListeners(),
    removeCashBoxListeners: () => devices?.removeCashBoxListeners(),
  }

  // There all three are at hand from the start.
  if (isAppShell()) load().catch((error: unknown) => console.warn('[串口]', error))
}
