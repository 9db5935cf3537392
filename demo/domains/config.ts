import { withoutSignIn, type Domain } from '../kit'

export const config: Domain = {
  endpoints: {
    'GET config/baseConfig': withoutSignIn(({ platform }) => ({
      sys: {
        sys_title: 'Lumaro外卖', sys_icon: '', sys_front_logo: '', sys_base_copyright: '© 2026 Lumaro外卖',
        sys_icp: '云ICP备20260001号-1', sys_internet_register: '增值电信业务经营许可证 云B2-20260001', sys_gw: '云公网安备 53090002000001号', sys_food: '网络食品交易第三方平台备案 云食备2026001',
        help_sys: '', help_agent: '', help_merchant: '', amap_key: '', amap_code: '', score_label: '积分', balance_label: '余额',
        sys_login_video: '', sys_login_poster: '', sys_merchant_poster: '', sys_agent_poster: '',
        ...platform.settings.get('baseConfig'),
      },
      storage: { id: 0, url: `${platform.origin}/storage`, bucket: '' },
      audio: { merchant_new_order: '', merchant_accept: '', merchant_reminder: '', merchant_refund: '' },
      layout: { markDeliverer: '', markUser: '', markMerchant: '' },
    })),
    'GET config/domain': ({ platform }) => ({
      apiURL: platform.origin, appURL: `${platform.origin}/app`,
      data: { admin: { domain: 'localhost', CDN: '' }, h5: { domain: 'localhost', CDN: '' }, api: { domain: 'localhost', CDN: '' } },
    }),
  },
}
