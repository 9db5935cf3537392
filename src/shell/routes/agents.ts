/*
 * Builds the menus of the `agent` module from row helpers: `agentMenu` holds what the menus have
 * in common, and each call adds a path, a heading and its pages.
 */
import { group, menusWith, page, platformOnly } from './rows'

const agentMenu = menusWith({ mod: 'agent', keys: ['agent'], roles: ['admin'], sources: platformOnly })

/**
 * Two pages show `EditAgent`; the one for adding gets a name of its own, because route names must
 * be unique.
 */
export const agentRoutes = [
  agentMenu('/agent', { name: 'Agent', title: '代理', icon: 'agent' }, [
    page('list', 'AgentList', '代理列表'),
    page('edit/:id', 'EditAgent', '编辑代理', { hidden: true }),
    page('add', 'EditAgent', '添加代理', { name: 'AddAgent', hidden: true }),
    page('entrance', 'TakeoutAgentEntrance', '代理入口'),
  ]),
  agentMenu('/order', { name: 'AgentOrder', title: '财务', icon: 'finance' }, [
    page('list', 'AgentLogList', '账单列表'),
    page('rechargeList', 'AgentRechargeList', '充值记录'),
    page('withdrawList', 'AgentWithdrawList', '提现申请'),
  ]),
  agentMenu('/agent/config', { name: 'AgentConfig', title: '设置', icon: 'setting' }, [
    page('app', 'AgentMod', '模块设置'),
    page('setMod/:id', 'AgentUpdateMod', '模块配置', { hidden: true }),
    group('rake', { name: 'RakeConfig', title: '批量设置' }, [
      page('rake', 'AgentRake', '抽成设置'),
      page('withdraw', 'AgentRakeWithdraw', '提现设置'),
    ]),
  ]),
]
