const { CONSOLE_TITLE: title = 'Lumaro外卖', CONSOLE_UPDATE_FEED: feed, CSC_LINK, WIN_CSC_LINK } = process.env

/** How scripts/package.mjs makes installers of the application that it laid out. */
export default {
  appId: 'com.lumaro.console',
  productName: title,
  directories: { app: 'release/desktop', output: 'release/installers' },
  files: ['**/*'],
  icon: 'public/icon-512.png',
  // The host carries its libraries: no modules are added.
  beforeBuild: () => false,
  // The system loads the serial port's native parts only from plain files.
  asarUnpack: ['prebuilds/**'],
  electronFuses: {
    runAsNode: false,
    enableNodeOptionsEnvironmentVariable: false,
    enableNodeCliInspectArguments: false,
    onlyLoadAppFromAsar: true,
    enableEmbeddedAsarIntegrityValidation: true,
    enableCookieEncryption: true,
    grantFileProtocolExtraPrivileges: false,
  },
  // Certificates come from the environment. With one at hand, an installer that could not be signed is a failure.
  forceCodeSigning: Boolean(CSC_LINK || WIN_CSC_LINK),
  win: { target: 'nsis', verifyUpdateCodeSignature: true },
  mac: { target: ['dmg', 'zip'], category: 'public.app-category.business', hardenedRuntime: true },
  linux: { target: 'AppImage', category: 'Office' },
  publish: feed ? [{ provider: 'generic', url: feed }] : null,
}
