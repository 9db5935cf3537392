// @vitest-environment node
import { spawnSync } from 'node:child_process'
import { expect, it } from 'vitest'

/** A feed that is always refused: an accepted API host gets that far, and nothing is built. */
const feed = 'http://updates.example.com'

it.each([
  ['http://api.example.com', 'CONSOLE_API_HOST must begin with https:'],
  ['HTTP://api.example.com', 'CONSOLE_API_HOST must begin with https:'],
  ['http://localhost.example.com', 'CONSOLE_API_HOST must begin with https:'],
  ['http://127.0.0.1.example.com', 'CONSOLE_API_HOST must begin with https:'],
  ['http://localhost@example.com', 'CONSOLE_API_HOST must begin with https:'],
  ['http://192.168.1.5', 'CONSOLE_API_HOST must begin with https:'],
  ['ftp://localhost', 'CONSOLE_API_HOST is no web address'],
  ['https://api.example.com', 'CONSOLE_UPDATE_FEED must begin with https:'],
  ['http://localhost:9000', 'CONSOLE_UPDATE_FEED must begin with https:'],
  ['http://127.0.0.1:9000', 'CONSOLE_UPDATE_FEED must begin with https:'],
  ['http://[::1]:9000', 'CONSOLE_UPDATE_FEED must begin with https:'],
])('an installer for %s: %s', (apiHost, message) => {
  const env = { ...process.env, CONSOLE_API_HOST: apiHost, CONSOLE_UPDATE_FEED: feed }
  const { status, stderr } = spawnSync(process.execPath, ['scripts/package.mjs'], { env, encoding: 'utf8' })
  expect([status, stderr]).toEqual([1, expect.stringContaining(message)])
})
