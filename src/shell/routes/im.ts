/*
 * Describes the `/im` module as plain records: overview, sessions, knowledge and settings. Each
 * section is a top-level route, so each repeats the module and its key.
 */
import type { RouteRecord } from './types'

/**
 * A section's `redirect` names one of its own children by full path, so a child's `path` and the
 * redirect change together: `/im/knowledge` leads to `member`. The three knowledge pages share one
 * screen and differ in `types`: 1 for `member`, 2 for `merchant` and 3 for `delivery`.
 */
export const imRoutes: RouteRecord[] = [
  {
    path: '/im',
    frame: 'ModuleLayout',
    redirect: '/im/index',
    meta: { title: '概况', icon: 'computer', mod: 'im', keys: ['im'] },
    children: [{ path: 'index', name: 'IMIndex', screen: 'IMIndex', meta: { title: '首页' } }],
  },
  {
    path: '/im/session',
    frame: 'ModuleLayout',
    redirect: '/im/session/list',
    meta: { title: '会话', icon: 'message', mod: 'im', keys: ['im'] },
    children: [{ path: 'list', name: 'ImSession', screen: 'ImSession', meta: { title: '会话管理' } }],
  },
  {
    path: '/im/knowledge',
    name: 'ImKnowledge',
    frame: 'ModuleLayout',
    redirect: '/im/knowledge/member',
    meta: { title: '知识', icon: 'i-list', mod: 'im', keys: ['im'] },
    children: [
      {
        path: 'member',
        name: 'IMMemberKnowledge',
        screen: 'ImKnowledgeList',
        meta: { title: '用户', roles: ['GetInformListByTypes'], types: 1 },
      },
      {
        path: 'merchant',
        name: 'IMMerchantKnowledge',
        screen: 'ImKnowledgeList',
        meta: { title: '商户', roles: ['GetInformListByTypes'], types: 2 },
      },
      { path: 'delivery', name: 'IMDeliveryKnowledge', screen: 'ImKnowledgeList', meta: { title: '配送员', types: 3 } },
    ],
  },
  {
    path: '/im/setting',
    frame: 'ModuleLayout',
    redirect: '/im/setting/index',
    meta: { title: '设置', icon: 'setting', roles: ['admin'], mod: 'im', keys: ['im'] },
    children: [{ path: 'index', name: 'ImSetting', screen: 'IMConfig', meta: { title: '设置' } }],
  },
]
