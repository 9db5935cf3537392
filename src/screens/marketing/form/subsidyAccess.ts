import { elMod, elSource } from '@/store/access'

/** Whether the signed-in account sees and sets what this payer bears. */
export const maySubsidize = (payer: 'platform' | 'agent') =>
  payer === 'platform' ? elSource(['SYS']) : elSource(['SYS', 'AGENT']) && elMod(['agent'])
