import { defineAsyncComponent, type Component } from 'vue'

/** Pieces that other rooms show where they exist: their files join in by being there. */
const files = import.meta.glob<{ default: Component }>([
  '/src/**/PrintSetting.vue',
  '/src/**/Message.vue',
  '/src/**/CardChart.vue',
  '/src/**/TodoList.vue',
  '/src/**/LinkSelect.vue',
  '/src/**/ArticleDetail.vue',
  '/src/**/ActivitySelect.vue',
  '/src/**/LuckyDrawList.vue',
])

/** The component of this name, loaded when it is first shown; nothing while its file doesn't exist. */
export function areaComponent(
  name:
    | 'PrintSetting'
    | 'Message'
    | 'CardChart'
    | 'TodoList'
    | 'LinkSelect'
    | 'ArticleDetail'
    | 'ActivitySelect'
    | 'LuckyDrawList',
): Component | undefined {
  const path = Object.keys(files).find((file) => file.endsWith(`/${name}.vue`))
  return path ? defineAsyncComponent(files[path]!) : undefined
}
