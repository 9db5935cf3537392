import { SuixingContractStatus } from '@/api/codes/merchant'

/** How far a Suixing merchant number is with its profit-sharing agreement. */
export const signStates: Record<
  number,
  { title: string; type: 'info' | 'success' | 'warning' | 'error'; isSigned?: true }
> = {
  [SuixingContractStatus.linkSent]: { title: '已发送链接，未签约', type: 'info' },
  [SuixingContractStatus.failed]: { title: '签约失败', type: 'error' },
  [SuixingContractStatus.signed]: { title: '签约成功', type: 'success', isSigned: true },
  [SuixingContractStatus.none]: { title: '未签约', type: 'info' },
  [SuixingContractStatus.inReview]: { title: '审批中', type: 'warning', isSigned: true },
}
