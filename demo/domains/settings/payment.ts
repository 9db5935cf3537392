import { PaymentMode } from '@/api/codes/money'
import type { PayReceiver, SuixingApplyRow } from '@/api/records/takeoutSettings'
import {
  number,
  Refusal,
  remove,
  save,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import { payType, paymentConfigKey, suixingOrg } from '../merchants/merchantAccounts'
import { dispatch, type Proxied } from '../system/proxy'

declare module '../../platform' {
  interface Records {
    receivers: Table<PayReceiver & { module: string }>
    /** The platform's own accounts at the payment provider. */
    providerAccounts: Table<{ id: number; mch_id: string; available_amount: number }>
    /** Newest first. */
    suixingApplications: (SuixingApplyRow & { module: string })[]
  }
}

const moduleOf = ({ module }: Call) => (module === 'store' ? 'store' : 'takeout')

const serviceProvider = '1653090000'
const suixingNumber = '399000000000999'
const wechat = {
  app_id: 'wx53090000demo02',
  mch_id: serviceProvider,
  sub_mch_id: '1653090001',
  platform_sub_mch_id: '1653090002',
  body: 'Lumaro外卖订单',
  trade_type: 'JSAPI',
  pay_types: payType,
  serial_no: '5309DEMO0000000000000001',
  cert_path: 'apiclient_key.pem',
  pub_path: 'apiclient_cert.pem',
  params: '{"area":{"1":{"mch_id":"1653090011"}}}',
}
const inStore = {
  pay_types: PaymentMode.suixing,
  mch_id: suixingOrg,
  sub_mch_id: suixingNumber,
  platform_sub_mch_id: '',
}

function configOf(call: Call) {
  const types = number(call.input.types)
  const defaults: Record<number, Fields> = {
    1: { values: moduleOf(call) === 'store' ? { ...wechat, ...inStore, params: undefined } : wechat },
    2: { al_values: { pay_types: 1, app_id: '2021000000000001', seller_id: '2088000000000001' } },
  }
  return settings(paymentConfigKey(moduleOf(call), types), { types, ...defaults[types] })
}

const accountOf = ({ records }: Call, mchId: unknown) =>
  records.providerAccounts.rows.find(({ mch_id }) => mch_id === text(mchId))

const company = { businessLicRegName: '云岭青禾网络科技有限公司' }
const merchantInfoOf = ({ records }: Call, mno: string) => {
  const shop = /^399\d{12}$/.test(mno) && records.merchants.find(Number(mno.slice(4)))
  return shop ? { businessLicRegName: `青禾市${shop.title}餐饮店` } : mno === suixingNumber ? company : {}
}
const applicationsOf = (call: Call) =>
  call.records.suixingApplications
    .filter(({ module }) => module === moduleOf(call))
    .map((one) => ({ ...one, merchantInfo: merchantInfoOf(call, one.mno) }))

const suixing: Proxied = {
  'POST /applyInfo/list': (call) => {
    const { applyType, params, pageNum, pageSize } = call.input
    const found = applicationsOf(call).filter(
      (one) =>
        one.applyType === applyType &&
        [one.mno, one.remark, one.settleName, one.licenseNo].some((field) => text(field).includes(text(params))),
    )
    const end = number(pageNum) * number(pageSize)
    return { list: found.slice(end - number(pageSize), end), total: found.length }
  },
  'POST /applyInfo/detail': (call) => {
    const found = applicationsOf(call).find((one) => one.id === call.input.id)
    if (!found) throw new Refusal('申请不存在')
    return found
  },
  'POST /applyInfo/create': (call) => {
    if (!text(call.input.orgId)) throw new Refusal('机构号不能为空')
    const filed = call.records.suixingApplications
    filed.unshift({
      ...(call.input as unknown as SuixingApplyRow),
      id: `SX${filed.length + 1}`,
      module: moduleOf(call),
      status: '00',
      createTime: new Date().toLocaleString('sv'),
    })
  },
  'POST /applyInfo/checkMno': (call) => {
    if (!/^399\d{12}$/.test(text(call.input.mno))) throw new Refusal('商户号格式错误')
    return merchantInfoOf(call, text(call.input.mno))
  },
}

function seededApplications(origin: string): Omit<SuixingApplyRow, 'id' | 'createTime'>[] {
  const picUrl = `${origin}/storage/assets/ui/emptyArticle.png`
  const split = (status: string, index: number) => ({
    mno: `399100000000${String(index + 1).padStart(3, '0')}`,
    orgId: suixingOrg,
    applyType: '05',
    status,
    accountRatio: String(60 + 5 * index),
    splitAccounts: [{ splitCycle: '30', relationShip: '平台和商户', scenes: '外卖平台抽成商户服务费及平台配送费' }],
    agreementPic: [{ picUrl }, { picUrl }],
    remark: `外卖平台分账[${suixingOrg}]`,
  })
  const repeat = (settleName: string, status: string, org: string) => ({
    mno: '',
    orgId: org,
    applyType: '02',
    status,
    merchantType: '02',
    licenseNo: `92530900MA6DEMO${status}X`,
    registerName: `青禾市${settleName}餐饮店`,
    settleName,
    settleAccount: '6222000000005309',
    settleAccountType: '01',
    operaCount: '1',
    applyReason: '营业执照重复',
    assistPictureUrl: [picUrl],
    remark: `同一经营者新开分店，沿用原执照[${org}]`,
  })
  return [
    ...['00', '02', '01', '03'].map(split),
    repeat('林晓峰', '00', suixingOrg),
    repeat('周雨桐', '01', suixingOrg),
    repeat('赵启明', '01', '07290001'),
  ]
}

/** The platform's accounts at the payment providers, for each module. */
export const payment: Domain = {
  seed(records, _dice, { origin }) {
    const modules = ['takeout', 'store']
    records.receivers = new Table()
    for (const module of modules) {
      const add = (receiver: Omit<PayReceiver, 'id'>) => records.receivers.add({ ...receiver, id: 0, module })
      add({
        names: company.businessLicRegName,
        types: 'MERCHANT_ID',
        account: '1653090001',
        relation_type: 'SERVICE_PROVIDER',
      })
      add({ names: '陈嘉禾', types: 'PERSONAL_OPENID', account: '', uid: 1, relation_type: 'PLATFORM' })
    }
    records.providerAccounts = new Table([
      { id: 1, mch_id: serviceProvider, available_amount: 38420.75 },
      { id: 2, mch_id: wechat.sub_mch_id, available_amount: 5208.3 },
      { id: 3, mch_id: wechat.platform_sub_mch_id, available_amount: 1764.02 },
      { id: 4, mch_id: suixingNumber, available_amount: 9310.6 },
    ])
    records.suixingApplications = modules
      .flatMap((module) => seededApplications(origin).map((one) => ({ ...one, module })))
      .map((one, index) => ({ ...one, id: `SX${index + 1}`, createTime: `2026-05-${28 - index} 10:24:00` }))
  },

  alsoWithoutShop: {
    'POST file/uploadLoc': ({ input }) => {
      const filename = text(input.filename)
      if (!input.file || !/\.(pem|crt|cer|key)$/i.test(filename)) throw new Refusal('不支持的证书格式')
      return { filename }
    },
  },
  forEverybody: {
    'POST config/suixing': dispatch(suixing),
  },
  forAgentsAndPlatform: {
    'GET config/paymentConfig': (call) => configOf(call).read(call),
    'PUT config/paymentConfig': (call) => configOf(call).write(call),

    'GET config/receiversList': (call) => ({
      items: call.records.receivers.rows.filter(({ module }) => module === moduleOf(call)),
    }),

    'GET admin/platformMch': (call) => ({
      item: {
        available_amount:
          { OPERATION: 1260.4, FEES: 88.16 }[text(call.input.account_type)] ??
          accountOf(call, serviceProvider)!.available_amount,
      },
    }),
    'GET admin/subMch': (call) => ({
      item: accountOf(call, call.input.mch_id) ?? {
        available_amount: (number(text(call.input.mch_id).slice(-4)) % 5000) + 0.5,
      },
    }),
  },
  forPlatform: {
    'POST config/receiver': save('receivers', (call) => ({ module: moduleOf(call) })),
    'DELETE config/receiver': remove('receivers'),
    'POST admin/withdrawMch': (call) => {
      const account = accountOf(call, serviceProvider)!
      const amount = number(call.input.balance)
      if (amount <= 0 || amount > account.available_amount) throw new Refusal('可提现余额不足')
      account.available_amount = yuan(account.available_amount - amount)
    },
  },
}
