/*
 * Answers a page's questions about addresses, places, districts, routes, weather and the current
 * city from the data in the places and routes modules. Results are worked out when a method is
 * called but handed over a little later, so a caller can still attach listeners after asking. Most
 * services go through one helper that emits an event and then calls the callback; the weather
 * service calls its callback directly, error first. Place search and routes also put overlays on a
 * map when their options name one, and remove their earlier ones first.
 */
import { Events } from './events'
import { distance, LngLat, Bounds, type PointLike } from './geo'
import type { StandInMap } from './map'
import { Marker } from './marker'
import { addressAt, areaOf, districts, findPlace, locate, search, written, type District, type Place } from './places'
import { findRoute, type Leg } from './routes'
import { Polyline } from './shapes'

type Answer<Result> = (status: 'complete' | 'no_data' | 'error', result: Result | string) => void
/**
 * Milliseconds. Routes are drawn after the same delay as their answer, so both uses must stay
 * equal for the drawing to come first.
 */
const laterBy = 40
/** Answers come later, as they would over the network. */
function answer<Result extends object>(service: Events, reply: Answer<Result> | undefined, result: Result | undefined) {
  // Listeners hear of the result before the callback does. Without a result they get an "error"
  // event with an info object, while the callback gets the status "no_data" and a plain string, so
  // callbacks have to check the type of what they receive.
  setTimeout(() => {
    service.emit(result ? 'complete' : 'error', result ?? { info: 'NO_DATA' })
    if (result) reply?.('complete', result)
    else reply?.('no_data', 'NO_DATA')
  }, laterBy)
}

// Addresses

/** The service gives an empty list where a part of an address has no name. */
const orList = (name: string) => name || []
/**
 * The written address is made from the plain names, while the component list swaps an empty city
 * or district for an empty list. Code that reads those two fields must expect either a string or
 * an array.
 */
export function regeocode(point: LngLat) {
  const { province, city, citycode, district, adcode, township, street, streetNumber, neighborhood } = addressAt(point)
  return {
    formattedAddress: written({
      province,
      city,
      citycode,
      district,
      adcode,
      township,
      street,
      streetNumber,
      neighborhood,
    }),
    addressComponent: {
      province,
      city: orList(city),
      citycode,
      district: orList(district),
      adcode,
      township,
      towncode: '',
      street,
      streetNumber,
      neighborhood,
      neighborhoodType: '',
      building: '',
      buildingType: '',
      businessAreas: [],
    },
    pois: [],
    roads: [],
    crosses: [],
    aois: [],
  }
}
export class Geocoder extends Events {
  constructor(_options: object = {}) {
    super()
  }
  getAddress(given: PointLike | PointLike[], reply?: Answer<object>) {
    // A pair of numbers is one point, not a list: [106.6, 26.4] gives a single regeocode, [[106.6,
    // 26.4]] gives regeocodes with one entry. An empty array counts as a list and gives an empty
    // one back.
    const many = Array.isArray(given) && typeof given[0] !== 'number'
    const found = (many ? (given as PointLike[]) : [given as PointLike]).map((point) => regeocode(LngLat.from(point)))
    answer(this, reply, many ? { info: 'OK', regeocodes: found } : { info: 'OK', regeocode: found[0] })
  }
  getLocation(address: string, reply?: Answer<object>) {
    const location = locate(address)
    // An address that can't be located passes undefined on, which the helper turns into "no_data".
    answer(
      this,
      reply,
      location && {
        info: 'OK',
        resultNum: '1',
        geocodes: [{ ...regeocode(location), location, adcode: areaOf(location).adcode, level: '门牌号' }],
      },
    )
  }
  setCity() {}
}

// Search

