/*
 * Stores the colour theme as two settings: the user's choice, which may be auto, and the light or
 * dark theme that results. After dark, "def" gives auto, resolved by the system's preference at
 * that moment.
 */
import { store } from '@/store'

type Theme = 'light' | 'dark'
const next = { auto: 'light', light: 'dark', dark: 'auto' } as const

const systemTheme = (): Theme => (matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light')

/** Applies and saves the user's choice; "def" takes the next one. */
export function themeChange(value: 'def' | Theme) {
  const choice = value === 'def' ? (next[store.state.settings.themeDef] ?? 'light') : value
  void store.dispatch('settings/changeSetting', { key: 'themeDef', value: choice })
  void store.dispatch('settings/changeSetting', { key: 'theme', value: choice === 'auto' ? systemTheme() : choice })
}
