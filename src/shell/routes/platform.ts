/*
 * Holds the platform's own menus, for members, content, articles, user permissions and system
 * settings, as route records written out in full. Nothing is filled in by a helper, so each record
 * states its name, its frame and an absolute redirect to one of its children. The article pages
 * also carry a description, typical requests and action names in `meta.ai`, which come from the
 * constants above the table.
 */
import type { RouteAIMeta, RouteRecord } from './types'

/**
 * The actions that the list, create and edit pages have in common. Create and edit hold this very
 * array, so changing it in place would change both; the list copies it behind its own action for
 * opening a new article.
 */
const editArticle = ['article.get_context', 'article.set_fields', 'article.fill_draft', 'article.submit']

/**
 * `satisfies` checks each entry against `RouteAIMeta` but keeps the exact keys, so a mistyped
 * `articleAI.lst` fails to compile instead of giving undefined. Some phrases stand under two
 * entries on purpose of coverage: '编辑文档' is in both list and edit, because the edit address needs
 * an id and the list does not. The texts are data that is passed on with the route, so rewording
 * them changes what its readers receive.
 */
const articleAI = {
  list: {
    entity: 'article',
    desc: '用于进入知识库文档列表，在这里可以查看、创建和编辑知识库文档。',
    intents: [
      '写文章',
      '写文档',
      '在哪里写文档',
      '文档在哪里写',
      '写文档入口',
      '新建文档',
      '新建文章',
      '编辑文档',
      '完善知识库内容',
    ],
    actions: ['article.open_create', ...editArticle],
  },
  create: {
    entity: 'article',
    desc: '用于新建知识库文档，填写标题、摘要、封面、作者、正文内容和发布时间。',
    intents: ['新建文档', '新建文章', '创建文档', '创建文章'],
    actions: editArticle,
  },
  edit: {
    entity: 'article',
    desc: '用于编辑已有知识库文档，修改标题、摘要、封面、作者、正文内容和发布时间。',
    intents: ['编辑文档', '改写文章', '完善知识库内容'],
    actions: editArticle,
  },
} satisfies Record<string, RouteAIMeta>

/**
 * Child paths are relative and redirects absolute: 'index' under /file is /file/index, and
 * 'article/list' there is /file/article/list, a different address from the pages under /article.
 * That record is hidden as a whole and redirects to create, the one child that needs no id. In
 * /system, three hidden children keep their addresses without an entry in the menu. `screen` has
 * to match a file name while `name` identifies the route, and the two may differ, as with
 * `ArticleEdit` and `EditForm`.
 */
