/**
 * What somebody typed as a number, in plain digits. Chinese input methods produce full-width digits and "。" for the point.
 * The comma lies beside the point: 3,5 means 3.5, not 35. Only in 1,280 does it part the thousands.
 */
export function decimalText(typed: string) {
  const text = typed.normalize('NFKC').replaceAll('。', '.')
  return /^-?[1-9]\d{0,2}(,\d{3})+(?![\d,])/.test(text) ? text.replaceAll(',', '') : text.replace(/[.,]+/, '.')
}
