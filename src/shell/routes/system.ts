/*
 * Builds the account permission menu and the system settings menu. Agents are listed only for the
 * first; the second asks for admin and is also limited by sources to platformOnly.
 */
import { group, page, platformMenu, platformOnly } from './rows'

/**
 * The roles are repeated on the pages as well as on the menus, so widening access to one page
 * means editing both levels. The three hidden pages remain declared with a path and an admin role.
 * The migration pages share DataMigration and choose the system through props; nerith and zv also
 * pass their own names, so that they do not clash with main, which passes none.
 */
export const systemRoutes = [
  platformMenu(
    '/permission',
    { name: 'Permission', title: '用户管理', icon: 'role', roles: ['admin', 'agent'], alwaysShow: true },
    [
      page('role', 'RolePermission', '权限组', { roles: ['admin', 'agent'] }),
      page('admin', 'AdminPermission', '用户组', { roles: ['admin', 'agent'] }),
    ],
  ),
  platformMenu(
    '/system',
    {
      name: 'SysConfig',
      title: '系统设置',
      icon: 'setting',
      roles: ['admin'],
      sources: platformOnly,
      alwaysShow: true,
    },
    [
      page('info', 'SystemInfo', '系统信息', { roles: ['admin'] }),
      page('base', 'SystemBase', '基础设置', { roles: ['admin'] }),
      page('open', 'SystemOpen', '开放应用', { roles: ['admin'] }),
      page('abilityAccount', 'AbilityAccount', '运营账户', {
        name: 'SystemAbilityAccount',
        roles: ['admin'],
        hidden: true,
      }),
      page('abilityAccountBill', 'AbilityAccountBill', '运营账户账单', {
        name: 'SystemAbilityAccountBill',
        roles: ['admin'],
        hidden: true,
      }),
      page('cps', 'OpenCps', '卡券权益', { name: 'SystemOpenCps', roles: ['admin'], hidden: true }),
      page('ai', 'AiConfig', 'AI & API', { name: 'AI', roles: ['admin'] }),
      page('storage', 'SystemStorage', '上传与存储', { roles: ['admin'] }),
      page('sms', 'SystemSms', '短信/语音服务', { roles: ['admin'] }),
      page('cloudDevice', 'CloudDevice', '云设备密钥', { roles: ['admin'] }),
      page('weCom', 'WeComConfig', '企业微信', { name: 'WeCom', roles: ['admin'] }),
      group('migration', { title: '数据迁移', roles: ['admin'] }, [
        page('main', 'DataMigration', '旧系统迁移', { props: { system: 'main' } }),
        page('nerith', 'DataMigration', 'Nerith迁移', { name: 'NerithMigration', props: { system: 'nerith' } }),
        page('zv', 'DataMigration', 'ZV迁移', { name: 'ZvMigration', props: { system: 'zv' } }),
      ]),
    ],
  ),
]
