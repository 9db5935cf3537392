import { ref, type Ref } from 'vue'
import { useNewest } from '@/core/newest'
import type { MapService, Place, Point, Tip } from './mapService'
import type { OpenMap } from './useMap'

/** The map service gives an empty list where a part of an address has no name. */
export const partText = (part: unknown) => (Array.isArray(part) ? part.join('') : String(part ?? ''))

/** Places all over the country that fit the words, the best first; none when nothing is found. */
export function searchPlaces(service: MapService, keyword: string): Promise<Place[]> {
  return new Promise((resolve) => {
    new service.PlaceSearch({ city: '全国', citylimit: false }).search(keyword, (status, result) =>
      resolve(status === 'complete' ? result.poiList.pois : []),
    )
  })
}

/** Names that go on from what is typed. */
export function suggestPlaces(service: MapService, words: string): Promise<Tip[]> {
  return new Promise((resolve) => {
    new service.AutoComplete({ city: '全国', citylimit: false }).search(words, (status, result) =>
      resolve(status === 'complete' ? result.tips : []),
    )
  })
}

export interface Address {
  text: string
  province: string
  city: string
  district: string
  township: string
}

/** The address of a point, or nothing when there is none. */
export function addressOf(service: MapService, point: Point): Promise<Address | undefined> {
  return new Promise((resolve) => {
    new service.Geocoder().getAddress(point, (status, result) => {
      if (status !== 'complete' || result.info !== 'OK') return resolve(undefined)
      const { formattedAddress, addressComponent: parts } = result.regeocode
      resolve({
        text: formattedAddress,
        province: partText(parts.province),
        city: partText(parts.city),
        district: partText(parts.district),
        township: partText(parts.township),
      })
    })
  })
}

export interface SeenArea {
  province: string
  city: string
  district: string
}
const restBeforeAsking = 1000

/** Names the area that the map shows, a second after it came to rest in another one. */
export function watchArea(open: OpenMap, changed: (area: SeenArea) => void) {
  const { map } = open
  let known = ''
  function lookUp() {
    if (open.closed) return
    map.getCity((found: Record<keyof SeenArea, unknown>) => {
      const [province = '', city = '', district = ''] = [found.province, found.city, found.district].map(partText)
      const name = district || city
      if (open.closed || !name || name === known) return
      known = name
      changed({ province, city: city || province, district })
    }, map.getCenter().toArray())
  }
  map.on('moveend', () => setTimeout(lookUp, restBeforeAsking))
  return { lookUp }
}

/** Today's weather at a place and, once it is known, tomorrow's. A failed question leaves the text as it was. */
export function useWeather(): { weather: Ref<string>; askWeather: (service: MapService, place: string) => void } {
  const weather = ref('')
  const questions = useNewest()
  function askWeather(service: MapService, place: string) {
    const isNewest = questions.begin()
    const source = new service.Weather()
    source.getLive(place, (error, live) => {
      if (error || live?.info !== 'OK' || !isNewest()) return
      weather.value = `${place} ${live.weather} ${live.temperature}℃`
      source.getForecast(place, (failed, forecast) => {
        const tomorrow = failed ? undefined : forecast?.forecasts[1]
        if (tomorrow && isNewest()) weather.value += `（明天 ${tomorrow.dayWeather}）`
      })
    })
  }
  return { weather, askWeather }
}
