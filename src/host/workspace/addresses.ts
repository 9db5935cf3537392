import { lookup as resolveName, type LookupAddress } from 'node:dns'
import { isIP, type LookupFunction } from 'node:net'
import { isInternalHost, isPrivateAddress } from '../../core/surroundings'
import { aiToolText } from './limits'

const aiToolIsPrivateIp = (host: string) => isIP(host) !== 0 && isPrivateAddress(host)

export const aiToolIsInternalUrl = (address: string) => isInternalHost(new URL(address).hostname)

export function aiToolNormalizeUrl(value: unknown): string {
  const text = aiToolText(value).trim()
  if (!text) throw new Error('缺少URL')
  return webAddress(new URL(/^https?:\/\//i.test(text) ? text : `https://${text}`))
}

/** An address without sign-in data; only the web is read. */
export function webAddress(url: URL): string {
  if (url.protocol !== 'http:' && url.protocol !== 'https:') throw new Error('仅支持HTTP/HTTPS链接')
  url.username = ''
  url.password = ''
  return url.href
}

export class InternalAddressError extends Error {
  constructor() {
    super('读取本机或内网地址需要用户确认')
  }
}

/** Finds a host's addresses for a connection and refuses private ones: a public name may lead to this machine. */
export const lookupPublic: LookupFunction = (host, options, done) => {
  resolveName(host, { ...options, all: true }, (error, found: LookupAddress[] = []) => {
    const failure =
      error ?? (found.some(({ address }) => aiToolIsPrivateIp(address)) ? new InternalAddressError() : null)
    if (failure) done(failure, '')
    else if (options.all) done(null, found)
    else done(null, found[0]!.address, found[0]!.family)
  })
}