export const platformRoutes: RouteRecord[] = [
  {
    path: '/member',
    name: 'Member',
    frame: 'Layout',
    redirect: '/member/list',
    meta: { title: '会员管理', icon: 'member', roles: ['GetMemberList'] },
    children: [
      { path: 'list', name: 'MemberList', screen: 'MemberList', meta: { title: '会员管理', roles: ['GetMemberList'] } },
      {
        path: 'level',
        name: 'MemberLevelList',
        screen: 'MemberLevelList',
        meta: { title: '会员等级', roles: ['GetLevelList'] },
      },
      {
        path: 'group',
        name: 'MemberGroupList',
        screen: 'MemberGroupList',
        meta: { title: '会员分组', roles: ['GetGroupList'] },
      },
      {
        path: 'detail/:id',
        name: 'MemberDetail',
        screen: 'MemberDetail',
        hidden: true,
        meta: { title: '会员详情', roles: ['GetMemberAllInfo'] },
      },
    ],
  },
  {
    path: '/file',
    name: 'File',
    frame: 'Layout',
    alwaysShow: true,
    redirect: '/file/index',
    meta: { title: '内容管理', icon: 'file', roles: ['GetFile'], noCache: true },
    children: [
      { path: 'index', name: 'FileIndex', screen: 'FileIndex', meta: { title: '文件管理', noCache: true } },
      {
        path: 'article/list',
        name: 'ArticleList',
        screen: 'ArticleList',
        meta: { title: '知识库', noCache: true, ai: articleAI.list },
      },
      {
        path: 'agreement/list',
        name: 'AgreementList',
        screen: 'AgreementList',
        meta: { title: '合同管理', roles: ['GetAgreementList'], noCache: true },
      },
      {
        path: 'feedback/list',
        name: 'FeedBackList',
        screen: 'FeedBackList',
        meta: { title: '意见反馈', roles: ['admin'], noCache: true },
      },
    ],
  },
  {
    path: '/article',
    name: 'Article',
    frame: 'WindowLayout',
    hidden: true,
    redirect: '/article/create',
    meta: { title: '文档处理', noCache: true },
    children: [
      {
        path: 'create',
        name: 'ArticleCreate',
        screen: 'CreateArticle',
        hidden: true,
        meta: { title: '新建文档', noCache: true, ai: articleAI.create },
      },
      {
        path: 'edit/:id',
        name: 'ArticleEdit',
        screen: 'EditForm',
        hidden: true,
        meta: { title: '编辑文档', noCache: true, ai: articleAI.edit },
      },
      {
        path: 'detail/:id',
        name: 'ArticleDetail',
        screen: 'ArticleView',
        hidden: true,
        meta: { title: '查看文档', noCache: true },
      },
      {
        path: 'agreement/:id',
        name: 'ArticleAgreement',
        screen: 'ArticleAgreement',
        hidden: true,
        meta: { title: '协议', noCache: true },
      },
    ],
  },
  {
    path: '/permission',
    name: 'Permission',
    frame: 'Layout',
    alwaysShow: true,
    redirect: '/permission/role',
    meta: { title: '用户管理', icon: 'role', roles: ['admin', 'agent'] },
    children: [
      {
        path: 'role',
        name: 'RolePermission',
        screen: 'RolePermission',
        meta: { title: '权限组', roles: ['admin', 'agent'] },
      },
      {
        path: 'admin',
        name: 'AdminPermission',
        screen: 'AdminPermission',
        meta: { title: '用户组', roles: ['admin', 'agent'] },
      },
    ],
  },
  {
    path: '/system',
    name: 'SysConfig',
    frame: 'Layout',
    alwaysShow: true,
    redirect: '/system/info',
    meta: { title: '系统设置', icon: 'setting', roles: ['admin'] },
    children: [
      { path: 'info', name: 'SystemInfo', screen: 'SystemInfo', meta: { title: '系统信息', roles: ['admin'] } },
      { path: 'base', name: 'SystemBase', screen: 'SystemBase', meta: { title: '基础设置', roles: ['admin'] } },
      { path: 'open', name: 'SystemOpen', screen: 'SystemOpen', meta: { title: '开放应用', roles: ['admin'] } },
      {
        path: 'abilityAccount',
        name: 'SystemAbilityAccount',
        screen: 'SystemAbilityAccount',
        hidden: true,
        meta: { title: '运营账户', roles: ['admin'] },
      },
      {
        path: 'abilityAccountBill',
        name: 'SystemAbilityAccountBill',
        screen: 'AbilityAccountBill',
        hidden: true,
        meta: { title: '运营账户账单', roles: ['admin'] },
      },
      {
        path: 'cps',
        name: 'SystemOpenCps',
        screen: 'SystemOpenCps',
        hidden: true,
        meta: { title: '卡券权益', roles: ['admin'] },
      },
      { path: 'ai', name: 'AI', screen: 'AiConfig', meta: { title: 'AI & API', roles: ['admin'] } },
      {
        path: 'storage',
        name: 'SystemStorage',
        screen: 'SystemStorage',
        meta: { title: '上传与存储', roles: ['admin'] },
      },
      { path: 'sms', name: 'SystemSms', screen: 'SystemSms', meta: { title: '短信/语音服务', roles: ['admin'] } },
      {
        path: 'cloudDevice',
        name: 'CloudDevice',
        screen: 'CloudDevice',
        meta: { title: '云设备密钥', roles: ['admin'] },
      },
      { path: 'weCom', name: 'WeCom', screen: 'WeComConfig', meta: { title: '企业微信', roles: ['admin'] } },
    ],
  },
]