interface SearchOptions {
  city?: string
  citylimit?: boolean
  pageSize?: number
  /**
   * Pages count from 1.
   */
  pageIndex?: number
  map?: StandInMap
  autoFitView?: boolean
  type?: string
}
export class PlaceSearch extends Events {
  private markers: Marker[] = []
  /**
   * The options object is kept as given, so the setters below also change the caller's object. A
   * new page size or index takes effect with the next search.
   */
  constructor(private options: SearchOptions = {}) {
    super()
  }
  search(keyword: string, reply?: Answer<object>) {
    // This calls the imported search, not the method around it.
    this.reply(search(keyword, 200), keyword, reply)
  }
  searchNearBy(keyword: string, center: PointLike, radius: number, reply?: Answer<object>) {
    // An empty keyword looks for "服务" instead, but the keyword passed on stays empty. The center
    // goes along a second time so that each result can tell its distance.
    this.reply(
      search(keyword || '服务', 200, { center: LngLat.from(center), radius }),
      keyword,
      reply,
      LngLat.from(center),
    )
  }
  setCity(city: string) {
    this.options.city = city
  }
  setCityLimit(citylimit: boolean) {
    this.options.citylimit = citylimit
  }
  setPageSize(pageSize: number) {
    this.options.pageSize = pageSize
  }
  setPageIndex(pageIndex: number) {
    this.options.pageIndex = pageIndex
  }
  setType(type: string) {
    this.options.type = type
  }
  clear() {
    for (const marker of this.markers) marker.setMap(null)
    this.markers = []
  }

  private reply(found: Place[], keyword: string, reply?: Answer<object>, from?: LngLat) {
    const { pageSize = 10, pageIndex = 1, map, autoFitView } = this.options
    // When the search finds nothing, the keyword is tried as an address. If that works, the first
    // place found for its district, or for its city where the district has no name, lends its
    // fields to one result that carries the keyword as name and the located point as position.
    const written = found.length ? undefined : locate(keyword)
    const all = written
      ? [{ ...search(areaOf(written).district || areaOf(written).city, 1)[0]!, name: keyword, location: written }]
      : found
    // Page 2 with 10 per page takes entries 10 to 19. The count in the answer covers all results,
    // not just this page, and a page past the end is answered with "no_data".
    const pois = all
      .slice((pageIndex - 1) * pageSize, pageIndex * pageSize)
      .map((place) => ({ ...place, distance: from ? Math.round(distance(from, place.location)) : '', tel: '' }))
    // The markers of the last search go before new ones are made, even when this one found
    // nothing. Markers change at once; only the answer is delayed.
    this.clear()
    if (map) this.markers = pois.map(({ location, name }) => new Marker({ map, position: location, title: name }))
    if (map && autoFitView) map.setFitView(this.markers)
    answer(
      this,
      reply,
      pois.length
        ? { info: 'OK', keywordList: [], cityList: [], poiList: { count: all.length, pageIndex, pageSize, pois } }
        : undefined,
    )
  }
}

