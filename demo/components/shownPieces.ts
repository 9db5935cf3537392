import type { InjectionKey } from 'vue'

/** The pieces of the open group, for the page's menu. */
export const shownPieces: InjectionKey<Set<string>> = Symbol('pieces')
