import { SignType, SuixingContractStatus } from '@/api/codes/merchant'
import { many, now, number, Refusal, text, type Call, type Domain } from '../../kit'
import { keep, kept, link } from './onboarding'

const day = 86400

/** A shop's numbers end in its id: 3991… is for its in-store orders, 3992… for Alipay. */
const numberOf = (kind: 1 | 2, shop: number) => `399${kind}${String(shop).padStart(11, '0')}`
/** The platform's own number, which receives the shares. */
export const receiverNumber = '399000000000999'

function holderOf(call: Call) {
  const mno = text(call.input.mno)
  if (!/^399\d{12}$/.test(mno)) throw new Refusal('商户号格式错误')
  if (mno === receiverNumber)
    return { mno, id: 0, title: 'Lumaro外卖', subject: '青禾云配科技有限公司', person: '沈知远', thumb: '' }
  const shop = call.records.merchants.find(Number(mno.slice(4)))
  if (!shop) throw new Refusal('商户号不存在')
  const person = call.records.clerks.rows.find((clerk) => clerk.roles[shop.id] === 'superClerk')?.real_name ?? '林晓峰'
  return { mno, id: shop.id, title: shop.title, subject: `青禾市${shop.title}餐饮店`, person, thumb: shop.thumb }
}

/** Shop 1 stands at the start of the road, shop 2 has signed, shop 3 is through. */
const seededStates: Record<string, Record<number, object>> = {
  Auth: { 2: { wx: 1 }, 3: { wx: 1 } },
  Sign: {
    2: { status: SuixingContractStatus.signed, sign_time: '2025-03-18 10:24:00' },
    3: { status: SuixingContractStatus.signed, sign_time: '2025-01-06 15:02:00' },
  },
  Split: { 3: { status: '00', split_ratio: 60, request_no: 'FZ20250107001', explain: '审核通过' } },
}
function stateOf(call: Call, kind: string) {
  const { mno, id } = holderOf(call)
  return { ...seededStates[kind]![id], ...kept(call, `suixing${kind}:${mno}`) }
}
const setState = (call: Call, kind: string, fields: Call['input']) =>
  keep(call, `suixing${kind}:${holderOf(call).mno}`, fields)

function auth(call: Call) {
  const { mno, id, title, subject, person, thumb } = holderOf(call)
  const applied = stateOf(call, 'Auth')
  const settles = id === 1 ? '周雨桐' : person
  const channel = (kind: string) => ({
    code: 200,
    data: {
      authCode: applied[kind] ? '06' : '01',
      authStatus: applied[kind] ? '已认证' : '未认证',
      legalPersonName: person,
      legalPersonLicNo: '530900199005120016',
      settlementAccName: settles,
      settlementAccLicNo: id === 1 ? '530900199511080028' : '530900199005120016',
    },
  })
  const picture = (key: string) => (thumb ? `${call.platform.origin}/storage/${key}` : '')
  return {
    auth: { wx: channel('wx'), ali: mno.startsWith('3992') ? channel('ali') : { code: 500 } },
    info: { spInfo: [{ mno }], regName: subject, identityName: person, actNm: settles, mblNo: '13800000003' },
    m: { merName: title, doorHeaderPic: picture(thumb), indoorScenesPic: picture('demo/dish-01.webp') },
  }
}

function settlements(call: Call) {
  const { title } = holderOf(call)
  const [start, end] = [number(call.input.start), Math.min(number(call.input.end), now())]
  const days = Math.max(0, Math.min(31, Math.floor((end - start) / day) + 1))
  const items = Array.from({ length: days }, (_, index) => {
    const moment = start + index * day
    const date = new Date(moment * 1000).toLocaleDateString('sv').replaceAll('-', '')
    const dayNumber = Math.floor(moment / day)
    const isReturned = dayNumber % 13 === 0
    return {
      time: `${date}093000`,
      status: isReturned ? '07' : '08',
      serial_no: `JS${date}01`,
      amount: `${860 + ((dayNumber * 379) % 900)}.10`,
      rec_fee: `${3 + (dayNumber % 4)}.20`,
      bank_name: '工商银行',
      account: title,
      bank_no: '6222****0003',
      purpose: '商户结算',
      reason: isReturned ? '收款账户状态异常' : '',
    }
  })
  return { items, total: items.length }
}

/** The payment provider Suixing: its records of shops, their split contracts and their settlements. */
export const suixing: Domain = {
  seed({ merchantConfigs }) {
    for (const shop of [1, 2, 3]) merchantConfigs.get(shop).store_mch_id = numberOf(1, shop)
    merchantConfigs.get(1).ali_mch_id = numberOf(2, 1)
  },

  forEverybody: {
    'GET merchant/fetchSuixingAuth': auth,
    'POST merchant/applySuixingRealName': (call) => setState(call, 'Auth', { [text(call.input.reqType)]: now() }),
    'POST merchant/applySuixingSign': (call) => {
      const signType = number(call.input.sign_type)
      if (signType === SignType.letter && !many(call.input.ledger_letter).length) throw new Refusal('请上传分账函')
      setState(
        call,
        'Sign',
        signType === SignType.letter
          ? { status: SuixingContractStatus.inReview, sign_time: new Date().toLocaleString('sv') }
          : { status: SuixingContractStatus.linkSent },
      )
      return { url: signType === SignType.link ? link(call, 'suixing-sign') : '' }
    },
    'GET merchant/fetchSuixingSignStatus': (call) => ({
      status: SuixingContractStatus.none,
      sign_time: '',
      ...stateOf(call, 'Sign'),
    }),
    'POST merchant/applySuixingSplit': (call) => {
      if (number(call.input.split_ratio) > 90) throw new Refusal('分账比例不能超过90%')
      setState(call, 'Split', { ...call.input, status: '00', request_no: `FZ${now()}`, explain: '审核通过' })
    },
    'GET merchant/querySuixingSplitApply': (call) => ({
      mno: holderOf(call).mno,
      status: '',
      split_ratio: 0,
      request_no: '',
      explain: '未申请',
      ...stateOf(call, 'Split'),
    }),
    'GET merchant/fetchSuixingSettleList': settlements,
  },
}
