import NProgress from 'nprogress'
import './progress.css'

/** The thin bar at the top of the page while a screen is on its way. */
NProgress.configure({
  showSpinner: false,
  // Its own markup has a role that doesn't exist.
  barSelector: '.bar',
  template: '<div class="bar"></div>',
})

/** Most screens are there sooner than this (ms): a bar that flashes by would only hold them up. */
const showDelay = 100
let timer: ReturnType<typeof setTimeout> | undefined

export const progress = {
  start: () => {
    timer ??= setTimeout(() => NProgress.start(), showDelay)
  },
  done: () => {
    clearTimeout(timer)
    timer = undefined
    NProgress.done()
  },
}
