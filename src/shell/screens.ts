import type { Component } from 'vue'

type Loader = () => Promise<{ default: Component }>
export type Screens = ReadonlyMap<string, Loader>

/** Caches a successful load; a failed one can be tried again. */
function once(load: Loader): Loader {
  let loading: ReturnType<Loader> | undefined
  return () =>
    (loading ??= load().catch((error: unknown) => {
      loading = undefined
      throw error
    }))
}

/** Screens and frames by the name of their file. */
export const byName = (files: Record<string, Loader>): Screens =>
  new Map(
    Object.entries(files).map(([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -'.vue'.length), once(load)]),
  )

/** The screens and frames of the constant routes, without the components inside the frames. */
export const constantScreens = byName(
  import.meta.glob<{ default: Component }>([
    '/src/shell/*/**/*.vue',
    '!/src/shell/frames/*/**',
    '/src/screens/**/{MessageCenter,OperationLog,OperationReqLog}.vue',
  ]),
)
