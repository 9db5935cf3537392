const ownerKinds = { area: 2, team: 3 }

/** The address of an area's or a team's riders. */
export const ridersOf = (owner: keyof typeof ownerKinds, id: number) => ({
  path: '/takeout/delivery/team/areaList',
  query: { types: ownerKinds[owner], team_id: id },
})
