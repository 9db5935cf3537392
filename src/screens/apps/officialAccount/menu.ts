import { refuseAnswer } from '@/core/request'

export interface WxMenuButton {
  name: string
  type?: string
  url?: string
  appid?: string
  pagepath?: string
  sub_button: WxMenuButton[]
}
export interface Menu {
  button: WxMenuButton[]
}
/** As it is read: sub-menus lie one level deeper than they are sent. */
type StoredButton = Omit<WxMenuButton, 'sub_button'> & { sub_button?: { list?: WxMenuButton[] | null } | null }

export const mostMenus = 3
export const mostSubMenus = 5
export const newButton = (name: string): WxMenuButton => ({ type: 'view', name, sub_button: [] })

/** What a menu opens, by its type. Those of other types were made elsewhere, and have no address. */
export const kinds: Record<string, { title: string }> = {
  view: { title: '跳转链接' },
  miniprogram: { title: '跳转小程序' },
}
export function menuProblem({ button }: Menu) {
  const entries = button.flatMap((top) => (top.sub_button.length ? top.sub_button : top))
  const dead = entries.find(({ type = '', url }) => type in kinds && !url)
  return dead && `请填写菜单“${dead.name}”的页面地址`
}

export function readMenu(info: string | undefined): Menu {
  try {
    const stored = JSON.parse(info || '{}') as { button?: StoredButton[] | null }
    const button = (stored.button ?? []).map((top) => ({
      ...top,
      sub_button: (top.sub_button?.list ?? []).map((sub) => ({ ...sub, sub_button: [] })),
    }))
    return { ...stored, button: button.length ? button : [newButton('菜单名称')] }
  } catch {
    // Shown as a new menu, the published one would be replaced by the next save.
    throw refuseAnswer('菜单的格式不正确')
  }
}
