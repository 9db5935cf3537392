import type { Page } from '@playwright/test'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { serveMap } from '../../demo/map/service'
import { expect, test as base } from '../pageErrors'

type Service = Record<string, any> // eslint-disable-line @typescript-eslint/no-explicit-any -- the page's own script, seen from outside
declare const AMap: Service, map: Service, log: string[]

const plugins = [
  'PolygonEditor',
  'Geocoder',
  'PlaceSearch',
  'AutoComplete',
  'DistrictSearch',
  'Riding',
  'Weather',
  'Geolocation',
  'MoveAnimation',
]
  .map((name) => `AMap.${name}`)
  .join()

/** A page that is nothing but a map of the town's centre. */
const test = base.extend<{ origin: string; town: Page }>({
  origin: async ({}, use) => {
    const server = createServer((request, response) => {
      const url = new URL(request.url!, 'http://localhost')
      if (url.pathname.startsWith('/map/')) void serveMap(request, response, url)
      else
        response
          .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' })
          .end(
            `<body style="margin:0"><div id="map" style="height:100vh"></div><script src="/map/maps?v=2.0&plugin=${plugins}"></script>`,
          )
    })
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
    await use(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
    server.close()
  },
  town: async ({ page, origin }, use) => {
    await page.goto(origin)
    await page.evaluate(
      () =>
        new Promise((resolve) => {
          Object.assign(window, {
            log: [],
            map: new AMap.Map('map', { zoom: 15, center: [106.67347, 26.443786], viewMode: '3D' }),
          })
          map.on('complete', resolve)
        }),
    )
    await use(page)
  },
})

const heard = (page: Page) => () => page.evaluate(() => log)
const under = (page: Page, x: number, y: number) =>
  page.evaluate(([x, y]) => String(map.containerToLngLat([x!, y!])), [x, y])

for (const pitch of [0, 50]) {
  test(`the ground stays under the hand, tilted by ${pitch}`, async ({ town }) => {
    await town.evaluate((pitch) => {
      map.on(['movestart', 'moveend'], ({ type }: Service) => log.push(type))
      map.setPitch(pitch, true)
    }, pitch)
    if (pitch) await expect.poll(heard(town)).toEqual(['movestart', 'moveend'])
    await town.evaluate(() => {
      log.length = 0
    })
    const held = await under(town, 600, 400)
    await town.mouse.move(600, 400)
    await town.mouse.down()
    await town.mouse.move(750, 470, { steps: 5 })
    await town.waitForTimeout(120)
    await town.mouse.up()
    expect(await under(town, 750, 470)).toBe(held)
    await town.mouse.wheel(0, -100)
    await expect.poll(() => town.evaluate(() => map.getZoom())).toBeGreaterThan(15)
    expect(await under(town, 750, 470)).toBe(held)
    await expect.poll(heard(town)).toEqual(['movestart', 'moveend', 'movestart', 'moveend'])
  })
}

test('a polygon is drawn by clicks, meets its neighbour, and is changed at its corners', async ({ town }) => {
  await town.evaluate(() => {
    const path = [
      [200, 200],
      [500, 200],
      [500, 400],
    ].map((pixel) => map.containerToLngLat(pixel))
    const neighbour = new AMap.Polygon({ map, path })
    const editor = new AMap.PolygonEditor(map)
    editor.addAdsorbPolygons(neighbour)
    editor.on(['add', 'adjust', 'addnode', 'removenode', 'end'], ({ type, target }: Service) => {
      if (editor.getTarget() === target) log.push(`${type} ${target.getPath().length}`)
    })
    map.on('rightclick', () => log.push('map heard the right button'))
    Object.assign(window, { editor, neighbour })
    editor.open()
  })
  for (const [x, y] of [
    [505, 204],
    [800, 220],
    [850, 420],
    [600, 500],
  ] as const)
    await town.mouse.click(x, y)
  await town.evaluate(() => {
    log.length = 0
  })
  await town.mouse.click(700, 300, { button: 'right' })
  await expect.poll(heard(town)).toEqual(['map heard the right button', 'add 4'])
  expect(
    await town.evaluate(() => {
      const { editor, neighbour } = window as unknown as Service
      return String(editor.getTarget().getPath()[0]) === String(neighbour.getPath()[1])
    }),
  ).toBe(true)

  await town.mouse.move(850, 420)
  await town.mouse.down()
  await town.mouse.move(900, 470, { steps: 3 })
  await town.mouse.up()
  await town.mouse.click(600, 500)
  await town.mouse.click(650, 212)
  await town.evaluate(() => (window as unknown as Service).editor.close())
  expect((await heard(town)()).slice(2)).toEqual(['adjust 4', 'removenode 3', 'addnode 4', 'end 4'])
})

test('markers are dragged, walk, and keep a click from the map', async ({ town }) => {
  await town.evaluate(() => {
    const marker = new AMap.Marker({
      map,
      position: map.containerToLngLat([400, 300]),
      draggable: true,
      title: '中转站',
    })
    marker.on(['click', 'dragend', 'moveend'], ({ type }: Service) => log.push(type))
    map.on('click', () => log.push('map'))
    Object.assign(window, { marker })
  })
  const marker = town.getByTitle('中转站')
  await marker.click()
  await town.mouse.click(700, 600)
  await marker.hover()
  await town.mouse.down()
  await town.mouse.move(600, 500, { steps: 4 })
  await town.mouse.up()
  expect(await heard(town)()).toEqual(['click', 'map', 'dragend'])
  await town.evaluate(() =>
    (window as unknown as Service).marker.moveTo(map.containerToLngLat([200, 200]), { speed: 100000 }),
  )
  await expect.poll(heard(town)).toEqual(['click', 'map', 'dragend', 'moveend'])
  expect(await town.evaluate(() => String((window as unknown as Service).marker.getPosition()))).toBe(
    await under(town, 200, 200),
  )
})

test('addresses, places, ways and weather of the town', async ({ town }) => {
  const ask = <Result>(plugin: string, method: string, ...given: unknown[]) =>
    town.evaluate(
      ([plugin, method, given]) =>
        new Promise<{ status: string | null; result: Result }>((resolve) => {
          new AMap[plugin as string]({ extensions: 'all', subdistrict: 0 })[method as string](
            ...(given as unknown[]),
            (status: string | null, result: Result) =>
              resolve({ status, result: JSON.parse(JSON.stringify(result)) as Result }),
          )
        }),
      [plugin, method, given],
    )

  const found = await ask<{ geocodes: { location: [number, number] }[] }>(
    'Geocoder',
    'getLocation',
    '青禾市人民路120号海棠苑',
  )
  const back = await ask<{ regeocode: { formattedAddress: string } }>(
    'Geocoder',
    'getAddress',
    found.result.geocodes[0]!.location,
  )
  expect(back.result.regeocode.formattedAddress).toMatch(/^云岭省青禾市城西区.+街道人民路1\d\d号/)

  const stations = await ask<{ poiList: { pois: { name: string }[] } }>('PlaceSearch', 'search', '青禾站')
  expect(stations.result.poiList.pois[0]!.name).toBe('青禾站')
  expect((await ask('PlaceSearch', 'search', '没有这个地方')).status).toBe('no_data')

  const district = await ask<{ districtList: { boundaries: unknown[][] }[] }>('DistrictSearch', 'search', '城东区')
  expect(district.result.districtList[0]!.boundaries[0]!.length).toBeGreaterThan(20)

  const way = await ask<{ routes: { distance: number; time: number }[] }>(
    'Riding',
    'search',
    [106.655, 26.436],
    [106.69, 26.45],
  )
  expect(way.result.routes[0]!.distance).toBeGreaterThan(3800)
  expect(way.result.routes[0]!.distance).toBeLessThan(6500)

  const weather = await ask<{ info: string; city: string }>('Weather', 'getLive', '城东区')
  expect(weather).toMatchObject({ status: null, result: { info: 'OK', city: '城东区' } })
})

test('a plugin is there only once it was asked for', async ({ town }) => {
  expect(
    await town.evaluate(async () => {
      const before = 'CitySearch' in AMap
      await new Promise((resolve) => AMap.plugin('AMap.CitySearch', resolve))
      return [before, 'CitySearch' in AMap]
    }),
  ).toEqual([false, true])
})
