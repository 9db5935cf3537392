import type { AgentArea } from '@/api/AgentApi'

/** An area drawn by hand has no title at first: it is named by its place in the agent's list. */
export const areaTitle = (area: Pick<AgentArea, 'title'>, index: number) => area.title || `区域${index + 1}`
