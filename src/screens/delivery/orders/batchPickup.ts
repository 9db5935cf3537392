import { appLink } from '@/store/appLinks'

const page = 'pages/index/batchOrder'

/** The rider app's page that picks up one delivery order, or all that a box holds. Empty without the app's address. */
export const orderPickupLink = (orderNumber: string) =>
  appLink(`${page}?order_number=${encodeURIComponent(orderNumber)}`, 'rider')
export const boxPickupLink = (boxId: number) => appLink(`${page}?box_id=${boxId}`, 'rider')

/** WeChat wants the plain form unencoded. The operator replaces the bracketed words with the rider app's id. */
export const boxPickupScheme = (boxId: number) =>
  `weixin://dl/business/?appid=[配送端小程序APPID]&path=${page}&query=box_id=${boxId}`
