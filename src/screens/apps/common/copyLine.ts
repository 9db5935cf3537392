/** A line that the operator carries over into another platform's console, or only reads. */
export type CopyLine = string | { label?: string; /** A click copies it. */ text?: string; note?: string }

export const linked = (label: string, text: string, note?: string): CopyLine => ({ label: `${label}：`, text, note })
