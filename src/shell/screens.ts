import type { Component } from 'vue'

type Loader = () => Promise<{ default: Component }>

// The parts of the frames are no screens: named here, each would become a download of its own.
const files = import.meta.glob<{ default: Component }>(['/src/shell/**/*.vue', '!/src/shell/frames/*/**', '/src/screens/**/*.vue'])

/** Every screen and frame by the name of its file. */
export const screens: ReadonlyMap<string, Loader> = new Map(Object.entries(files).map(([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -'.vue'.length), load]))
