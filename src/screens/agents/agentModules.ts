import type { ModuleEntry } from '@/api/ModApi'
import { useRead, type ReadOptions } from '@/core/read'
import { store } from '@/store'

/** Reads the enabled modules that an agent can run. */
export const useAgentModules = (options?: ReadOptions) =>
  useRead(async () => {
    const modules: ModuleEntry[] = await store.dispatch('app/getModList')
    return modules.filter(({ keys }) => keys !== 'sys' && keys !== 'agent')
  }, options)
