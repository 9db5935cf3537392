// What a stranger's text may not reach by itself. The page asks by these rules, and the desktop host refuses by them.

/** Networks that lead nowhere in public, as first address and length of the common part. */
const privateNetworks: [string, number][] = [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.0.0.0', 24],
  ['192.168.0.0', 16],
  ['198.18.0.0', 15],
  ['fc00::', 7],
  ['fe80::', 10],
  ['fec0::', 10],
  // Translated and tunnelled addresses, which may lead to any of the above.
  ['64:ff9b:1::', 48],
  ['2001::', 32],
  ['2002::', 16],
]
/** The ways to write an IPv4 address as an IPv6 one. */
const wrappings = ['::', '::ffff:0:0', '64:ff9b::']
const wrappingLength = 96

const toBits = (numbers: number[], length: number) =>
  numbers.map((number) => number.toString(2).padStart(length, '0')).join('')

const ipv4Bits = (address: string) => toBits(address.split('.').map(Number), 8)

function ipv6Bits(address: string): string {
  const [before = [], after = []] = address
    .replace(/\d+(\.\d+){3}$/, (end) => {
      const bits = ipv4Bits(end)
      return [bits.slice(0, 16), bits.slice(16)].map((group) => parseInt(group, 2).toString(16)).join(':')
    })
    .split('::')
    .map((half) => half.split(':').filter(Boolean))
  const missing = Array<string>(8 - before.length - after.length).fill('0')
  return toBits(
    [...before, ...missing, ...after].map((group) => parseInt(group, 16)),
    16,
  )
}

const bitsOf = (address: string) => (address.includes(':') ? ipv6Bits(address) : ipv4Bits(address))
const privatePrefixes = privateNetworks.map(([address, length]) => ({
  isIPv6: address.includes(':'),
  bits: bitsOf(address).slice(0, length),
}))
const wrappingPrefixes = wrappings.map((address) => bitsOf(address).slice(0, wrappingLength))

/** Whether an IP address, written as URLs write it, belongs to this machine or its surroundings. */
export function isPrivateAddress(address: string): boolean {
  const bits = bitsOf(address.split('%')[0]!)
  const isWrapped = wrappingPrefixes.some((prefix) => bits.startsWith(prefix))
  const inner = isWrapped ? bits.slice(wrappingLength) : bits
  return privatePrefixes.some((prefix) => prefix.isIPv6 === inner.length > 32 && inner.startsWith(prefix.bits))
}

/** Whether a URL's host is this machine or one around it, as far as its name tells. */
export function isInternalHost(host: string): boolean {
  const name = host.toLowerCase().replace(/^\[|\]$|\.$/g, '')
  if (name.includes(':') || /^\d+(\.\d+){3}$/.test(name)) return isPrivateAddress(name)
  return /^(.+\.)?localhost$|\.local$/.test(name)
}

/** Windows signs in to a host that a path names, and opens devices: such paths are refused by their text, before anything looks for them. */
export const isNetworkPath = (path: string) => /^\s*[\\/]{2}/.test(path)

/**
 * In its working folder Windows looks for a command by these endings before it looks anywhere else. Git takes any folder
 * with a HEAD for a repository, and obeys the config beside it.
 */
const steeringFile = /(\.(com|exe|bat|cmd|vbs|vbe|js|jse|wsf|wsh|msc)|^(head|config))[. ]*(:.*)?$/i

/** Whether a file of the workspace can make a harmless command run something else, as .git/config or git.exe do. */
export function steersCommands(path: string) {
  const parts = path.split(/[\\/]+/).filter((part) => part && part !== '.')
  return parts.some((part) => part.startsWith('.')) || steeringFile.test(parts.at(-1) ?? '')
}

/** What an interpreter or a build tool runs, also unasked: `python3 -m json.tool` begins with a json.py that lies beside it. */
const programFile =
  /\.(py|pyc|js|cjs|mjs|ts|sh|rb|pl|pm|php|lua|ps1|class|jar|so|dll|dylib)$|^(package\.json|.*makefile|rakefile)$/i
export const isProgram = (name: string) => programFile.test(name)
