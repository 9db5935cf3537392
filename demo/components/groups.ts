import type { Component } from 'vue'

const files = import.meta.glob<{ default: Component }>('./samples/*.vue')

/** Every file in samples/ is a group of pieces, named as the file is. */
export const groups = Object.entries(files).map(([path, component]) => ({
  name: path.slice('./samples/'.length, -'.vue'.length),
  component,
}))
