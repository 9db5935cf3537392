/** The three clients. The key is also their `channel` at the packaging service. */
export const sides = {
  user: { title: '用户端', types: 1 },
  merchant: { title: '商户端', types: 2 },
  delivery: { title: '配送端', types: 3 },
}
export type Side = keyof typeof sides
