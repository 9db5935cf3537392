/*
 * Covers the pure helpers behind the aggregator screens: whose bills a query asks for, how a
 * stored team is filled in for editing, what a new team must have, and whether two tables of
 * carrier codes agree.
 */
import { expect, test } from 'vitest'
import { deliveryTeamTypes, teamTypeOfApp } from '@/screens/delivery/shared/teamCodes'
import { CapacityPlatform } from './codes'
import { billOwnerQuery } from './shared/billOwner'
import { blankSvTeam, svTeamProblem, toSvTeamForm } from './teams/svTeamForm'

// An id of 0 counts as not given, so appId 0 with teamId 7 asks for the team alone. With appId 5
// and areaId 1 both ids are sent, but types follows the area, the later of the two owners.
test.each([
  [{ merchantId: 3 }, { merchant_id: 3, types: 1 }],
  [
    { appId: 0, teamId: 7 },
    { team_id: 7, types: 4 },
  ],
  [{ teamType: 2 }, { team_type: 2, types: 6 }],
  [
    { areaId: 1, appId: 5 },
    { app_id: 5, area_id: 1, types: 2 },
  ],
  [{ appId: 0 }, undefined],
])('the bills of %o', (ids, query) => {
  expect(billOwnerQuery(ids)).toEqual(query)
})

test('a stored team gets what it lacks; the reduced editor keeps the blocks that it does not know', () => {
  const stored = { id: 1, kfw_values: { app_id: 'a', app_secret: 'b' } }
  expect(toSvTeamForm(stored, false)).toMatchObject({
    work_at: [{ s: '00:00', e: '23:59', week_list: [] }],
    isv_push_rake: { rake_method: 0 },
    cc_values: { isAuth: false },
    make_values: { is_mod: 0 },
  })
  const reduced = toSvTeamForm(stored, true)
  expect([reduced.kfw_values, reduced.cc_values, reduced.make_values!.is_mod, reduced.isv_push_rake]).toEqual([
    stored.kfw_values,
    undefined,
    undefined,
    {},
  ])
})

test('only a new team needs a type', () => {
  expect(svTeamProblem(blankSvTeam(), true)).toBe('请选择团队类型')
  expect(svTeamProblem(blankSvTeam(), false)).toBeUndefined()
})

test("a team of an app has the credentials of the app's carrier", () => {
  // The two tables number some carriers differently, so they are compared by credential block.
  // Entry 1 has no block, and its team type must have none either.
  for (const [id, { block }] of Object.entries(CapacityPlatform))
    expect(deliveryTeamTypes[teamTypeOfApp(Number(id))]?.block).toBe(block)
})
