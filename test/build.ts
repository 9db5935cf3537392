import { build } from '../scripts/prepare.mjs'

/** The browser tests see the console as it is built. */
export default () => build()
