import { now, number, Refusal, settings, text, type Call, type Domain, type Fields } from '../../kit'
import { accountOf, merchantOf } from './merchantRecords'

const wechat = settings('incoming', {}, 'merchant')
/** A record of the demo under a name of its own. */
const kept = ({ platform }: Call, key: string) => platform.settings.get(key) ?? {}
const keep = ({ platform }: Call, key: string, fields: Fields) => {
  platform.settings.set(key, { ...platform.settings.get(key), ...fields })
}

/** What stands in a licence or on an identity card, as the recognition reads it. */
function recognize(call: Call) {
  const merchant = call.merchantId ? merchantOf(call, call.merchantId) : undefined
  const name = merchant?.title ?? '青禾餐饮管理有限公司'
  const number_ = text(call.input.license_no) || merchant?.license_no || '91530900MA6K8N2Q5X'
  const address = merchant?.address ?? '青禾市人民路88号'
  const read: Record<string, Record<string, string>> = {
    business_license: {
      单位名称: name,
      社会信用代码: number_,
      法人: '林晓峰',
      地址: address,
      类型: '个体工商户',
      成立日期: '2021年03月18日',
      有效期: '长期',
      经营范围: '餐饮服务',
    },
    food_business_license: {
      经营者名称: name,
      社会信用代码: number_,
      许可证编号: 'JY25309000012345',
      法定代表人: '林晓峰',
      经营场所: address,
      有效期至: '2028年03月17日',
    },
    'idcard/front': {
      姓名: '林晓峰',
      性别: '男',
      民族: '汉',
      出生: '19900512',
      住址: '青禾市梧桐路12号',
      公民身份号码: '530900199005120016',
    },
    'idcard/back': { 签发机关: '青禾市公安局', 签发日期: '20180620', 失效日期: '20380620' },
  }
  const data = read[text(call.input.ocr_type)]
  if (!data) throw new Refusal('不支持的识别类型')
  return { data }
}

/** Where the operator goes on at another platform; the demo has one page for all of them. */
const link = ({ platform }: Call, kind: string) => `${platform.origin}/authorize?kind=${kind}`
const paymentNumber = (kind: string) => (call: Call) => {
  const id = number(call.input.info_id)
  return {
    url: number(call.input.url_type) ? link(call, `${kind}-mch`) : '',
    mch_id: id ? `${kind === 'douyin' ? '72' : '61'}${String(id).padStart(14, '0')}` : '',
  }
}

const mno = (call: Call) => {
  const value = text(call.input.mno)
  if (!/^399\d{12}$/.test(value)) throw new Refusal('商户号格式错误')
  return value
}

/** How shops are taken on by the payment providers and outside platforms. */
export const onboarding: Domain = {
  endpoints: {
    'GET merchant/fetchMerchantIncoming': (call) => {
      if (number(call.input.types) === 2) return { values: kept(call, `alipayShop:${number(call.input.id)}`) }
      const stored = (wechat.read(call) as { item: Fields }).item
      if (stored.status) return stored
      const { mch_id } = call.records.merchantConfigs.get(merchantOf(call, call.merchantId).id)
      return mch_id ? { status: 4, mch_id, reason: [] } : { status: 0, reason: [] }
    },
    'PUT merchant/updateMerchantIncoming': (call) =>
      keep(call, `incoming:${merchantOf(call, call.merchantId).id}`, {
        values: call.input.item,
        status: 1,
        reason: [],
      }),
    'POST merchant/createAlipayShop': (call) => {
      const { id, ...values } = call.input
      keep(call, `alipayShop:${merchantOf(call, id).id}`, values)
    },
    'POST merchant/recognizeLicenseImage': recognize,

    'GET merchant/fetchSuixingAuth': (call) => {
      const person = {
        legalPersonName: '林晓峰',
        legalPersonLicNo: '530900199005120016',
        settlementAccName: '林晓峰',
        settlementAccLicNo: '530900199005120016',
      }
      const applied = kept(call, `suixingAuth:${mno(call)}`)
      const channel = (kind: string) => ({
        code: 200,
        data: { authCode: applied[kind] ? '06' : '01', authStatus: applied[kind] ? '已认证' : '未认证', ...person },
      })
      return {
        auth: { wx: channel('wx'), ali: channel('ali') },
        info: {
          spInfo: [{ mno: '399220105800001' }],
          regName: '青禾餐饮管理有限公司',
          cprRegNmCn: '青禾餐饮管理有限公司',
          identityName: person.legalPersonName,
          actNm: person.settlementAccName,
          mblNo: '13800000003',
          merName: '老街牛肉面',
          doorHeaderPic: '',
          indoorScenesPic: '',
        },
      }
    },
    'POST merchant/applySuixingRealName': (call) =>
      keep(call, `suixingAuth:${mno(call)}`, { [text(call.input.reqType)]: now() }),
    'POST merchant/applySuixingSign': (call) => {
      keep(call, `suixingSign:${mno(call)}`, { status: 0 })
      return { url: number(call.input.sign_type) === 2 ? link(call, 'suixing-sign') : '' }
    },
    'GET merchant/fetchSuixingSignStatus': (call) => ({
      status: 3,
      sign_time: '',
      ...kept(call, `suixingSign:${mno(call)}`),
    }),
    'POST merchant/applySuixingSplit': (call) =>
      keep(call, `suixingSplit:${mno(call)}`, {
        ...call.input,
        status: '00',
        request_no: `FZ${now()}`,
        explain: '审核通过',
      }),
    'GET merchant/querySuixingSplitApply': (call) => ({
      mno: mno(call),
      status: '',
      split_ratio: 0,
      request_no: '',
      explain: '未申请',
      ...kept(call, `suixingSplit:${mno(call)}`),
    }),
    'GET merchant/fetchSuixingSettleList': (call) => {
      mno(call)
      const [start, end] = [number(call.input.start), Math.min(number(call.input.end), now())]
      const items = Array.from({ length: Math.max(0, Math.min(31, Math.floor((end - start) / 86400))) }, (_, index) => {
        const at = new Date((end - index * 86400) * 1000).toISOString()
        const amount = 860 + ((index * 379) % 900) + 0.5
        return {
          time: `${at.slice(0, 10)} 09:30:00`,
          status: '00',
          serial_no: `JS${at.slice(0, 10).replace(/-/g, '')}01`,
          amount,
          rec_fee: 0,
          bank_name: '工商银行',
          account: '6222****0003',
          bank_no: '102530900011',
          purpose: '商户结算',
          reason: '',
        }
      })
      return { items, total: items.length }
    },

    'GET merchant/fetchDouyinMchIdUrl': paymentNumber('douyin'),
    'GET merchant/fetchKuaishouMchIdUrl': paymentNumber('kuaishou'),
    'GET merchant/fetchDouyinAuthLink': (call) => ({ link: link(call, 'douyin') }),
    'GET merchant/fetchKuaishouAuthLink': (call) => ({ link: link(call, 'kuaishou') }),
    'GET merchant/fetchQxAuthUrl': (call) => {
      accountOf(call.records, merchantOf(call).id)
      return { url: link(call, `delivery-${number(call.input.types) || 'service'}`) }
    },
  },
}
