import type { Plugin } from 'vite'

/** The realtime connection takes a path behind its host for something else: lists would come, but no new orders. */
export const checkedSettings: Plugin = {
  name: 'checked-settings',
  configResolved({ env }) {
    const host = env.CONSOLE_API_HOST as string | undefined
    if (host && !/^https?:\/\/[^/?#]+\/*$/i.test(host))
      throw new Error(`CONSOLE_API_HOST is an address without a path, such as https://api.example.com, and not ${host}`)
  },
}
