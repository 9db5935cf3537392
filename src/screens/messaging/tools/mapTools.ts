/*
 * Answers the assistant's questions about addresses and weather through the AMap service. A
 * position comes from the arguments or from the stored address, and `regeocode` turns it into
 * address parts. For weather without a named city, those parts supply the place to ask about. Both
 * lookups first go through `loadAIMapPlugin`, which loads the map and the plugin they need.
 */
import { loadAMap } from '@/components/map/amap'
import type { DayWeather, LiveWeather, MapService } from '@/components/map/mapService'
import { partText } from '@/components/map/questions'
import { store } from '@/store'
import { describe, logEvent } from './log'

type Arguments = Record<string, unknown>
interface Position {
  lat: number
  lng: number
  /** "argument", or where the stored position came from. */
  __source: string
}

const loadTimeout = 8000
/**
 * `Number` would turn an empty string or null into 0, which is a valid coordinate. NaN marks them
 * as missing.
 */
const coordinate = (value: unknown) => (value === '' ? NaN : Number(value ?? NaN))

/** The stored position, if a person chose it and it lies in the country. */
export function getAIDefaultPosition(): Position | null {
  const stored = store.state.dispatch.defaultAddress
  const [lat, lng] = [coordinate(stored?.lat), coordinate(stored?.lng)]
  const source = stored?.source || 'frontend'
  const isUsable = !['ip', 'default'].includes(source) && lat >= 3 && lat <= 54 && lng >= 73 && lng <= 136
  return isUsable ? { lat, lng, __source: source } : null
}

export function resolveAIPosition(args: Arguments): Position {
  const stored = getAIDefaultPosition()
  const given = { lat: args.lat ?? args.latitude, lng: args.lng ?? args.longitude }
  const [lat, lng] = [coordinate(given.lat ?? stored?.lat), coordinate(given.lng ?? stored?.lng)]
  if (!Number.isFinite(lat) || !Number.isFinite(lng)) throw new Error('当前没有可用的位置，请告诉我城市名')
  // `??` lets a given 0 count as given.
  const isGiven = (given.lat ?? given.lng ?? null) !== null
  // With nothing given, finite coordinates can only have come from the stored position, so it
  // isn't null here.
  return { lat, lng, __source: isGiven ? 'argument' : stored!.__source }
}

function withinTime<Result>(work: Promise<Result>, message: string) {
  return new Promise<Result>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), loadTimeout)
    // Whichever settles first decides, and a later result is ignored. The timeout doesn't stop the
    // work itself.
    void work.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

async function loadAIMapPlugin(plugin: 'Geocoder' | 'Weather'): Promise<MapService> {
  const service = await withinTime(loadAMap(), '高德地图加载超时')
  const name = `AMap.${plugin}`
  const isPresent = () => plugin in service
  if (isPresent()) return service
  if (typeof service.plugin !== 'function') throw new Error('高德地图插件加载能力不可用')
  await withinTime(new Promise<void>((resolve) => service.plugin([name], resolve)), `高德地图插件加载超时：${name}`)
  // The callback carries no result, so only the plugin's presence shows that it was loaded.
  if (!isPresent()) throw new Error(`高德地图插件不可用：${name}`)
  return service
}

export async function regeocode({ lat, lng, __source: source }: Position) {
  const { Geocoder } = await loadAIMapPlugin('Geocoder')
  type Reply = Parameters<Parameters<InstanceType<typeof Geocoder>['getAddress']>[1]>
  // AMap takes the longitude first. The promise resolves for failures too, so that the status can
  // be logged and named in the error below.
  const [status, result] = await new Promise<Reply>((resolve) =>
    new Geocoder().getAddress([lng, lat], (...reply) => resolve(reply)),
  )
  const address = status === 'complete' ? result?.regeocode : undefined
  if (!address) {
    logEvent('amap_regeocode_failed', { status, lat, lng, source, result }, 'warn')
    throw new Error(`高德地图地址解析失败：${status}`)
  }
  const parts: Record<string, unknown> = { ...address.addressComponent }
  // A municipality such as Beijing may come without a city, so its province name takes that place.
  return {
    lat,
    lng,
    formatted_address: address.formattedAddress ?? '',
    province: partText(parts.province),
    city: partText(parts.city) || partText(parts.province),
    district: partText(parts.district),
    township: partText(parts.township),
    adcode: partText(parts.adcode),
    citycode: partText(parts.citycode),
  }
}

const forecastDay = (day: DayWeather) => ({
  date: day.date ?? '',
  week: day.week ?? '',
  day_weather: day.dayWeather ?? '',
  night_weather: day.nightWeather ?? '',
  day_temp: day.dayTemp ?? '',
  night_temp: day.nightTemp ?? '',
  day_wind: day.dayWindDir ?? '',
  night_wind: day.nightWindDir ?? '',
  day_power: day.dayWindPower ?? '',
  night_power: day.nightWindPower ?? '',
})

async function weatherOf(place: string) {
  if (!place) throw new Error('缺少城市或经纬度')
  const weather = new (await loadAIMapPlugin('Weather')).Weather()
  // Without live weather the whole query fails, whereas a failed forecast below only leaves an
  // empty list.
  const live = await new Promise<LiveWeather>((resolve, reject) =>
    weather.getLive(place, (error, answer) =>
      !error && answer?.info === 'OK'
        ? resolve(answer)
        : reject(new Error(`高德地图天气查询失败：${describe(error || answer?.info)}`)),
    ),
  )
  const days = await new Promise<DayWeather[]>((resolve) =>
    weather.getForecast(place, (error, answer) => resolve((!error && answer?.forecasts) || [])),
  )
  return {
    live: {
      weather: live.weather ?? '',
      temperature: live.temperature ?? '',
      wind_direction: live.windDirection ?? '',
      wind_power: live.windPower ?? '',
      humidity: live.humidity ?? '',
      report_time: live.reportTime ?? '',
    },
    forecast: days.map(forecastDay),
  }
}

async function placeOf(location: Position) {
  const { lat, lng, __source: source } = location
  const startedAt = Date.now()
  logEvent('amap_weather_regeocode_start', { lat, lng, source })
  const address = await regeocode(location)
  // The narrowest name that isn't empty wins.
  const city = (address.district || address.city || address.province).trim()
  const { adcode } = address
  logEvent('amap_weather_regeocode_end', { lat, lng, source, city, adcode, duration_ms: Date.now() - startedAt })
  return { city, location, address }
}

export async function amapWeather(args: Arguments) {
  const startedAt = Date.now()
  // A named city needs no position, so this path works even when none is stored.
  const place = args.city
    ? { city: String(args.city).trim(), location: null, address: null }
    : await placeOf(resolveAIPosition(args))
  // The area code is preferred, as names can be shared by several districts. A named city has no
  // address, so its name is used.
  const weather = await weatherOf(place.address?.adcode || place.city)
  return { ...place, ...weather, duration_ms: Date.now() - startedAt }
}
