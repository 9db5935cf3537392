import { reactive, shallowRef } from 'vue'
import { fetchAgentAreaList, fetchAgentList, type Agent, type AgentArea } from '@/api/AgentApi'
import { useList } from '@/core/list'
import { usePickerSource } from './picker'

/** An area is found through its agent. */
export function useAgentAreas() {
  const agents = usePickerSource<Agent>(({ keyword, ...paging }) => fetchAgentList({ ...paging, keyword: keyword || undefined }), { searchKeepsPage: true })
  const curAgent = shallowRef<Agent>()
  const { listQuery, list, listLoading, load } = useList<AgentArea, { agent_id: number }>(({ agent_id }) => fetchAgentAreaList({ agent_id }), { agent_id: 0 }, { remembered: false })

  function loadAreas(agentId: number) {
    // Those of another agent must not stand under this one's name, not even after a failure.
    list.value = []
    listQuery.agent_id = agentId
    return load()
  }
  return { agents, curAgent, areas: reactive({ list, loading: listLoading }), loadAreas }
}
