import { useHeldInput } from '@/components/forms/heldInput'
import { isRecord } from '../shared/diyPage'
import { normalizeBackground } from '../shared/storedBackground'

const isDefault = (name: string, value: unknown) =>
  !value ||
  /^(0\s*)+$/.test(String(value)) ||
  (name === 'time' && String(value) === '0,24') ||
  (typeof value === 'object' && !Object.keys(value).length)

/** They follow from other fields, or are new at each opening. */
const derived = ['guid', 'backgroundSize']

/**
 * A design without what its editors write as soon as they open: defaults, units, the notation of backgrounds, and what is
 * derived.
 */
export function contentOf(value: unknown): unknown {
  if (typeof value === 'string') return value.replace(/(\d)r?px/g, '$1')
  if (Array.isArray(value)) return value.map(contentOf)
  if (!isRecord(value)) return value
  const fields = Object.entries(value).map(
    ([name, inner]) => [name, name === 'background' ? normalizeBackground(inner) : contentOf(inner)] as const,
  )
  return Object.fromEntries(fields.filter(([name, inner]) => !derived.includes(name) && !isDefault(name, inner)))
}

export const isSameContent = (one: object, other: object) =>
  JSON.stringify(contentOf(one)) === JSON.stringify(contentOf(other))

/**
 * The guard of every designer: as long as its design differs from what was last stored, whatever would drop it asks
 * first. A design whose session ended is there again after the next sign-in.
 */
export function useUnsavedDesign<Design extends object>(design: {
  isOpen: () => boolean
  /** The JSON text that was last read or saved. */
  stored: () => string
  current: () => Design
  /** Shows a design that was kept. `before` is what was stored when it was changed. */
  open: (design: Design, before: Design) => void
}) {
  const isChanged = () => design.isOpen() && !isSameContent(design.current(), JSON.parse(design.stored()) as Design)
  useHeldInput({
    isReady: design.isOpen,
    isChanged,
    stored: design.stored,
    current: () => JSON.stringify(design.current()),
    hasNoSecrets: true,
    show: ({ before, edited }) => design.open(JSON.parse(edited) as Design, JSON.parse(before) as Design),
  })
  return isChanged
}
