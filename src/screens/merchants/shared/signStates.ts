/** How far a Suixing merchant number is with its profit-sharing agreement. */
export const signStates: Record<
  number,
  { title: string; type: 'info' | 'success' | 'warning' | 'error'; isSigned?: true }
> = {
  0: { title: '已发送链接，未签约', type: 'info' },
  1: { title: '签约失败', type: 'error' },
  2: { title: '签约成功', type: 'success', isSigned: true },
  3: { title: '未签约', type: 'info' },
  4: { title: '审批中', type: 'warning', isSigned: true },
}
