import { nextTick, onMounted, type Ref } from 'vue'

/** Bubbles up from a field, so that whatever hides it can open. */
const revealEvent = 'reveal-field'

/** Opens the tab of the field to reveal. `root` is around the `el-tabs` whose model is `active`. */
export function useRevealedTab(root: Readonly<Ref<HTMLElement | null>>, active: Ref<string>) {
  onMounted(() =>
    root.value!.addEventListener(revealEvent, ({ target }) => {
      const pane = (target as Element).closest('.el-tab-pane')
      if (pane) active.value = pane.id.replace('pane-', '')
    }),
  )
}

/** Brings a form's field into view. */
export async function revealField(field: Element | null | undefined) {
  field?.dispatchEvent(new Event(revealEvent, { bubbles: true }))
  await nextTick()
  field?.scrollIntoView({ block: 'center' })
}
