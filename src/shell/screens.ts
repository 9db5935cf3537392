import type { Component } from 'vue'

type Loader = () => Promise<{ default: Component }>

// The parts of the frames are no screens: named here, each would become a download of its own.
const files = import.meta.glob<{ default: Component }>(['/src/shell/*/**/*.vue', '!/src/shell/frames/*/**', '/src/screens/**/*.vue'])

/** Loaded once: a screen shown again is there at once, without an empty page in between. */
function once(load: Loader): Loader {
  let loading: ReturnType<Loader> | undefined
  return () => (loading ??= load().catch((error: unknown) => {
    loading = undefined
    throw error
  }))
}

/** Every screen and frame by the name of its file. */
export const screens: ReadonlyMap<string, Loader> = new Map(Object.entries(files).map(([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -'.vue'.length), once(load)]))
