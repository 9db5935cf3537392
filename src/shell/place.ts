import type { RouteLocation } from 'vue-router'
import { store } from '@/store'

/** Where a screen stands in the menus: several are called "基础设置". Its tab may also name the record. */
export function placeOf({ path, matched }: Pick<RouteLocation, 'path' | 'matched'>) {
  const titles = matched.map(({ meta }) => meta.title)
  const tab = store.state.tagsView.visitedViews.find((view) => view.path === path)
  return [...titles.slice(0, -1), tab?.title ?? titles.at(-1)]
    .filter((title, at, all) => title && title !== all[at + 1])
    .join(' > ')
}
