/*
 * Declares two menus for documents and files: a visible one with the lists, for the platform, and
 * a hidden one with the forms and views, open to more kinds of account. Three of the article pages
 * also carry a description, sample intents and action names for the assistant.
 */
import { everybody, menusWith, page, platformMenu } from './rows'
import type { RouteAIMeta } from './types'

/**
 * Shared by the three entries below, so an action added here is offered on the list, create and
 * edit pages alike. The list puts `article.open_create` before them.
 */
const editArticle = ['article.get_context', 'article.set_fields', 'article.fill_draft', 'article.submit']

/**
 * `satisfies` checks each entry yet keeps the exact keys, so a misspelt `articleAI.edti` fails to
 * compile; a `Record` annotation would let it through.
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

/** Shops write documents too: for their goods and announcements. */
const documentMenu = menusWith({ frame: 'WindowLayout', sources: everybody })

export const contentRoutes = [
  platformMenu('/file', { name: 'File', title: '内容管理', icon: 'file', roles: ['GetFile'], alwaysShow: true }, [
    page('index', 'FileIndex', '文件管理', { noCache: true }),
    page('article/list', 'ArticleList', '知识库', { ai: articleAI.list }),
    page('agreement/list', 'AgreementList', '合同管理', { roles: ['GetAgreementList'], noCache: true }),
    page('feedback/list', 'FeedBackList', '意见反馈', { roles: ['admin'], noCache: true }),
  ]),
  documentMenu('/article', { name: 'Article', title: '文档处理', noCache: true, hidden: true }, [
    page('create', 'CreateArticle', '新建文档', {
      name: 'ArticleCreate',
      noCache: true,
      ai: articleAI.create,
      hidden: true,
    }),
    page('edit/:id', 'EditForm', '编辑文档', { name: 'ArticleEdit', noCache: true, ai: articleAI.edit, hidden: true }),
    page('detail/:id', 'ArticleView', '查看文档', { name: 'ArticleDetail', noCache: true, hidden: true }),
    page('agreement/:id', 'ArticleAgreement', '协议', { noCache: true, hidden: true }),
  ]),
]
