/*
 * Answers where things are in the town and around it: the area and postal address of a point, the
 * point of a written address, and the named places that fit a word. Points come in as longitude
 * and latitude and are turned into plan kilometres where cells and quarters are compared.
 * addressAt builds on areaOf, written joins its result into one string, and locate reads such a
 * string back with the same house numbering. Search and locate share lists that are made once, at
 * the first question, because they need the contents of every cell.
 */
import { Dice } from '../kit'
import { town } from '../town'
import { cities, neighbours, villages } from './country'
import { closestOnLine, distance, isPointInRing, lengthOf, LngLat, type PointLike } from './geo'
import { cells, landmarks, lngLatOf, mainStreets, pebble, spotOf, type Cell, type PlaceKind, type Spot } from './plan'

export interface Place {
  id: string
  name: string
  type: string
  address: string
  location: LngLat
  pname: string
  cityname: string
  adname: string
  adcode: string
}
export interface District {
  name: string
  level: 'province' | 'city' | 'district'
  adcode: string
  center: LngLat
  boundary: LngLat[]
  inner: District[]
}

/**
 * Six decimals are steps of about 0.1 metres in latitude.
 */
const at = (spot: Spot) => {
  const [lng, lat] = lngLatOf(spot)
  return new LngLat(lng.toFixed(6), lat.toFixed(6))
}

// Districts

/** What of a ring lies on one side of a line that runs straight through the town. */
function half(ring: Spot[], axis: 0 | 1, limit: number, side: 1 | -1): Spot[] {
  // A corner exactly on the line counts as inside for either side, so two halves share their seam.
  const inside = (spot: Spot) => (spot[axis] - limit) * side >= 0
  // Each corner is looked at together with the one before it; at(-1) gives the last corner for the
  // first, which closes the ring.
  return ring.flatMap((to, index) => {
    const from = ring.at(index - 1)!
    if (inside(from) === inside(to)) return inside(to) ? [to] : []
    // The two corners lie on different sides here, so the divisor is not zero. With the limit at
    // -2.3, an edge from -1.3 to -3.3 gives -1 / -2 = 0.5, a cut halfway.
    const share = (limit - from[axis]) / (to[axis] - from[axis])
    const cut: Spot = [from[0] + (to[0] - from[0]) * share, from[1] + (to[1] - from[1]) * share]
    // Coming in adds the cut and the corner, going out only the cut.
    return inside(to) ? [cut, to] : [cut]
  })
}
/**
 * The city's ring and then the province's draw from these dice, so an extra draw before either
 * changes its shape.
 */
const dice = new Dice(530)
const cityRing = pebble(dice, [0, 0], 27, 23, 260, 0.1)
const district = (
  name: string,
  level: District['level'],
  adcode: string,
  center: Spot,
  ring: Spot[],
  inner: District[] = [],
): District => ({ name, level, adcode, center: at(center), boundary: ring.map(at), inner })
const north = half(cityRing, 1, -2.3, 1)
export const ourDistricts = [
  district('城西区', 'district', '530902', [-2.4, 0.6], half(north, 0, -0.1, -1)),
  district('城东区', 'district', '530903', [2.3, 0.6], half(north, 0, -0.1, 1)),
  district('南湖区', 'district', '530904', [0.5, -3.5], half(cityRing, 1, -2.3, -1)),
]
const ourCity = district(town.city, 'city', town.adcode, [0, 0], cityRing, ourDistricts)
const ourProvince = district(
  town.province,
  'province',
  '530000',
  [-70, 62],
  pebble(dice, [-6, -4], 165, 130, 420, 0.1),
  [ourCity],
)
export const districts = [ourProvince, ourCity, ...ourDistricts]

/** Province, city and district at a point; what there is no name for stays empty. */
export function areaOf(point: LngLat) {
  const inside = (area: District) => isPointInRing(point, area.boundary)
  if (inside(ourCity)) {
    // If none of the three rings claims the point, the first district stands in, so a point in the
    // city gets a name and a code.
    const { name, adcode } = ourDistricts.find(inside) ?? ourDistricts[0]!
    return { province: town.province, city: town.city, citycode: '0879', district: name, adcode }
  }
  // On equal distances the earlier thing stays. An empty list would throw, since reduce has no
  // starting value.
  const nearest = <T>(things: T[], where: (thing: T) => PointLike) =>
    things.reduce((best, thing) => (distance(point, where(thing)) < distance(point, where(best)) ? thing : best))
  if (inside(ourProvince)) {
    const { name } = nearest(neighbours, ({ spot }) => at(spot))
    // A neighbour whose name ends in 县 is given as a district of 云州市; any other is a city without
    // a district.
    return name.endsWith('县')
      ? { province: town.province, city: '云州市', citycode: '0870', district: name, adcode: '530121' }
      : { province: town.province, city: name, citycode: '0870', district: '', adcode: '530100' }
  }
  const [city, province] = nearest(cities, ([, , lng, lat]) => [lng, lat])
  // A city named like its province is reported by the province alone.
  return { province, city: city === province ? '' : city, citycode: '', district: '', adcode: '' }
}

