import { store } from '@/store'

type Theme = 'light' | 'dark'
const next = { auto: 'light', light: 'dark', dark: 'auto' } as const

const systemTheme = (): Theme => (matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light')

/** "def" goes on to the user's next choice; a theme itself only shows, and the choice stays. */
export function themeChange(value: 'def' | Theme) {
  let theme = value
  if (theme === 'def') {
    const choice = next[store.state.settings.themeDef] ?? 'light'
    void store.dispatch('settings/changeSetting', { key: 'themeDef', value: choice })
    theme = choice === 'auto' ? systemTheme() : choice
  }
  void store.dispatch('settings/changeSetting', { key: 'theme', value: theme })
}
