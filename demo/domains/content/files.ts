import type { Article, ArticleGroup, Feedback, FileGroup, FileItem, Inform } from '@/api/FileApi'
import { FileType } from '@/api/codes/file'
import { Flag } from '@/api/codes/flag'
import { AppSide } from '@/api/codes/settings'
import { inQuery, many, now, number, page, Refusal, remove, save, Table, text, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { isPlatforms } from '../../rights'
import { placeOnWeb, signUpload } from '../../storage'

/** Files, documents and their folders belong to a shop or an agent, or else to the platform. */
interface OfOwner {
  merchant_id?: number
  agent_id?: number
}

declare module '../../platform' {
  interface Records {
    fileGroups: Table<FileGroup & OfOwner>
    files: Table<FileItem & OfOwner>
    articleGroups: Table<ArticleGroup & OfOwner>
    articles: Table<Article & { id: number } & OfOwner>
    informs: Table<Omit<Inform, 'article' | 'title'>>
    feedbacks: Table<Feedback>
  }
}

const day = 86400
const pictures = (kind: string, from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `demo/${kind}-${String(from + index).padStart(2, '0')}.webp`)
const folders: [title: string, types: number, keys: string[]][] = [
  ['商户门头', 2, pictures('shop', 1, 30)],
  ['菜品图片', 2, pictures('dish', 1, 40)],
  ['活动素材', 2, pictures('dish', 8, 13)],
  ['宣传视频', 1, ['assets/ui/login.mp4']],
  ['提示音', 3, ['assets/ring.mp3', 'assets/ding.mp3']],
  ['待整理', 2, []],
  ['合同文件', 4, ['demo/agreement.pdf']],
]

function seedFiles(records: Records) {
  records.fileGroups = new Table()
  records.files = new Table()
  function keep(title: string, types: number, keys: string[], owner: OfOwner = {}) {
    const { id } = records.fileGroups.add({ title, types, ...owner })
    for (const [index, key] of keys.entries())
      records.files.add({
        title: types === FileType.picture ? `${title}${index + 1}.webp` : key.split('/').at(-1)!,
        key,
        types,
        group_id: id,
        size: 20000 + index * 731,
        created_at: now() - 30 * day + index * 3600,
        ...owner,
      })
  }
  for (const folder of folders) keep(...folder)
  for (const { id, thumb } of records.merchants.rows) {
    const dishes = records.goods.rows.filter((one) => one.merchant_id === id).map((one) => one.thumb)
    const keys = [...new Set([thumb, ...dishes])].filter((key) => key.startsWith('demo/'))
    keep('店铺图片', FileType.picture, keys, { merchant_id: id })
  }
  for (const { id } of records.agents.rows)
    keep('活动素材', FileType.picture, pictures('dish', 8, 13), { agent_id: id })
}

const html = (...paragraphs: string[]) => paragraphs.map((one) => `<p>${one}</p>`).join('')
const library: Record<string, [title: string, ...paragraphs: string[]][]> = {
  平台规则: [
    [
      'Lumaro外卖用户服务协议',
      '欢迎使用 Lumaro外卖。下单即表示您同意平台按照本协议为您提供点餐、配送与售后服务。',
      '商户接单前可随时取消订单，款项原路退回；接单后取消请与商户协商。',
    ],
    ['隐私政策', '我们只在完成订单所需的范围内使用您的姓名、电话与地址，并以隐私号码代替您的真实号码与骑手联系。'],
    [
      '骑手保险说明',
      '配送期间由平台统一投保意外险，每日自首单起生效，至当日 24 时止。',
      '发生事故请先拨打 120，再在骑手端“保险”页面报案。',
    ],
  ],
  商户帮助: [
    [
      '三分钟学会接单与出餐',
      '<strong>第一步</strong>：打开“自动接单”，新订单会自动打印小票。',
      '<strong>第二步</strong>：备餐完成后点击“出餐”，系统随即呼叫骑手。',
      '<strong>第三步</strong>：骑手取餐时核对取餐号。',
    ],
    ['如何设置满减活动', '进入营销中心，选择“满减活动”，建议门槛略高于客单价，让顾客多点一份小菜。'],
    ['退款订单怎么处理', '收到退款申请后请在两小时内审核，超时将自动通过。'],
    ['打印机连接不上怎么办', '请确认打印机指示灯常亮，并与收银电脑连接同一网络，然后在打印设置里重新搜索。'],
  ],
  骑手手册: [
    ['雨天配送安全须知', '减速慢行，提前与顾客沟通预计送达时间；平台会在恶劣天气自动延长时限。'],
    ['取餐与送达规范', '到店后点击“已到店”，核对取餐号再离店；送达后请当面交付或按备注放置。'],
  ],
  运营公告: [
    ['春节期间配送安排', '除夕至初三营业时间调整为 10:00 至 20:00，期间每单补贴 3 元。'],
    ['新版商户后台上线', '报表、打印与营销全面升级，欢迎体验并反馈意见。'],
  ],
}

const shopNews = [
  ['周一上午盘点，十一点开门', '本周一上午盘点，营业时间改为 11:00 至 21:00，给您带来不便敬请谅解。'],
  ['会员日加菜', '每月 8 日为会员日，店内消费满 50 元送时令小菜一份。'],
] as const

function seedDocuments(records: Records) {
  records.articleGroups = new Table()
  records.articles = new Table()
  records.informs = new Table()
  for (const [at, [group, documents]] of Object.entries(library).entries()) {
    const { id } = records.articleGroups.add({ title: group, merchant_id: 0 })
    for (const [title, ...paragraphs] of documents) {
      const article = records.articles.add({
        type: 'published',
        title,
        content: html(...paragraphs),
        abstract: paragraphs[0]!.replace(/<[^>]+>/g, ''),
        author: '运营中心',
        group_id: id,
        cover: `demo/dish-${String(records.articles.rows.length + 1).padStart(2, '0')}.webp`,
        link: '""',
        publish_at: now() - (20 - records.articles.rows.length) * day,
        status: 1,
        sort: records.articles.rows.length % 6,
        merchant_id: 0,
      })
      const status = title === documents.at(-1)![0] ? Flag.off : Flag.on
      if (at)
        records.informs.add({
          types: at === 1 ? AppSide.merchant : at === 2 ? AppSide.delivery : AppSide.member,
          status,
          article_id: article.id,
        })
    }
  }
  const ofShop = records.articleGroups.add({ title: '店铺公告', merchant_id: 1 })
  for (const [index, [title, content]] of shopNews.entries()) {
    const state = index + 1
    const { id } = records.articles.add({
      ...records.articles.get(1),
      id: 0,
      title,
      content: html(content),
      abstract: content,
      author: '林晓峰',
      group_id: ofShop.id,
      merchant_id: 1,
    })
    records.merchantInforms.add({ merchant_id: 1, article_id: id, status: state, popup: state, types: 1 })
  }
  records.feedbacks = new Table<Feedback>(
    [
      ['希望可以预约明天的早餐', '现在只能预约当天，早上赶时间，想前一晚就下好单。', 1, 1],
      ['地图定位偏了一条街', '骑手每次都要打电话问路，定位能不能准一些。', 2, 1],
      ['打印机偶尔漏单', '高峰期小票没有打出来，重启之后恢复正常。', 2, 2],
      ['骑手端夜间模式太亮', '晚上送餐晃眼睛，建议再暗一点。', 1, 3],
      ['商户电话无人接听', '餐品少送了一份，联系不上商家。', 3, 1],
    ].map(([title, content, types, client_types], index) => ({
      title: text(title),
      content: text(content),
      types: number(types),
      client_types: number(client_types),
      created_at: now() - index * 41 * 3600,
      thumbs: index === 1 ? ['demo/dish-07.webp', 'demo/shop-03.webp'] : [],
      submitter_id: 11 + index,
      mobile: `1388${String(7654321 + index * 1234).slice(0, 7)}`,
      initial: index === 4 ? 1 : 0,
    })),
  )
}

const withArticle = (records: Records, inform: Omit<Inform, 'article' | 'title'>) => {
  const article = records.articles.find(inform.article_id)
  return {
    ...inform,
    title: article?.title ?? '',
    article: article && { id: article.id, title: article.title, cover: article.cover, publish_at: article.publish_at },
  }
}

/** Inside a shop its files, elsewhere the agent's or the platform's. */
function fileOwner({ merchantId, source, account }: Call) {
  const merchant_id = merchantId || (source === 'MERCHANT' ? number(account.merchant_ids[0]) : 0)
  return { merchant_id, agent_id: merchant_id ? 0 : number(account.agent_id) }
}
const ownFiles = <Row extends OfOwner>(call: Call, rows: Row[]) => {
  const { merchant_id, agent_id } = fileOwner(call)
  return rows.filter((row) => number(row.merchant_id) === merchant_id && number(row.agent_id) === agent_id)
}

function fileFolders(call: Call) {
  const { records, input } = call
  const types = number(input.types)
  const found = ownFiles(call, records.fileGroups.rows).filter((one) => !types || one.types === types)
  const owner = fileOwner(call)
  // A new shop or agent can upload at once.
  if (types && !found.length && (owner.merchant_id || owner.agent_id))
    found.push(records.fileGroups.add({ title: '默认文件夹', types, ...owner }))
  return { items: found.slice(0, number(input.limit) || undefined) }
}

/** A new shop or agent can write its first document at once. */
function documentFolders(call: Call) {
  const { articleGroups } = call.records
  const owner = fileOwner(call)
  const found = ownFiles(call, articleGroups.rows)
  if (found.length || !(owner.merchant_id || owner.agent_id)) return found
  return [articleGroups.add({ title: owner.merchant_id ? '店铺公告' : '我的文档', ...owner })]
}
/** Outside a shop everybody reads the platform's documents too, after his own. */
function withPlatforms<Row extends OfOwner>(call: Call, rows: Row[]) {
  const own = ownFiles(call, rows)
  return call.merchantId ? own : [...own, ...rows.filter((row) => isPlatforms(row) && !own.includes(row))]
}

const emptyOnly = (name: 'files' | 'articles') => (call: Call) => {
  const { records, input } = call
  if ((records[name].rows as { group_id: number }[]).some((one) => one.group_id === number(input.id)))
    throw new Refusal('文件夹不为空，无法删除')
  return remove(name === 'files' ? 'fileGroups' : 'articleGroups')(call)
}

export const files: Domain = {
  seed(records) {
    seedFiles(records)
    seedDocuments(records)
  },
  alsoWithoutShop: {
    'GET file/fileGroupList': fileFolders,
    'POST file/fileGroup': save('fileGroups', fileOwner),
    'DELETE file/fileGroup': inQuery(emptyOnly('files')),
    'GET file/fileList': (call) => {
      const { is_all, types, ...query } = call.input
      return page(
        ownFiles(call, call.records.files.rows)
          .filter((one) => !number(types) || one.types === number(types))
          .reverse(),
        { ...query, group_id: text(is_all) === 'true' ? '' : query.group_id },
      )
    },
    'PUT file/files': (call) => {
      const { id } = call.own('fileGroups', call.input.id)
      for (const file of many(call.input.ids)) call.own('files', file).group_id = id
    },
    'DELETE file/files': inQuery(remove('files')),
    'GET file/upload': (call) => {
      const { platform, records, input } = call
      const group = call.own('fileGroups', input.group_id)
      return signUpload(platform, text(input.filename), (key, size) =>
        records.files.add({
          title: text(input.filename),
          key,
          types: group.types,
          group_id: group.id,
          size,
          created_at: now(),
          ...fileOwner(call),
        }),
      )
    },
    'GET file/token': ({ platform, input }) => signUpload(platform, text(input.name)),
    'GET file/file': ({ platform, input }) => signUpload(platform, text(input.name)),
    'POST file/uploadMp': ({ input }) => ({
      media_id: `mp_${Buffer.from(text(input.filename)).toString('hex').slice(0, 24)}`,
    }),
    'POST file/webservice': ({ platform, input }) => {
      if (!/^[\w-]+\.(txt|html?|xml)$/.test(text(input.name))) throw new Refusal('文件名不正确')
      placeOnWeb(platform, text(input.name), text(input.content))
    },
    'GET file/getLoc': ({ platform, records, input }) => ({
      url: `${platform.origin}/storage/${records.files.find(input.id)?.key ?? text(input.key)}`,
    }),

    'GET file/articleGroupList': (call) => {
      documentFolders(call)
      return { items: withPlatforms(call, call.records.articleGroups.rows) }
    },
    'POST file/articleGroup': save('articleGroups', fileOwner),
    'DELETE file/articleGroup': inQuery(emptyOnly('articles')),
    'GET file/articleList': (call) =>
      page(
        withPlatforms(call, call.records.articles.rows),
        { ...call.input, group_id: number(call.input.group_id) > 0 ? call.input.group_id : '' },
        'publish_at',
      ),
    'GET file/article': ({ readable, records, input }) => ({
      item: records.articles.find(input.id) && readable('articles', input.id),
    }),
    'POST file/article': (call) => {
      const { records, input } = call
      // A document that names no folder would be listed nowhere.
      const folders = documentFolders(call)
      const group = folders.find(({ id }) => id === number(input.group_id)) ?? folders[0]
      if (!group) throw new Refusal('请先创建文件夹')
      const article = { ...(input as unknown as Article), id: 0, group_id: group.id, ...fileOwner(call) }
      return { item: records.articles.add(article) }
    },
    'PUT file/article': save('articles'),
    'DELETE file/article': inQuery((call) => {
      const { records } = call
      remove('articles')(call)
      records.informs.remove(
        records.informs.rows.filter((one) => !records.articles.find(one.article_id)).map((one) => one.id),
      )
    }),
    'GET file/informs': ({ records, input }) =>
      page(
        records.informs.rows.map((one) => withArticle(records, one)),
        { ...input, types: number(input.types) || '' },
      ),
  },
  forAgentsAndPlatform: {
    'GET file/feedbackList': ({ records, input }) =>
      page(records.feedbacks.rows, {
        ...input,
        types: number(input.types) || '',
        client_types: number(input.client_types) || '',
      }),
  },
  forPlatform: {
    'POST file/inform': ({ records, input }) => ({
      item: withArticle(
        records,
        records.informs.add({
          types: number(input.types),
          status: 1,
          article_id: records.articles.get(input.article_id).id,
        }),
      ),
    }),
    'PUT file/informStatus': ({ records, input }) => {
      records.informs.get(input.id).status = number(input.status)
    },
    'DELETE file/inform': inQuery(remove('informs')),
    'DELETE file/feedback': ({ records, input }) => {
      if (records.feedbacks.get(input.id).initial === Flag.on) throw new Refusal('该反馈不可删除')
      records.feedbacks.remove(input.id)
    },
  },
}
