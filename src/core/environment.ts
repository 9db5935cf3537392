/** The settings of a build. Each is given as an environment variable of the same name; README.md lists them. */
const given = import.meta.env as Record<string, string | undefined>
const setting = (name: string, fallback: string) => given[`CONSOLE_${name}`] || fallback

export const environment = {
  /** The platform's API host, such as "https://api.example.com"; without one the console talks to the origin it was loaded from. */
  apiHost: setting('API_HOST', '').replace(/\/+$/, ''),
  /** The object storage's own domain: files behind another one are asked for their size in a second way too. */
  ossDomain: setting('OSS_DOMAIN', 'aliyuncs.com'),
  /** Where the footer's filing numbers can be looked up, and where harmful content is reported. */
  icpQuery: setting('ICP_QUERY', 'https://beian.miit.gov.cn/'),
  policeQuery: setting('POLICE_QUERY', 'https://beian.mps.gov.cn/'),
  reportCentre: setting('REPORT_CENTRE', 'https://www.12377.cn/'),
  /** Answers JSON with the `latitude` and `longitude` of whoever asks: maps begin there. */
  ipPosition: setting('IP_POSITION', 'https://get.geojs.io/v1/ip/geo.json'),
  /** Where the robots of enterprise-WeChat groups take their messages; the account page keeps only a robot's key. */
  wxWorkRobot: setting('WX_WORK_ROBOT', 'https://qyapi.weixin.qq.com'),
  /** The help centres of platform, agents and shops, where the system configuration names none. */
  helpSys: setting('HELP_SYS', ''),
  helpAgent: setting('HELP_AGENT', ''),
  helpMerchant: setting('HELP_MERCHANT', ''),
}

/** The address that the REST API, the realtime socket and the map proxy share. */
export const apiHost = () => environment.apiHost || (typeof location === 'undefined' ? '' : location.origin)
