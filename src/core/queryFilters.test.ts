import { expect, it } from 'vitest'
import { filtersOf } from './queryFilters'

it('takes the filters of a link, and nothing that belongs to its entry', () => {
  expect(
    filtersOf(
      {
        status: '1',
        types: ['1', '2'],
        area_id: 'x',
        mobile: '138',
        empty: '',
        flag: null,
        safeToken: 'secret',
        noGoBack: 'true',
        area: '1',
        mid: '2',
      },
      ['status', 'types', 'area_id'],
    ),
  ).toEqual({ status: 1, types: [1, 2], mobile: '138' })
})
