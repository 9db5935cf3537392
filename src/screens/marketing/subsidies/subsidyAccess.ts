import { elMod, elSource } from '@/store/access'

/** Whether the signed-in account sees and sets what this payer bears. */
export const maySubsidize = (payer: 'platform' | 'agent') =>
  payer === 'platform' ? elSource(['SYS']) : elSource(['SYS', 'AGENT']) && elMod(['agent'])

/** Presets are shared by all accounts of a computer: a subsidy that this one can't see would be sent unnoticed. */
export function withoutForeignSubsidies<Preset extends object>(preset: Preset): Preset {
  const foreign = (['platform', 'agent'] as const)
    .filter((payer) => !maySubsidize(payer))
    .flatMap((payer) => [`${payer}_subsidy`, `${payer}_subsidy_max`])
  return Object.fromEntries(Object.entries(preset).filter(([field]) => !foreign.includes(field))) as Preset
}
