import { store } from '@/store'

/** After a save. It has succeeded even if this read fails, which the request tells by itself. */
export const reloadSysConfig = () => void store.dispatch('config/getSysConfig').catch(() => {})
