/** The colours of a map. */
export interface Palette {
  sea: string
  land: string
  fields: [string, string, string]
  wood: string
  urban: string
  park: string
  court: string
  campus: string
  works: string
  track: string
  plaza: string
  mass: string
  water: string
  shore: string
  /**
   * From here to motorwayKerb stand the seven keys that roadNet replaces; the others stay as the
   * ground palette has them.
   */
  lane: string
  side: string
  main: string
  motorway: string
  kerb: string
  mainKerb: string
  motorwayKerb: string
  rail: string
  sleeper: string
  roof: string
  roofEdge: string
  wall: string
  shade: string
  text: string
  strong: string
  faint: string
  onWater: string
  onPark: string
  halo: string
  /** The air in front of the far ground of a tilted map. */
  haze: string
}

/**
 * The haze repeats the land colour as bare red, green and blue numbers: #eef0e6 is 238,240,230.
 * Whoever changes land has to change haze too if both are to stay equal. Unlike halo, it is no
 * complete CSS colour and needs rgb() or rgba() around it.
 */
const light: Palette = {
  sea: '#b5d4e6',
  land: '#eef0e6',
  fields: ['#ebeee1', '#e8ede0', '#eceee0'],
  wood: '#cfe2c4',
  urban: '#f3f1ec',
  park: '#cde5bf',
  court: '#eef2e4',
  campus: '#f3ecdc',
  works: '#eeebe9',
  track: '#e6c0a8',
  plaza: '#ebe4d6',
  mass: '#ede9e2',
  water: '#a9d0e8',
  shore: '#94c0dc',
  lane: '#ffffff',
  side: '#ffffff',
  main: '#fdebbd',
  motorway: '#fbc778',
  kerb: '#dcd8cf',
  mainKerb: '#e4cf98',
  motorwayKerb: '#dfa550',
  rail: '#b9b6b1',
  sleeper: '#f7f6f3',
  roof: '#e9e5de',
  roofEdge: '#d6d0c6',
  wall: '#d9d3c9',
  shade: '#cbc4b8',
  text: '#5b6068',
  strong: '#34393f',
  faint: '#858a91',
  onWater: '#4c86aa',
  onPark: '#4f8244',
  halo: 'rgba(255,255,255,.92)',
  haze: '238,240,230',
}
/**
 * Here too the haze equals the land: #1a2028 is 26,32,40.
 */
const dark: Palette = {
  sea: '#10202f',
  land: '#1a2028',
  fields: ['#1c232a', '#1d252b', '#1b222b'],
  wood: '#1c2b29',
  urban: '#1f262f',
  park: '#1f332d',
  court: '#212a31',
  campus: '#262a31',
  works: '#23282f',
  track: '#463a38',
  plaza: '#2c313a',
  mass: '#262d37',
  water: '#14304a',
  shore: '#1b3c59',
  lane: '#2f3843',
  side: '#35404d',
  main: '#4a5362',
  motorway: '#6d5f46',
  kerb: '#181e25',
  mainKerb: '#181e25',
  motorwayKerb: '#2a2620',
  rail: '#39414b',
  sleeper: '#232a32',
  roof: '#2d3641',
  roofEdge: '#3b4551',
  wall: '#252d37',
  shade: '#20272f',
  text: '#9aa6b4',
  strong: '#d0d8e1',
  faint: '#74808d',
  onWater: '#5f92b6',
  onPark: '#6d9a78',
  halo: 'rgba(20,26,33,.9)',
  haze: '26,32,40',
}
/**
 * The haze differs from the land here, which would be 61,74,52.
 */
const satellite: Palette = {
  sea: '#0f2a3f',
  land: '#3d4a34',
  fields: ['#4a5539', '#3b4c33', '#55583c'],
  wood: '#26382a',
  urban: '#56564c',
  park: '#34492f',
  court: '#4c5540',
  campus: '#5b5a49',
  works: '#6a6a66',
  track: '#8a5545',
  plaza: '#807c70',
  mass: '#77746a',
  water: '#1d3d4a',
  shore: '#2a4c55',
  lane: '#77766d',
  side: '#86857c',
  main: '#96958b',
  motorway: '#a19e90',
  kerb: '#4a4b42',
  mainKerb: '#55564c',
  motorwayKerb: '#5d5c50',
  rail: '#6e6a62',
  sleeper: '#57544c',
  roof: '#8b8880',
  roofEdge: '#6c6a62',
  wall: '#625f57',
  shade: '#53514a',
  text: '#f2f2ea',
  strong: '#ffffff',
  faint: '#d8d8cf',
  onWater: '#b9dcec',
  onPark: '#cfe6c0',
  halo: 'rgba(0,0,0,.6)',
  haze: '70,78,66',
}

/** The road net that can be laid over every ground. */
const roadNet: Partial<Palette> = {
  lane: '#efe6cd',
  side: '#f6edd2',
  main: '#ffd97a',
  motorway: '#ffb04d',
  kerb: '#b7a26a',
  mainKerb: '#c08f2e',
  motorwayKerb: '#b86e16',
}

/**
 * Compared with what follows the last slash, exactly and with regard to case. A bare "dark"
 * without any slash matches as well.
 */
const darkStyles = ['dark', 'grey', 'darkblue', 'blue']
/** "amap://styles/dark" and its relatives. */
export const isDark = (mapStyle: string) => darkStyles.includes(mapStyle.split('/').pop()!)
/**
 * The view from above wins over a dark style, and a style that is not listed gets the light
 * palette. With roads a new object is made, so the ground palettes stay as they are. Without them
 * the shared constant itself is returned, so a caller that wrote to it would recolour every later
 * map.
 */
export function paletteOf(mapStyle: string, { fromAbove = false, roads = false } = {}): Palette {
  const palette = fromAbove ? satellite : isDark(mapStyle) ? dark : light
  return roads ? { ...palette, ...roadNet } : palette
}
