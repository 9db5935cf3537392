// The paid promotion's tiles and medals, and a mini-program code. The line symbols are Lucide's (ISC licence).
import { circle, close, dice, draw, line, path, rect, symbolTile, times } from './kit.mjs'

const tiles = {
  'activity/promotion-1': ['gem', '#5b9df0', '#2b63c4'], 'activity/promotion-2': ['coins', '#ffc24a', '#e38b12'], 'activity/promotion-3': ['trophy', '#ff8a3d', '#e04f14'], 'activity/promotion-4': ['megaphone', '#9a83ee', '#6146c9'],
  'takeout/promotion-click': ['mouse-pointer-click', '#4fc0d6', '#1d86a3'], 'takeout/promotion-order': ['receipt-text', '#37b79b', '#167a6c'],
}
// The keys carry the folder as well as the file name, so 'takeout/promotion-click' ends up as
// takeout/promotion-click.png, and each value is spread into symbolTile as symbol, first colour
// and second colour.
for (const [file, look] of Object.entries(tiles)) await draw(`${file}.png`, symbolTile(...look), [120, 120], { scale: 2, colours: 64 })

// The order sets the place: entries() counts from 0, so the first pair becomes rank-1.png with the
// digit 1. The dark colour serves both the rim and the digit.
for (const [index, [light, dark]] of [['#ffd45e', '#d9920f'], ['#d5dbe4', '#8792a3'], ['#eab184', '#b06a34']].entries())
  await draw(`takeout/rank-${index + 1}.png`, path('M26 4h20l14 36H40z', '#e04f14') + path('M74 4H54L40 40h20z', '#ff8a3d') + circle(50, 62, 34, dark) + circle(50, 62, 27, light)
    + `<text x="50" y="75" font-family="sans-serif" font-size="36" font-weight="700" text-anchor="middle" fill="${dark}">${index + 1}</text>`, [100, 100], { scale: 2, colours: 32 })

const chance = dice(32)
/**
 * A ray is up to six dashes above the centre, from 44 to 88 units out, clear of the orange disc of
 * radius 32. Turned by 10 degrees a step, 36 rays close the circle. They all draw from the one
 * chance, so another order or count changes the pattern.
 */
const ray = (at) => times(6, (step) => chance.next() < 0.55 ? line(`M100 ${56 - step * 8}v-4`, '#1e1d21', 4, `transform="rotate(${at * 10} 100 100)"`) : '')
await draw('takeout/mini-program-code.png', rect(0, 0, 200, 200, '#fff') + times(36, ray) + circle(100, 100, 32, '#e5571c'), [200, 200], { scale: 2, colours: 16 })
await close()
