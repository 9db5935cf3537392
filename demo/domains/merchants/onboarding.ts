import { randomUUID } from 'node:crypto'
import { incomingForAlipay, IncomingStatus } from '@/api/codes/merchant'
import { number, Refusal, settings, text, type Call, type Domain, type Fields } from '../../kit'
import { storageOf } from '../../storage'
import { accountOf, merchantOf } from './merchantRecords'

const wechat = settings('incoming', {}, 'merchant')
/** A record of the demo under a name of its own. */
export const kept = ({ platform }: Call, key: string) => platform.settings.get(key) ?? {}
export const keep = ({ platform }: Call, key: string, fields: Fields) => {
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

const reason = [{ reject_reason: '营业执照照片不清晰' }, { reject_reason: '开户名称与经营者姓名不一致' }]
const atWechat = (applyment_state: string, applyment_state_desc: string) => ({
  status: IncomingStatus.atWechat,
  applyment_state,
  applyment_state_desc,
})
/** Shops that have filed changed details, one in each state of the review. */
const seededReviews: Record<number, Fields> = {
  2: { status: IncomingStatus.inReview },
  3: {
    ...atWechat('ACCOUNT_NEED_VERIFY', '待账户验证'),
    account_validation: {
      pay_amount: 0.37,
      destination_account_number: '7222223333322332',
      destination_account_name: '支付机构备付金',
      destination_account_bank: '招商银行青禾支行',
      city: '青禾市',
      remark: '入驻账户验证',
      deadline: '3个工作日内',
    },
  },
  4: { status: IncomingStatus.rejected, reason },
  5: atWechat('CHECKING', '资料校验中'),
  6: atWechat('AUDITING', '审核中'),
  7: atWechat('NEED_SIGN', '待签约'),
  8: { ...atWechat('REJECTED', '已驳回'), reason },
  9: atWechat('FROZEN', '申请单已冻结，请联系平台'),
  10: atWechat('CANCELED', '已作废'),
}

function seededApplication(call: Call) {
  const { id, title, address, license_no } = merchantOf(call, call.merchantId)
  const { mch_id } = call.records.merchantConfigs.get(id)
  if (!mch_id) return { status: IncomingStatus.none, reason: [] }
  const [person, cardNumber] = ['林晓峰', '530900199005120016']
  const values = {
    organization_type: '4',
    merchant_shortname: title,
    id_card_info: {
      id_card_name: person,
      id_card_number: cardNumber,
      id_card_address: '青禾市梧桐路12号',
      id_card_valid_time_begin: '2018-06-20',
      id_card_valid_time: '2038-06-20',
    },
    business_license_info: {
      business_license_number: license_no,
      merchant_name: title,
      legal_person: person,
      company_address: address,
      business_time: ['2021-03-18', '长期'],
    },
    account_info: {
      bank_account_type: '75',
      account_name: person,
      account_bank: '工商银行',
      account_number: '6222020000000000218',
      bank_address_code: '530900',
    },
    contact_info: { contact_name: person, contact_id_card_number: cardNumber, mobile_phone: '13800000003' },
    sales_scene_info: { store_name: title },
  }
  const links = { legal_validation_url: link(call, 'wechat-verify'), sign_url: link(call, 'wechat-sign') }
  return { status: IncomingStatus.done, mch_id, reason: [], values, ...links, ...seededReviews[id] }
}

/** Where the operator goes on at another platform; the demo has one page for all of them. */
export const link = ({ platform }: Call, kind: string) => `${platform.origin}/authorize?kind=${kind}`
const paymentNumber = (kind: string) => (call: Call) => {
  const id = number(call.input.info_id)
  return {
    url: number(call.input.url_type) ? link(call, `${kind}-mch`) : '',
    mch_id: id ? `${kind === 'douyin' ? '72' : '61'}${String(id).padStart(14, '0')}` : '',
  }
}

/** How shops are taken on by the payment providers and outside platforms. */
export const onboarding: Domain = {
  seed({ merchantConfigs }) {
    Object.assign(merchantConfigs.get(1), { is_auth_qx: 1, qx_merchant_id: 880001 })
    Object.assign(merchantConfigs.get(2), { is_auth_qx: 2 })
    Object.assign(merchantConfigs.get(14), { cps_mch_id: 12, is_separate: 1 })
  },

  alsoWithoutShop: {
    'POST file/uploadWx': async ({ platform, input: { file } }) => {
      if (!(file instanceof Blob)) throw new Refusal('请选择图片')
      const key = `private/${randomUUID()}.png`
      storageOf(platform).files.set(key, { type: 'image/png', body: Buffer.from(await file.arrayBuffer()) })
      return { url: `${platform.origin}/storage/${key}` }
    },
  },
  forEverybody: {
    'GET merchant/fetchMerchantIncoming': (call) => {
      if (number(call.input.types) === incomingForAlipay)
        return { values: kept(call, `alipayShop:${number(call.input.id)}`) }
      const stored = (wechat.read(call) as { item: Fields }).item
      return stored.status ? stored : seededApplication(call)
    },
    'PUT merchant/updateMerchantIncoming': (call) =>
      keep(call, `incoming:${merchantOf(call, call.merchantId).id}`, {
        values: call.input.item,
        status: IncomingStatus.inReview,
        reason: [],
      }),
    'POST merchant/createAlipayShop': (call) => {
      const { id } = merchantOf(call)
      if (!call.records.merchantConfigs.get(id).ali_mch_id) throw new Refusal('请先保存支付宝商户号')
      keep(call, `alipayShop:${id}`, call.input.values as Fields)
    },
    'POST merchant/recognizeLicenseImage': recognize,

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
