/**
 * Supplies the colours of the charts and builds an ECharts theme object from them, once for each
 * mode. Series take their colours from the list in order, and its first entry doubles as the
 * accent for pointers, zoom handles, the timeline and the gauge, so reordering the list recolours
 * those too. Only texts, axes, grid lines, legend and toolbox icons depend on the mode; the
 * tooltip stays white with dark text in both.
 */
export const palette = [
  '#2979ff',
  '#fead00',
  '#6739b6',
  '#19be6b',
  '#fa3534',
  '#2ec7c9',
  '#b6a2de',
  '#5ab1ef',
  '#ffb980',
  '#d87a80',
  '#8d98b3',
  '#e5cf0d',
  '#97b552',
  '#95706d',
  '#dc69aa',
  '#07a2a4',
  '#9a7fd1',
  '#588dd5',
  '#f5994e',
  '#c05050',
  '#59678c',
  '#c9ab00',
  '#7eb00a',
  '#6f5553',
  '#c14089',
]
/**
 * The cast to a one-element tuple makes `blue` a plain string even where indexed access may give
 * undefined.
 */
const [blue] = palette as [string]

/** The ECharts theme. In dark mode texts and axes are white and grid lines are dimmed. */
export function chartTheme(dark: boolean) {
  const ink = dark ? '#fff' : '#000'
  const quiet = dark ? '#3c3b43' : '#eee'
  // In light mode this is empty, which leaves the legend to the ECharts defaults.
  const legend = dark
    ? {
        textStyle: { color: '#fff' },
        pageTextStyle: { color: '#fff' },
        inactiveColor: '#5f5d67',
        inactiveBorderColor: '#5f5d67',
      }
    : {}
  // Category and value axes share this one object, so a change here reaches both. `splitLine`
  // takes a list of colours to alternate between; with one entry all lines look alike.
  const axis = {
    axisLine: { lineStyle: { color: ink } },
    axisLabel: { color: ink },
    splitLine: { lineStyle: { color: [quiet] } },
  }
  // Despite the name, it covers both directions: `color` and `borderColor` paint candles that
  // close above their opening, the keys ending in 0 those that close below.
  const rising = { color: '#d87a80', color0: blue, borderColor: '#d87a80', borderColor0: blue }
  return {
    color: palette,
    darkMode: dark,
    title: { textStyle: { fontWeight: 'normal', color: ink } },
    legend,
    visualMap: { itemWidth: 15, color: [blue, '#e0ffff'] },
    toolbox: { iconStyle: { borderColor: dark ? '#fff' : blue } },
    tooltip: {
      backgroundColor: '#ffffff',
      textStyle: { color: '#45444b' },
      axisPointer: {
        type: 'line',
        lineStyle: { color: blue },
        crossStyle: { color: blue },
        shadowStyle: { color: 'rgba(200,200,200,0.2)' },
      },
    },
    dataZoom: { dataBackgroundColor: '#efefff', fillerColor: 'rgba(182,162,222,0.2)', handleColor: blue },
    grid: { borderColor: quiet },
    categoryAxis: axis,
    valueAxis: axis,
    timeline: {
      lineStyle: { color: blue },
      controlStyle: { color: blue, borderColor: blue },
      symbol: 'emptyCircle',
      symbolSize: 3,
    },
    pie: { label: { color: ink } },
    line: { smooth: true, symbol: 'emptyCircle', symbolSize: 3 },
    candlestick: { itemStyle: rising },
    scatter: { symbol: 'circle', symbolSize: 4 },
    map: {
      label: { color: '#d87a80' },
      itemStyle: { areaColor: '#ddd', borderColor: '#eee' },
      emphasis: { itemStyle: { areaColor: '#fe994e' } },
    },
    graph: { color: palette },
    gauge: {
      axisLine: {
        lineStyle: {
          width: 10,
          color: [
            [0.2, blue],
            [0.8, '#5ab1ef'],
            [1, '#d87a80'],
          ],
        },
      },
      axisTick: { splitNumber: 10, length: 15, lineStyle: { color: 'auto' } },
      splitLine: { length: 22, lineStyle: { color: 'auto' } },
      pointer: { width: 5 },
    },
  }
}
