import './progress.css'

/** The thin bar at the top of the page while a screen is on its way. */
const bar = Object.assign(document.createElement('div'), { className: 'page-progress' })

/** Most screens are there sooner than this (ms): a bar that flashes by would only hold them up. */
const showDelay = 100
let timer: ReturnType<typeof setTimeout> | undefined

export const progress = {
  start: () => {
    timer ??= setTimeout(() => document.body.append(bar), showDelay)
  },
  done: () => {
    clearTimeout(timer)
    timer = undefined
    bar.remove()
  },
}
