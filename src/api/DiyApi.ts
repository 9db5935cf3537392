import { request, type ItemResult, type ListResult, type Paging } from '@/core/request'

export interface DiyPage {
  id: number
  /** The kind of page: 1 home, 2 personal centre, 3 a shop's home, 4 any other, 6 super membership, 7 sign-in. */
  types: number
  /** Which designer made it: 0 pages, 2 posters, 3 scenes. */
  channel: number
  title: string
  thumb?: string
  /** JSON texts: the widgets in their order, and the page's settings. */
  component: string
  layout: string
  status?: number
  sort?: number
  group_id?: number
  merchant_id?: number
  /** Who made it: 1 the platform, 2 an agent, 3 a shop. */
  source?: number
  created_at?: number
  updated_at?: number
}
export type DiyPageRow = Omit<DiyPage, 'component' | 'layout'>

/** Colours and pictures of the client apps. */
export interface AppTheme {
  [further: string]: unknown
  navBackground?: string
  background?: string
  color?: string
  markUser?: string
  markMerchant?: string
  markDeliverer?: string
}

export type TabbarItem = {
  text: string
  iconPath: string
  selectedIconPath: string
  url?: string
}
export type TabbarConfig = {
  height?: number
  iconSize?: number
  color?: string
  activeColor?: string
  borderStyle?: 'black' | 'white'
  bgColor?: string
  fontSize?: number
  spacing?: number
  list: TabbarItem[]
  goodsIconPath?: string
  selectedGoodsIconPath?: string
  /** The icons of the shops' and the riders' app, by tab. */
  merchant?: Record<string, string>
  delivery?: Record<string, string>
}

export const fetchDiyPagesList = (
  query: Paging & {
    channel?: number
    types?: number
    keyword?: string
    status?: number
    merchant_id?: number
    group_id?: number
  },
) => request<ListResult<DiyPageRow>>({ url: 'diy/diyPagesList', params: query })
export const fetchDiyPagesListByStatus = (query?: { channel: number }) =>
  request<ListResult<DiyPageRow>>({ url: 'diy/diyPagesListByStatus', params: query })
export const fetchDiyPages = (query: { id: number }) =>
  request<ItemResult<DiyPage>>({ url: 'diy/diyPages', params: query })
/** Saves a page that has an id. */
export const createDiyPages = (page: Partial<DiyPage> & { publish?: boolean }) =>
  request<{ id: number }>({ url: 'diy/diyPages', method: 'POST', data: page })
/** Status 1 publishes the page, 0 withdraws it. */
export const updateDiyPages = (change: { id: number; status: number }) =>
  request({ url: 'diy/diyPages', method: 'PUT', data: change })
export const copyDiyPage = (query: {
  id: number
  area_id?: number
  agent_id?: number
  status?: number
  merchant_id?: number
}) => request({ url: 'diy/copyDiyPage', params: query, acts: true })
export const removeDiyPages = (page: { id: number }) => request({ url: 'diy/diyPages', method: 'DELETE', data: page })
export const fetchDiyLayout = () => request<ItemResult<AppTheme>>({ url: 'diy/diyLayout' })
export const updateDiyLayout = (layout: { item: AppTheme }) =>
  request({ url: 'diy/diyLayout', method: 'PUT', data: layout })
export const fetchDiyTabbar = () => request<ItemResult<TabbarConfig>>({ url: 'diy/diyTabbar' })
export const updateDiyTabbar = (tabbar: { item: TabbarConfig }) =>
  request({ url: 'diy/diyTabbar', method: 'PUT', data: tabbar })
/** What a scene's price formula makes of the given answers. */
export const testDiyScene = (scene: { form: object; computed: string }) =>
  request<{ result?: string }>({ url: 'diy/sceneTest', method: 'POST', data: scene })
