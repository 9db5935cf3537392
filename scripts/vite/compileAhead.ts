import type { Plugin } from 'vite'

/** Larger ones, such as charts, hold much that a visit doesn't use. */
const mostCompiled = 100_000

/**
 * The frame is downloaded after the sign-in, a screen when its menu entry is pointed at. With this comment the browser
 * compiles all of them then, and not function by function after the click.
 */
export const compileAhead: Plugin = {
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const piece of Object.values(bundle))
        if (piece.type === 'chunk' && (['frame', 'parts'].includes(piece.name) || piece.code.length < mostCompiled))
          piece.code = `//# allFunctionsCalledOnLoad\n${piece.code}`
    },
  },
}
