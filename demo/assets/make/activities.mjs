// A tile for each kind of marketing activity. The line symbols are Lucide's (ISC licence).
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { circle, close, draw, rect } from './kit.mjs'

const kinds = {
  1: ['user-round-plus', '#37b79b', '#167a6c'], 2: ['badge-japanese-yen', '#ff8a3d', '#e04f14'], 3: ['badge-percent', '#f2758c', '#c9304f'], 4: ['ticket', '#f2758c', '#c9304f'], 10: ['crown', '#ffc24a', '#e38b12'], 12: ['chevrons-up', '#ffc24a', '#e38b12'],
  13: ['bike', '#5b9df0', '#2b63c4'], 14: ['gift', '#9a83ee', '#6146c9'], 15: ['sparkles', '#ff8a3d', '#e04f14'], 16: ['ferris-wheel', '#9a83ee', '#6146c9'], 17: ['stamp', '#c58a62', '#8a5636'], 18: ['coins', '#4fc0d6', '#1d86a3'],
}
for (const [kind, [name, light, dark]] of Object.entries(kinds)) {
  const symbol = readFileSync(join(import.meta.dirname, '../../../node_modules/lucide-static/icons', `${name}.svg`), 'utf8').replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
  await draw(`activity/type-${kind}.png`, `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>
    ${rect(0, 0, 120, 120, 'url(#g)', 28)}${circle(96, 20, 46, '#fff', 'opacity=".13"')}<g transform="translate(29 29) scale(2.6)" fill="none" stroke="#fff" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round">${symbol}</g>`, [120, 120], { scale: 2, colours: 64 })
}
await close()
