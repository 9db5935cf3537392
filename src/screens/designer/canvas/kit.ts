import { camelize, capitalize, type Component } from 'vue'

const components = new Map<string, Component>()

/** A designer registers its widgets and panels by name: `registerKit({ WText, WTextStyle, PosterStyle })`. */
export function registerKit(named: Record<string, Component>) {
  for (const [name, component] of Object.entries(named)) components.set(name, component)
}

/** "w-text" finds `WText`, "w-text-style" its panel. */
export const kitComponent = (tag: string) => components.get(capitalize(camelize(tag)))
