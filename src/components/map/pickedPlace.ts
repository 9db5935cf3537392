import { fullUrl } from '@/components/globals/globals'
import type { Regeocode } from './mapService'
import { partText } from './questions'

export interface PickedPlace {
  address: string
  province: string
  city: string
  district: string
  lat: number
  lng: number
}

/** A point with its address. Where a city lies directly under the state, the province stands for it; a place without a district tells its township. */
export function placeOf(
  { lat, lng }: { lat: number; lng: number },
  address: string,
  { province, city, district, township }: Regeocode['addressComponent'],
): PickedPlace {
  const cityName = partText(city) || partText(province)
  return {
    address,
    province: partText(province),
    city: cityName,
    district: partText(district) || partText(township) || cityName,
    lat,
    lng,
  }
}

/** The console's pin: its picture, how large it is drawn, and which of its pixels marks the place. */
export const pin = {
  size: [58.5, 65.9],
  tip: [29.25, 47],
  url: () => fullUrl('assets/map/location.png', true, 200, 200),
} as const
