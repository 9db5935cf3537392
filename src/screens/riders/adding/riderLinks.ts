/*
 * Composes the links that open the registration, binding and dispatch pages, and the address of
 * the rider app.
 */
import { appLink, appURL } from '@/store/appLinks'

// All of them are empty until `loadAppURL` has answered.

export const registerLink = (types: number, ownerId?: number | null) =>
  appLink(`pages/auth/settle?type=2&types=${types}&team_id=${ownerId || ''}`)
export const bindLink = (types: number, ownerId: number) =>
  appLink(`pages/auth/settle?types=${types}&team_id=${ownerId}`, 'rider')
/**
 * An empty address is returned as it is, so no bare `/delivery/` path comes out.
 */
export const riderAppLink = () => appURL() && `${appURL()}/delivery/`
export const dispatchLink = (areaId?: number | null) => appLink(`pages/auth/dispatch?area_id=${areaId || 0}`, 'rider')
