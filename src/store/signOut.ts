const otherWindows = 'BroadcastChannel' in globalThis ? new BroadcastChannel('signed-out') : undefined

/** The sign-in with this token has ended in every window. */
export const announceSignOut = (token: string) => otherWindows?.postMessage(token)
export const onSignOutElsewhere = (listener: (token: string) => unknown) =>
  otherWindows?.addEventListener('message', ({ data }: MessageEvent<string>) => listener(data))
