// @vitest-environment happy-dom
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createApp, h } from 'vue'
import { expect, test, vi } from 'vitest'
import SvgIcon from './SvgIcon.vue'
import { icons } from './icons'

/**
 * Mounts the icon alone in an element outside the document and returns its root.
 */
function draw(props: { iconClass: string; className?: string; onClick?: () => void }) {
  const host = document.createElement('div')
  createApp({ render: () => h(SvgIcon, props) }).mount(host)
  return host.firstElementChild as HTMLElement
}

test('draws a symbol of the sprite by its name', async () => {
  const click = vi.fn()
  const icon = draw({ iconClass: 'b-folder', className: 'large', onClick: click })
  expect(icon.querySelector('use')?.getAttribute('href')).toBe('#icon-b-folder')
  expect([...icon.classList]).toEqual(['svg-icon', 'large'])
  icon.dispatchEvent(new Event('click'))
  expect(click).toHaveBeenCalledOnce()
  // The symbol itself is looked for in the document, not in the icon, and may get there later than
  // the icon is drawn, hence the wait.
  await vi.waitFor(() => expect(document.querySelector('symbol#icon-b-folder path')).toBeTruthy())
})

test('shows a picture from outside as a mask', () => {
  const icon = draw({ iconClass: 'https://example.com/a(1).svg' })
  expect(icon.tagName).toBe('DIV')
  // The brackets in the address would end an unquoted url() early, so the quotes matter.
  expect(icon.getAttribute('style')).toContain('url("https://example.com/a(1).svg")')
})

test('every icon that a screen or a menu names exists', () => {
  const root = join(import.meta.dirname, '../..')
  // Paths are relative to src, two folders up. Tests are passed over, as they may name icons that
  // don't exist.
  const sources = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.(vue|ts)$/.test(file) && !file.endsWith('.test.ts'),
  )
  const missing = sources.flatMap((file) => {
    const source = readFileSync(join(root, file), 'utf8')
    // The lookbehind skips bound attributes such as :icon-class, whose value is an expression and
    // not a name. Names put together at run time are therefore not checked.
    const named = [
      ...source.matchAll(
        /<(?:svg-icon|SvgIcon)\s[^>]*?(?<!:)icon-class="([^"]+)"|<(?:caption-bar|CaptionBar)\s[^>]*?(?<!:)icon="([^"]+)"/g,
      ),
    ]
    // Menus under shell name their icons in plain objects instead of templates.
    if (file.startsWith('shell')) named.push(...source.matchAll(/\bicon: '([^']+)'/g))
    // An icon-class or menu name is in the first group, a caption bar's in the second.
    return named
      .map((match) => match[1] ?? match[2]!)
      .filter((name) => !(name in icons))
      .map((name) => `${file}: ${name}`)
  })
  expect(missing).toEqual([])
})
