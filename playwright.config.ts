import { defineConfig } from '@playwright/test'
import { withoutFeatures } from './scripts/chromium.ts'
import { testBrowser } from './scripts/prepare.mjs'
import { longestTest, longestWait } from './scripts/timeLimits.ts'

/**
 * What the demo town has sold by now depends on the time of day. Tests begin there between eleven and twelve, in whatever
 * time zone that is, so each run sees the same records. The workers inherit the first choice.
 */
function zoneWhereItIsEleven() {
  const hoursEast = ((11 - new Date().getUTCHours() + 36) % 24) - 12
  // "Etc/GMT-8" lies eight hours east.
  return `Etc/GMT${hoursEast > 0 ? '-' : '+'}${Math.abs(hoursEast)}`
}
process.env.TEST_TIME_ZONE ??= zoneWhereItIsEleven()
// The demo platform must count its days as the browser does.
const timezoneId = (process.env.TZ = process.env.TEST_TIME_ZONE)

/** The workers inherit what was found first. */
process.env.TEST_BROWSER ??= testBrowser()

/** Scripts that are compiled while they arrive are compiled again for each test, although the page's process knows them. */
const scriptStreaming = 'ScriptStreaming'

const desktopTests = /\/desktop(\/.*)?\.spec\.ts$/
const walks = /\/walk\.spec\.ts$/

export default defineConfig({
  testDir: 'test',
  globalSetup: './test/build.ts',
  fullyParallel: true,
  workers: 2,
  // A test that passes only at the second try is named as flaky: a fault to find, but no reason to stop everybody.
  retries: 1,
  timeout: longestTest,
  expect: { timeout: longestWait, toPass: { timeout: longestWait } },
  reporter: 'line',
  projects: [
    // The desktop application's tests take longest. Begun last, one of them would go on alone.
    { name: 'desktop', testMatch: desktopTests },
    // Walks often wait for a page to rest. Early, that time serves the unit tests and the other checks beside them.
    { name: 'walk', testMatch: walks },
    { name: 'web', testIgnore: [desktopTests, walks] },
  ],
  use: {
    // One page serves a worker's tests, emptied in between: a new one for each costs over half a second of CPU.
    reuseContext: true,
    locale: 'zh-CN',
    timezoneId,
    viewport: { width: 1440, height: 900 },
    colorScheme: 'light',
    // Screens then change at once instead of fading into each other.
    contextOptions: { reducedMotion: 'reduce' },
    actionTimeout: longestWait,
    launchOptions: {
      executablePath: process.env.TEST_BROWSER,
      args: [
        '--autoplay-policy=no-user-gesture-required',
        // A test's page lives for seconds: compiling its scripts to faster code costs more than it gains.
        '--js-flags=--no-opt --no-maglev',
        withoutFeatures(scriptStreaming),
      ],
    },
  },
})
