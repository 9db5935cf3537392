import { environment } from '@/core/environment'
import { ifPossible, refuseAnswer } from '@/core/request'
import { storedFileUrl } from '@/core/storedFile'
import { store } from './index'

/** The public address of a stored file; with a size, of the resized picture. An address or a path stays as it is. */
export type AddressOf = (key: string | null | undefined, width?: number, height?: number) => string

const isAddress = (key: string) => /^(https?:\/\/|wxfile:|\/)/.test(key)

/**
 * For addresses that leave the console in a request or are stored: waits for the storage settings, without which a stored
 * file is refused. `fullUrl` is for pictures on the screen: it answers at once, and with nothing until the settings are there.
 */
export async function loadFileAddresses(): Promise<AddressOf> {
  const isKnown = !!store.state.config.sysConfig.storage?.url
  if (!isKnown) await ifPossible(store.dispatch('config/getSysConfig'))
  const { storage } = store.state.config.sysConfig
  return (key, width, height = width) => {
    if (!key || isAddress(key)) return key ?? ''
    if (!storage?.url) throw refuseAnswer('未获取到存储设置，请稍后重试')
    const size = width && height ? { width, height, quality: 100 } : undefined
    return storedFileUrl(key, storage, size, [], environment.ossDomain)
  }
}
