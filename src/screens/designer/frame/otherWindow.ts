import { choiceBox } from '@/core/confirm'
import { isSame, isSavedAs } from '@/core/merge'
import { RequestError } from '@/core/request'

/** Most designs are JSON texts, which a back end may write in another way than they were sent. */
function parsed(text = ''): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
type Texts = (string | undefined)[]
export const isSameDesign = (one: Texts, other: Texts) => isSame(one.map(parsed), other.map(parsed))
/** A back end may have given it further fields. */
export const isDesignAsSent = (stored: Texts, sent: Texts) => isSavedAs(sent.map(parsed), stored.map(parsed))

/**
 * A design is one whole and can't be joined with what another window has saved since. Asks which one stays, and throws
 * unless this one may be saved.
 */
export async function askWhichStays(name: string, openLatest: () => unknown) {
  const answer = await choiceBox(
    `“${name}”刚在其他窗口或由其他人修改过。保存我的，会覆盖那些修改；打开最新的，会放弃这里的修改。`,
    { title: '保留哪一份？', confirm: '保存我的', cancel: '打开最新的', closeOnHashChange: false },
  )
  if (answer === 'confirm') return
  if (answer === 'cancel') void openLatest()
  throw new RequestError('The other design stays')
}
