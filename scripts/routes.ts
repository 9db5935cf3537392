/*
 * Checks that the screens named by the routes exist as .vue files below src/shell or src/screens,
 * and prints those that are missing.
 */
import { readdirSync } from 'node:fs'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import { missingScreens } from '@/core/routeTree'
import { asyncRoutes, constantRoutes } from '../src/shell/routes/index'

const source = fileURLToPath(new URL('../src', import.meta.url))
/**
 * Holds bare file names, so a screen is found in whatever folder it lies.
 */
const screens = new Set(
  ['shell', 'screens']
    .flatMap((room) => readdirSync(`${source}/${room}`, { recursive: true, encoding: 'utf8' }))
    .filter((file) => file.endsWith('.vue'))
    .map((file) => basename(file, '.vue')),
)

const missing = missingScreens([...constantRoutes, ...asyncRoutes], screens)
console.log(missing.join('\n') || 'Every route has its screen.')
// Makes the command fail while letting pending output finish.
if (missing.length) process.exitCode = 1
