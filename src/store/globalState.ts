import { computed } from 'vue'
import { fileAddress, isStoredFile } from '@/core/storedFile'
import { store } from '.'

// Every template has these by name; scripts import them.
export const deviceMobile = computed(() => store.state.app.device === 'mobile')
/** How much larger than usual a table's text is; theme.css sets its size. */
export const tableTextScale = computed(() => (store.state.app.size === 'large' ? 15 / 13 : 1))
export const sysConfig = computed(() => store.state.config.sysConfig)

// What the platform calls its members' balance and points.
export const balanceLabel = computed(() => sysConfig.value.sys?.balance_label || '余额')
export const scoreLabel = computed(() => sysConfig.value.sys?.score_label || '积分')

/** Whether a picture may be shown in a message: any other host would learn that it was read, and what its address tells. */
export const isOwnPicture = (address: string) => isStoredFile(address, sysConfig.value.storage)

/** The platform's icon, as system notifications show it. */
export function systemIcon(): string | undefined {
  const { sys, storage } = sysConfig.value
  return sys?.sys_icon && storage ? fileAddress(sys.sys_icon, storage) : undefined
}
