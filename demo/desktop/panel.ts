/*
 * Draws menus, message boxes and addresses opened outside as HTML in a page, and brings clicks
 * back to callbacks. A change to the menus, boxes or addresses calls draw, which rebuilds the
 * whole body from that state. Each button carries a number into choices; the page's click script
 * hands it to the exposed choose function, which runs the callback.
 */
import type { Page } from '@playwright/test'

export interface MenuItem {
  label?: string
  visible?: boolean
  click?: () => void
  submenu?: MenuItem[]
}
export interface Box {
  title?: string
  message: string
  detail?: string
  buttons?: string[]
  cancelId?: number
}

const style = `
  :root { color-scheme: light dark; font: 14px system-ui, sans-serif }
  body { margin: 0 } nav { display: flex; gap: 24px; padding: 12px 16px; border-bottom: 1px solid #8884 }
  nav div { display: flex; gap: 8px; align-items: center } button { font: inherit; padding: 4px 12px }
  dialog { position: static; display: block; margin: 16px; padding: 16px; border: 1px solid #8888; border-radius: 8px }
  pre { white-space: pre-wrap; overflow-wrap: anywhere }
  footer { padding: 0 16px; color: gray; overflow-wrap: anywhere }`

/** A page that shows what the system itself would draw: the application's menus and its boxes, and what it opened outside. */
export async function openPanel(page: Page) {
  const choices = new Map<string, () => void>()
  let menus: MenuItem[] = []
  // Keyed by the question object itself, so two boxes with equal text stay apart; they are drawn
  // in the order asked.
  const boxes = new Map<Box, (button: number) => void>()
  const opened: string[] = []

  const button = (label: string, choose: () => void) => {
    const id = String(choices.size)
    choices.set(id, choose)
    return `<button data-choice="${id}">${escape(label)}</button>`
  }
  const menu = ({ label = '', submenu = [] }: MenuItem) =>
    `<div role="menu" aria-label="${escape(label)}">${escape(label)} ${submenu
      .filter(({ visible }) => visible !== false)
      .map((item) => button(item.label ?? '', () => item.click?.()))
      .join('')}</div>`
  // A label answers with its index, so the second button gives 1; the × gives cancelId, or 0
  // without one.
  const box = ([{ title = '', message, detail = '', buttons = ['确定'], cancelId = 0 }, answer]: [
    Box,
    (choice: number) => void,
  ]) =>
    `<dialog aria-label="${escape(title)}"><b>${escape(title)}</b><p>${escape(message)}</p><pre>${escape(detail)}</pre>${buttons.map((label, index) => button(label, () => answer(index))).join(' ')} ${button('×', () => answer(cancelId))}</dialog>`

  // Drawings wait for each other, so an older one can't overwrite a newer. Each reads the state
  // when its turn comes, and the catch keeps the chain going after a failure.
  let drawn = Promise.resolve()
  const draw = () => {
    drawn = drawn
      .then(async () => {
        // Buttons take the map's size as their number, so clearing it first makes numbers and new
        // content start together at 0.
        choices.clear()
        const content = `<nav>${menus.map(menu).join('')}</nav>${[...boxes].map(box).join('')}<footer>${opened.map((address) => `<p>由系统打开：${escape(address)}</p>`).join('')}</footer>`
        await page.evaluate((html) => {
          document.body.innerHTML = html
        }, content)
      })
      .catch(() => {
        /* The panel was closed. */
      })
  }

  await page.exposeFunction('choose', (id: string) => choices.get(id)?.())
  await page.setContent(
    `<title>菜单与提示框</title><style>${style}</style><script>onclick = ({ target }) => target.dataset.choice && choose(target.dataset.choice)</script>`,
  )
  return {
    showMenus(items: MenuItem[]) {
      menus = items
      draw()
    },
    async ask(question: Box): Promise<number> {
      // Waits without limit: the box stays on the panel until one of its buttons is chosen.
      const choice = await new Promise<number>((resolve) => {
        boxes.set(question, resolve)
        draw()
      })
      boxes.delete(question)
      draw()
      return choice
    },
    noteOpened(address: string) {
      opened.push(address)
      draw()
    },
  }
}

/**
 * One pass over the text, so the & of a new entity isn't escaped again; < becomes &#60;. Double
 * quotes count because labels also stand in attributes.
 */
const escape = (text: string) => text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`)
