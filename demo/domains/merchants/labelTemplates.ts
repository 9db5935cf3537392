// Labels as the label designer saves them.

const unmeasured = { width: 0, height: 0 }

/** Title, demonstration text and icon of the values that the labels show. */
const values = {
  shop: ['{{ $.Merchant.Title }}', '店铺名称', '演示店铺', 'merchant'],
  number: ['{{ $.TypeNumber }}', '分类日单号', 'W128', 'title'],
  goods: ['{{ $v.Title }}', '商品标题', '杨枝甘露', 'goodsGroup'],
  choices: ['{{ $v.Standard }}{{ $v.Attach }}', '商品规格&附加规格', '大杯[布丁][椰果]', 'tags'],
  remark: ['{{ $.Remark }}', '订单备注', '给我带瓶水', 'inviteCode'],
  time: ['$.OrderTime', '时间', '1607400480', 'form-time'],
  price: ['￥{{ $v.Price | formatFloat }}', '商品单价', '￥18.88', 'tags'],
  unit: ['{{ $v.Id }}/{{ $.GoodsNum }}', '商品序号', '1/7', 'goodsGroup'],
  weight: ['{{ $v.Weight }}g', '商品重量', '128g', 'tags'],
  advice: [undefined, '文本', '请在两小时内饮用', 'parse'],
} as const

function text(value: keyof typeof values, left: number, top: number, width: number, more: object = {}) {
  const [data, title, shown, icon] = values[value]
  return {
    type: 'p-text',
    data,
    title,
    text: shown,
    icon,
    left,
    top,
    width,
    fontSize: 20,
    lineHeight: 1.2,
    lineClamp: 1,
    color: 'rgba(0, 0, 0, 1)',
    record: { ...unmeasured, minWidth: 0, minHeight: 0, dir: 'horizontal' },
    ...more,
  }
}

const code = (data: string, content: string, left: number, top: number, w: number) => ({
  type: 'p-image',
  data,
  title: '条码',
  text: content,
  icon: 'qrcode',
  src: 'assets/diy/demo/qrcode.png',
  left,
  top,
  w,
  width: w * 10,
  height: w * 10,
  record: { ...unmeasured, minWidth: 10, minHeight: 10, dir: 'all' },
})

const label = (...widgets: object[]) =>
  JSON.stringify({
    component: widgets.map((widget, index) => ({
      ...widget,
      uuid: `uLabel${String(index).padStart(6, '0')}`,
      parent: '-1',
      opacity: 1,
    })),
    layout: {
      name: '打印机',
      type: 'printer',
      uuid: '-1',
      width: 320,
      height: 240,
      left: 0,
      top: 0,
      background: '#fff',
      opacity: 1,
      tag: 0,
      record: {},
    },
  })

const large = { fontSize: 28 }
const head = [text('shop', 12, 12, 210), text('number', 244, 8, 74, { fontSize: 26 })]

/** Where a dish says for whom it is. */
export const dishLabel = label(
  ...head,
  text('goods', 12, 52, 296, large),
  text('choices', 12, 124, 288),
  text('remark', 12, 156, 288),
  text('time', 12, 200, 80, { format: 'hh:MM' }),
  text('price', 112, 200, 100),
  text('unit', 262, 200, 50),
)
const cup = label(
  ...head,
  text('goods', 12, 48, 296, large),
  text('choices', 12, 120, 200),
  text('time', 12, 168, 200, { format: 'yyyy-mm-dd hh:MM' }),
  text('advice', 12, 200, 200),
  text('unit', 262, 200, 50),
  code('qrcode', '{{ $.PickUpCode }}', 226, 104, 5),
)
const shelf = label(
  ...head,
  text('goods', 12, 48, 296, large),
  text('price', 12, 92, 140, large),
  text('weight', 236, 96, 70),
  code('barcode', '{{ $v.BarCode }}', 40, 136, 6),
)

/** Labels that shops have designed, by the shop's id. */
export const ownLabels: Record<number, string> = { 2: cup, 3: shelf }