// Streets and houses

const quartersOfTown: [string, number, number][] = [
  ['钟楼街道', -0.7, 0.4],
  ['文昌街道', -1.9, 1],
  ['学府街道', -3.4, 1.8],
  ['松涛街道', -0.4, 3],
  ['梧桐街道', 1.1, 2],
  ['锦绣街道', 2.2, 0.4],
  ['科创街道', 3.9, 1.4],
  ['青云街道', 0.4, -1],
  ['海棠街道', -2.8, -1.2],
  ['临江街道', -0.8, -2.5],
  ['东园街道', 3.6, -1.6],
  ['南湖街道', 0.8, -3.9],
]
interface Street {
  name: string
  line: LngLat[]
  main: boolean
}
const largeStreets = mainStreets.map(({ name, line }): Street => ({ name, line: line.map(at), main: true }))
/**
 * Nameless lanes must stay out: an empty name is contained in every address, so locate would find
 * them everywhere.
 */
const sideStreets = ({ roads }: Cell) =>
  roads.filter(({ name }) => name).map(({ name, line }): Street => ({ name, line: line.map(at), main: false }))
/** Worked out at the first question that needs it. */
function once<T>(make: () => T) {
  let made: T | undefined
  return () => (made ??= make())
}
/**
 * Reading the roads of all cells builds the whole town, which is why addressAt asks only the one
 * cell it needs.
 */
const allStreets = once(() => [...largeStreets, ...cells.flatMap(sideStreets)])
/**
 * House numbers run up to about this along a main street, and up to about 90 along a side street.
 * addressAt and locate have to use the same two figures.
 */
const houses = 480
const near = (spot: Spot, reach: number) => (other: Spot) => Math.hypot(spot[0] - other[0], spot[1] - other[1]) < reach

/** The house at a point as its post would be addressed. */
export function addressAt(point: LngLat) {
  const area = areaOf(point)
  const spot = spotOf(point.lng, point.lat)
  // The box reaches a little beyond the ends of the main streets, which run from -5.3 to 5.3 and
  // from -4.3 to 4.
  const inTown = Math.abs(spot[0]) < 5.4 && Math.abs(spot[1]) < 4.6
  if (!inTown) {
    const away = ({ spot: [east, north] }: { spot: Spot }) => Math.hypot(east - spot[0], north - spot[1])
    const township =
      area.city === town.city
        ? villages.filter((village) => village.town).sort((a, b) => away(a) - away(b))[0]!.name
        : ''
    return { ...area, township, street: '', streetNumber: '', neighborhood: '' }
  }
  // Sorted as a copy, because sort would reorder the shared list.
  const township = [...quartersOfTown].sort(
    (a, b) => Math.hypot(a[1] - spot[0], a[2] - spot[1]) - Math.hypot(b[1] - spot[0], b[2] - spot[1]),
  )[0]![0]
  // West and south edges belong to the cell, east and north ones to the next, so no point falls
  // into two. Beyond the outermost streets there is no cell and only main streets are considered.
  const cell = cells.find(
    ({ west, east, south, north }) => spot[0] >= west && spot[0] < east && spot[1] >= south && spot[1] < north,
  )
  const ranked = [...largeStreets, ...(cell ? sideStreets(cell) : [])]
    .map((street) => {
      const foot = closestOnLine(point, street.line)
      // Side streets carry a handicap of 110 in the ranking: one that is 20 away counts as 130 and
      // loses to a main street 100 away.
      return { street, foot, away: distance(point, foot) + (street.main ? 0 : 110) }
    })
    .sort((a, b) => a.away - b.away)
  const { street, foot } = ranked[0]!
  // Points to the north-east of the street get even numbers, the others odd ones.
  const side = point.lat + point.lng > foot.lat + foot.lng ? 0 : 1
  const share = distance(street.line[0]!, foot) / lengthOf(street.line)
  // A quarter along a main street gives 0.25 * 480 / 2 = 60, doubled to 120, or 121 on the odd
  // side. At the very start the even side would give 0, which is raised to 1.
  const number = Math.max(1, Math.round((share * (street.main ? houses : 90)) / 2) * 2 + side)
  const home = cell?.places.find((place) => place.kind === 'home' && near(spot, 0.15)(place.spot))
  return { ...area, township, street: street.name, streetNumber: `${number}号`, neighborhood: home?.name ?? '' }
}
export const written = ({
  province,
  city,
  district,
  township,
  street,
  streetNumber,
  neighborhood,
}: ReturnType<typeof addressAt>) => province + city + district + township + street + streetNumber + neighborhood

