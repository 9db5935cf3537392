// The built-in logos and backgrounds of a promotion ad's card. The line symbols are Lucide's (ISC licence).
import { circle, close, draw, rect, symbolTile } from './kit.mjs'

const logos = { hot: ['flame', '#ff8a3d', '#e04f14'], 'm-goods': ['shopping-bag', '#ffc24a', '#e38b12'], 'm-marketing': ['ticket', '#f2708a', '#cf2f55'] }
for (const [file, look] of Object.entries(logos)) await draw(`takeout/${file}.png`, symbolTile(...look), [120, 120], { colours: 64 })

await draw('activity/cardBg.png', rect(0, 0, 700, 240, '#fff1e6') + circle(640, 10, 130, '#ffe0c7') + circle(500, -20, 70, '#ffd2ae'), [700, 240], { colours: 16 })
await draw('activity/cardThumbBg.png', rect(0, 0, 240, 240, '#fff1e6') + circle(20, 120, 150, '#ffe0c7') + circle(0, 120, 90, '#ffd2ae'), [240, 240], { colours: 16 })
await close()
