/*
 * Turns an Alipay mini-program's stored settings into a form, the form into the body that is
 * saved, and the saved settings into a build request. The campus ids may be stored as an object or
 * as JSON text, but the form holds an object.
 */
import type { AlipayAppConfig, CampusIds } from '@/api/records/takeoutSettings'
import { refuseAnswer } from '@/core/request'
import { apiURL } from '@/store/appLinks'
import { loadFileAddresses } from '@/store/fileAddresses'

const pictureSize = 800

export type AlipayForm = Omit<AlipayAppConfig, 'params'> & { params: CampusIds }

function campusIds(params: AlipayAppConfig['params']): Partial<CampusIds> | null | undefined {
  try {
    return typeof params === 'string' ? (JSON.parse(params || '{}') as Partial<CampusIds> | null) : params
  } catch {
    // Shown as empty, they would be overwritten by the next save.
    throw refuseAnswer('学校设置的格式不正确')
  }
}

export function alipayForm(stored: AlipayAppConfig = {}): AlipayForm {
  const params = campusIds(stored.params)
  // The area comes after the spread, so that a stored null becomes an empty object.
  return { ...stored, params: { school_id: '', school_name: '', ...params, area: params?.area ?? {} } }
}

/** Without the platform's own school no campus is stored at all. */
export async function alipayBody({ params, ...form }: AlipayForm): Promise<AlipayAppConfig> {
  const addressOf = await loadFileAddresses()
  return { ...form, goods_thumb: addressOf(form.goods_thumb, pictureSize), ...(params.school_id && { params }) }
}

/**
 * Saved fields come last and win over those above them. Without an ali_app_id, app_id stands in on
 * the webview channel only.
 */
export const alipayBuild = (
  { params: _, ...saved }: AlipayForm,
  head: { channel: string; app?: string; layout?: object },
) => ({
  ...head,
  api: apiURL(),
  transaction_id: saved.tool_id,
  mp_ali_appid: saved.ali_app_id || (head.channel === 'webview' ? saved.app_id : ''),
  mod: 'takeout_mp_ali_',
  ...saved,
})
