import { number, Refusal, Table, text, yuan, type Answer, type Call, type Domain } from '../../kit'

type Kind = 'sms' | 'vms'
declare module '../../platform' {
  interface Records {
    smsSigns: Table<{ id: number; content: string; label: number; company: string }>
    smsTemplates: Table<{ id: number; kind: Kind; content: string }>
  }
}

const balances = ({ platform }: Call) => ({
  sms_balance: 36.8,
  vms_balance: 12.4,
  ...platform.settings.get('kovraBalance'),
})

/** The service answers only to an account's id and key. */
const asAccount =
  (kind: Kind, answer: Answer): Answer =>
  (call) => {
    if (!call.input[`kovra_${kind}_id`] || text(call.input[`kovra_${kind}_key`]).length !== 32)
      throw new Refusal('账号或密钥不正确')
    return answer(call)
  }

/** The service numbers a template's variables, and has a mark of its own for the verification code. */
function inServiceForm(content: string) {
  let count = 0
  return content.replace(/\$\{(.*?)\}/g, (_, name) => (name === 'code' ? '{%@6%}' : `{%变量${++count}%}`))
}

const templatesOf = (kind: Kind) =>
  asAccount(kind, ({ records }) => records.smsTemplates.rows.filter((one) => one.kind === kind))
const addTemplate = (kind: Kind) =>
  asAccount(kind, ({ records, input }) => {
    if (kind === 'sms' && !records.smsSigns.find(input.SignId)) throw new Refusal('签名不存在')
    records.smsTemplates.add({ kind, content: inServiceForm(text(input.content)) })
  })
/** Another enterprise gets a part of one's own balance. */
const allocate = (kind: Kind) =>
  asAccount(kind, (call) => {
    const field = `${kind}_balance` as const
    const left = yuan(balances(call)[field] - number(call.input.balance))
    if (left < 0) throw new Refusal('余额不足')
    call.platform.settings.set('kovraBalance', { ...balances(call), [field]: left })
  })

export const smsService: Domain = {
  seed(records) {
    records.smsSigns = new Table([{ id: 1, content: 'Lumaro外卖', label: 1, company: '云岭青禾网络科技有限公司' }])
    records.smsTemplates = new Table([
      { id: 1, kind: 'sms' as Kind, content: '您的验证码是{%@6%}，五分钟内有效。' },
      { id: 2, kind: 'sms', content: '您的订单{%变量1%}已由骑手{%变量2%}取餐，请保持电话畅通。' },
      { id: 3, kind: 'vms', content: '您有新的外卖订单，请及时处理。店铺{%变量1%}。' },
    ])
  },
  forAgentsAndPlatform: {
    'GET config/kovraSmsSign': asAccount('sms', ({ records }) => records.smsSigns.rows),
    'GET config/kovraSmsBalance': asAccount('sms', balances),
    'GET config/kovraSmsTmpl': templatesOf('sms'),
    'GET config/kovraVmsTmpl': templatesOf('vms'),
  },
  forPlatform: {
    'POST config/kovraSmsSign': asAccount('sms', ({ records, input }) => {
      if (!text(input.content)) throw new Refusal('请填写短信签名')
      records.smsSigns.add({ content: text(input.content), label: number(input.label), company: text(input.company) })
    }),
    'POST config/kovraSmsTmpl': addTemplate('sms'),
    'POST config/kovraVmsTmpl': addTemplate('vms'),
    'PUT config/kovraSmsBalance': allocate('sms'),
    'PUT config/kovraVmsBalance': allocate('vms'),
  },
}