/** Suggests places while someone types, with a list under their field when one is given. */
export class AutoComplete extends Events {
  private list = document.createElement('div')
  constructor(options: { input?: string | HTMLInputElement; city?: string; citylimit?: boolean } = {}) {
    super()
    // A field may come as an element or as an id. Without one, or with an id that isn't on the
    // page, no list is attached, but search still works when called directly.
    const field =
      typeof options.input === 'string'
        ? (document.getElementById(options.input) as HTMLInputElement | null)
        : options.input
    if (!field) return
    this.list.className = 'amap-sug-result'
    this.list.hidden = true
    document.body.append(this.list)
    // A search without results hands over a string, which becomes an empty list here and so hides
    // the suggestions.
    field.addEventListener('input', () =>
      this.search(field.value, (_status, result) =>
        this.offer(field, typeof result === 'string' ? [] : (result as { tips: Tip[] }).tips),
      ),
    )
    // Leaving the field hides the list after a short wait rather than at once, so it is still
    // there while a press on a row is being handled.
    field.addEventListener('blur', () =>
      setTimeout(() => {
        this.list.hidden = true
      }, 150),
    )
  }
  setCity() {}
  setCityLimit() {}
  search(keyword: string, reply?: Answer<object>) {
    const tips = search(keyword, 10).map(({ id, name, address, location, adcode, cityname, adname }): Tip => ({
      id,
      name,
      address,
      location,
      adcode,
      typecode: '',
      district: cityname + adname,
    }))
    answer(this, reply, tips.length ? { info: 'OK', count: tips.length, tips } : undefined)
  }
  private offer(field: HTMLInputElement, tips: Tip[]) {
    const { left, bottom, width } = field.getBoundingClientRect()
    // The field's rectangle is relative to the window, so the scroll offsets are added to get a
    // position on the page.
    Object.assign(this.list.style, {
      left: `${left + scrollX}px`,
      top: `${bottom + scrollY + 2}px`,
      minWidth: `${width}px`,
    })
    this.list.hidden = !tips.length
    this.list.replaceChildren(
      ...tips.map((tip) => {
        const row = document.createElement('div')
        const where = document.createElement('span')
        where.textContent = tip.district
        row.append(tip.name, where)
        // Pressing the mouse comes before the field's blur, whereas a click is complete only on
        // release, when the list may already be hidden. Setting the value from here fires no input
        // event, so picking a suggestion doesn't start another search.
        row.onmousedown = () => {
          field.value = tip.name
          this.list.hidden = true
          this.emit('select', { poi: tip })
        }
        return row
      }),
    )
  }
}
interface Tip {
  id: string
  name: string
  address: string
  district: string
  adcode: string
  typecode: string
  location: LngLat
}

interface DistrictOptions {
  level?: string
  subdistrict?: number
  extensions?: 'base' | 'all'
  showbiz?: boolean
}
export class DistrictSearch extends Events {
  constructor(private options: DistrictOptions = {}) {
    super()
  }
  setLevel(level: string) {
    this.options.level = level
  }
  setSubdistrict(subdistrict: number) {
    this.options.subdistrict = subdistrict
  }
  setExtensions(extensions: 'base' | 'all') {
    this.options.extensions = extensions
  }
  search(keyword: string, reply?: Answer<object>) {
    const { level, subdistrict = 1, extensions = 'base' } = this.options
    // Describes an area and goes down into its inner areas, with depth falling by one at each
    // level. With subdistrict 1, the area found has depth 1 and lists its inner areas, and those
    // have depth 0 and list nothing. Boundaries are added only at the starting depth, so inner
    // areas never carry them.
    const told = (area: District, depth: number): object => ({
      name: area.name,
      adcode: area.adcode,
      center: area.center,
      level: area.level,
      citycode: area.level === 'province' ? [] : '0879',
      ...(extensions === 'all' && depth === subdistrict && { boundaries: [area.boundary] }),
      ...(depth > 0 && { districtList: area.inner.map((inner) => told(inner, depth - 1)) }),
    })
    // A name or code must match in full, but the beginning of a name is enough from two letters
    // on.
    const fits = (area: District) =>
      area.name === keyword || area.adcode === keyword || (keyword.length > 1 && area.name.startsWith(keyword))
    // The level only decides the order. Areas of that level come first, the others follow in their
    // usual order and are not dropped.
    const found = districts.filter(fits).sort((a, b) => Number(b.level === level) - Number(a.level === level))
    answer(
      this,
      reply,
      found.length ? { info: 'OK', districtList: found.map((area) => told(area, subdistrict)) } : undefined,
    )
  }
}

// Ways

interface RouteOptions {
  map?: StandInMap
  hideMarkers?: boolean
  autoFitView?: boolean
  isOutline?: boolean
  outlineColor?: string
  policy?: number
}
/**
 * The shared part of the three ways to travel. A subclass gives its speed, which turns distance
 * into time, and its own shape for the legs in the answer.
 */
abstract class Routes extends Events {
  protected abstract readonly speed: number
  private drawn: (Polyline | Marker)[] = []
  /**
   * Goes up with every clear, so a drawing still waiting can tell that it is out of date.
   */
  private turn = 0
  constructor(protected options: RouteOptions = {}) {
    super()
  }
  protected abstract told(legs: Leg[]): object

