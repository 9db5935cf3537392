/*
 * Builds the application's menu, whose entries move the main window from route to route. The
 * window is looked up at each click, so the menu outlives a window that is closed and made again.
 * A change of role first asks the page whether somebody is signed in.
 */
import { app, dialog, Menu, type BrowserWindow, type MenuItemConstructorOptions } from 'electron'
import { persistedKey } from '../core/persistedKey'
import { navigateTo, openWindows } from './openWindows'
import { applicationName } from './settings'

const roles = [
  { label: '平台', route: '/login' },
  { label: '代理', route: '/agentLogin' },
  { label: '商户', route: '/merchant' },
]
const editing = ['undo', 'redo', 'cut', 'copy', 'paste', 'selectAll'] as const

export function createMenu() {
  const menus: MenuItemConstructorOptions[] = [
    { label: '窗口', submenu: [{ label: '工作台', click: () => navigateTo(openWindows.main, '/dashboard') }] },
    {
      label: '角色',
      submenu: roles.map(({ label, route }) => ({ label, click: () => void switchRole(openWindows.main, route) })),
    },
  ]
  if (process.platform === 'darwin') {
    // macOS takes the first menu as the application's own, so this one has to stand before 窗口.
    menus.unshift({
      label: applicationName,
      // macOS copies and pastes only through menu items; they work unseen.
      submenu: [{ label: '退出', click: () => app.quit() }, ...editing.map((role) => ({ role, visible: false }))],
    })
  }
  return Menu.buildFromTemplate(menus)
}

/** Shows another role's login page, unless somebody is signed in. */
async function switchRole(window: BrowserWindow | undefined, route: string) {
  if (!window) return
  // The sign-in lies in the page's localStorage, out of the host's direct reach, so the page is
  // made to read it.
  const saved: unknown = await window.webContents.executeJavaScript(
    `localStorage.getItem(${JSON.stringify(persistedKey)})`,
  )
  if (isSignedIn(saved))
    await dialog.showMessageBox(window, { type: 'warning', title: '提示', message: '请退出登录后再切换角色' })
  else navigateTo(window, route)
}

/**
 * With nothing saved, null becomes the text "null", parses to null and counts as signed out. Text
 * that is no JSON and an empty token count the same.
 */
function isSignedIn(saved: unknown): boolean {
  try {
    const state = JSON.parse(String(saved)) as { admin?: { token?: unknown } } | null
    return Boolean(state?.admin?.token)
  } catch {
    return false
  }
}
