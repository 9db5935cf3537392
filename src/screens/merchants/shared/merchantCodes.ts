/*
 * Turns the numeric codes of a shop into a title and a display type. The tables hold data only,
 * and a caller looks a row up by its code.
 */
import { MerchantStatus, OpenStatus } from '@/api/codes/merchant'
import type { CodeTable } from '@/core/codeTable'

/** A shop's `types`. A missing value counts as 0. */
export const merchantKinds: CodeTable = {
  0: { title: '默认', type: 'info' },
  1: { title: '餐饮堂食', type: 'success' },
  2: { title: '闪购', type: 'success' },
  3: { title: '到店综合', type: 'success' },
  4: { title: '酒店民宿', type: 'success' },
  5: { title: '到家服务', type: 'success' },
}

/**
 * Keyed by the enum's values, so a changed code moves its row along.
 */
export const merchantStatuses: CodeTable = {
  [MerchantStatus.normal]: { title: '正常', type: 'success' },
  [MerchantStatus.disabled]: { title: '禁用', type: 'danger' },
}
export const openStatuses: CodeTable = {
  [OpenStatus.open]: { title: '营业', type: 'success' },
  [OpenStatus.closed]: { title: '打烊', type: 'info' },
}
