/*
 * Carries a notice from form to request. A draft begins blank with `newDraft` or as a copy with
 * `draftOf`, the form edits it, `draftProblem` checks it, and `noticeBody` turns it into what is
 * sent. The draft keeps what was picked for each kind of target beside the notice, so switching
 * targets loses nothing, and only the pick that matches `select_type` is checked and sent. Call
 * `draftProblem` first: `noticeBody` relies on the area and the receivers being there.
 */
import type { CustomNotification } from '@/api/AdvertiseApi'
import { NoticeReach } from '@/api/codes/reach'
import { NotifyKind } from '@/api/codes/settings'
import { PartyKind } from '@/api/codes/system'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import type { PermissionCode } from '@/core/permissionCodes'
import type { RecordProblem } from '@/core/record'
import { deepClone } from '@/core/tools'

export const { template: templateMessage, app: appPush, scrm } = NotifyKind
export const notifyKinds: CodeTable<CodeEntry & { roles: PermissionCode[] }> = {
  [templateMessage]: { title: '模板消息', roles: ['admin', 'agent'] },
  [scrm]: { title: 'SCRM', roles: ['admin', 'agent'] },
  [appPush]: { title: 'APP通知', roles: ['admin', 'agent'] },
  [NotifyKind.voice]: { title: '电话', roles: ['admin'] },
  [NotifyKind.sms]: { title: '短信', roles: ['admin'] },
}
/**
 * Kept apart from the table because number-like keys of an object are listed in ascending order,
 * whatever order they are written in.
 */
export const notifyKindOrder = [templateMessage, scrm, appPush, NotifyKind.voice, NotifyKind.sms]

export const { member: users, merchant: shops, rider: riders } = PartyKind
export const notifyClients: CodeTable = {
  [users]: { title: '用户端' },
  [shops]: { title: '商户端' },
  [riders]: { title: '配送端' },
}
export const notifyClientOrder = [users, shops, riders]
export const receiverNouns: CodeTable = {
  [users]: { title: '用户' },
  [shops]: { title: '商户' },
  [riders]: { title: '配送员' },
}

export const { everybody, area: oneArea, chosen: chosenOnes, category: shopCategory } = NoticeReach
/** Only inside the form: a copied area notice that names no area. */
export const ownScope = -1

/**
 * Stands for both `key1` to `key5` and `keyword1` to `keyword5` of a message.
 */
export const parameterNumbers = [1, 2, 3, 4, 5] as const

type Message = NonNullable<CustomNotification['message']>
export type Notice = CustomNotification & { notify_type: number; source: number; select_type: number; message: Message }

/** A notice being written, with what was picked for each target. */
export interface NoticeDraft {
  notice: Notice
  area?: { id: number; title?: string }
  /** By client: an id means somebody else in each. */
  receivers: Record<number, number[]>
  /**
   * 0 means that no category is picked.
   */
  categoryId: number
}

/** `groupSend` presets the form for SCRM. */
export function newDraft(groupSend = false): NoticeDraft {
  // With `groupSend` false the spread adds nothing, so `app` exists only in the SCRM preset.
  const message: Message = { title: '', remark: '', app_id: '', to_mp: false, ...(groupSend && { app: '0' }) }
  for (const number of parameterNumbers) {
    // `key1` names the template's field and starts as "keyword1"; for SCRM the names start empty.
    message[`key${number}`] = groupSend ? '' : `keyword${number}`
    message[`keyword${number}`] = ''
  }
  return {
    notice: { notify_type: groupSend ? scrm : templateMessage, source: users, select_type: everybody, message },
    receivers: { [users]: [], [shops]: [], [riders]: [] },
    categoryId: 0,
  }
}

/** A sent notice as a new draft, with its receivers. */
export function draftOf(sent: CustomNotification): NoticeDraft {
  const draft = newDraft()
  // The form doesn't show a sent notice's red packet: copied along, it would be given out again unseen.
  const { red_id: _, red_type: __, is_notify: ___, ...copy } = deepClone(sent)
  // The blank draft fills what the sent notice lacks. `message` is replaced as a whole, not
  // merged. `notice` and `draft.notice` are the same object, so the change of `select_type` below
  // reaches the draft.
  const notice = (draft.notice = { ...draft.notice, ...copy, message: copy.message ?? draft.notice.message })
  // Only missing `ids` lead here. An empty list keeps the area target without an area, which
  // `draftProblem` then refuses.
  if (notice.select_type === oneArea && !copy.ids) notice.select_type = ownScope
  if (notice.select_type === oneArea && copy.ids?.[0]) draft.area = { id: copy.ids[0] }
  // Filed under the notice's own client, so switching to another client doesn't send to the same
  // ids there.
  if (notice.select_type === chosenOnes) draft.receivers[notice.source] = copy.ids ?? []
  if (notice.select_type === shopCategory) draft.categoryId = copy.merchant_type_id ?? 0
  return draft
}

/**
 * A category is for shops only: with another client, `select_type` 7 neither requires one nor
 * takes one from the draft.
 */
const goesToCategory = ({ source, select_type }: Notice) => source === shops && select_type === shopCategory

/** A template whose parameter marks were never replaced can't be sent. */
export const templateProblem = (...templates: unknown[]): RecordProblem | undefined =>
  templates.some((template) => String(template).includes('${参数'))
    ? { type: 'error', message: '模版参数设置有误，请检查后重试' }
    : undefined

export function draftProblem({ notice, area, receivers, categoryId }: NoticeDraft): RecordProblem | undefined {
  // Comes before the receivers, so a broken template is reported even when nobody is chosen.
  const problem = templateProblem(notice.message.template_id)
  if (problem) return problem
  // `ownScope` passes without an area, being a different value from `oneArea`.
  if (notice.select_type === oneArea && !area) return '请选择区域'
  if (notice.select_type === chosenOnes && !receivers[notice.source]?.length)
    return `请选择${receiverNouns[notice.source]?.title ?? '接收人'}`
  if (goesToCategory(notice) && !categoryId) return '请选择商户分类'
  return undefined
}

export function noticeBody(
  { notice, area, receivers, categoryId }: NoticeDraft,
  isPlatform: boolean,
): CustomNotification {
  // Overwrites the `ids` copied from a sent notice, so old receivers don't go along with another
  // target. The clone keeps the changes below out of the draft.
  const body = { ...deepClone(notice), ids: notice.select_type === chosenOnes ? [...receivers[notice.source]!] : [] }
  if (notice.select_type === oneArea) body.area_id = area!.id
  // -1 must not leave the form. For a sender other than the platform the notice stays an area
  // notice, with whatever `area_id` was copied.
  if (notice.select_type === ownScope) body.select_type = isPlatform ? everybody : oneArea
  if (goesToCategory(notice)) body.merchant_type_id = categoryId
  return body
}

/** Where the notice leads: the chosen link's page inside an app, or its web address. Other channels keep their text. */
export function linkAddress({ notify_type, message }: Notice, chosen: { link?: string; url?: string } = {}) {
  // Without a chosen link the address is empty; the text in `message.url` isn't used for this
  // channel.
  if (notify_type === templateMessage) return (message.to_mp ? chosen.link : chosen.url) ?? ''
  return notify_type === appPush ? (chosen.link ?? '') : message.url
}

export function templateLabel({ notify_type, source }: Notice) {
  // Only SCRM has labels that depend on the client.
  if (notify_type !== scrm) return '模板'
  return source === users ? '机器人' : '通知类型'
}
