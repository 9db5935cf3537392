/*
 * Paints each dish from food.mjs with dice seeded by its place in the list, and stores it under
 * that number.
 */
import { close, dice, draw } from './kit.mjs'
import { dishes } from './food.mjs'

for (const [at, [, paint]] of dishes.entries()) await draw(`demo/dish-${String(at + 1).padStart(2, '0')}.webp`, paint(dice(at + 1)), [400, 400], { quality: 0.72 })
await close()
