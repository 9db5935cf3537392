/*
 * Ranks cities by visitors and joins them to known coordinates for a map, with a size for each
 * point.
 */
import { add } from '@/core/money'
import { cityCoordinates, type CityCoordinate } from './cityCoordinates'

export type CityUsage = Partial<Record<string, { uv?: number } | null>>
export type CityPoint = CityCoordinate & { uv: number }

const topCities = 5

/** The cities that can be placed, busiest first. An unknown city among the busiest keeps its rank. */
export function cityPoints(usage: CityUsage) {
  const ranked = Object.entries(usage)
    .map(([name, figures]) => ({ name, uv: add(figures?.uv) }))
    .sort((a, b) => b.uv - a.uv)
  const place = (city: { name: string; uv: number }): CityPoint[] => {
    // Matches by containment, so '北京市' finds '北京'; the first match in the list wins.
    const known = cityCoordinates.find(({ name }) => city.name.includes(name))
    return known ? [{ ...known, ...city }] : []
  }
  return { all: ranked.flatMap(place), top: ranked.slice(0, topCities).flatMap(place) }
}

/**
 * The steps join at 1000, where 1000 / 100 is 10 again; 2500 gives 25.
 */
export function pointSize(uv: number, smallest: number) {
  if (uv < 50) return smallest
  return uv < 1000 ? 10 : uv / 100
}
