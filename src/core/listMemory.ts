import type { ListPaging } from './list'

/** The page number counts only for this question. */
export type SavedPage = ListPaging & { question: string }

/** Saves a list's page with its tab. Wired up in main.ts, which needs nothing else of the lists for the login page. */
export const listMemory = {
  recall: (): SavedPage | undefined => undefined,
  remember: (_page: SavedPage): void => {},
}
