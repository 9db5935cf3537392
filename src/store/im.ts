import { markRaw } from 'vue'
import type { ImMessage } from '@/api/ImApi'
import { request } from '@/core/request'
import { defineModule } from './define'
import type { RootState } from './state'

export interface AIModelOption {
  key: string
  label: string
  thumb: string
}

export interface ImState {
  /** Incoming messages by conversation. Lists grow in place and aren't reactive: watch the map, which is replaced. */
  getMsgList: Record<string, ImMessage[]>
  AIConversationId: string
  /** The shop or area in which it was used last: see `assistantPlace`. */
  AIConversationPlace: number
  /** Empty: chosen automatically. */
  AIModel: string
  AIReasoningEffort: string
  aiModelList: AIModelOption[]
  aiModelListLoadedAt: number
}

/** The shop and area in which this window works. */
export const placeOf = ({ merchant, agent }: Pick<RootState, 'merchant' | 'agent'>) =>
  `${merchant.merchantId}/${agent.areaId}`

/** The shop or area for which the assistant works; 0 for the platform, and where none is chosen. */
export const assistantPlace = ({ app, merchant, agent }: Pick<RootState, 'app' | 'merchant' | 'agent'>) =>
  ({ SYS: 0, AGENT: agent.areaId, MERCHANT: merchant.merchantId })[app.source] || 0

const modelListAge = 10 * 60_000
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Back ends answer their models as texts, as records of several shapes, or as one record of names. */
export function normaliseModels(answer: unknown): AIModelOption[] {
  const models =
    Array.isArray(answer) || !isRecord(answer) ? answer : (answer.items ?? answer.list ?? answer.models ?? answer.data)
  if (Array.isArray(models)) {
    return models.flatMap((entry: unknown) => {
      if (typeof entry === 'string') return entry ? [{ key: entry, label: entry, thumb: '' }] : []
      if (!isRecord(entry)) return []
      const key = entry.key || entry.value || entry.model || entry.name || entry.id
      if (!key) return []
      return [
        {
          key: String(key),
          label: String(entry.label || entry.title || entry.name || entry.model || key),
          thumb: String(entry.thumb || ''),
        },
      ]
    })
  }
  return isRecord(models)
    ? Object.entries(models).map(([key, label]) => ({ key, label: String(label || key), thumb: '' }))
    : []
}

/** Chat and the AI assistant. */
export const im = defineModule({
  state: (): ImState => ({
    getMsgList: markRaw({}),
    AIConversationId: '',
    AIConversationPlace: 0,
    AIModel: '',
    AIReasoningEffort: '',
    aiModelList: [],
    aiModelListLoadedAt: 0,
  }),
  mutations: {
    /** Replaces the lists of the conversations it names. */
    SET_GET_MSG_LIST: (state, lists: ImState['getMsgList']) => {
      state.getMsgList = markRaw({ ...state.getMsgList, ...lists })
    },
    CLEAR_CHATS: (state) => {
      state.getMsgList = markRaw({})
      state.AIConversationId = ''
    },
    SET_AI_CONVERSATION: (state, { id, place }: { id: string; place: number }) => {
      state.AIConversationId = id
      state.AIConversationPlace = place
    },
    SET_AI_MODEL: (state, model: string) => {
      state.AIModel = model
    },
    SET_AI_REASONING_EFFORT: (state, effort: string) => {
      state.AIReasoningEffort = effort
    },
    SET_AI_MODEL_LIST: (state, { list, loadedAt }: { list: AIModelOption[]; loadedAt: number }) => {
      state.aiModelList = list
      state.aiModelListLoadedAt = loadedAt
    },
  },
  actions: {
    setGetMsgList: ({ commit }, lists: ImState['getMsgList']) => commit('SET_GET_MSG_LIST', lists),
    clearChats: ({ commit }) => commit('CLEAR_CHATS'),
    setAIConversationId({ commit, state, rootState }, id: string) {
      // On the way from one shop to the next it still belongs to the first.
      const before = id === state.AIConversationId ? state.AIConversationPlace : 0
      commit('SET_AI_CONVERSATION', { id, place: assistantPlace(rootState) || before })
    },
    setAIModel: ({ commit }, model: string) => commit('SET_AI_MODEL', model),
    setAIReasoningEffort: ({ commit }, effort: string) => commit('SET_AI_REASONING_EFFORT', effort),
    async getAIModelList({ commit, state }, force: boolean | undefined): Promise<AIModelOption[]> {
      const askedAt = Date.now()
      if (!force && state.aiModelListLoadedAt && askedAt - state.aiModelListLoadedAt < modelListAge)
        return state.aiModelList
      try {
        const list = normaliseModels(await request<unknown>({ url: '/ai/models', method: 'GET', quiet: true }))
        commit('SET_AI_MODEL_LIST', { list, loadedAt: askedAt })
        return list
      } catch (error) {
        if (state.aiModelList.length) return state.aiModelList
        throw error
      }
    },
  },
})
