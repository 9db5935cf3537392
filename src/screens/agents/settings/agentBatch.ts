import { createReach } from '@/components/batch/reach'

/** What the agents' two batches have in common. */
export const agentBatch = {
  reach: createReach({ 1: { title: '全部代理', whom: '全部代理' } }),
  whole: true,
  newcomers: '新代理',
  keepsDefault: true,
  done: '保存成功',
}
export const agentDefaultTip = '保存为默认设置时，新代理创建时默认使用该配置。'
