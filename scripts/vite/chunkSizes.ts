import type { Plugin } from 'vite'

/** In kB, after minification. */
const usualLimit = 500
/** Large on purpose: what is loaded only by whoever needs it, by its chunk's name. */
const limits: Record<string, number> = {
  // ExcelJS, with the first export.
  workbook: 1000,
}

/** Warns of each chunk that has grown too large. The builder's own warning knows one limit for all, and doesn't name them. */
export const chunkSizes: Plugin = {
  name: 'chunk-sizes',
  apply: 'build',
  config: () => ({ build: { chunkSizeWarningLimit: Infinity } }),
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const piece of Object.values(bundle)) {
        if (piece.type !== 'chunk') continue
        const [size, limit] = [piece.code.length / 1000, limits[piece.name] ?? usualLimit]
        if (size > limit)
          this.warn(
            `${piece.fileName} has ${size.toFixed(0)} kB. Load large libraries late, by import(); what is large on purpose gets a limit of its own in scripts/vite/chunkSizes.ts.`,
          )
      }
    },
  },
}
