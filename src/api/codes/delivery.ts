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
