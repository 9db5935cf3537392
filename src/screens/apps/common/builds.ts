import { computed } from 'vue'
import { fetchDiyLayout } from '@/api/DiyApi'
import type { MpVersion } from '@/api/MerchantApi'
import { store } from '@/store'
import { elModApp } from '@/store/access'
import { loadFileAddresses } from '@/store/fileAddresses'

const markerSize = 88

/**
 * The apps' theme as a build takes it; nothing without the designer or a theme of one's own. Read for each build, which
 * doesn't go when that fails: the app would lose its colours.
 */
export async function loadBuildLayout() {
  if (!elModApp(['takeout_diy'])) return undefined
  const [addressOf, theme] = await Promise.all([loadFileAddresses(), fetchDiyLayout().then((answer) => answer?.item)])
  const marker = (key?: string) => addressOf(key, markerSize)
  return (
    theme && {
      ...theme,
      markUser: marker(theme.markUser),
      markMerchant: marker(theme.markMerchant),
      markDeliverer: marker(theme.markDeliverer),
    }
  )
}

export const useAppEntry = (key: string) => computed(() => store.state.app.appList.find(({ keys }) => keys === key))

export const submittedNotice = (place: string) =>
  `提交申请成功 请稍后${place}查看 体验版确认无误后提审 您可以设置系统通知接收状态信息`

export const savedNotice = '保存配置成功'

/** A mini-program's version at Douyin or Kuaishou. */
const underReview = 0
export const isUnderReview = ({ status }: MpVersion) => status === underReview
