import { vi } from 'vitest'
import { longestWait } from './timeLimits.ts'

const { waitFor } = vi

/** Vitest has no setting for it: it gives up after a second. */
vi.waitFor = (condition, options) => waitFor(condition, options ?? longestWait)
