import { printerKinds, printScenes, type PrinterKind } from '@/devices/printing/kinds'
import { checkMod, checkSource } from '@/store/access'
import { appLink } from '@/store/appLinks'
import type { QrPreset } from './templateLines'

export type TemplateKind = PrinterKind | 'voice'
/** The kinds whose templates are lines of text. */
export type TicketKind = Exclude<TemplateKind, 'label'>

export const printerTypeOptions: { key: TemplateKind; title: string }[] = [
  { key: 'ticket', title: printerKinds.ticket.title },
  { key: 'ezt', title: printerKinds.ezt.title },
  { key: 'label', title: printerKinds.label.title },
  { key: 'voice', title: '语音/云音箱' },
]

/** The columns of a preview, and the pixels by which its paper is narrower. Local 80 mm printers print only 44. */
export const previewSizes: Record<TicketKind, { totalWidth: number; offset: number }> = {
  ticket: { totalWidth: 32, offset: 0 },
  ezt: { totalWidth: 48, offset: -18 },
  voice: { totalWidth: 32, offset: 0 },
}

const labelScenes = ['order', 'pickup', 'store', 'goods']
export const dataTypeOptions = (kind: TemplateKind) =>
  printScenes.filter(({ key }) => kind !== 'label' || labelScenes.includes(key))

/** The plans' titles; a plan's number is its index. */
export const planOptions = () => [
  '默认',
  '方案A',
  '方案B',
  '方案C',
  ...(checkSource(['SYS']) && checkMod(['sv']) ? ['第三方', '美团'] : []),
]

/** Presets that lead into the customer app are left out while its address is unknown. */
function appPreset(label: string, route: string): QrPreset[] {
  const address = appLink(route)
  return address ? [{ label, value: `<QR>${address}</QR>` }] : []
}
const contactRoute = (mode: string) => `pages/index/redirect?mode=${mode}&order_number={{ .OrderNumber }}`

export const qrOptions = (): QrPreset[] => [
  { label: '订单号二维码', value: '<QR>{{ .OrderNumber }}</QR>' },
  { label: '取餐码二维码', value: '<QR>{{ .PickUpCode }}</QR>' },
  ...appPreset('店铺二维码', 'pages/merchant/goodsList?merchant_id={{ .Merchant.Id }}'),
  { label: '订单号条形码（云打印机）', value: '<BC128_C>{{ .OrderNumber }}</BC128_C>' },
  ...(checkMod(['scrm'])
    ? [...appPreset('群聊二维码', contactRoute('chat')), ...appPreset('客服二维码', contactRoute('kf'))]
    : []),
]
