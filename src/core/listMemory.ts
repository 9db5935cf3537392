import type { ListPaging } from './list'

/** `link` identifies the address filters that the page number belongs to. */
type SavedPaging = ListPaging & { link?: string }

/** Saves a list's page with its tab. Wired up in main.ts, which needs nothing else of the lists for the login page. */
export const listMemory = {
  recall: (): Partial<SavedPaging> | undefined => undefined,
  remember: (_paging: SavedPaging): void => {},
}
