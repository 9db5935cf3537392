import { inject, provide, type InjectionKey } from 'vue'

const strictLimitsKey: InjectionKey<true> = Symbol('strict limits')

/**
 * For forms where a slip costs many people money: a figure typed above its limit holds up the save, and the record keeps
 * the one before, as with every percentage and rate (折). Elsewhere the limit takes its place.
 */
export const provideStrictLimits = () => provide(strictLimitsKey, true)
export const useStrictLimits = () => inject(strictLimitsKey, false)
