import { describe, expect, it } from 'vitest'
import type { DeliveryTeam } from '@/api/DeliveryApi'
import { citiesIn } from '../shared/carriers/cities'
import { withCredentials, withTypedIds } from '../shared/carriers/credentials'
import { blankTeam, teamUpdate } from './teamForm'

const teamWith = (fields: object, keeper: 'platform' | 'sv' = 'platform') =>
  withCredentials({ ...blankTeam(), ...fields } as DeliveryTeam, keeper)

describe('credential blocks', () => {
  it.each([
    ['platform', 12, { app_id: '', app_secret: '', merchant_id: 0 }],
    ['sv', 11, { app_id: '', app_secret: '', merchant_id: '', auth_url: '' }],
  ] as const)('a %s team gets its %i blocks', (keeper, count, ele_values) => {
    const team = teamWith({ ele_values: null }, keeper)
    expect(Object.keys(team).filter((field) => field.endsWith('_values'))).toHaveLength(count)
    expect(team.ele_values).toEqual(ele_values)
  })

  it.each([
    [{ cc_values: { shop_id: 'CC-1' } }, { cc_values: { shop_id: 'CC-1', isAuth: true } }],
    [{ cc_values: { shop_id: '', isAuth: true } }, { cc_values: { isAuth: false } }],
    [{ dada_values: { is_send_address: 0 } }, { dada_values: { is_send_address: 2 } }],
    [{ uu_values: { open_id: 'u', later: 1 } }, { uu_values: { open_id: 'u', later: 1, app_id: '' } }],
  ])('completes %j', (stored, shown) => {
    expect(teamWith(stored)).toMatchObject(shown)
  })
})

describe('an update', () => {
  it.each([
    ['make_values', 'shop_id', 123, ''],
    ['make_values', 'shop_id', '123', '123'],
    ['shansong_values', 'shop_id', null, ''],
    ['ele_values', 'merchant_id', '7', 0],
    ['qx_values', 'merchant_id', 7, 7],
  ] as const)('sends %s.%s %j as %j, and leaves the form alone', (block, field, held, sent) => {
    const form = teamWith({ [block]: { [field]: held } })
    expect(teamUpdate(form, 3)).toMatchObject({ id: 3, [block]: { [field]: sent } })
    expect(form[block]).toMatchObject({ [field]: held })
  })

  it('names no area for a team that is open to all', () => {
    expect(teamUpdate(teamWith({ area_id: 2, is_open: 1 }), 3)).not.toHaveProperty('area_id')
    expect(teamUpdate(teamWith({ area_id: 2 }), 3)).toHaveProperty('area_id', 2)
  })

  it("keeps the aggregated service's text as Fengniao's merchant id", () => {
    const team = withTypedIds(teamWith({ ele_values: { merchant_id: '7' } }, 'sv'), 'sv')
    expect(team.ele_values?.merchant_id).toBe('7')
    expect(team).not.toHaveProperty('qx_values')
  })
})

it.each(['shansong_data', 'uu_data'] as const)('reads %s as texts and as records', (field) => {
  const block = field === 'uu_data' ? 'uu_values' : 'shansong_values'
  const cities = citiesIn({ [field]: ['甲', { city_name: '乙' }, { city_name: '甲' }] }, block)
  expect(cities.map(({ city_name }) => city_name)).toEqual(['甲', '乙'])
})

it("reads Dada's cities in both spellings, each once", () => {
  const dada_data = [
    { CityName: '甲', CityCode: '1' },
    { city_name: '乙', city_code: '2' },
    { city_name: '甲', city_code: '1' },
  ]
  expect(citiesIn({ dada_data }, 'dada_values')).toEqual([dada_data[2], dada_data[1]])
  expect(citiesIn({ dada_data }, 'uu_values')).toEqual([])
})
