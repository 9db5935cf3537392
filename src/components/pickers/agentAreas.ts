import { shallowRef } from 'vue'
import { fetchAgentAreaList, fetchAgentList, type Agent, type AgentArea } from '@/api/AgentApi'
import { usePickerSource } from './picker'

/** An area is found through its agent. */
export function useAgentAreas() {
  const agents = usePickerSource<Agent>(({ keyword, ...paging }) =>
    fetchAgentList({ ...paging, keyword: keyword || undefined }),
  )
  const curAgent = shallowRef<Agent>()
  let agent_id = 0
  const areas = usePickerSource<AgentArea>(() => fetchAgentAreaList({ agent_id }))

  function loadAreas(agentId: number) {
    // Clear first, or a failed read would leave the previous agent's areas under this one's name.
    areas.list.value = []
    agent_id = agentId
    return areas.load()
  }
  return { agents, curAgent, areas, loadAreas }
}
