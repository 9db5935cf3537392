/** Colours of the menus, the same for the whole console. The frame hands them on as CSS variables ("--menuText"), so that screens can read them. */
export const sidebarVariables = {
  menuText: '#fff',
  menuBg: '#191a23',
  darkMenuBg: '#252627',
  subMenuBg: '#fff',
  subMenuText: '#373d4c',
  subMenuActiveText: '#40a0ff',
  subMenuActiveContent: '#000',
}