/** Where an address lies: its street and number, else whatever known place it names. */
export function locate(address: string): LngLat | undefined {
  // The longest name wins, so a street whose name is part of another's does not take its address.
  // At equal length main streets come first.
  const street = allStreets()
    .filter(({ name }) => address.includes(name))
    .sort((a, b) => b.name.length - a.name.length || Number(b.main) - Number(a.main))[0]
  // The last resort also finds names of one or two characters, which search does not look for
  // inside a longer word.
  if (!street) return search(address, 1)[0]?.location ?? known().find(({ name }) => address.includes(name))?.location
  const number = Number(new RegExp(`${street.name}(\\d+)号?`).exec(address)?.[1] ?? 0)
  // Undoes the numbering of addressAt: 120 on a main street is 120 / 480, a quarter of the way.
  // Numbers beyond the last house end at the street's end, and without a number the middle is
  // taken.
  const share = number ? Math.min(1, number / (street.main ? houses : 90)) : 0.5
  const goal = lengthOf(street.line) * share
  let walked = 0
  for (const [index, to] of street.line.slice(1).entries()) {
    // The list starts at the second corner, so the index points at the beginning of the section.
    const from = street.line[index]!
    const length = distance(from, to)
    if (walked + length >= goal) {
      // The side follows the number as in addressAt: even ones shift by +45 both ways, odd ones by
      // -45.
      const part = (goal - walked) / length
      return new LngLat(from.lng + (to.lng - from.lng) * part, from.lat + (to.lat - from.lat) * part).offset(
        number % 2 ? -45 : 45,
        number % 2 ? -45 : 45,
      )
    }
    walked += length
  }
  return street.line.at(-1)
}

// Places with a name

const kinds: Record<PlaceKind, string> = {
  quarter: '地名地址信息;热点地名',
  landmark: '风景名胜;旅游景点',
  home: '商务住宅;住宅区',
  shop: '购物服务;便民商店',
  food: '餐饮服务;中餐厅',
  school: '科教文化服务;学校',
  health: '医疗保健服务;医院',
  office: '政府机构及社会团体;办公',
  park: '风景名胜;公园广场',
  station: '交通设施服务;车站',
  water: '地名地址信息;自然地名',
  village: '地名地址信息;村镇',
}
/**
 * Ids follow the order in which known lists the places, so an entry put in between shifts all
 * later ones.
 */
let counted = 0
const asPlace = (name: string, type: string, location: LngLat, address = ''): Place => ({
  id: `B0${String(++counted).padStart(8, '0')}`,
  name,
  type,
  location,
  address,
  pname: town.province,
  cityname: town.city,
  adname: '',
  adcode: town.adcode,
})
const known = once((): Place[] => [
  ...landmarks.map(({ name, kind, spot }) => asPlace(name, kinds[kind], at(spot))),
  ...mainStreets.map(({ name, line }) => asPlace(name, '地名地址信息;道路名', at(line[Math.floor(line.length / 2)]!))),
  ...districts.map(({ name, center }) => asPlace(name, '地名地址信息;行政地名', center)),
  ...villages.map(({ name, spot }) => asPlace(name, kinds.village, at(spot))),
  ...neighbours.map(({ name, spot }) => ({ ...asPlace(name, '地名地址信息;行政地名', at(spot)), cityname: name })),
  ...cities.map(([name, province, lng, lat]) => ({
    ...asPlace(name, '地名地址信息;行政地名', new LngLat(lng, lat), province),
    pname: province,
    cityname: name,
  })),
  ...cells.flatMap(({ places }) => places.map(({ name, kind, spot }) => asPlace(name, kinds[kind], at(spot)))),
])

/** The places whose name holds the word, the best known first. Their address is worked out only for those that are shown. */
export function search(keyword: string, limit = 20, around?: { center: LngLat; radius: number }): Place[] {
  const word = keyword.trim()
  if (!word) return []
  // Besides name and type, a longer word may contain the name, so a whole address finds its place;
  // names of up to two characters are left out of that as too common.
  const fitting = known().filter(
    ({ name, type, location }) =>
      (name.includes(word) || type.includes(word) || (name.length > 2 && word.includes(name))) &&
      (!around || distance(around.center, location) <= around.radius),
  )
  const order = (place: Place) =>
    place.name === word ? 0 : place.name.startsWith(word) ? 1 : place.name.includes(word) ? 2 : 3
  // The filter made a new array, so the shared list keeps its order. Places of equal rank stay in
  // that order, landmarks before shops.
  return fitting
    .sort((a, b) => order(a) - order(b))
    .slice(0, limit)
    .map((place) => {
      // Cities already bring their province as address and keep it.
      const where = place.address ? undefined : addressAt(place.location)
      return where
        ? {
            ...place,
            address: where.township + where.street + where.streetNumber,
            adname: where.district,
            adcode: where.adcode,
          }
        : place
    })
}
export const findPlace = (name: string) => search(name, 1)[0]
