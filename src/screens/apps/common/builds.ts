import { computed } from 'vue'
import { fetchDiyLayout } from '@/api/DiyApi'
import { useRead } from '@/core/read'
import { store } from '@/store'
import { elModApp } from '@/store/access'
import { loadAppURL } from '@/store/appLinks'
import { loadFileAddresses } from '@/store/fileAddresses'

const markerSize = 88

async function loadBuildLayout() {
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

/** The apps' theme as a build takes it; undefined until it is there. It also loads the addresses that builds name. */
export function useBuildLayout() {
  void loadAppURL()
  return useRead(loadBuildLayout, { of: () => elModApp(['takeout_diy']) }).data
}

export const useAppEntry = (key: string) => computed(() => store.state.app.appList.find(({ keys }) => keys === key))

export const submittedNotice = (place: string) =>
  `提交申请成功 请稍后${place}查看 体验版确认无误后提审 您可以设置系统通知接收状态信息`

export const savedNotice = '保存配置成功'
