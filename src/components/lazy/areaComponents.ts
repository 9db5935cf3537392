import { defineAsyncComponent, type PublicProps } from 'vue'
import type { MessageOptions } from '../chat/messageOptions'
import type { StoredArticle } from '../documents/articleTree'

/** The areas' components that shared components show, with the properties and events that these rely on. */
export interface AreaComponentProps {
  Message: {
    conversationId: string
    options: Partial<MessageOptions>
    onAiProcessingChange?: (processing: boolean) => void
    onConversationChange?: (id: string) => void
  }
  ArticleDetail: {
    articleId?: number
    groupId?: number
    embedded?: boolean
    selectable?: boolean
    editorHeight?: string
    onSaved?: (article: StoredArticle, isShown: boolean) => void
    onSelect?: (article: StoredArticle) => void
  }
  ActivitySelect: { activityType?: number; onGetActivity?: (activity: { id: number }) => void }
  AgreementList: { selector?: boolean; onDownload?: (address: string) => void }
  Advertise: { modelValue?: unknown; 'onUpdate:modelValue'?: (record: unknown) => void }
  AdvertiseList: { types?: number }
  TeamList: { merchantId: number }
  MerchantAppBindList: { merchantId: number }
  LuckyDrawList: { isComponent?: boolean; onSelect?: (draw: { id: number }) => void }
}

type AreaComponentName = keyof AreaComponentProps
type AreaComponent<Name extends AreaComponentName> = new () => { $props: AreaComponentProps[Name] & PublicProps }

const files = import.meta.glob(
  '/src/screens/**/{Message,Advertise,AdvertiseList,ArticleDetail,ActivitySelect,AgreementList,TeamList,MerchantAppBindList,LuckyDrawList}.vue',
)
const pathOf = (name: AreaComponentName) => Object.keys(files).find((path) => path.endsWith(`/${name}.vue`))

/** False while no area has a file of this name. */
export const hasAreaComponent = (name: AreaComponentName) => !!pathOf(name)

/**
 * Loads the component when it is first shown; ask `hasAreaComponent` before showing it. It is never undefined,
 * because the compiler doesn't check the properties of a component that may be.
 */
export const areaComponent = <Name extends AreaComponentName>(name: Name) =>
  defineAsyncComponent(() => files[pathOf(name)!]!() as Promise<AreaComponent<Name>>)
