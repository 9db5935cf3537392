/** Menu colours. The frame exposes them as CSS variables ("--menuText"), which screens can read. */
export const sidebarVariables = {
  menuText: '#fff',
  menuBg: '#191a23',
  darkMenuBg: '#252627',
  subMenuBg: '#fff',
  subMenuText: '#373d4c',
  subMenuActiveText: 'var(--el-color-primary)',
  subMenuActiveContent: '#000',
}
