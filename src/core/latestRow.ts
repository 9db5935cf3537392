/**
 * For an `EditDrawer`: reads the row again, so that a save doesn't undo changes made after the list was read. `toForm`
 * adapts the row where the drawer edits it in another form.
 */
export const latestRow =
  <Row, Form = Row>(
    { latest }: { latest: (row: object) => Promise<Row> },
    toForm = (row: Row) => row as unknown as Form,
  ) =>
  async (row: object) => ({ item: toForm(await latest(row)) })
