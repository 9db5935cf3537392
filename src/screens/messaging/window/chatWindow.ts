/*
 * Builds the state of one chat window from its composables and hands it to the components below by
 * provide and inject. What is shown hangs on `activeConversationId`: the host's watch and
 * `switchConversation` set it, the latter also for the list, order cards and search hits. A second
 * watch answers a change with `activate`, which prepares the cache and starts reading the record
 * and the history. Work that goes on after an await asks `visits` or `jumps` whether it still
 * counts, so a conversation that was left gets no late card or highlight.
 */
import { computed, inject, nextTick, onScopeDispose, provide, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { hideImConversation, joinImGroup, type DiyCard } from '@/api/ImApi'
import { ClientKind, ImContentType, ImSessionType } from '@/api/codes/im'
import { formatImUserId, groupChatId, platformUserId, singleChatId } from '@/components/chat/chatIds'
import { messageOptions, type MessageOptions } from '@/components/chat/messageOptions'
import { currentAIConversationId } from '@/components/chat/ownParty'
import { connectionCount } from '@/core/connection'
import { useNewest } from '@/core/newest'
import { notifyMessage, notifyWarning } from '@/core/notice'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { useAssistant } from '../assistant/useAssistant'
import { useEditorActions } from '../assistant/useEditorActions'
import { isSameMsg, msgText, type ChatMsg } from '../conversation/messages'
import { withUnsent } from '../conversation/msgLists'
import { useChatCache } from '../conversation/useChatCache'
import { draftOf, hasUnseenFailure, seeFailures, unsentMsgsOf } from './pageMemory'
import { useChatOrders } from './useChatOrders'
import { useChatScroll } from './useChatScroll'
import { useConversation } from '../conversation/useConversation'
import { useHistory } from './useHistory'
import { useIntake } from './useIntake'
import { useReadMarks } from './useReadMarks'
import { useSending } from './useSending'
import { useSessions, type Session } from './useSessions'

/** After a silence this long (ms), a chat that was opened for an order begins with the order's card. */
const longSilence = 12 * 3600_000
/**
 * How long (ms) a chat without messages waits before its order's card goes out. Leaving the chat
 * within that time drops the card.
 */
const emptyChatCardDelay = 500
const highlightTime = 2000

interface Host {
  /**
   * An empty id leaves the choice to the default AI conversation, if the options ask for one.
   */
  conversationId: () => string
  options: () => Partial<MessageOptions> | undefined
  /** The user went to another conversation than the one that the host named, as the party for which he reads along. */
  onSwitch: (id: string, userId: string) => void
  onStop: () => void
}

/** As whom the signed-in side joins an order's group. */
function groupOwner() {
  const { app, agent, merchant } = store.state
  if (app.source === 'SYS') return platformUserId
  if (app.source === 'AGENT') return formatImUserId(ClientKind.agent, agent.areaId)
  // Any source other than the two above counts as a merchant. The result is empty until one is
  // chosen.
  return merchant.merchantId ? formatImUserId(ClientKind.merchant, merchant.merchantId) : ''
}

const conversationIdOf = (msg: ChatMsg) =>
  msg.session_type === ImSessionType.group
    ? groupChatId(msg.group_id ?? '')
    : singleChatId(msg.send_id, msg.recv_id ?? '')

function createChatWindow(host: Host) {
  // A key that the host sets to undefined still covers the default, since the spread copies it.
  const options = computed<MessageOptions>(() => ({ ...messageOptions, ...host.options() }))
  const conversation = useConversation(options)
  const { activeConversationId, hostOrderNumber, isActive } = conversation
  const cache = useChatCache(activeConversationId)
  // These callbacks name `marks`, which is made further down, as those of the scroll name
  // `history`. They must not be called while the composable is still being set up, or the const
  // isn't initialized yet.
  const sessions = useSessions(
    isActive,
    (id) => isActive(id) && marks.isInView.value,
    () => options.value.showSideBar,
    () => options.value.defaultAIConversation,
  )
  const orders = useChatOrders()
  const scroll = useChatScroll({
    cache,
    onTop: () => void history.fetchChatHistory(),
    onBottom: () => void history.fetchNewer(),
  })
  const mobileSessionVisible = ref(false)
  // In the narrow layout the list also shows while no conversation is chosen, as there is no chat
  // to show instead.
  const isListShown = computed(() => {
    const { showSideBar, mobile } = options.value
    return showSideBar && (!mobile || mobileSessionVisible.value || !activeConversationId.value)
  })
  /** In the narrow layout the list lies over the chat. */
  const isChatCovered = computed(() => isListShown.value && options.value.mobile)
  const marks = useReadMarks({ conversation, cache, sessions, scroll, isChatCovered })
  const assistant = useAssistant({ conversation, cache, options, isOpen: marks.isOpen, onStop: host.onStop })
  const parts = { conversation, cache, sessions, orders, scroll, marks, assistant }
  const history = useHistory({ ...parts, onFirstPage: (newest) => void introduceOrder(newest) })
  const sending = useSending(parts)
  const intake = useIntake(parts)
  const editorActions = useEditorActions({ conversation, options, assistant, sendMsg: sending.sendMsg })

  /** A search hit is being read. */
  const isSeeking = ref(false)
  /** The search hit that was jumped to. */
  const highlighted = shallowRef<ChatMsg>()
  /** What was begun for one conversation ends with it. */
  const visits = useNewest()
  // A second jump within the same conversation replaces the first, which `visits` can't notice
  // because the conversation stays.
  const jumps = useNewest()
  // The latest read of the record that `activate` began. The order's card and the jump to a
  // message wait for it.
  let recordRead = Promise.resolve()

  async function introduceOrder(newest?: ChatMsg) {
    // `send_time` is in seconds. A newest message from 11 hours ago (39,600,000 ms) ends it here;
    // one from 13 hours ago, or none at all, goes on to the card.
    if (newest && Date.now() - newest.send_time * 1000 <= longSilence) return
    const isStillOpen = visits.current()
    await Promise.all([recordRead, newest || sleep(emptyChatCardDelay)])
    const isOwnSingleChat = !options.value.conversationUserId && !conversation.activeConversation.value?.group_id
    if (!isStillOpen() || !isOwnSingleChat) return
    const isCard = (msg: ChatMsg) => msg.content_type === ImContentType.order && msgText(msg) === hostOrderNumber.value
    // A card of this order that is still kept as unsent goes out again itself, so no second one
    // appears beside it.
    const unsent = unsentMsgs().find(isCard)
    await (unsent ? sending.resend(unsent) : sending.sendOrder(hostOrderNumber.value))
  }

  function refreshOrders(opened?: number) {
    void conversation.reloadOrder()
    orders.refreshOrdersOf(cache.shown.value?.msgList ?? [], opened)
  }
  watch(marks.isVisible, (isVisible) => isVisible && refreshOrders())

  const unsentMsgs = () => unsentMsgsOf(activeConversationId.value, conversation.writesFor())
  // `seeFailures` writes to the map that `unsentMsgs` reads, which may start this again. It comes
  // to rest because failures already marked as seen are skipped.
  watch([marks.isOpen, unsentMsgs], ([isOpen]) => isOpen && seeFailures(activeConversationId.value), {
    immediate: true,
    flush: 'sync',
  })
  // Other windows send to this conversation, too, and messages fail after it was left.
  watch(unsentMsgs, (unsent) => cache.update(activeConversationId.value, (list) => withUnsent(list, unsent)), {
    flush: 'sync',
  })

  function activate() {
    visits.drop()
    isSeeking.value = false
    const id = activeConversationId.value
    const known = cache.chatOf(id)
    // A cached chat can show at once. An unknown one starts with the unfinished reply and the
    // unsent messages until the fetch at the end answers.
    if (known) cache.keepNewest(known)
    else if (id) cache.start(id, withUnsent(intake.unfinishedReply(id), unsentMsgs()))
    // Stands before the return, so the assistant also learns that no conversation is open.
    assistant.enter(id)
    if (!id) return
    // The list's row fills in until the record has been read.
    const row = sessions.rowOf(id)
    if (row) conversation.takeFromList({ ...row, msg_info: undefined })
    // Set before the history is fetched, because its first page leads to `introduceOrder`, which
    // has to wait for this read and not for that of the former conversation.
    recordRead = conversation.getConversationInfo()
    scroll.scrollToBottom()
    orders.refreshOrdersOf(cache.msgList.value)
    void history.fetchNewest()
  }

  // Messages may have been missed while the connection was down. Unlike `activate`, this leaves
  // `visits` alone, so a jump under way goes on.
  watch(connectionCount, () => {
    if (options.value.showSideBar) void sessions.fetchSessionList({ calm: true })
    void conversation.getConversationInfo()
    refreshOrders()
    void history.fetchNewest()
  })

  function switchConversation(id: string, userId = '') {
    mobileSessionVisible.value = false
    // Choosing the open conversation again closes the narrow list, but the host isn't told.
    if (isActive(id)) return
    // The order belongs to the conversation that the host named and isn't carried into another.
    hostOrderNumber.value = ''
    activeConversationId.value = id
    host.onSwitch(id, userId)
  }

  function selectSession(row: Session) {
    // `switchConversation` leaves an open conversation as it is, so going to its end is done here.
    if (isActive(row.conversation_id)) scroll.scrollToBottom()
    switchConversation(row.conversation_id)
  }

  let closeWayBack: ReturnType<typeof notifyMessage>
  onScopeDispose(() => closeWayBack?.())

  /** Nothing lists a hidden conversation before its next message: what is unsent there would be out of reach. */
  function leadBack(row: Session) {
    const { conversation_id, user } = row
    if (!draftOf(conversation_id).get().trim() && !hasUnseenFailure(conversation_id)) return
    closeWayBack = notifyMessage({
      type: 'info',
      title: `已隐藏「${user?.title || '-'}」`,
      text: '还有内容没有发出，点击返回该会话',
      open() {
        sessions.putBack(row)
        selectSession(row)
      },
    })
  }

  async function handleHideSession(row: Session) {
    const { conversation_id } = row
    if (!conversation_id) return
    await hideImConversation({ conversation_id })
    const neighbour = sessions.remove(conversation_id)
    cache.drop(conversation_id)
    // Must come before `seeFailures`: once the failures are marked as seen, a chat with a failed
    // message and no draft would get no way back.
    leadBack(row)
    seeFailures(conversation_id)
    if (!isActive(conversation_id)) return
    if (neighbour) selectSession(neighbour)
    else switchConversation('')
  }

  async function handleDiyCardClick(msg: ChatMsg) {
    const { order_number } = (msg.content ?? {}) as DiyCard
    if (msg.content_type !== ImContentType.diyCard || !order_number) return
    // The order's number is also the id of its group. If joining fails, the window stays where it
    // is.
    await joinImGroup({ group_id: order_number, owner_user_id: groupOwner() })
    if (options.value.showSideBar) void sessions.fetchSessionList({ reset: true })
    switchConversation(groupChatId(order_number))
  }

  async function jumpToMsg(hit: ChatMsg, id = conversationIdOf(hit)) {
    const isNewest = jumps.begin()
    // The hits are messages of the party for which the user reads along.
    switchConversation(id, options.value.conversationUserId)
    // The watch runs `activate` only after this tick, and that drops the visits and resets
    // `isSeeking`. A token taken earlier would be void at once.
    await nextTick()
    const isStillOpen = visits.current()
    const isLatest = () => isStillOpen() && isNewest()
    isSeeking.value = true
    // No message is drawn before the record is there.
    await recordRead
    if (!isLatest()) return
    await history.ensureMsgLoaded((msg) => isLatest() && isSameMsg(msg, hit), hit.seq)
    if (!isLatest()) return
    isSeeking.value = false
    highlighted.value = hit
    await nextTick()
    const row = scroll.body.value?.querySelector('.is-highlighted')
    // A failed load gives no warning, since the message may well exist.
    if (row) scroll.holdRow(row)
    else if (!cache.activeChat.value?.historyFailed) notifyWarning('没有找到这条消息')
    await sleep(highlightTime)
    // Another jump may have marked its own hit within the two seconds, and clears that itself.
    if (highlighted.value !== hit) return
    highlighted.value = undefined
    scroll.letGo()
  }

  function defaultConversationId() {
    const { defaultAIConversation, isAIConversation } = options.value
    return defaultAIConversation || isAIConversation ? currentAIConversationId() : ''
  }

  // Has to stand before the next watch: both run immediately, and `activate` needs the id that is
  // set here. A new order number alone also leads back to the host's conversation.
  watch(
    [host.conversationId, () => options.value.orderNumber],
    ([id, orderNumber]) => {
      hostOrderNumber.value = orderNumber
      activeConversationId.value = id || defaultConversationId()
      mobileSessionVisible.value = false
    },
    { immediate: true },
  )
  watch(
    [activeConversationId, () => options.value.conversationUserId],
    ([, viewer], [, viewerBefore]) => {
      // Another party sees other messages.
      if (viewer !== viewerBefore) cache.clear()
      // Comes after the clearing, so that it finds no chat of the former party and starts a new
      // one.
      activate()
    },
    { immediate: true },
  )
  watch(
    () => options.value.showSideBar,
    (isShown) => isShown && sessions.fetchSessionList({ reset: true }),
    { immediate: true },
  )
  onScopeDispose(cache.clear)

  return {
    ...parts,
    options,
    history,
    sending,
    editorActions,
    mobileSessionVisible,
    isListShown,
    isChatCovered,
    isSeeking,
    highlighted,
    refreshOrders,
    switchConversation,
    selectSession,
    handleHideSession,
    handleDiyCardClick,
    jumpToMsg,
  }
}

type ChatWindow = ReturnType<typeof createChatWindow>
const chatWindow: InjectionKey<ChatWindow> = Symbol('chat window')

/** The state of one chat window, shared with its list, rows and composer. */
export function provideChatWindow(host: Host) {
  const created = createChatWindow(host)
  provide(chatWindow, created)
  // Returned because a component's own `inject` looks only at its ancestors and wouldn't find what
  // it has just provided.
  return created
}

/**
 * Works in the setup of components below the provider. Elsewhere it gives undefined, which the `!`
 * hides from the type checker.
 */
export const useChatWindow = () => inject(chatWindow)!
