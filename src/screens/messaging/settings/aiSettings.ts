import type { AiConfig } from '@/api/records/takeoutSettings'
import { environment } from '@/core/environment'

export const abilities = [
  { id: 40, icon: 'b-feedback', title: '短信业务', price: 0.035, decimals: 3, step: 0.001 },
  { id: 41, icon: 'b-tel', title: '语音业务', price: 0.02, decimals: 2, step: 0.01 },
]
export type Ability = (typeof abilities)[number]

/** A price of 0 means "not set": a free ability has -1. */
export function withDefaults(stored: AiConfig): AiConfig {
  const ability = { ...stored.ability }
  for (const { id, price } of abilities) if (!Number(ability[id])) ability[id] = price
  return { ...stored, ability, volume: stored.volume || 100, voice: stored.voice || 'aiqi' }
}

/** The speech service has no use for the recognition service's keys. */
export function sampleRequest(config: AiConfig) {
  const request = { ...config, text: `“${environment.voiceSample}”您有新的订单，请及时处理。支付宝收款 ‘(12.08)’` }
  delete request.bce_api_key
  delete request.bce_secret_key
  return request
}
