/*
 * Selects the apps that an account may see and arranges them in groups, each under a picture. The
 * apps are filtered by the account's source, sorted by priority and then dealt out by type.
 * Sources other than SYS and AGENT get an empty list.
 */
import type { AppEntry } from '@/api/ModApi'

export interface AppCard extends AppEntry {
  /** Of a client: its apps on every channel, which share the card. */
  channelList?: AppEntry[]
}

const priorities: Record<string, number> = {
  takeout_h5_wx_user: 14,
  takeout_app_user: 13,
  takeout_mp_wx_user: 12,
  takeout_h5_user: 11,
  takeout_mp_ali_user: 10,
  takeout_mp_tt_user: 9,
  takeout_mp_ks_user: 8,
  takeout_diy: 8,
  takeout_scene: 8,
  takeout_mp_qq_user: 7,
  takeout_app_merchant: 6,
  takeout_mp_wx_merchant: 5,
  takeout_h5_merchant: 4,
  takeout_app_delivery: 3,
  takeout_mp_wx_delivery: 2,
  takeout_h5_delivery: 1,
}
const agentApps = [
  'takeout_diy',
  'takeout_scene',
  'takeout_transfer_station',
  'takeout_vip',
  'takeout_recommend',
  'short_link',
]
const clients = 1
/**
 * The place decides the type: the first picture takes types 1, the fourth types 4. Reordering them
 * would move the apps, and an app of any other type appears nowhere.
 */
const groupPictures = ['t-qd', 't-yw', 't-yx', 't-gj']

function mergedByTitle(apps: AppEntry[]): AppCard[] {
  const titles = [...new Set(apps.map(({ title }) => title))]
  return titles.map((title) => {
    const channelList = apps.filter((app) => app.title === title)
    // The apps arrive sorted, so the one with the highest priority lends the card its own fields.
    return { ...channelList[0]!, channelList }
  })
}

/** The groups that have a card for this account. */
export function appGroups(apps: AppEntry[], source: string, isAdmin: boolean) {
  const isShown = ({ types, keys }: AppEntry) =>
    source === 'SYS' ? types !== clients || isAdmin : source === 'AGENT' && agentApps.includes(keys)
  // The filter has made a new array, so sorting in place leaves the caller's list alone.
  const shown = apps.filter(isShown).sort((a, b) => (priorities[b.keys] ?? 0) - (priorities[a.keys] ?? 0))
  return groupPictures
    .map((name, index) => {
      const members = shown.filter(({ types }) => types === index + 1)
      const cards: AppCard[] = index + 1 === clients && source === 'SYS' ? mergedByTitle(members) : members
      return { picture: `assets/app/${name}.png`, cards }
    })
    .filter(({ cards }) => cards.length)
}
