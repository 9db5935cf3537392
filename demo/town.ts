import type { Dice } from './kit'

/** The town in which everything of the demo happens. The map draws it from these streets. */
export const town = { city: '青禾市', province: '云岭省', adcode: '530900', lat: 26.443786, lng: 106.67347 }

export interface Point {
  lat: number
  lng: number
}

/** Streets are straight on the plan and swing with the land: what a place of the plan moves by, nothing in the very centre. */
export const swing = (east: number, north: number): [number, number] => [
  0.19 * (Math.sin(north * 0.62 + 0.5) - Math.sin(0.5)) + 0.045 * Math.sin(north * 1.9),
  0.16 * (Math.sin(east * 0.55 - 0.7) + Math.sin(0.7)) + 0.04 * Math.sin(east * 1.7),
]
const round = (degrees: number) => Number(degrees.toFixed(6))

/** Kilometres east and north of the town's centre on the plan, as a point. */
export function pointAt(east: number, north: number): Point {
  const [aside, up] = swing(east, north)
  return {
    lat: round(town.lat + (north + up) / 111),
    lng: round(town.lng + (east + aside) / (111 * Math.cos((town.lat * Math.PI) / 180))),
  }
}

/** Streets running east to west stand at a distance north of the centre, the others at a distance east of it. */
export const streets = [
  { name: '北环路', north: 3.6 },
  { name: '松涛路', north: 2.4 },
  { name: '梧桐路', north: 1.3 },
  { name: '人民路', north: 0.4 },
  { name: '青云路', north: -0.6 },
  { name: '海棠路', north: -1.7 },
  { name: '临江路', north: -2.8 },
  { name: '南环路', north: -3.8 },
  { name: '西环路', east: -4.6 },
  { name: '学府路', east: -3.2 },
  { name: '文昌路', east: -1.9 },
  { name: '钟楼街', east: -0.7 },
  { name: '解放路', east: 0.5 },
  { name: '锦绣路', east: 1.8 },
  { name: '科创路', east: 3.1 },
  { name: '东环路', east: 4.5 },
] as const

/** The river runs from west to east through the south of the town, at a distance north of the centre. */
export const river = { half: 0.09, north: (east: number) => -3.2 + 0.08 * Math.sin(east * 0.8) }
/** Moves a place in the river to its north bank. */
const onLand = (east: number, north: number) =>
  Math.abs(north - river.north(east)) < river.half + 0.03 ? north + 0.3 : north

/** The service areas: the town west and east of its old centre, and the new quarter in the south, which another agent holds. */
export const areas = [
  { id: 1, title: '青禾城西', west: -4.8, east: -0.1, south: -2.3, north: 3.8 },
  { id: 2, title: '青禾城东', west: -0.1, east: 4.8, south: -2.3, north: 3.8 },
  { id: 3, title: '南湖新区', west: -4.8, east: 4.8, south: -4.2, north: -2.3 },
] as const

const quarters = [
  '海棠苑',
  '锦绣花园',
  '江畔雅居',
  '文昌小区',
  '梧桐里',
  '青云公寓',
  '学府佳园',
  '松涛新村',
  '钟楼大厦',
  '科创中心',
  '星河湾',
  '枫林国际',
] as const
const familyNames = [...'王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧'] as const
const givenNames = [
  '伟',
  '芳',
  '娜',
  '敏',
  '静',
  '丽',
  '强',
  '磊',
  '洋',
  '艳',
  '勇',
  '军',
  '杰',
  '娟',
  '涛',
  '明',
  '超',
  '秀英',
  '霞',
  '平',
  '刚',
  '桂英',
  '子涵',
  '雨桐',
  '浩然',
  '思远',
  '欣怡',
  '梓轩',
  '佳琪',
  '晓峰',
  '文博',
  '诗雨',
] as const

export const personName = (dice: Dice) => dice.of(familyNames) + dice.of(givenNames)
export const mobileNumber = (dice: Dice) =>
  `1${dice.of([38, 39, 50, 58, 77, 86, 88])}${String(dice.whole(0, 99999999)).padStart(8, '0')}`

/** A home or an office on one of the streets of an area. */
export function addressIn(dice: Dice, areaId: number) {
  const area = areas.find(({ id }) => id === areaId) ?? areas[0]
  const crossing = streets.filter((street) =>
    'north' in street
      ? street.north > area.south && street.north < area.north
      : street.east > area.west && street.east < area.east,
  )
  const street = dice.of(crossing)
  const along = dice.next()
  const aside = dice.of([-1, 1]) * (0.04 + dice.next() * 0.1)
  const point =
    'north' in street
      ? pointAt(area.west + along * (area.east - area.west), street.north + aside)
      : pointAt(street.east + aside, onLand(street.east, area.south + along * (area.north - area.south)))
  const quarter = dice.of(quarters)
  // Houses are counted from the west and from the south, the even ones on the north and the east side.
  const share =
    'north' in street
      ? (area.west + along * (area.east - area.west) + 5.3) / 10.6
      : (area.south + along * (area.north - area.south) + 4.3) / 8.3
  const house = Math.round(share * 239 + dice.next()) * 2 + (aside > 0 ? 0 : 1)
  return {
    ...point,
    street: street.name,
    address: `${town.city}${street.name}${house}号${quarter}`,
    quarter,
    door: `${dice.whole(1, 12)}栋${dice.whole(1, 3)}单元${dice.whole(1, 18)}0${dice.whole(1, 4)}室`,
  }
}
