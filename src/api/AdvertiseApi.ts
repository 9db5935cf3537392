import { request, type ListResult, type Paging } from '@/core/request'
import type { Point } from './records/merchant'

export interface Advertisement {
  id: number
  title: string
  /** 1 on, 2 off. */
  status: number
  /** Where it shows. */
  types: number
  /** What it shows, as JSON text. */
  values: string
  sort?: number
  /** 1: made by a shop. */
  is_promotion?: number
}

export interface CustomNotification {
  notify_type?: number
  /** Who receives it: 3 shops, 4 members, 5 riders. */
  source?: number
  /** 1 one area, 2 the people of `ids`, 7 the shops of one type, 8 all. */
  select_type?: number
  ids?: number[]
  area_id?: number
  merchant_type_id?: number
  area?: Point[]
  message?: {
    title?: string
    key1?: string
    key2?: string
    key3?: string
    key4?: string
    key5?: string
    keyword1?: string
    keyword2?: string
    keyword3?: string
    keyword4?: string
    keyword5?: string
    remark?: string
    url?: string
    app_id?: string
    to_mp?: boolean
    /** The channel's template; for SCRM the robot or the kind of notice. */
    template_id?: string
    app?: string
  }
  /** A red packet that goes to everybody it concerns; 2 in `is_notify` sends it silently. */
  red_id?: number
  red_type?: number
  merchant_id?: number
  is_notify?: number
}
export interface SentNotification extends CustomNotification {
  id: number
  created_at: number
  count: number
  success_count: number
  fail_count: number
}

export const fetchAdvertiseList = (query: Paging & { types?: number }) =>
  request<ListResult<Advertisement>>({ url: 'advertise/advertiseList', params: query })
export const createAdvertise = (advertisement: Partial<Advertisement>) =>
  request({ url: 'advertise/advertise', method: 'POST', data: advertisement })
export const updateAdvertise = (advertisement: Advertisement) =>
  request({ url: 'advertise/advertise', method: 'PUT', data: advertisement })
export const updateAdvertiseStatus = (change: { id: number; status: number }) =>
  request({ url: 'advertise/advertiseStatus', method: 'PUT', data: change })
export const removeAdvertise = (advertisement: { id: number }) =>
  request({ url: 'advertise/advertise', method: 'DELETE', data: advertisement })
export const sendAdvertiseNotify = (notification: { item: CustomNotification }) =>
  request({ url: 'advertise/notify', method: 'POST', data: notification })
export const fetchAdvertiseNotifyList = (
  query: Paging & { source?: number; message?: string; start_at?: number; end_at?: number },
) => request<ListResult<SentNotification>>({ url: 'advertise/notifyList', params: query })
