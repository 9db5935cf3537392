import { confirmBox } from '@/core/confirm'
import { useStillHere } from '@/core/newest'
import { deepClone } from '@/core/tools'
import { isSameContent } from './unsavedDesign'

const question = '模板将会覆盖您当前的设置！确认进行此操作吗？'

/**
 * Puts a template in the place of a design. It asks first, unless the design is empty or still as the last template has made
 * it. `content` is the design without its name, which stays.
 */
export function useTemplateChoice(isEmpty: () => boolean, content: () => object) {
  const isStillHere = useStillHere()
  let fromTemplate: object = {}
  return async (open: () => void) => {
    const isUntouched = isEmpty() || isSameContent(content(), fromTemplate)
    if (!isUntouched && !(await confirmBox(question, { title: '温馨提示', confirm: '确认', cancel: '取消' }))) return
    if (!isStillHere()) return
    open()
    fromTemplate = deepClone(content())
  }
}
