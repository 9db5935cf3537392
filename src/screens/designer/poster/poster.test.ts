/*
 * Checks how texts are formatted, which stored records are refused as posters, and whether the
 * templates and the catalogue refer to things that exist. The last test reads the disk, so it
 * needs the repository's `public` and `demo` folders.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { PosterType } from '@/api/codes/designer'
import { icons } from '@/components/icons/icons'
import { withUuids } from '../canvas/design'
import { posterWidgetCatalogue } from './posterCatalogue'
import { readPoster } from './posterRecord'
import { posterPageTemplates } from './posterTemplates'
import { textFormat } from './textFormat'

/**
 * Unix seconds as text, the form in which a widget stores a time.
 */
const daysAgo = (days: number) => String(Math.floor(Date.now() / 1000 - days * 86400))
const ranks = [
  { value: 90, label: '优秀' },
  { value: 2, label: 'data分' },
  { value: 0, label: null },
]

// The date is built from local parts, with month 2 being March. `$&三` has to come out literally,
// though `$&` has a special meaning in a replacement string. A rank has to be exceeded: 90 misses
// the first threshold and falls to the second.
test.each([
  ['duration', daysAgo(30), '30天'],
  ['duration', daysAgo(31), '1月'],
  ['duration', daysAgo(365), '12月'],
  ['duration', daysAgo(366), '1年'],
  ['days', daysAgo(1.5), '1'],
  ['days', '不是时间', '不是时间'],
  ['yyyy-mm-dd hh:MM', String(new Date(2024, 2, 5, 8, 7).getTime() / 1000), '2024-03-05 08:07'],
  ['rank', '95', '优秀'],
  ['rank', '90', '90分'],
  ['rank', '不是数字', ''],
  ['rank-s', '$&三', '$&三分'],
  ['rand', '原样', '原样'],
  ['days', '', ''],
])('%s shows %s as %s', (format, text, shown) => {
  expect(textFormat({ format, text, formatOptions: ranks })).toBe(shown)
})

test.each([{ layout: '{' }, { component: '{}' }, { component: '[{"key":"gap"}]' }, { channel: 0 }])(
  'a record with %o is no poster',
  (fields) => {
    const record = { id: 1, types: 2, channel: 2, title: '', layout: '', component: '' }
    // The unchanged record has to be accepted first; otherwise the refusal below would prove
    // nothing about the changed field.
    expect(readPoster(record)?.layout).toMatchObject({ types: 2, width: 750 })
    expect(readPoster({ ...record, ...fields })).toBeUndefined()
  },
)

test('every kind has templates, and every picture and icon of the templates and the catalogue exists', () => {
  const offered = posterPageTemplates.flatMap(({ type }) => type)
  // Comparing sets catches both a kind without a template and a template for an unknown kind.
  expect(new Set(offered)).toEqual(new Set(Object.values(PosterType)))
  const widgets = [
    ...posterPageTemplates.flatMap(({ components }) => components),
    ...posterWidgetCatalogue.flatMap(({ widget }) => widget.flatMap(withUuids)),
  ]
  const root = join(import.meta.dirname, '../../../..')
  const files = [
    ...posterPageTemplates.map(({ thumb }) => join(root, 'public', thumb)),
    ...widgets.flatMap(({ src }) => (src ? join(root, 'demo', src) : [])),
  ]
  // Comparing with an empty list makes a failure name the missing files.
  expect(files.filter((file) => !existsSync(file))).toEqual([])
  expect(widgets.filter(({ icon = '' }) => !(icon in icons))).toEqual([])
})
