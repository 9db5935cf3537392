/*
 * Declares the menus of the `agent` module as nested route records. The meta of a top record
 * carries the module, keys and roles for its whole branch, while the records below it add titles
 * and screens. Top paths are absolute and child paths relative to their parent.
 */
import type { RouteRecord } from './types'

/**
 * A redirect is written in full and names the first child, so renaming that child means changing
 * both: `rake` inside the group `rake` opens at "/agent/config/rake/rake". The edit and add pages
 * share the screen `EditAgent` but need different route names, since the router keeps one record
 * per name. Only the edit path carries an id.
 */
export const agentRoutes: RouteRecord[] = [
  {
    path: '/agent',
    name: 'Agent',
    frame: 'ModuleLayout',
    redirect: '/agent/list',
    meta: { title: '代理', icon: 'agent', roles: ['admin'], mod: 'agent', keys: ['agent'] },
    children: [
      { path: 'list', name: 'AgentList', screen: 'AgentList', meta: { title: '代理列表' } },
      { path: 'edit/:id', name: 'EditAgent', screen: 'EditAgent', hidden: true, meta: { title: '编辑代理' } },
      { path: 'add', name: 'AddAgent', screen: 'EditAgent', hidden: true, meta: { title: '添加代理' } },
      { path: 'entrance', name: 'TakeoutAgentEntrance', screen: 'TakeoutAgentEntrance', meta: { title: '代理入口' } },
    ],
  },
  {
    path: '/order',
    name: 'AgentOrder',
    frame: 'ModuleLayout',
    redirect: '/order/list',
    meta: { title: '财务', icon: 'finance', roles: ['admin'], mod: 'agent', keys: ['agent'] },
    children: [
      { path: 'list', name: 'AgentLogList', screen: 'AgentLogList', meta: { title: '账单列表' } },
      { path: 'rechargeList', name: 'AgentRechargeList', screen: 'AgentRechargeList', meta: { title: '充值记录' } },
      { path: 'withdrawList', name: 'AgentWithdrawList', screen: 'AgentWithdrawList', meta: { title: '提现申请' } },
    ],
  },
  {
    path: '/agent/config',
    name: 'AgentConfig',
    frame: 'ModuleLayout',
    redirect: '/agent/config/app',
    meta: { title: '设置', icon: 'setting', roles: ['admin'], mod: 'agent', keys: ['agent'] },
    children: [
      { path: 'app', name: 'AgentMod', screen: 'AgentMod', meta: { title: '模块设置' } },
      {
        path: 'setMod/:id',
        name: 'AgentUpdateMod',
        screen: 'AgentUpdateMod',
        hidden: true,
        meta: { title: '模块配置' },
      },
      {
        path: 'rake',
        name: 'RakeConfig',
        frame: 'NestedRouteView',
        redirect: '/agent/config/rake/rake',
        meta: { title: '批量设置' },
        children: [
          { path: 'rake', name: 'AgentRake', screen: 'AgentRake', meta: { title: '抽成设置' } },
          { path: 'withdraw', name: 'AgentRakeWithdraw', screen: 'AgentRakeWithdraw', meta: { title: '提现设置' } },
        ],
      },
    ],
  },
]
