import { request, type ItemResult } from '@/core/request'
import type { RakeRule } from './records/delivery'

/** Fees that are set for many at once; 1 in `is_default` keeps them for later ones. */
export interface RakeBatchConfig {
  /** 1 all, 2 the shops of `merchant_ids`, 3 the areas of `area_ids`. */
  select?: number
  merchant_ids?: number[]
  is_default?: number
  area_ids?: number[]
  area_list?: { id: number; title: string; thumb: string }[]
  /** Which fields the batch writes. */
  keys?: string[]
  app_bind_area_id?: number
  app_type_id?: number
  pull_rake?: RakeRule
  push_rake?: RakeRule
  platform_pull_rake?: RakeRule
  platform_push_rake?: RakeRule
  isv_pull_rake?: RakeRule
  isv_push_rake?: RakeRule
}

/** Orders taken from other platforms. */
export const fetchPullRakeConfig = () => request<ItemResult<RakeBatchConfig>>({ url: 'config/pullRakeConfig' })
export const updatePullRakeList = (config: RakeBatchConfig) =>
  request({ url: 'merchant/pullRakeList', method: 'PUT', data: config })
/** Orders handed to carriers. */
export const fetchPushRakeConfig = () => request<ItemResult<RakeBatchConfig>>({ url: 'config/pushRakeConfig' })
export const updatePushRakeList = (config: RakeBatchConfig) =>
  request({ url: 'merchant/pushRakeList', method: 'PUT', data: config })
export const updateAppBindList = (config: RakeBatchConfig) =>
  request({ url: 'developer/appBindList', method: 'PUT', data: config })
