import { fullUrl } from '@/components/globals/globals'
import { isOwnPicture } from '@/store/globalState'

/** Members who came by WeChat, QQ, Alipay or Douyin have their avatars there. */
const memberAvatar = /^https?:\/\/[\w-]+\.(qlogo\.cn|alipayobjects\.com|douyinpic\.com)\//i

/** A small picture of somebody or something in a chat. A stranger's isn't fetched: its host would learn that the chat was read. */
export function chatPicture(key: string | null | undefined, size: number): string | undefined {
  const address = fullUrl(key, true, size, size)
  return isOwnPicture(address) || memberAvatar.test(address) ? address : undefined
}
