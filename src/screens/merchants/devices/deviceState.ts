/*
 * Turns what the back end stores about a device into something to show: a title for its state, a
 * report for a cloud box, an address for a camera. The same message field serves both, and the
 * brand decides how it is read.
 */
import type { CloudPrinter } from '@/api/MerchantApi'
import { DeviceState } from '@/api/codes/merchant'
import type { CodeTable } from '@/core/codeTable'
import { readJson } from '@/core/storedJson'
import { isCloudBox } from '../shared/cloudBox'
import { isCamera } from './deviceModels'

export const deviceStates: CodeTable = {
  [DeviceState.unknown]: { title: '未知', type: 'info' },
  [DeviceState.working]: { title: '正常', type: 'success' },
  [DeviceState.faulty]: { title: '异常', type: 'warning' },
  [DeviceState.offline]: { title: '离线', type: 'warning' },
  [DeviceState.failed]: { title: '错误', type: 'danger' },
}

const shortestReport = 33
/**
 * Title, field in the report and, for some, a unit. The order is that of the lines shown.
 */
const reported = [
  ['设备IMEI', 'imei'],
  ['SIM卡IMSI', 'imsi'],
  ['SIM卡ICCID', 'iccid'],
  ['固件版本', 'verno'],
  ['出厂日期', 'ProdDate'],
  ['当前电量', 'batt', '（mv）'],
  ['当前音量（最小音量-最大音量）', 'volume'],
] as const

/**
 * A shorter text isn't parsed even if it is valid JSON, and gives a report without values.
 */
const decode = (message: string): Record<string, unknown> =>
  message.length < shortestReport ? {} : readJson(() => message, {})

/** What a device says of itself: named values, or a text. */
export function deviceReport({
  brand,
  message = '',
}: Pick<CloudPrinter, 'brand' | 'message'>): { lines: { title: string; value: string }[] } | { text: string } {
  // Other brands' messages are shown as they are, and an empty one as a dash.
  if (!isCloudBox(brand) || !message) return { text: message || '-' }
  // A field that is absent keeps its line with an empty value, so a cloud box with a message has
  // all its lines.
  const report = decode(message)
  return {
    lines: reported.map(([title, field, unit = '']) => ({
      title,
      value: report[field] === undefined ? '' : `${String(report[field])}${unit}`,
    })),
  }
}

/** Where a camera's picture can be seen; only addresses of the web are opened. */
export const liveAddress = ({ brand, message = '' }: Pick<CloudPrinter, 'brand' | 'message'>) =>
  isCamera(brand) && /^https?:\/\//i.test(message) && URL.canParse(message) ? message : undefined
