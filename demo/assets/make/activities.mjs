// A tile for each kind of marketing activity. The line symbols are Lucide's (ISC licence).
import { close, draw, symbolTile } from './kit.mjs'

const kinds = {
  1: ['user-round-plus', '#37b79b', '#167a6c'], 2: ['badge-japanese-yen', '#ff8a3d', '#e04f14'], 3: ['badge-percent', '#f2758c', '#c9304f'], 4: ['ticket', '#f2758c', '#c9304f'], 10: ['crown', '#ffc24a', '#e38b12'], 12: ['chevrons-up', '#ffc24a', '#e38b12'],
  13: ['bike', '#5b9df0', '#2b63c4'], 14: ['gift', '#9a83ee', '#6146c9'], 15: ['sparkles', '#ff8a3d', '#e04f14'], 16: ['ferris-wheel', '#9a83ee', '#6146c9'], 17: ['stamp', '#c58a62', '#8a5636'], 18: ['coins', '#4fc0d6', '#1d86a3'],
}
for (const [kind, look] of Object.entries(kinds)) await draw(`activity/type-${kind}.png`, symbolTile(...look), [120, 120], { scale: 2, colours: 64 })
await close()
