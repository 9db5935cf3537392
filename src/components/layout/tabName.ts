import { watch } from 'vue'
import { useRoute } from 'vue-router'
import { store } from '@/store'

/** For a detail that is a screen of its own: its tab carries the record's name, so that two of them are told apart. */
export function useTabName(name: () => string | undefined) {
  const { path, meta } = useRoute()
  const show = (title: string) => store.dispatch('tagsView/updateVisitedView', { path, title })
  // A screen that reads its record from the query takes over the tab of the one before.
  if (meta.noCache && meta.title) void show(meta.title)
  watch(name, (known) => known && show(`${meta.title}-${known}`), { immediate: true })
}
