/** The local-storage entry that the console's windows and the desktop host share. */
export const persistedKey = 'Zozadize-Console-Persisted'
