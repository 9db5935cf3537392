import { build, buildSamples, useDemoServices } from '../scripts/prepare.mjs'

/** The browser tests see the console as it is built. */
export default () => {
  useDemoServices()
  build()
  buildSamples()
}
