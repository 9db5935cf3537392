/** `types` of a delivery team: the platform's own, or who carries for it. */
export const DeliveryTeamType = {
  platform: 1,
  shunfeng: 2,
  make: 3,
  fengniao: 4,
  shansong: 5,
  uu: 6,
  dada: 7,
  meituan: 8,
  kovra: 9,
  sorvina: 10,
  guoxiaodi: 11,
  kuaifuwu: 12,
  caocao: 13,
}

/** `delivery_type` of a team, shop or app: what a delivery costs. */
export const DeliveryFeeType = {
  asTeam: 0,
  fixed: 1,
  byDistance: 2,
  deliveryShare: 4,
  orderShare: 5,
  byZone: 6,
  paidShare: 7,
  asCarrier: 9,
}

/** `pay_type` of a delivery order. */
export const DeliveryPayKind = { none: 0, paid: 1, onDelivery: 2, byShop: 3 }

/** `level` of a `FloorNode`. */
export const FloorLevel = { zone: 1, building: 2, floor: 3 }

/** `types` of a transfer station: near whom it stands. */
export const StationSide = { user: 1, merchant: 2 }

/** `loc_type` of a transfer station: what follows there; of a delivery: the stretch that it is. */
export const StationService = { secondRider: 1, locker: 2, fixedPickup: 3, direct: 4 }

/** `hub_types` of a delivery over stations. The stretch to the customer has other codes. */
export const StationLeg = { toStation: 1, betweenStations: 2 }

/** `types`: what is looked for in an area of the map. */
export const AreaPointKind = { buildings: 1, shops: 3 }
