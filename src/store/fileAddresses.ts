import { environment } from '@/core/environment'
import { refuseAnswer } from '@/core/request'
import { storedFileUrl } from '@/core/storedFile'
import { store } from './index'

/** The public address of a stored file; with a size, of the resized picture. An address or a path stays as it is. */
export type AddressOf = (key: string | null | undefined, width?: number, height?: number) => string

const isAddress = (key: string) => /^(https?:\/\/|wxfile:|\/)/.test(key)

/**
 * For addresses that leave the console in a request or are stored: waits for the storage settings, and refuses without
 * them. `fullUrl` is for pictures on the screen: it answers at once, and with nothing until the settings are there.
 */
export async function loadFileAddresses(): Promise<AddressOf> {
  if (!store.state.config.sysConfig.storage?.url) await store.dispatch('config/getSysConfig')
  const { storage } = store.state.config.sysConfig
  if (!storage?.url) throw refuseAnswer('没有读到存储设置，请稍后重试')
  return (key, width, height = width) => {
    if (!key || isAddress(key)) return key ?? ''
    const size = width && height ? { width, height, quality: 100 } : undefined
    return storedFileUrl(key, storage, size, [], environment.ossDomain)
  }
}
