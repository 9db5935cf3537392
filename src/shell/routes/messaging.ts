/*
 * Defines the top-level menus of the im module, for the platform and its agents, from one shared
 * menu maker.
 */
import { menusWith, operators, page } from './rows'

/**
 * The `keys` and `sources` given here go into the meta of each menu below unless its own options
 * replace them.
 */
const imMenu = menusWith({ mod: 'im', keys: ['im'], sources: operators })

/**
 * Three knowledge pages share one screen and differ in `types`, so each needs its own name.
 */
export const imRoutes = [
  imMenu('/im', { title: '概况', icon: 'computer' }, [page('index', 'IMIndex', '首页')]),
  imMenu('/im/session', { title: '会话', icon: 'message' }, [page('list', 'ImSession', '会话管理')]),
  imMenu('/im/knowledge', { name: 'ImKnowledge', title: '知识', icon: 'i-list' }, [
    page('member', 'ImKnowledgeList', '用户', { name: 'IMMemberKnowledge', roles: ['GetInformListByTypes'], types: 1 }),
    page('merchant', 'ImKnowledgeList', '商户', {
      name: 'IMMerchantKnowledge',
      roles: ['GetInformListByTypes'],
      types: 2,
    }),
    page('delivery', 'ImKnowledgeList', '配送员', { name: 'IMDeliveryKnowledge', types: 3 }),
  ]),
  imMenu('/im/setting', { title: '设置', icon: 'setting', roles: ['admin'] }, [
    page('index', 'IMConfig', '设置', { name: 'ImSetting' }),
  ]),
]
