import { environment } from '@/core/environment'

const usual = {
  dcloud: 'https://dev.dcloud.net.cn',
  amapConsole: 'https://console.amap.com',
  wechatOpen: 'https://open.weixin.qq.com',
  alipayOpen: 'https://open.alipay.com',
  mapHosts: ['https://restapi.amap.com', 'https://apis.map.qq.com', 'https://api.tianditu.gov.cn'],
  avatarHosts: ['https://thirdwx.qlogo.cn', 'https://wx.qlogo.cn'],
  weComImageHost: 'https://wework.qpic.cn',
  uploadRegions: {
    '华东-浙江': 'https://upload.qiniup.com',
    '华东-浙江2': 'https://upload-cn-east-2.qiniup.com',
    '华北-河北': 'https://upload-z1.qiniup.com',
    '华南-广东': 'https://upload-z2.qiniup.com',
    '北美-洛杉矶': 'https://upload-na0.qiniup.com',
    '亚太-新加坡': 'https://upload-as0.qiniup.com',
    '亚太-首尔': 'https://upload-ap-northeast-1.qiniup.com',
  },
  // Help pictures, as addresses or keys of the file storage; without one its place stays hidden.
  pushPicture: '',
  versionPicture: '',
  alipayKeyPicture: '',
}

/** The outside consoles, hosts and help pictures that the apps' screens name. */
export const addresses = { ...usual, ...(JSON.parse(environment.appAddresses) as Partial<typeof usual>) }

export const withoutScheme = (address: string) => address.replace('https://', '')
