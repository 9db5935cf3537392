/**
 * Finds the desktop installers that the site itself publishes. For each platform the release lists
 * are fetched in turn until one names a file with an http or https address; a platform without
 * such a list is left out. The platforms are read in parallel, but the results keep the sorted
 * order, with this computer's platform first.
 */
interface ClientPlatform {
  key: string
  platformName: string
  systemText: string
  icon: string
  /** The desktop build's release lists, relative to the site root; tried in this order. */
  files: string[]
}
export interface ClientOption extends Omit<ClientPlatform, 'files'> {
  version: string
  url: string
}

const listLocations = (file: string) => [file, `desktop/${file}`]
const platforms: ClientPlatform[] = [
  {
    key: 'windows',
    platformName: 'Windows',
    systemText: '适用于 Windows 10 及以上',
    icon: 'computer',
    files: listLocations('latest.yml'),
  },
  {
    key: 'mac',
    platformName: 'macOS',
    systemText: '适用于 Mac 电脑',
    icon: 'computer',
    files: listLocations('latest-mac.yml'),
  },
  {
    key: 'linux',
    platformName: 'Linux',
    systemText: '适用于 64 位 Linux',
    icon: 'computer',
    files: listLocations('latest-linux.yml'),
  },
]

const currentPlatform = () =>
  /Windows/.test(navigator.userAgent) ? 'windows' : /Macintosh/.test(navigator.userAgent) ? 'mac' : 'linux'

/**
 * Reads one top-level line: path: 'a b.dmg' gives a b.dmg without the quotes. Indented lines don't
 * match, because the name must open the line.
 */
const field = (text: string, name: string) =>
  new RegExp(`^${name}:\\s*(.+?)\\s*$`, 'm').exec(text)?.[1]?.replace(/^(['"])(.*)\1$/, '$2')

async function getClientOption({ files, ...platform }: ClientPlatform): Promise<ClientOption | null> {
  for (const file of files) {
    try {
      const address = new URL(`/${file}`, location.origin)
      const answer = await fetch(address, { cache: 'no-store' })
      const text = answer.ok ? await answer.text() : ''
      const path = field(text, 'path')
      // A relative path counts from the list's own folder: x.dmg in /desktop/latest-mac.yml leads
      // to /desktop/x.dmg.
      const url = path && new URL(path, address)
      if (url && /^https?:$/.test(url.protocol))
        return { ...platform, version: field(text, 'version') ?? '', url: url.href }
    } catch {
      // The next file may be readable.
    }
  }
  return null
}

/** The desktop clients that this site offers, the one for this computer first. */
export async function getClientOptions(): Promise<ClientOption[]> {
  const current = currentPlatform()
  // The sort is stable, so the other two keep their order from the table.
  const ordered = [...platforms].sort((a, b) => Number(b.key === current) - Number(a.key === current))
  return (await Promise.all(ordered.map(getClientOption))).filter((option) => option !== null)
}
