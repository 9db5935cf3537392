import { defineAsyncComponent, type PublicProps } from 'vue'
import type { ScreenCompanionOptions } from '@/store/settings'
import type { StoredArticle } from '../documents/articleTree'

/** The areas' components that shared components show, with the properties and events that these rely on. */
export interface AreaComponentProps {
  Message: {
    conversationId: string
    options: {
      orderNumber: string
      conversationUserId: string
      showSideBar: boolean
      mobile: boolean
      isAIConversation: boolean
      editorAI?: ScreenCompanionOptions['editorAI']
    }
    onAiProcessingChange?: (processing: boolean) => void
  }
  ArticleDetail: {
    articleId?: number
    groupId?: number
    embedded?: boolean
    selectable?: boolean
    editorHeight?: string
    onSaved?: (article: StoredArticle) => void
    onSelect?: (article: StoredArticle) => void
  }
  ActivitySelect: { activityType?: number; onGetActivity?: (activity: { id: number }) => void }
  LuckyDrawList: { isComponent?: boolean; onSelect?: (draw: { id: number }) => void }
}

type AreaComponent<Name extends keyof AreaComponentProps> = new () => { $props: AreaComponentProps[Name] & PublicProps }

/** Loads the component when it is first shown. Undefined while no area has a file of this name. */
export function areaComponent<Name extends keyof AreaComponentProps>(name: Name): AreaComponent<Name> | undefined {
  const files = import.meta.glob<{ default: AreaComponent<Name> }>(
    '/src/screens/**/{Message,ArticleDetail,ActivitySelect,LuckyDrawList}.vue',
  )
  const path = Object.keys(files).find((file) => file.endsWith(`/${name}.vue`))
  return path ? defineAsyncComponent(files[path]!) : undefined
}
