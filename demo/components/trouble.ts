import { notifyError } from '@/core/notice'
import { RequestError } from '@/core/request'
import { sleep } from '@/core/tools'

/** What a refused request looks like to a piece, without asking the platform. */
export async function refused(): Promise<never> {
  await sleep(600)
  notifyError('演示：请求被拒绝')
  throw new RequestError('refused')
}
