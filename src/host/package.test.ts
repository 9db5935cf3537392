/*
 * Runs the packaging script as a process of its own and checks which setting it refuses first. A
 * complaint about the update feed means that the settings tested before it were accepted.
 */
import { spawnSync } from 'node:child_process'
import { expect, it } from 'vitest'

/** A feed that is always refused: an accepted API host gets that far, and nothing is built. */
const feed = 'http://updates.example.com'

/**
 * The script's path is relative, so the tests must run from the project's root.
 */
function pack(env: NodeJS.ProcessEnv) {
  const { status, stderr } = spawnSync(process.execPath, ['scripts/package.mjs'], { env, encoding: 'utf8' })
  return [status, stderr]
}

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
  // The test's values come last, so they win over settings of the same name in the surroundings.
  const env = { ...process.env, CONSOLE_API_HOST: apiHost, CONSOLE_UPDATE_FEED: feed }
  expect(pack(env)).toEqual([1, expect.stringContaining(message)])
})

// An editor script from this machine, or a path without a host, gets as far as the feed.
it.each([
  ['http://scripts.example/main.js', 'CONSOLE_EDITOR_SCRIPT must begin with https:'],
  ['http://localhost/main.js', 'CONSOLE_UPDATE_FEED must begin with https:'],
  ['/tinymce/tinymce.min.js', 'CONSOLE_UPDATE_FEED must begin with https:'],
])('an installer whose editor comes from %s: %s', (script, message) => {
  const env = {
    ...process.env,
    CONSOLE_API_HOST: 'https://api.example',
    CONSOLE_EDITOR_SCRIPT: script,
    CONSOLE_UPDATE_FEED: feed,
  }
  expect(pack(env)).toEqual([1, expect.stringContaining(message)])
})