  search(
    from: PointLike | { keyword: string }[],
    to: PointLike | Answer<object>,
    third?: Answer<object> | object,
    fourth?: Answer<object>,
  ) {
    // The callback may be the second, third or fourth argument, depending on whether keywords or
    // points were given and whether options came between. The first function found is taken.
    const reply = [to, third, fourth].find((given) => typeof given === 'function') as Answer<object> | undefined
    // A list of keywords is located one by one, and only the first and last count as ends. If
    // either can't be located there are no legs, and the answer is "no_data".
    const ends =
      Array.isArray(from) && typeof from[0] === 'object'
        ? (from as { keyword: string }[]).map(({ keyword }) => locate(keyword))
        : [LngLat.from(from as PointLike), LngLat.from(to as PointLike)]
    const [start, end] = [ends[0], ends.at(-1)]
    const legs = start && end ? findRoute(start, end) : []
    const distance = Math.round(legs.reduce((sum, leg) => sum + leg.distance, 0))
    // Walking 500 metres at 1.25 gives 400.
    const time = Math.round(distance / this.speed)
    const { map } = this.options
    this.clear()
    // Read after clear has raised it. Taken earlier, it would never match, and the route would not
    // be drawn.
    const { turn } = this
    // A route that was cleared before its answer came isn't drawn.
    if (legs.length && map)
      setTimeout(() => {
        if (turn === this.turn) this.draw(map, legs, start!, end!)
      }, laterBy)
    answer(
      this,
      reply,
      legs.length
        ? {
            info: 'OK',
            count: 1,
            origin: start,
            destination: end,
            start: { location: start },
            end: { location: end },
            routes: [{ distance, time, ...this.told(legs) }],
          }
        : undefined,
    )
  }
  clear() {
    for (const overlay of this.drawn) overlay.setMap(null)
    this.drawn = []
    this.turn++
  }

  /**
   * Everything added here is kept in drawn, which is what the next clear takes off the map. The
   * view is fitted unless autoFitView is set to false.
   */
  private draw(map: StandInMap, legs: Leg[], start: LngLat, end: LngLat) {
    const { hideMarkers, autoFitView = true, isOutline, outlineColor = '#ffffff' } = this.options
    this.drawn.push(
      new Polyline({
        map,
        path: legs.flatMap(({ path }) => path),
        strokeColor: '#2e9e5b',
        strokeWeight: 6,
        strokeOpacity: 0.9,
        isOutline,
        outlineColor,
        borderWeight: 1,
        showDir: true,
        zIndex: 50,
      }),
    )
    if (!hideMarkers)
      this.drawn.push(
        new Marker({ map, position: start, title: '起点' }),
        new Marker({ map, position: end, title: '终点' }),
      )
    if (autoFitView) map.setFitView(this.drawn)
  }
}
/**
 * One entry per leg. A road without a name keeps its empty string in road and is called "无名道路"
 * only in the instruction, which ends with the turn: "沿无名道路行驶120米左转".
 */
const steps = (legs: Leg[]) =>
  legs.map(({ road, path, distance, turn }) => ({
    road,
    path,
    distance: Math.round(distance),
    time: Math.round(distance / 5),
    start_location: path[0],
    end_location: path.at(-1),
    action: turn,
    instruction: `沿${road || '无名道路'}行驶${Math.round(distance)}米${turn}`,
    orientation: '',
    assistant_action: '',
  }))
export class Riding extends Routes {
  protected readonly speed = 4.4
  protected told(legs: Leg[]) {
    return { rides: steps(legs) }
  }
}
export class Walking extends Routes {
  protected readonly speed = 1.25
  protected told(legs: Leg[]) {
    return { steps: steps(legs) }
  }
}
export class Driving extends Routes {
  protected readonly speed = 8
  protected told(legs: Leg[]) {
    return { steps: steps(legs), policy: '速度最快', tolls: 0, tolls_distance: 0, restriction: 0 }
  }
}

