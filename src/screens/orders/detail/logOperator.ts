/*
 * Turns a line of an order's log into the person to show for it, with the rows of his card. The
 * parties are tried in a fixed order, administrator, customer, clerk, rider, and the first that is
 * there wins. What the viewer may not know is left out here, so a template can show the result as
 * it is.
 */
import type { OrderLog } from '@/api/OrderApi'
import { platformOperator } from '@/api/codes/system'

/** Who wrote a line of the log; his card holds what there is to know of him. */
export interface LogOperator {
  title: string
  name: string
  card: string
  rows: [label: string, value: string][]
}

interface Viewer {
  hidesCustomer: boolean
  hidesRiderMobile: boolean
  /** Stands for the customer's number. */ privacyNumber?: string
}

/**
 * Zero and an empty string count as missing too.
 */
const text = (value: unknown) => (value ? String(value) : '-')

/** "已隐藏" for a customer whom the viewer may not know, nothing for the system. */
export function logOperator(
  { admin, operator_type, member, clerk, delivery }: OrderLog,
  { hidesCustomer, hidesRiderMobile, privacyNumber }: Viewer,
): LogOperator | '已隐藏' | undefined {
  // A platform entry may come without its `admin`; it still gets the title, with dashes for the
  // details.
  if (admin || operator_type === platformOperator) {
    return {
      title: '管理员',
      name: text(admin?.names),
      card: '管理员信息',
      rows: [
        ['ID', text(admin?.id)],
        ['姓名', text(admin?.names)],
        ['电话', text(admin?.mobile)],
      ],
    }
  }
  if (member) {
    // Not even the name leaves here, so callers must handle a plain string.
    if (hidesCustomer) return '已隐藏'
    return {
      title: '用户',
      name: text(member.user_name),
      card: '用户信息',
      rows: [
        ['ID', text(member.id)],
        ['昵称', text(member.user_name)],
        ['姓名', text(member.real_name)],
        ['电话', text(privacyNumber || member.mobile)],
      ],
    }
  }
  if (clerk)
    return {
      title: '店员',
      name: text(clerk.names),
      card: '店员信息',
      rows: [
        ['ID', text(clerk.id)],
        ['昵称', text(clerk.nick_name)],
        ['姓名', text(clerk.names)],
        ['电话', text(clerk.mobile)],
      ],
    }
  if (!delivery) return undefined
  const rows: LogOperator['rows'] = [
    ['ID', text(delivery.id)],
    ['昵称', text(delivery.nick_name)],
    ['姓名', text(delivery.names)],
  ]
  // The whole row is dropped, not just its value.
  return {
    title: '配送员',
    name: text(delivery.names),
    card: '配送员信息',
    rows: hidesRiderMobile ? rows : [...rows, ['电话', text(delivery.mobile)]],
  }
}

const notForShops = 2
export const isLogHidden = ({ level }: Pick<OrderLog, 'level'>, isShop: boolean) => isShop && level === notForShops
