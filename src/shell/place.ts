import type { RouteLocation } from 'vue-router'

/** Where a screen stands in the menus: several are called "基础设置". */
export const placeOf = ({ matched }: Pick<RouteLocation, 'matched'>) =>
  matched
    .map(({ meta }) => meta.title)
    .filter((title, at, all) => title && title !== all[at + 1])
    .join(' > ')
