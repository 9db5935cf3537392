const find = (selector) => document.querySelector(selector)
const make = (name, fields = {}, ...inside) => {
  const element = Object.assign(document.createElement(name), fields)
  element.append(...inside)
  return element
}
const yuan = (amount) => `￥${amount.toFixed(2)}`
const refreshEvery = 2000

/** Says in the part of the page that was used what came of it. */
const tell = (part, text) => {
  find(`[aria-label="${part}"] [role="status"]`).textContent = text
}
async function send(part, command, fields) {
  const answer = await fetch(`/demo/${command}`, { method: 'POST', body: JSON.stringify(fields) })
  const said = await answer.json()
  if (!answer.ok) tell(part, said.msg)
  return answer.ok ? said : undefined
}

const kept = 'demo-orders'
const placed = () => JSON.parse(localStorage.getItem(kept) ?? '[]')

/** Draws anew only what has changed: choices and numbers that somebody is typing stay. */
const drawn = {}
function draw(name, records, show) {
  const text = JSON.stringify(records)
  if (drawn[name] === text) return
  drawn[name] = text
  const element = find(name)
  const { value } = element
  element.replaceChildren(...records.map(show))
  if (records.some(({ id }) => String(id) === value)) element.value = value
}
const option = ({ id, title }) => make('option', { value: id, textContent: title })

/** A sold-out dish leaves the menu, and the numbers of the others stay. */
const numberOf = (title) => [...find('#menu').querySelectorAll('input')].find(({ name }) => name === title)?.value
const dish = ({ title, price }, index) =>
  make(
    'li',
    {},
    make('span', { textContent: title }),
    yuan(price),
    make('input', {
      type: 'number',
      min: 0,
      max: 99,
      value: numberOf(title) ?? (index < 2 ? 1 : 0),
      name: title,
      ariaLabel: title,
    }),
  )
const basket = () => [...find('#menu').querySelectorAll('input')].filter(({ value }) => Number(value) > 0)

const order = ({ order_number, shop, goods, price, paid, next, rider }) =>
  make(
    'li',
    {},
    make(
      'div',
      {},
      make('b', { textContent: shop }),
      make('div', { textContent: `${goods}，原价 ${yuan(price)}，实付 ${yuan(paid)}` }),
      make('p', { textContent: `${order_number} · ${next}` }),
    ),
    ...(rider
      ? [
          make('button', {
            className: 'main',
            textContent: '送到',
            onclick: async () => {
              if (await send('订单到哪了', 'delivery', { order_number }))
                tell('订单到哪了', `${rider}已送达 ${order_number}`)
              void refresh()
            },
          }),
        ]
      : []),
  )

/** The till's scanner types into the window of the console that was in front last. */
const scanner = new BroadcastChannel('scanner')
function scan({ title, code }) {
  tell('会员到店', '没有打开的控制台窗口。请在这个浏览器里打开收银台，再扫一次。')
  scanner.postMessage({ code })
  scanner.onmessage = ({ data: { isRead, page } }) => {
    if (page)
      tell(
        '会员到店',
        isRead
          ? `${title}已扫进“${page}”，请到那个窗口看结果。`
          : `“${page}”这一页不扫码。请先切换到收银台的窗口，再回来扫一次。`,
      )
  }
}
const showCode = (shown) =>
  make(
    'figure',
    {},
    make('img', { src: `/demo/people/code?${new URLSearchParams({ text: shown.code })}`, alt: '' }),
    make('figcaption', { textContent: shown.title }),
    make('button', { textContent: '扫码', ariaLabel: `扫码：${shown.title}`, onclick: () => scan(shown) }),
  )

async function refresh() {
  const query = new URLSearchParams({ shop: find('#shop').value, types: find('#types').value })
  for (const number of placed()) query.append('order', number)
  const { shops, areas, menu, reductions, orders, members } = await (await fetch(`/demo/people/news?${query}`)).json()
  // Another shop was chosen meanwhile.
  if (find('#shop').value !== query.get('shop') && query.get('shop')) return
  draw('#shop', shops, option)
  find('#till').textContent = `${find('#shop').selectedOptions[0].text}的会员。要换店，请改“顾客点单”里的店铺。`
  draw('[name="area_id"]', areas, option)
  draw('#menu', menu, dish)
  find('#reductions').textContent =
    `现在的满减：${reductions.join('，') || '没有'}。平台新建的满减，“生效区域”选“所有”或这家店的区域才到这里。`
  draw('#orders', orders, order)
  find('#none').hidden = orders.length > 0
  const people = members.map(({ id, name, balance }) => ({ id, title: `${name}，本店余额 ${yuan(balance)}` }))
  const shown = members.find(({ id }) => String(id) === find('#member').value)
  const member = shown ?? members.find(({ codes }) => codes.length > 1) ?? members[0]
  draw('#member', people, option)
  find('#member').value = member?.id
  draw('#codes', member?.codes ?? [], showCode)
  showTotal()
}
function showTotal() {
  const menu = new Map(JSON.parse(drawn['#menu'] ?? '[]').map((one) => [one.title, one]))
  const total = basket().reduce((sum, { name, value }) => {
    const { price, usual, portions } = menu.get(name)
    const beyond = portions ? Math.max(0, value - portions) : 0
    return sum + price * (value - beyond) + usual * beyond
  }, 0)
  find('#total').textContent = `商品 ${yuan(total)}，另加餐盒等费用，再减优惠`
}

find('#order').onclick = async ({ target }) => {
  const goods = Object.fromEntries(basket().map(({ name, value }) => [name, Number(value)]))
  if (!Object.keys(goods).length) return tell('顾客点单', '请先选几样。')
  target.disabled = true
  const merchant_id = Number(find('#shop').value)
  const answer = await send('顾客点单', 'order', { merchant_id, types: Number(find('#types').value), goods })
  target.disabled = false
  if (!answer) return
  localStorage.setItem(kept, JSON.stringify([answer.order_number, ...placed()].slice(0, 8)))
  tell('顾客点单', `已下单 ${answer.order_number}。商家打开的窗口会响铃：订单 › 订单处理。`)
  void refresh()
}
find('#application').onsubmit = async (event) => {
  event.preventDefault()
  const form = event.target
  const { area_id, ...fields } = Object.fromEntries(new FormData(form))
  const answer = await send('申请开店', 'application', { ...fields, area_id: Number(area_id) })
  if (!answer) return
  form.reset()
  tell(
    '申请开店',
    `${fields.title}的申请已提交：平台 › 外卖 › 商户 › 入驻列表 › 通过。之后店主用 ${fields.mobile} 和密码 lumaro 在商户登录页登录。`,
  )
}
find('#menu').oninput = showTotal
for (const chosen of ['#shop', '#types', '#member']) find(chosen).onchange = () => void refresh()
setInterval(() => document.hidden || refresh().catch(() => {}), refreshEvery)
void refresh()
