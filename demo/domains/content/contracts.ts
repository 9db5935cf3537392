import type { AgreementDocument, AgreementFlow, AgreementFlowRequest, AgreementSigner } from '@/api/OpenApi'
import { SignFlowStatus } from '@/api/codes/merchant'
import { now, number, page, Refusal, Table, text, type Call, type Fields } from '../../kit'
import type { Records } from '../../platform'
import type { Proxied } from '../system/proxy'

interface SignFlowRow {
  id: number
  /** Of the shop that drew it up or joins the platform by it; 0 for the platform's own. */
  merchant_id: number
  title: string
  status: number
  start: number
  /** 0 until it is complete. */
  finish: number
  signers: AgreementSigner[]
  docs: Partial<AgreementDocument>[]
}

declare module '../../platform' {
  interface Records {
    signFlows: Table<SignFlowRow>
  }
}

const day = 86400
const { draft, signing, done, revoked, expired, refused } = SignFlowStatus
const seededStates = [done, signing, refused, done, revoked, expired, draft]

export function seedSignFlows(records: Records) {
  const platformSigner = {
    orgName: '青禾外卖科技有限公司',
    transactor: { psnAccount: { accountMobile: '13800000000' } },
  }
  records.signFlows = new Table<SignFlowRow>(
    records.merchants.rows.slice(0, 16).map((shop, at) => {
      const status = seededStates[(15 - at) % seededStates.length]!
      const start = now() - (15 - at) * 0.6 * day - 3600
      return {
        merchant_id: shop.id,
        title: `${shop.title}入驻协议`,
        status,
        start,
        finish: status === done ? start + 1800 : 0,
        signers: [{ orgSigner: platformSigner }, { psnSigner: { psnAccount: { accountMobile: shop.mobile } } }],
        docs: [],
      }
    }),
  )
}

const show = ({ id, title, status, start, signers }: SignFlowRow): AgreementFlow => ({
  signFlowId: `flow-${id}`,
  signFlowTitle: title,
  signFlowStatus: status,
  signFlowStartTime: Math.floor(start) * 1000,
  signers: signers.map(({ orgSigner, psnSigner }, at) => {
    const psnId = `psn-${id}-${at}`
    return {
      signOrder: at + 1,
      // The seeded flows are waiting for their last signer.
      signStatus: status && at < signers.length - 1 ? done : status,
      orgSigner: orgSigner && { ...orgSigner, orgId: `org-${id}`, transactor: { ...orgSigner.transactor, psnId } },
      psnSigner: psnSigner && { ...psnSigner, psnId },
    }
  }),
})

/** `timeType` and `keywordType`, where a search isn't by the start and the company's name. */
const [byEnd, byMobile] = [1, 1]
function matches(flow: SignFlowRow, { keyword, keywordType, flowStatus, timeType, startAt, endAt }: Fields) {
  const time = (number(timeType) === byEnd ? flow.finish : flow.start) * 1000
  const names = flow.signers.map(({ orgSigner, psnSigner }) =>
    number(keywordType) === byMobile
      ? (psnSigner ?? orgSigner?.transactor)?.psnAccount?.accountMobile
      : orgSigner?.orgName,
  )
  return (
    (!text(keyword) || names.some((name) => name?.includes(text(keyword)))) &&
    (!number(flowStatus) || flow.status === number(flowStatus)) &&
    (!number(startAt) || (time >= number(startAt) && time <= number(endAt)))
  )
}

const mayRead = ({ source, merchantId }: Call, flow: SignFlowRow) =>
  source !== 'MERCHANT' || flow.merchant_id === merchantId
function flowOf(call: Call) {
  const flow = call.records.signFlows.get(text(call.input.signFlowId).replace('flow-', ''))
  if (!mayRead(call, flow)) throw new Refusal('没有权限')
  return flow
}
const servicePage = ({ platform }: Call, query: string) => `${platform.origin}/demo/signing?${query}`

/** The e-signature service. The setting "signing" with `stage` "profile" or "certification" shows an account that isn't ready. */
export const contractService: Proxied = {
  'GET /agreement/list': (call) => {
    const { platform, records, input } = call
    const stage = platform.settings.get('signing')?.stage
    if (stage === 'profile') throw new Refusal('请完善企业/联系人信息')
    if (stage === 'certification') return { authUrl: servicePage(call, 'certify=1') }
    const found = records.signFlows.rows.filter((flow) => mayRead(call, flow) && matches(flow, input)).reverse()
    const { items, total } = page(found, { page: input.page, limit: input.limit })
    return { signFlowInfos: items.map(show), total, consoleUrl: servicePage(call, 'console=1') }
  },
  'POST /agreement/flow': (call) => {
    const { title, signers = [], docs = [] } = call.input as Partial<AgreementFlowRequest>
    if (!title) throw new Refusal('合同主题不能为空')
    const { id } = call.records.signFlows.add({
      merchant_id: call.merchantId,
      title,
      status: signing,
      start: now(),
      finish: 0,
      signers,
      docs,
    })
    return { url: servicePage(call, `flow=${id}`) }
  },
  'GET /agreement/file': (call) => {
    const { id, title, docs } = flowOf(call)
    const sample = `${call.platform.origin}/storage/demo/agreement.pdf`
    return {
      files: [{ fileName: docs[0]?.fileName ?? `${title}.pdf`, downloadUrl: docs[0]?.downloadUrl ?? sample }],
      attachments:
        id % 2 ? null : [{ fileName: '门头照片.webp', downloadUrl: sample.replace('agreement.pdf', 'shop-01.webp') }],
    }
  },
  'GET /agreement/signUrl': (call) => {
    if (!call.input.psnId) throw new Refusal('签署人不存在')
    return { url: servicePage(call, `flow=${flowOf(call).id}`) }
  },
  'POST /agreement/finish': (call) => {
    const flow = flowOf(call)
    if (flow.status !== signing) throw new Refusal('该流程不在签署中')
    Object.assign(flow, { status: done, finish: now() })
  },
}
