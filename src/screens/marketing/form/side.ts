/*
 * Takes a truthy merchant id in the store for the shop side, anything else for the platform.
 */
import { store } from '@/store'
import type { Side } from '../shared/activityRoutes'

export const currentSide = (): Side => (store.getters.merchantId ? 'shop' : 'platform')
