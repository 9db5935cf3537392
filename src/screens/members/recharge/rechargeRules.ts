import type { RedPacketGift, StoredValueConfig, StoredValueRule } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import type { RechargeConfig, RechargeLadder } from '@/api/records/takeoutSettings'
import { confirmBox } from '@/core/confirm'
import { decimal } from '@/core/money'

/** Asks about a bonus above what is paid: it may be a slip, and is spent at once. Resolves with whether to save. */
export async function confirmBonus(
  ladders: Pick<RechargeLadder, 'balance' | 'swell_balance'>[] = [],
  [amount, bonus] = ['充值金额', '膨胀金额'],
) {
  const isAbove = ladders.some(({ balance, swell_balance }) => decimal(swell_balance).gt(decimal(balance)))
  const question = `您填写的${bonus}大于${amount}，确认要保存吗？`
  return !isAbove || confirmBox(question, { confirm: '确认保存', cancel: '取消' })
}

/** A ladder's packet is only shown; its id is what is stored. */
export const rechargeConfigToSend = (config: RechargeConfig): RechargeConfig => ({
  ...config,
  list: config.list?.map(({ balance, red_id, score, swell_balance }) => ({ balance, red_id, score, swell_balance })),
})

export const emptySlot = (): RedPacketGift => ({ id: 0, num: 1, log_id: 0 })
const givenPackets = (slots?: RedPacketGift[] | null) => slots?.filter(({ id }) => id > 0) ?? []

function slotsOf(gifts?: RedPacketGift[] | null) {
  const packets = givenPackets(gifts)
  return packets.length ? packets : [emptySlot()]
}

/** A rule as its drawer edits it: each list of packets has at least one slot. */
export const ruleToEdit = (rule: StoredValueRule): StoredValueRule => ({
  ...rule,
  send_red: slotsOf(rule.send_red),
  first_send_red: slotsOf(rule.first_send_red),
})
export const newRule = () =>
  ruleToEdit({ id: 0, title: '', is_first: Flag.off, status: 1, send_red: [], first_send_red: [] })

/** The top-up that a rule is for, and the count of each packet that it gives, must be there. */
export function ruleProblem({ balance, is_first, send_red, first_send_red }: StoredValueRule) {
  if (String(balance ?? '') === '') return '请输入储值金额'
  const shown = [...send_red, ...(is_first === Flag.on ? first_send_red : [])]
  return givenPackets(shown).some(({ num }) => !num) ? '请输入红包数量' : undefined
}

export const ruleToSend = (rule: StoredValueRule): StoredValueRule => ({
  ...rule,
  send_red: givenPackets(rule.send_red),
  first_send_red: givenPackets(rule.first_send_red),
})

export function storedValueToSend(config: StoredValueConfig): StoredValueConfig {
  const sent = { ...config, level: config.level || 0 }
  for (const field of ['send_red', 'first_send_red'] as const) if (sent[field]) sent[field] = givenPackets(sent[field])
  return sent
}

/** The fields of the gifts for every top-up, and of those for the first. */
export const giftFields = {
  basic: { balance: 'send_balance', score: 'send_score', packets: 'send_red', levelId: 'level_id', level: 'level' },
  first: {
    balance: 'first_send_balance',
    score: 'first_send_score',
    packets: 'first_send_red',
    levelId: 'first_level_id',
    level: 'first_level',
  },
} as const
export type GiftKind = keyof typeof giftFields

export function giftLines(rule: StoredValueRule, kind: GiftKind, labels: { balance: string; score: string }) {
  const { balance, score, packets, levelId, level } = giftFields[kind]
  const packetCount = givenPackets(rule[packets]).length
  return [
    Number(rule[balance]) && `赠送${labels.balance} ￥${rule[balance]}`,
    Number(rule[score]) && `赠送${labels.score} ${rule[score]}`,
    packetCount && `赠送红包 ${packetCount}个`,
    rule[levelId] && `等级提升至 ${rule[level]?.title ?? '-'}`,
  ].filter((line): line is string => !!line)
}
