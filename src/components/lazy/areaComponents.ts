import { defineAsyncComponent } from 'vue'

// The areas' components that shared components show. Each is loaded when it is first shown.
export const ActivitySelect = defineAsyncComponent(() => import('@/screens/marketing/shared/ActivitySelect.vue'))
export const ArticleDetail = defineAsyncComponent(() => import('@/screens/content/articles/ArticleDetail.vue'))
export const LuckyDrawList = defineAsyncComponent(() => import('@/screens/marketing/luckyDraw/LuckyDrawList.vue'))
export const Message = defineAsyncComponent(() => import('@/screens/messaging/window/Message.vue'))
