import { OrderType } from '@/api/codes/order'

/** Kinds of local printers, in the words of the settings. Paper widths are millimetres; labels take theirs from their template. */
export const printerKinds = {
  ticket: { title: '58mm小票打印机', paper: 58, columns: 32 },
  ezt: { title: '80mm小票打印机', paper: 80, columns: 44 },
  label: { title: '标签打印机', paper: 0, columns: 0 },
} as const
export type PrinterKind = keyof typeof printerKinds
/** What the settings don't know prints as a narrow receipt. */
export const kindOf = ({ printer }: { printer?: string }): PrinterKind =>
  printer === 'ezt' || printer === 'label' ? printer : 'ticket'

/** Occasions for which something prints, in the order of the settings, with the kind of order each stands for. */
export const printScenes = [
  { key: 'order', title: '外卖', types: OrderType.takeout },
  { key: 'pickup', title: '自取', types: OrderType.pickup },
  { key: 'store', title: '店内', types: OrderType.inStore },
  { key: 'goods', title: '加购', types: 100 },
  { key: 'queue', title: '排队', types: OrderType.queue },
  { key: 'fpay', title: '当面付', types: OrderType.facePay },
  { key: 'refund', title: '退款申请', types: undefined },
] as const
export type PrintScene = (typeof printScenes)[number]['key']

/** Orders of other kinds, such as set meals, have no scene: printers that print for every occasion take them. */
export const sceneOf = (types: number): PrintScene | '' => printScenes.find((scene) => scene.types === types)?.key ?? ''
