/**
 * For an `EditDrawer`. A row that has been listed for a while would undo what another window has changed since. `toForm`
 * adapts the row where the drawer edits it in another form.
 */
export const latestRow =
  <Row, Form = Row>(
    { latest }: { latest: (row: object) => Promise<Row> },
    toForm = (row: Row) => row as unknown as Form,
  ) =>
  async (row: object) => ({ item: toForm(await latest(row)) })
