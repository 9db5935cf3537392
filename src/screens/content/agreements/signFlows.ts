import type { AgreementSigner } from '@/api/OpenApi'
import { SignFlowStatus } from '@/api/codes/merchant'
import type { CodeTable } from '@/core/codeTable'

/** The states of a flow, and of each of its signers. */
export const signFlowStatuses: CodeTable = {
  [SignFlowStatus.draft]: { title: '草稿', type: 'info' },
  [SignFlowStatus.signing]: { title: '签署中', type: 'primary' },
  [SignFlowStatus.done]: { title: '完成', type: 'success' },
  [SignFlowStatus.revoked]: { title: '撤销', type: 'info' },
  [SignFlowStatus.expired]: { title: '过期', type: 'danger' },
  [SignFlowStatus.refused]: { title: '拒签', type: 'warning' },
}

/** The filter has its own words, and offers no drafts. */
export const signFlowFilters: CodeTable = {
  [SignFlowStatus.signing]: { title: '签署中' },
  [SignFlowStatus.done]: { title: '已完成' },
  [SignFlowStatus.revoked]: { title: '撤销' },
  [SignFlowStatus.expired]: { title: '过期（签署截止日期到期后触发）' },
  [SignFlowStatus.refused]: { title: '拒签' },
}

export const timeKinds: CodeTable = { 0: { title: '签约发起时间' }, 1: { title: '签约完成时间' } }
/** Both kinds send `keyword`; the index goes as `keywordType`. */
export const keywordKinds = [
  { name: '机构名称', keyword: 'keyword' },
  { name: '个人手机号', keyword: 'keyword' },
]

export const signerName = ({ orgSigner, psnSigner }: AgreementSigner) =>
  orgSigner ? orgSigner.orgName : `个人 ${psnSigner?.psnAccount?.accountMobile ?? ''}`

export const signerIds = ({ orgSigner, psnSigner }: AgreementSigner) =>
  orgSigner ? { psnId: orgSigner.transactor?.psnId, orgId: orgSigner.orgId } : { psnId: psnSigner?.psnId }
