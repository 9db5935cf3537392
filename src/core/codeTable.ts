export type TagType = 'primary' | 'success' | 'warning' | 'danger' | 'info'
export interface CodeEntry {
  title: string
  type?: TagType
  color?: string
}
export type CodeTable<Entry extends CodeEntry = CodeEntry> = Readonly<Record<number | string, Entry>>

/** The label of a code, or "-" for an unknown one. */
export const codeTitle = (table: CodeTable, code: number | string | null | undefined): string =>
  codeEntry(table, code)?.title ?? '-'

export const codeEntry = <Entry extends CodeEntry>(
  table: CodeTable<Entry>,
  code: number | string | null | undefined,
): Entry | undefined => (code !== null && code !== undefined && Object.hasOwn(table, code) ? table[code] : undefined)

/** A table's entries for a select, in the order given or by code. */
export const codeOptions = (
  table: CodeTable,
  codes: (number | string)[] = Object.keys(table).map((code) => (Number.isNaN(Number(code)) ? code : Number(code))),
) => codes.map((id) => ({ id, title: codeTitle(table, id) }))

/** An entry with an icon, named as in the icon set. */
export interface IconEntry extends CodeEntry {
  icon?: string
}
