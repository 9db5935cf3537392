/**
 * Builds the desktop host alone, or the whole application, whose full path it resolves with.
 */
export function buildHost(
  application: string,
  settings: { apiHost: string; title?: string; development?: boolean },
): Promise<void>
export function buildApplication(folder: string, settings: { apiHost: string; development?: boolean }): Promise<string>
