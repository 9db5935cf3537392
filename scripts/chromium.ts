/** Only the last `--disable-features` counts, so ours repeats what Playwright turns off. */
const playwrightDefaults = [
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsUpgrades',
  'HttpsFirstBalancedModeAutoEnable',
  'LensOverlay',
  'MediaRouter',
  'PaintHolding',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'OptimizationHints',
  'NetworkTimeServiceQuerying',
  'AimEnabled',
  'PreconnectToSearch',
]
/** Chromium draws its own address bar as a web page, also when headless: over a second of CPU for each start. */
const browserChrome = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'PreloadTopChromeWebUI',
  'InitialWebUI',
  'WebUIReloadButton',
]

/** Turns these features of Chromium off, and what only costs time. */
export const withoutFeatures = (...features: string[]) =>
  `--disable-features=${[...playwrightDefaults, ...browserChrome, ...features].join()}`
