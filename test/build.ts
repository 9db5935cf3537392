import { build, buildSamples } from '../scripts/prepare.mjs'

/** The browser tests see the console as it is built. */
export default () => {
  build()
  buildSamples()
}
