/*
 * Reads the source of each `.ts` and `.vue` file below its own directory, tests excepted, and
 * turns the imports into a graph of folders. Imports that cross from one area to another are left
 * out. A depth-first walk from each importing folder then throws, with the whole path, once it
 * meets a folder that it is still inside.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { expect, test } from 'vitest'

const screens = import.meta.dirname
const importedPaths = /(?:from|import) *\(?'(@\/screens\/|\.\.?\/)([^']+)'/g

/** "orders/detail" for a file in it or below; "orders" for a file beside its folders. */
const folderOf = (file: string) =>
  file
    .slice(screens.length + 1)
    .split('/')
    .slice(0, -1)
    .slice(0, 2)
    .join('/')
const areaOf = (folder: string) => folder.split('/')[0]

/** For each folder of an area, those of the same area that it imports from. */
function readFolderImports() {
  const imports = new Map<string, Set<string>>()
  for (const name of readdirSync(screens, { recursive: true, encoding: 'utf8' })) {
    if (!/\.(ts|vue)$/.test(name) || name.endsWith('.test.ts')) continue
    const file = resolve(screens, name)
    const from = folderOf(file)
    for (const [, start, rest] of readFileSync(file, 'utf8').matchAll(importedPaths)) {
      const to = folderOf(start.startsWith('@') ? resolve(screens, rest) : resolve(dirname(file), start + rest))
      // `../list/rows` in a file of `orders/detail` leads to `orders/list`, so the edge is kept.
      if (to !== from && areaOf(to) === areaOf(from)) imports.set(from, (imports.get(from) ?? new Set()).add(to))
    }
  }
  return imports
}

test("an area's folders build on one another without a circle", () => {
  const imports = readFolderImports()
  const clear = new Set<string>()
  function follow(folder: string, way: string[]) {
    if (way.includes(folder)) throw new Error(`Circle: ${[...way, folder].join(' → ')}`)
    if (clear.has(folder)) return
    for (const next of imports.get(folder) ?? []) follow(next, [...way, folder])
    clear.add(folder)
  }
  for (const folder of imports.keys()) follow(folder, [])
  // An empty graph has no circle either: this fails when the pattern or the paths stop matching.
  expect(clear).toContain('orders/detail')
})
