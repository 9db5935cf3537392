/*
 * Builds the form rule for a price, with zero allowed or not.
 */
import type { FormItemRule } from 'element-plus'
import type { Amount } from '@/core/money'

/** A price that must be given. */
export const priceRule = ({ mayBeFree }: { mayBeFree: boolean }): FormItemRule => ({
  required: true,
  trigger: 'blur',
  validator(_rule, price: Amount, done) {
    // Without `mayBeFree`, 0, '0.00' and non-numeric text count as missing; -1 passes here and
    // fails as negative below.
    const isMissing = mayBeFree ? String(price ?? '') === '' : !Number(price)
    done(isMissing ? '请输入价格' : Number(price) < 0 ? '价格不得小于0' : undefined)
  },
})
