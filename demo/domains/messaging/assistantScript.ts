import { many, text, type Fields } from '../../kit'
import { town } from '../../town'

/** What the script can do while it answers. A tool that fails or is denied throws its error. */
export interface Reply {
  write(markdown: string): Promise<void>
  control(frame: Fields): Promise<void>
  tool(name: string, args?: Fields): Promise<Fields>
  confirm(summary: string, args: Fields): Promise<boolean>
}
type Scene = (reply: Reply, prompt: string) => Promise<void>

export const assistantModels = [
  { key: 'quick', label: '快速' },
  { key: 'thorough', label: '深度思考' },
]

const examples = `- **经营建议**：一篇长回答，可随时停止
- **打开知识库**、**写一篇文章**
- **当前页面**、**系统信息**
- **${town.city}天气**、**我的位置**
- **给会员发红包**：先请您确认
- 客户端：**运行命令**、**工作区文件**、**读取网页** 加网址
- 在编辑器里选中文字，点“AI创作”，或说**改短一些**`

export const openingMessage = `您好，我是演示平台的智能助手，按脚本回答。试试对我说：\n\n${examples}`

const advice = `### 本周经营建议

午高峰的订单占全天的 **46%**，超时单也集中在这一小时。

| 时段 | 订单占比 | 平均送达 |
| --- | --- | --- |
| 午高峰 | 46% | 38 分钟 |
| 晚高峰 | 33% | 31 分钟 |
| 其他 | 21% | 24 分钟 |

1. **提前备餐**：请销量前十的商家在 10:45 前备好招牌菜。
2. **错峰优惠**：给 11:00 前下单的顾客发 3 元红包。
3. **运力调配**：午高峰向写字楼片区增派两名骑手。

> 以上数字只是演示，不来自真实订单。`

const codeBlock = (value: unknown) =>
  `\n\n\`\`\`\n${typeof value === 'string' ? value : JSON.stringify(value, null, 2)}\n\`\`\`\n\n`

async function openKnowledgeBase(reply: Reply, name = 'ArticleList') {
  await reply.write('我先看看您可以打开哪些页面。\n\n')
  const { capabilities } = await reply.tool('get_app_capabilities')
  const page = (many(capabilities) as Fields[]).find((one) => one.name === name)
  if (!page) throw new Error('当前账号不能打开知识库')
  await reply.tool('navigate_app_route', { name })
  await reply.write(`已为您打开 **${text(page.title)}**。\n\n`)
}

const writeArticle: Scene = async (reply) => {
  await openKnowledgeBase(reply, 'ArticleCreate')
  await reply.tool('get_page_context')
  await reply.control({ type: 'article_set_fields', payload: { title: '雨天配送须知' } })
  await reply.control({ type: 'article_draft_start', payload: {} })
  for (const content of ['<h2>雨天配送须知</h2>', '<p>雨天路滑，请减速慢行。</p>', '<p>预计超时请先联系顾客。</p>'])
    await reply.control({ type: 'article_draft_delta', payload: {}, content })
  await reply.control({ type: 'article_draft_done', payload: {} })
  await reply.write('草稿已写好，保存需要您同意。\n\n')
  await reply.tool('run_page_action', { action: 'article.submit' })
  await reply.write('文章已保存。')
}

const tellWeather: Scene = async (reply, prompt) => {
  const city = /^(.{2,}?)的?天气/.exec(prompt.replace(/今天|现在|查一?下/g, ''))?.[1]
  const { live, city: place } = await reply.tool('amap_weather', city ? { city } : {})
  const { weather, temperature, humidity } = live as Fields
  await reply.write(`**${text(place)}** 现在${text(weather)}，${text(temperature)}℃，湿度 ${text(humidity)}%。`)
}

const tellPosition: Scene = async (reply) => {
  const { location } = await reply.tool('get_system_context')
  const address = await reply.tool('amap_regeocode', location ? {} : { lat: 26.443786, lng: 106.67347 })
  await reply.write(
    `${location ? '您选定的位置是' : '您还没有在地图上选过点，演示小镇在'}：${text(address.formatted_address)}`,
  )
}

const tellSystem: Scene = async (reply) => {
  const { platform, os_platform, local_time } = await reply.tool('get_system_context')
  const { title } = await reply.tool('get_platform_config')
  await reply.write(
    `您正在 ${text(os_platform)} 上通过${text(platform)}使用 **${text(title)}**，现在是 ${text(local_time)}。`,
  )
}

const tellPage: Scene = async (reply) => {
  const { route, runtime } = await reply.tool('get_page_context')
  const { path, meta } = route as { path: string; meta: Fields }
  await reply.write(
    `您在 **${text(meta.title)}**（\`${path}\`），这里${many(runtime).length ? '有' : '没有'}我能执行的操作。`,
  )
}

const sendRedPackets: Scene = async (reply) => {
  await reply.write('发红包会产生费用，请您先确认。\n\n')
  const isApproved = await reply.confirm('向 128 位近 30 天未下单的会员各发放 5 元红包', { members: 128, amount: 5 })
  await reply.write(isApproved ? '已收到您的同意。这是演示，红包不会真的发出。' : '好的，已取消发放。')
}

const runCommand: Scene = async (reply) => {
  await reply.write('我来运行一条命令。\n\n')
  await reply.write(`结果：${codeBlock(await reply.tool('Bash', { command: 'echo hello' }))}`)
}

const useFiles: Scene = async (reply) => {
  const file_path = '备忘.txt'
  await reply.tool('Write', { file_path, content: '周五前核对商家提现。' })
  await reply.write(`已写入备忘，读回来是：${codeBlock((await reply.tool('Read', { file_path })).content)}`)
  await reply.write(`工作区里现在有：${codeBlock(await reply.tool('LS'))}`)
}

const readPage: Scene = async (reply, prompt) => {
  const url = /https?:\/\/\S+/.exec(prompt)?.[0] ?? 'http://localhost:9000/demo/help/sys'
  await reply.write(`网页的开头：${codeBlock(await reply.tool('read_url', { url, max_length: 200 }))}`)
}

const rewriteSelection: Scene = async (reply, prompt) => {
  const { selected_html } = await reply.tool('get_editor_selection_context')
  const mode = prompt.includes('后面') ? 'insert_after' : 'replace'
  const content =
    mode === 'insert_after' ? '感谢您的理解与支持。' : `${text(selected_html)}（已按“${prompt.split('：')[0]}”改写）`
  await reply.tool('apply_editor_selection_result', { content, mode })
  await reply.write('已写回编辑器，不满意可以撤销。')
}

const scenes: [heard: RegExp, Scene][] = [
  [/编辑器中选中|^改/, rewriteSelection],
  [/网页|https?:/, readPage],
  [/建议|经营/, (reply) => reply.write(advice)],
  [/文章|文档/, writeArticle],
  [/打开|知识库/, (reply) => openKnowledgeBase(reply)],
  [/天气/, tellWeather],
  [/位置/, tellPosition],
  [/系统|平台/, tellSystem],
  [/页面/, tellPage],
  [/红包|确认/, sendRedPackets],
  [/命令/, runCommand],
  [/文件|工作区/, useFiles],
]

export function playScript(reply: Reply, { content }: Fields) {
  const scene = scenes.find(([heard]) => heard.test(text(content)))?.[1]
  return scene ? scene(reply, text(content)) : reply.write(`这句话不在我的脚本里。我会的有：\n\n${examples}`)
}
