import { buildApplication } from './application.mjs'
import { install, run, stop } from './prepare.mjs'

const thisMachine = ['localhost', '127.0.0.1', '[::1]']

const { CONSOLE_API_HOST: apiHost, CONSOLE_UPDATE_FEED: feed } = process.env

if (!apiHost)
  stop(
    "No API host is set, so the installed console would have nobody to talk to.\nGive the platform's address: CONSOLE_API_HOST=https://api.example.com npm run package",
  )
if (!isWebAddress(apiHost)) stop(`CONSOLE_API_HOST is no web address: ${apiHost}`)
// Tokens, money and orders travel there; only this machine has nobody on the way.
if (!isSafe(apiHost)) stop(`CONSOLE_API_HOST must begin with https: ${apiHost}`)
// The console runs these scripts, and they could use whatever the application offers it.
for (const name of ['CONSOLE_MAP_SCRIPT', 'CONSOLE_MAP_UI_SCRIPT', 'CONSOLE_EDITOR_SCRIPT']) {
  const address = process.env[name]
  if (address && isWebAddress(address) && !isSafe(address)) stop(`${name} must begin with https: ${address}`)
}
// The feed's list says which digest an update must have, so nobody on the way may change it.
if (feed && !isEncrypted(feed)) stop(`CONSOLE_UPDATE_FEED must begin with https: ${feed}`)
if (!feed) console.log('No CONSOLE_UPDATE_FEED is set: the installed console will not look for updates.')

install()
await buildApplication('release/desktop', { apiHost })
const options = process.argv.slice(2)
if (
  !run('npx', [
    '--no-install',
    'electron-builder',
    '--config',
    'electron-builder.config.js',
    '--publish',
    'never',
    ...options,
  ])
)
  stop('The installers could not be made.')

function isWebAddress(text) {
  return URL.canParse(text) && /^https?:$/.test(new URL(text).protocol)
}

function isSafe(address) {
  return isEncrypted(address) || thisMachine.includes(new URL(address).hostname)
}

function isEncrypted(text) {
  return URL.canParse(text) && new URL(text).protocol === 'https:'
}
