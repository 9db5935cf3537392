/*
 * Describes four rake screens by who sets the rake, agent or ISV, and by direction, push or pull.
 * The shared parts are spread in first, then each entry adds its field and its tip; agent entries
 * use the platform_ fields, ISV entries the isv_ ones.
 */
import { AppTypeKind } from '@/api/codes/aggregator'

const agent = { caption: '代理抽成设置', prompt: '请选择应用类型' }
const isv = { caption: 'ISV抽成设置', prompt: '请选择APP类型' }
const push = { filter: { types: AppTypeKind.delivery }, label: '配送类型', newcomers: '新建的配送团队', warns: true }
/**
 * Carries no label, unlike push, because the two pull screens word theirs differently.
 */
const pull = { filter: { is_open: 1 }, newcomers: '新建的应用', warns: false }

/** How the four screens of AppTypeRakeConfig differ. */
export const typeRakes = {
  agent: {
    push: {
      ...agent,
      ...push,
      field: 'platform_push_rake',
      defaultTip: (type: string) => `保存为默认设置时，代理创建${type}类型的配送团队时自动使用该设置。`,
    },
    pull: {
      ...agent,
      ...pull,
      field: 'platform_pull_rake',
      label: '应用类型',
      defaultTip: (type: string) => `保存为默认设置时，代理创建${type}类型的应用时自动使用该设置。`,
    },
  },
  isv: {
    push: {
      ...isv,
      ...push,
      field: 'isv_push_rake',
      defaultTip: (type: string) => `保存为默认设置时，ISV创建${type}类型的配送团队时自动使用该设置。`,
    },
    pull: {
      ...isv,
      ...pull,
      field: 'isv_pull_rake',
      label: 'APP类型',
      defaultTip: (type: string) => `保存为默认设置时，ISV创建${type}类型的APP时自动使用该设置。`,
    },
  },
} as const
