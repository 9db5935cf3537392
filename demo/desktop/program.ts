import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname } from 'node:path'
import { compileFunction } from 'node:vm'

/** Runs a built program with some modules and globals replaced, and returns its exports. Each run is a program of its own. */
export function runProgram(file: string, modules: Record<string, unknown> = {}, globals: Record<string, unknown> = {}) {
  const native = createRequire(file)
  const require = (name: string) => modules[name] ?? native(name)
  const run = compileFunction(
    readFileSync(file, 'utf8'),
    ['exports', 'require', '__filename', '__dirname', ...Object.keys(globals)],
    { filename: file },
  ) as (...given: unknown[]) => void
  const exports = {}
  run(exports, require, file, dirname(file), ...Object.values(globals))
  return exports
}
