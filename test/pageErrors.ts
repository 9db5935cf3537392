import { test as base, expect, type BrowserContext } from '@playwright/test'

/** Vue only logs what a watcher outside every component throws. A failed download is no fault of the code. */
const loggedCrash = /^(TypeError(?!: Failed to fetch)|ReferenceError|RangeError)/

/** Collects what the code throws in any page of a context, also in those that open later. */
export function watchErrors(context: BrowserContext, errors: string[]) {
  context.on('weberror', (thrown) => errors.push(thrown.error().stack || thrown.error().message))
  context.on('console', (message) => {
    if (message.type() === 'error' && loggedCrash.test(message.text())) errors.push(message.text())
  })
}

/** The base of all browser tests: each fails on an error in one of its pages. */
export const test = base.extend<{
  /** What was thrown so far. A test that provokes an error takes it out. */
  pageErrors: string[]
}>({
  pageErrors: async ({}, use) => {
    const errors: string[] = []
    await use(errors)
    expect(errors, 'errors in the page').toEqual([])
  },
  context: async ({ context, pageErrors }, use) => {
    watchErrors(context, pageErrors)
    await use(context)
  },
})

export { expect }
