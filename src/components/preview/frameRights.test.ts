// @vitest-environment happy-dom
import { createApp, h } from 'vue'
import { afterEach, expect, it } from 'vitest'
import WebFrame from './WebFrame.vue'

// Runs even after a failed expectation, so the desktop case can't leak into another test.
afterEach(() => {
  delete window.electronAPI
})

/** What the site in the frame may do besides showing itself; nothing where it isn't shown. */
function rightsOf(src: string) {
  const place = document.createElement('div')
  const app = createApp(() => h(WebFrame, { src, title: '' }))
  app.component('ElEmpty', { render: () => null })
  app.mount(place)
  const rights = place.querySelector('iframe')?.getAttribute('sandbox')
  // An empty list means that the frame is shown with none of these rights; `undefined` means that
  // there is no iframe.
  return rights && [...rights.matchAll(/popups|top-navigation|modals|downloads/g)].map(String)
}

it('another site never steers the console, and opens no windows in the desktop application', () => {
  expect(rightsOf('https://help.example/')).toEqual(['popups'])
  window.electronAPI = {} as typeof window.electronAPI
  // The same address loses its popups once `electronAPI` exists.
  expect(rightsOf('https://help.example/')).toEqual([])
  // It is still set here. None of these addresses gets a frame, not even one without a scheme.
  for (const address of ['javascript:alert(1)', 'data:text/html,x', 'lumaro://console/', '//help.example', ''])
    expect(rightsOf(address)).toBeUndefined()
})
