import { watch } from 'vue'
import { useRoute } from 'vue-router'
import { store } from '@/store'

/** For a detail that is a screen of its own: its tab carries the record's name, so that two of them are told apart. */
export function useTabName(name: () => string | undefined) {
  const { path, meta } = useRoute()
  watch(
    name,
    (known) => known && store.dispatch('tagsView/updateVisitedView', { path, title: `${meta.title}-${known}` }),
    { immediate: true },
  )
}
