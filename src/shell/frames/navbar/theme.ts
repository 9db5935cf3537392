import { store } from '@/store'

type Theme = 'light' | 'dark'
const next = { auto: 'light', light: 'dark', dark: 'auto' } as const

const systemTheme = (): Theme => (matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light')

/** "def" cycles the user's saved choice; a theme name applies that theme and leaves the choice. */
export function themeChange(value: 'def' | Theme) {
  let theme = value
  if (theme === 'def') {
    const choice = next[store.state.settings.themeDef] ?? 'light'
    void store.dispatch('settings/changeSetting', { key: 'themeDef', value: choice })
    theme = choice === 'auto' ? systemTheme() : choice
  }
  void store.dispatch('settings/changeSetting', { key: 'theme', value: theme })
}
