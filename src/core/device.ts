const browser = typeof navigator === 'undefined' ? undefined : (navigator as Navigator & { deviceMemory?: number })

/** True on old cash-desk computers, where decorative animation is switched off. */
export const lowPerformanceDevice =
  !!browser &&
  (/Windows NT (5\.1|6\.0|6\.1)/.test(browser.userAgent) ||
    (browser.hardwareConcurrency ?? 8) <= 2 ||
    (browser.deviceMemory ?? 8) <= 2)
