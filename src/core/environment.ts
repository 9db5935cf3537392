/** The settings of a build. Each is given as an environment variable of the same name; docs/settings.md lists them. */
const given = import.meta.env as Record<string, string | undefined>
const setting = (name: string, fallback: string) => given[`CONSOLE_${name}`] || fallback

const host = setting('API_HOST', '').replace(/\/+$/, '')
const origin = typeof location === 'undefined' ? '' : location.origin
/** The URL of an external service. One that begins with "/" is relative to the API host. */
const service = (name: string, fallback: string) => setting(name, fallback).replace(/^\//, `${host || origin}/`)

export const environment = {
  /** The platform's API host, such as "https://api.example.com"; without one the console talks to the origin it was loaded from. */
  apiHost: host,
  /** Where the customer app lies, unless the platform's domain information says so: see `appURL()` in store/appLinks. */
  appURL: service('APP_URL', ''),
  /** The console's address on the web, for the links that the desktop application hands out: see `consoleLink`. */
  webURL: setting('WEB_URL', '').replace(/\/+$/, ''),
  /** The object storage's own domain. Pictures served from another domain get a second resize parameter. */
  ossDomain: setting('OSS_DOMAIN', 'aliyuncs.com'),
  /** Where the footer's filing numbers can be looked up, and where harmful content is reported. */
  icpQuery: setting('ICP_QUERY', 'https://beian.miit.gov.cn/'),
  policeQuery: setting('POLICE_QUERY', 'https://beian.mps.gov.cn/'),
  reportCentre: setting('REPORT_CENTRE', 'https://www.12377.cn/'),
  /** Where the State Council's rule on filing tax information, and the tax administration's notice on it, are published. */
  filingRegulation: setting('FILING_REGULATION', 'https://www.gov.cn/zhengce/'),
  filingNotice: setting('FILING_NOTICE', 'https://fgk.chinatax.gov.cn/'),
  /** The signing service's document base URL, such as "https://files.example.com/". Files there are not pictures. */
  contractFiles: setting('CONTRACT_FILES', ''),
  /** The id of the split agreement's document at the signing service. */
  splitAgreementFile: setting('SPLIT_AGREEMENT_FILE', ''),
  /** The rich-text editor's script; its styles are in the same folder. */
  editorScript: setting('EDITOR_SCRIPT', '/tinymce/tinymce.min.js'),
  /** A sample sound for spoken announcements: 16 kHz, mono, WAV. */
  voiceSample: setting('VOICE_SAMPLE', 'https://example.oss-cn-hangzhou.aliyuncs.com/ring.wav'),
  /** The speech service's product page and the recognition service's list of applications. */
  speechProduct: setting('SPEECH_PRODUCT', 'https://ai.aliyun.com/nls'),
  recognitionApps: setting('RECOGNITION_APPS', 'https://console.bce.baidu.com/ai/#/ai/ocr/app/list'),
  /** IP geolocation: returns JSON with `latitude` and `longitude`, which maps use as their initial centre. */
  ipPosition: service('IP_POSITION', 'https://get.geojs.io/v1/ip/geo.json'),
  /** The map service's script and its UI library. */
  mapScript: service('MAP_SCRIPT', 'https://webapi.amap.com/maps'),
  mapUIScript: service('MAP_UI_SCRIPT', 'https://webapi.amap.com/ui/1.1/main.js'),
  /** The map's web key and security code, if the system configuration has none. The second pair is the fallback. */
  mapKey: setting('MAP_KEY', ''),
  mapCode: setting('MAP_CODE', ''),
  mapSecondKey: setting('MAP_SECOND_KEY', ''),
  mapSecondCode: setting('MAP_SECOND_CODE', ''),
  /** The key whose security code the API host keeps and adds itself. */
  mapProxiedKey: setting('MAP_PROXIED_KEY', ''),
  /** The webhook base URL of enterprise-WeChat group robots; the account page stores only the key. */
  wxWorkRobot: setting('WX_WORK_ROBOT', 'https://qyapi.weixin.qq.com'),
  /** Where the ids of an advertisement's outside units are found, and pictures that show the place. */
  adConsole: setting('AD_CONSOLE', 'https://uniad.dcloud.net.cn/list/app'),
  adMiniProgramConsole: setting('AD_MINI_PROGRAM_CONSOLE', 'https://mp.weixin.qq.com/'),
  channelsConsole: setting('CHANNELS_CONSOLE', 'https://channels.weixin.qq.com/'),
  channelsIdPicture: setting('CHANNELS_ID_PICTURE', ''),
  channelsVideoPicture: setting('CHANNELS_VIDEO_PICTURE', ''),
  channelsTokenPicture: setting('CHANNELS_TOKEN_PICTURE', ''),
  /** The organisation number under which applications are filed at Suixing; without it the platform's first one. */
  suixingOrg: setting('SUIXING_ORG', ''),
  /** The download address of the print service. */
  printServiceDownload: setting('PRINT_SERVICE_DOWNLOAD', 'http://www.lodop.net/download.html'),
  /** Links to the vendors' pages for cloud device keys, as JSON from label to URL: {"飞鹅开放平台":"https://example.com"}. */
  deviceConsoles: setting('DEVICE_CONSOLES', '{}'),
  /** The picture hosts of platforms whose menus name pictures only by a key. */
  eleImageHost: service('ELE_IMAGE_HOST', ''),
  xiaoImageHost: service('0XIAO_IMAGE_HOST', ''),
  txldImageHost: service('TXLD_IMAGE_HOST', ''),
  /** The platforms from which the goods import fetches a menu itself. */
  blMenuHost: service('BL_MENU_HOST', ''),
  alyMenuHost: service('ALY_MENU_HOST', ''),
  txMenuHost: service('TX_MENU_HOST', ''),
  /** The content type under which that platform takes its form. */
  alyContentType: setting('ALY_CONTENT_TYPE', 'application/json; charset=utf-8'),
  /** A partner's server of the aggregated delivery service, offered in the team editor, and its name there. */
  svPartnerHost: service('SV_PARTNER_HOST', ''),
  svPartnerLabel: setting('SV_PARTNER_LABEL', '合作服务商'),
  /** Alipay's page that opens a scheme, for NFC tags. */
  alipayLinkPage: setting('ALIPAY_LINK_PAGE', 'https://render.alipay.com/p/s/ulink/dc0'),
  /** Outside consoles, hosts and help pictures of the client apps' screens, as JSON: see screens/apps/common/addresses. */
  appAddresses: setting('APP_ADDRESSES', '{}'),
  /** The user agreement that an update asks the operator to accept. */
  userAgreement: service('USER_AGREEMENT', ''),
  /** The web console of Alipay's cloud-run service, where the servers that run there are managed. */
  alipayCloudConsole: setting('ALIPAY_CLOUD_CONSOLE', 'https://cloudrun.cloud.alipay.com'),
  /** Payment pages on this domain open in a window of their own. */
  alipayPayDomain: setting('ALIPAY_PAY_DOMAIN', 'alipay.com'),
  /** The host of the maker's demo site, where menus may not be imported and shops not be linked to services. */
  demoSiteHost: setting('DEMO_SITE_HOST', ''),
  /** The help centres of platform, agents and shops, where the system configuration names none. */
  helpSys: service('HELP_SYS', ''),
  helpAgent: service('HELP_AGENT', ''),
  helpMerchant: service('HELP_MERCHANT', ''),
}

/** The address that the REST API, the realtime socket and the map proxy share. */
export const apiHost = () => environment.apiHost || origin

export const isDemoSite = () => !!environment.demoSiteHost && location.href.includes(environment.demoSiteHost)