// Weather and position

const skies = ['晴', '多云', '多云', '阴', '小雨', '晴', '多云', '阵雨']
const winds = ['东南', '南', '东', '东北', '西南']
/**
 * The error comes first and is null on success, unlike the status strings of the other services.
 */
type WeatherAnswer = (error: null | { info: string }, data: object | undefined) => void
export class Weather extends Events {
  /** A day and a place always have the same sky. */
  private day(place: string, ahead: number) {
    // Whole days since 1970 in UTC, so the weather changes at midnight UTC.
    const day = Math.floor(Date.now() / 86400000) + ahead
    // The seed grows by 7 a day. With eight skies that steps back by one entry, and with five
    // winds it moves on by two.
    const seed = [...place].reduce((sum, letter) => sum + letter.charCodeAt(0), day * 7)
    // Runs from 6 at the start of each 365 days to about 24 in the middle; the seed adds 0 to 4
    // degrees.
    const season = 15 - 9 * Math.cos(((day % 365) / 365) * 2 * Math.PI)
    return {
      sky: skies[seed % skies.length]!,
      warm: Math.round(season + (seed % 5)),
      wind: winds[seed % winds.length]!,
      date: new Date(day * 86400000),
    }
  }
  private place(city: string) {
    // A district's name or code has to match exactly; anything else is looked up as a place. The
    // answer then carries the name found, not the text asked for.
    return districts.find(({ name, adcode }) => name === city || adcode === city)?.name ?? findPlace(city)?.name
  }
  getLive(city: string, reply: WeatherAnswer) {
    const place = this.place(city)
    setTimeout(() => {
      if (!place) return reply({ info: 'INVALID_PARAMS' }, undefined)
      const { sky, warm, wind } = this.day(place, 0)
      reply(null, {
        info: 'OK',
        province: areaOf(findPlace(place)!.location).province,
        city: place,
        adcode: '',
        weather: sky,
        temperature: warm,
        windDirection: wind,
        windPower: '≤3',
        humidity: String(52 + (warm % 30)),
        reportTime: new Date().toLocaleString('sv'),
      })
    }, laterBy)
  }
  getForecast(city: string, reply: WeatherAnswer) {
    const place = this.place(city)
    // An unknown city is reported through the callback after the usual delay, with undefined as
    // data, and nothing is thrown.
    setTimeout(
      () =>
        reply(
          place ? null : { info: 'INVALID_PARAMS' },
          place
            ? {
                info: 'OK',
                province: '',
                city: place,
                adcode: '',
                reportTime: new Date().toLocaleString('sv'),
                forecasts: [0, 1, 2, 3].map((ahead) => {
                  // The night takes the sky of the following day, so four days of forecast look
                  // five days ahead. Day and night temperatures lie 3 above and 5 below the day's
                  // value. Sunday is 0 in JavaScript and becomes "7" here.
                  const { sky, warm, wind, date } = this.day(place, ahead)
                  return {
                    date: date.toISOString().slice(0, 10),
                    week: String(date.getUTCDay() || 7),
                    dayWeather: sky,
                    nightWeather: this.day(place, ahead + 1).sky,
                    dayTemp: warm + 3,
                    nightTemp: warm - 5,
                    dayWindDir: wind,
                    nightWindDir: wind,
                    dayWindPower: '1-3',
                    nightWindPower: '1-3',
                  }
                }),
              }
            : undefined,
        ),
      laterBy,
    )
  }
}

/** Where the map places this computer. */
export const here = new LngLat(106.67791, 26.44702)
export class CitySearch extends Events {
  getLocalCity(reply?: Answer<object>) {
    const { province, city, citycode, adcode } = areaOf(here)
    // The bounds come from the second entry of districts, so they depend on the order of that
    // list, while the names come from the position.
    const bounds = Bounds.around(districts[1]!.boundary)!
    answer(this, reply, { info: 'OK', province, city, citycode, adcode, bounds, rectangle: String(bounds) })
  }
}
