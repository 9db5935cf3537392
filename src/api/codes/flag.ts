/** The two values of nearly every switch, `is_…` field and `status` that only knows on and off. */
export const Flag = { on: 1, off: 2 }
