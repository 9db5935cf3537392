import NProgress from 'nprogress'

/** The thin bar at the top of the page while a screen is on its way. */
NProgress.configure({ showSpinner: false })

export const progress = {
  start: () => {
    NProgress.start()
  },
  done: () => {
    NProgress.done()
  },
}
