import type { ReachScopes } from '@/components/batch/reach'

export const agentReach: ReachScopes = { 1: { title: '全部代理', overwrites: '全部代理' } }
export const agentDefaultTip = '保存为默认设置时，新代理创建时默认使用该配置。'
