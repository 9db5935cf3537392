import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { fetchImConversation, fetchImGroupMemberList, type ImConversation, type ImUserId } from '@/api/ImApi'
import { fetchOrder } from '@/api/OrderApi'
import {
  isAIConversationId,
  isGroupChatId,
  isOrderGroupId,
  isSameConversation,
  normalizeConversationId,
  parseImUserId,
} from '@/components/chat/chatIds'
import type { MessageOptions } from '@/components/chat/messageOptions'
import { getOwnerUserId, isOwnAIConversationId, partyBeyondShop } from '@/components/chat/ownParty'
import { createNewest } from '@/core/newest'
import { useRead } from '@/core/read'
import { isForbidden, RequestError } from '@/core/request'
import type { ChatMsg } from './messages'
import { handleConversationInfo, isSameParty } from './parties'

export type Conversation = ReturnType<typeof useConversation>

function highest(known: Record<string, number>, news: Record<string, number>) {
  const parties = Object.keys({ ...known, ...news })
  return Object.fromEntries(parties.map((party) => [party, Math.max(known[party] ?? 0, news[party] ?? 0)]))
}

/** The shown conversation: its record, its order and its parties. */
export function useConversation(options: Readonly<Ref<MessageOptions>>) {
  const activeConversationId = ref('')
  /** The order for which the host opened a single chat. */
  const hostOrderNumber = ref('')
  /** Kept by conversation, so that a late answer can never stand for another one. */
  const records = shallowReactive(new Map<string, ImConversation | undefined>())
  const recordState = ref<'loading' | 'read' | 'failed'>('loading')
  /** Up to which `seq` each party has read, and when it last said so. */
  const conversationHasRead = shallowRef<Record<ImUserId, number>>({})
  const conversationHasReadTime = shallowRef<Record<ImUserId, number>>({})
  const visits = createNewest()

  /** The party that has to be named: one for which an operator reads along, or his own while he looks into a shop. */
  const viewerOf = (id: string) => options.value.conversationUserId || partyBeyondShop(id)
  const recordKey = (id: string, viewer = viewerOf(id)) => `${viewer}/${normalizeConversationId(id)}`
  const activeConversation = computed(() => records.get(recordKey(activeConversationId.value)))
  /** Which side a message is on can't be told before the conversation's record is there. */
  const isWaiting = computed(() => !activeConversation.value && recordState.value === 'loading')
  const isActive = (id?: string) => !!activeConversationId.value && isSameConversation(id, activeConversationId.value)
  const isAIConversation = computed(() => isAIConversationId(activeConversationId.value))
  /** The assistant acts only for the one who leads the conversation: not for a chat partner, nor for one who reads along. */
  const isOwnAIConversation = computed(
    () => isOwnAIConversationId(activeConversationId.value) && !options.value.conversationUserId,
  )
  const groupId = computed(() => (isGroupChatId(activeConversationId.value) ? activeConversationId.value.slice(3) : ''))
  const orderNumber = computed(() => (isOrderGroupId(groupId.value) ? groupId.value : hostOrderNumber.value))
  const viewer = () => ({ user_id: viewerOf(activeConversationId.value) || undefined })

  const order = useRead(async () => (await fetchOrder({ order_number: orderNumber.value }))?.item, {
    of: () => orderNumber.value,
  })
  const members = useRead(() => fetchImGroupMemberList({ group_id: groupId.value }), { of: () => groupId.value })
  const ownerUserId = computed(() =>
    getOwnerUserId({ ...activeConversation.value, conversation_id: activeConversationId.value }, order.data.value),
  )
  /** Only the other side's record tells how the party is called for which an operator reads along. */
  const owner = useRead(
    async () => {
      const otherSide = { conversation_id: activeConversationId.value, user_id: activeConversation.value?.user_id }
      return (await fetchImConversation(otherSide))?.conversation?.user
    },
    { of: () => options.value.conversationUserId && !groupId.value && activeConversation.value?.conversation_id },
  )
  /**
   * The back end answers for the shop or area in which the user works now. In a chat of another one, his messages would
   * go to that instead of to its customer.
   */
  const isOutsider = computed(() => {
    const ownId = ownerUserId.value
    if (!activeConversation.value || !ownId || options.value.conversationUserId || isAIConversation.value) return false
    const isOwn = (party: ImUserId) => isSameParty(party, ownId)
    if (!groupId.value) return !normalizeConversationId(activeConversationId.value).split('_').some(isOwn)
    // A group's members may be named otherwise or not at all: only another shop or area tells that it is that one's.
    const ofOwnKind = (members.data.value?.items ?? [])
      .map(({ user_id }) => user_id)
      .filter((party) => parseImUserId(party).source === parseImUserId(ownId).source)
    return ofOwnKind.length > 0 && !ofOwnKind.some(isOwn)
  })
  const activeConversationInfo = computed(() =>
    handleConversationInfo(activeConversationId.value, ownerUserId.value, activeConversation.value, order.data.value),
  )

  watch(
    [activeConversationId, () => options.value.conversationUserId],
    () => {
      visits.drop()
      conversationHasRead.value = {}
      conversationHasReadTime.value = {}
    },
    { flush: 'sync' },
  )

  /** Receipts, live ones and those in the history, come in any order: what was read stays read. */
  function noteRead(seqs: Record<ImUserId, number>, times: Record<ImUserId, number> = {}) {
    conversationHasRead.value = highest(conversationHasRead.value, seqs)
    conversationHasReadTime.value = highest(conversationHasReadTime.value, times)
  }

  /** The user's own list tells the parties of a conversation: it is ready for his answer before its record is read. */
  function takeFromList(row: ImConversation) {
    const key = recordKey(row.conversation_id, '')
    if (!records.get(key)) records.set(key, row)
  }

  async function getConversationInfo() {
    const id = activeConversationId.value
    if (!id) return
    const key = recordKey(id)
    const isStillOpen = visits.current()
    recordState.value = 'loading'
    try {
      const answer = await fetchImConversation({ conversation_id: id, ...viewer() })
      if (!isStillOpen()) return
      records.set(key, answer?.conversation ?? undefined)
      noteRead(answer?.has_read ?? {})
      recordState.value = 'read'
    } catch (error) {
      if (isStillOpen()) recordState.value = 'failed'
      if (!(error instanceof RequestError)) throw error
      // The messages are there all the same.
      error.quiet ||= isForbidden(error)
    }
  }

  function rename(id: string, title: string) {
    const record = records.get(recordKey(id))
    if (record && record.user?.title !== title)
      records.set(recordKey(id), { ...record, user: { thumb: '', source: 0, ...record.user, title } })
  }

  return {
    activeConversationId,
    activeConversation,
    activeConversationInfo,
    recordState,
    isWaiting,
    conversationHasRead,
    conversationHasReadTime,
    noteRead,
    hostOrderNumber,
    orderNumber,
    orderInfo: order.data,
    groupMembers: computed(() => members.data.value?.items ?? []),
    groupId,
    ownerUserId,
    isOutsider,
    ownerName: computed(() => owner.data.value?.title),
    isAIConversation,
    isOwnAIConversation,
    isActive,
    isMyMsg: (msg: ChatMsg) => isSameParty(msg.send_id, ownerUserId.value),
    viewer,
    /** The other party in whose name an operator writes. */
    writesFor: () => options.value.conversationUserId,
    takeFromList,
    getConversationInfo,
    getOrderInfo: order.load,
    reloadOrder: order.reload,
    getChatGroupMemberList: members.load,
    rename,
  }
}
