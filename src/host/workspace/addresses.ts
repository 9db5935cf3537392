import { lookup as resolveName, type LookupAddress } from 'node:dns'
import { BlockList, isIP, type LookupFunction } from 'node:net'
import { aiToolText } from './limits'

/** Networks of this machine and its surroundings, as address and length of the common part. */
const privateNetworks = [
  ['10.0.0.0', 8],
  ['127.0.0.0', 8],
  ['172.16.0.0', 12],
  ['192.168.0.0', 16],
  ['169.254.0.0', 16],
  ['0.0.0.0', 8],
] as const
/** The ways to write an IPv4 address as an IPv6 one. */
const wrappings = ['::', '::ffff:', '64:ff9b::']

const privateAddresses = new BlockList()
for (const [address, length] of privateNetworks) {
  privateAddresses.addSubnet(address, length)
  for (const wrapping of wrappings) privateAddresses.addSubnet(wrapping + address, 96 + length, 'ipv6')
}
privateAddresses.addSubnet('fc00::', 7, 'ipv6')
privateAddresses.addSubnet('fe80::', 10, 'ipv6')

export function aiToolIsPrivateIp(host: string): boolean {
  const version = isIP(host)
  return version !== 0 && privateAddresses.check(host.split('%')[0]!, version === 6 ? 'ipv6' : 'ipv4')
}

export function aiToolIsInternalUrl(address: string): boolean {
  const host = new URL(address).hostname.toLowerCase().replace(/^\[|\]$/g, '')
  return host === 'localhost' || host.endsWith('.local') || aiToolIsPrivateIp(host)
}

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
