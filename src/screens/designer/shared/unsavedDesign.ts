import { watch } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import { confirmBox } from '@/core/confirm'
import type { RecordState } from '@/core/record'
import { store } from '@/store'
import { isRecord, type PageDesign } from './diyPage'

const isDefault = (name: string, value: unknown) =>
  !value ||
  /^(0\s*)+$/.test(String(value)) ||
  (name === 'time' && String(value) === '0,24') ||
  (typeof value === 'object' && !Object.keys(value).length)

/** A design without what its editors write as soon as they open: defaults, units, and the rows' new `guid`s. */
export function contentOf(value: unknown): unknown {
  if (typeof value === 'string') return value.replace(/(\d)rpx/g, '$1')
  if (Array.isArray(value)) return value.map(contentOf)
  if (!isRecord(value)) return value
  const fields = Object.entries(value).map(([name, inner]) => [name, contentOf(inner)] as const)
  return Object.fromEntries(fields.filter(([name, inner]) => name !== 'guid' && !isDefault(name, inner)))
}

/** Designers aren't kept behind their tab: leaving one drops what was not saved, so it asks first. */
export function askBeforeLeaving(isUnsaved: () => boolean) {
  onBeforeRouteLeave((to, from) => {
    // A first save puts the new id into the address, which can count as leaving.
    const staysHere = to.path === from.path
    const isSignedIn = !!store.state.admin.token
    if (staysHere || !isSignedIn || !isUnsaved()) return true
    return confirmBox('修改的内容还没有保存，确定离开吗？', {
      confirm: '不保存',
      cancel: '继续编辑',
      // Going back has already changed the address.
      closeOnHashChange: false,
    })
  })
}

export function useUnsavedDesign({ record, ready, changed }: RecordState<PageDesign>) {
  const currentContent = () => JSON.stringify(contentOf(record.value))
  let storedContent = ''
  watch(
    [ready, changed],
    () => {
      if (ready.value && !changed.value) storedContent = currentContent()
    },
    { immediate: true },
  )
  askBeforeLeaving(() => ready.value && currentContent() !== storedContent)
}
