import { marketingPath } from '../shared/activityRoutes'

// Goods belong to a shop, so these all lie in its console.
export const bargainListPath = marketingPath('shop', 'bargain_price/getBargainPrice')
export const newBargainPath = marketingPath('shop', 'bargain_price/addBargainPrice')
export const entryEditorPath = (id: number) => marketingPath('shop', `bargain_price/updateBargainPrice/${id}`)
