import type { AbilityAccount } from '@/api/ModApi'
import { AbilityId, PartyKind } from '@/api/codes/system'
import { round } from '@/core/money'

export const premiums = { free: -1, disabled: -2 }
export const isSpecial = (premium: number | undefined) => premium === premiums.free || premium === premiums.disabled
/** Only these two of the negative numbers mean something: "-15" must not switch an ability off. */
export const isPremium = (premium: number) => premium >= 0 || isSpecial(premium)

/** Agents and riders always have a price for SMS and voice messages. */
const alwaysPriced = (source: number) =>
  [PartyKind.agent, PartyKind.rider].includes(Number(source)) ? [AbilityId.sms, AbilityId.voice] : []

/** The stored settings with every premium as a number of two decimals; all else stays as it is. */
export function withPremiums({ source, values }: Pick<AbilityAccount, 'source' | 'values'>) {
  const stored = { ...Object.fromEntries(alwaysPriced(source).map((id) => [id, 0])), ...values?.ability }
  return { ...values, ability: Object.fromEntries(Object.entries(stored).map(([id, value]) => [id, round(value)])) }
}

export function pricedAbilities({ source, values }: Pick<AbilityAccount, 'source' | 'values'>): number[] {
  const stored = Object.keys(values.ability ?? {}).map(Number)
  return [...new Set([...alwaysPriced(source), ...stored.sort((a, b) => a - b)])]
}
