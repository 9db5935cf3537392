import { getCurrentInstance, ref, unref, watch, type Ref } from 'vue'
import { testDiyScene } from '@/api/DiyApi'
import { useAction } from '@/core/action'

/** Lets the back end try the formula of the scene designer around this component, the component named "DIY", which exposes `sceneComputed`. */
export function useFormulaCheck(content: Ref<string>) {
  const here = getCurrentInstance()
  const result = ref('')
  // A result says nothing about the formula that follows it.
  watch(content, () => (result.value = ''))
  const { act: check } = useAction(async () => {
    let designer = here?.parent
    while (designer && designer.type.name !== 'DIY') designer = designer.parent
    const formula = unref(designer?.exposed?.sceneComputed) as { de: string } | undefined
    result.value = ''
    result.value = formula
      ? String((await testDiyScene({ form: {}, computed: formula.de }))?.result ?? '') || '验证成功'
      : '获取公式失败'
  })
  return { result, check }
}
