import type { DiyPageRow } from '@/api/DiyApi'
import { DiyPageStatus, DiyPageType, PosterType } from '@/api/codes/designer'
import { PartyKind } from '@/api/codes/system'
import type { CodeEntry, CodeTable } from '@/core/codeTable'

export interface DesignKind extends CodeEntry {
  icon: string
  /** Kinds without one aren't offered for a new design. */
  thumb?: string
  /** The app's built-in page of this kind. */
  path?: string
  app?: string
  mod?: string
}

export const pageTypesOptions: CodeTable<DesignKind> = {
  [DiyPageType.home]: { title: '平台首页', icon: 'b-home', thumb: 'assets/diy/default.png', path: 'pages/index/index' },
  [DiyPageType.mine]: { title: '个人中心', icon: 'b-mine', thumb: 'assets/diy/mine.png', path: 'pages/index/mine' },
  [DiyPageType.shop]: { title: '商户首页', icon: 'b-merchant', path: 'pages/index/index?private=true&merchant=' },
  [DiyPageType.custom]: { title: '自定义页面', icon: 'diy', thumb: 'assets/diy/customize.png' },
  [DiyPageType.vip]: {
    title: '超级会员',
    icon: 'b-vip',
    thumb: 'assets/diy/vip.png',
    path: 'pages/diy/vip',
    app: 'takeout_vip',
  },
  [DiyPageType.signIn]: {
    title: '签到/积分',
    icon: 'b-sign-in',
    thumb: 'assets/diy/signIn.png',
    path: 'pages/diy/sign',
  },
}

export const posterTypesOptions: CodeTable<DesignKind> = {
  [PosterType.personal]: { title: '个人海报', icon: 'b-mine', thumb: 'assets/diy/sharePoster.png' },
  [PosterType.shop]: { title: '商户海报', icon: 'b-merchant', thumb: 'assets/diy/merchantPoster.png' },
  [PosterType.goods]: { title: '商品海报', icon: 'b-goods', thumb: 'assets/diy/goodsPoster.png' },
  [PosterType.payment]: { title: '收款码', icon: 'qrcode', thumb: 'assets/diy/payPoster.png', mod: 'store' },
  [PosterType.brochure]: { title: '宣传册', icon: 'i-list', thumb: 'assets/diy/demo/poster-001.png' },
}

export const { applied } = DiyPageStatus
export const pageStatusOptions: CodeTable = {
  [DiyPageStatus.idle]: { title: '未应用', type: 'info' },
  [applied]: { title: '应用中', type: 'success' },
}

/** In a shop, pages and posters alike are of this kind. */
export const { shop: shopKind, custom: customKind } = DiyPageType

/** `maker` is a `PartyKind`. */
const isOwnDesign = (maker: number, user: string) =>
  (user === 'MERCHANT' && maker === PartyKind.merchant) || (user === 'AGENT' && maker >= PartyKind.agent)

/**
 * For posters and scenes. Agents see the platform's too, to copy them. Those of a shop are for everybody who works there,
 * whoever made them.
 */
export const mayChangeDesign = ({ source: maker = 0, merchant_id }: DiyPageRow, user: string) =>
  !maker || !!merchant_id || user === 'SYS' || isOwnDesign(maker, user)

/** What a user may do with a page. */
export function pageRights(page: DiyPageRow, user: string, inShop: boolean) {
  const { source: maker = 0, status, types } = page
  const isOwn = isOwnDesign(maker, user)
  const isApplied = status === applied
  const isCustom = types === customKind
  return {
    apply: !isApplied && !isCustom && (types !== shopKind || inShop) && (user !== 'MERCHANT' || isOwn),
    edit: !maker || isOwn || user === 'SYS',
    // Some custom pages were published by their designer. They take no other page's place, so they may go at once.
    remove: (!isApplied || isCustom) && (isOwn || user === 'SYS'),
    withdraw: isApplied && isOwn && !isCustom,
  }
}

export function posterRights(poster: DiyPageRow, user: string) {
  const isApplied = poster.status === applied
  const edit = mayChangeDesign(poster, user)
  return { publish: edit && !isApplied, edit, remove: edit && !isApplied, withdraw: edit && isApplied }
}
