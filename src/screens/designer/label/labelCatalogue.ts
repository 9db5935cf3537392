/*
 * Lists the widgets that can be put on a label, in groups, each with complete starting fields.
 * `text` and `image` give the defaults, `value` builds on `text` for what is filled in at
 * printing, and the catalogue calls them with a title, an icon and whatever differs. The label
 * test prints every `p-text` in it, so a new one must be known to the printing code too.
 */
import type { CatalogueEntry, CatalogueGroup } from '../canvas/design'

type Fields = Partial<CatalogueEntry>

/**
 * `fields` comes last and so overrides any default, as the 300 of the plain text does with the
 * width of 0. The parent `-1` is also what a stored widget without a parent gets when it is read.
 */
const text = (title: string, icon: string, fields: Fields): CatalogueEntry => ({
  type: 'p-text',
  title,
  icon,
  parent: '-1',
  record: { width: 0, height: 0, minWidth: 0, minHeight: 0, dir: 'horizontal' },
  left: 0,
  top: 0,
  width: 0,
  height: 0,
  fontSize: 20,
  fontWeight: 'normal',
  lineHeight: 1,
  lineClamp: 1,
  fontClass: '',
  textDecoration: 'none',
  color: 'rgba(0, 0, 0, 1)',
  textAlign: 'left',
  opacity: 1,
  ...fields,
})

/** Printers recognise a value by the whole text of `data`, so these must stay exactly as they are. */
const value = (title: string, data: string, sample: string, icon: string, width: number, more?: Fields) =>
  text(title, icon, { data, text: sample, width, ...more })

const image = (title: string, icon: string, fields: Fields): CatalogueEntry => ({
  type: 'p-image',
  title,
  icon,
  parent: '-1',
  record: { width: 0, height: 0, minWidth: 10, minHeight: 10, dir: 'all' },
  left: 0,
  top: 0,
  width: 50,
  height: 50,
  borderTopLeftRadius: 0,
  borderTopRightRadius: 0,
  borderBottomRightRadius: 0,
  borderBottomLeftRadius: 0,
  opacity: 1,
  qrType: 'default',
  ...fields,
})

export const sampleCode = 'assets/diy/demo/qrcode.png'
/**
 * The scene text starts with an empty `format`; the label test sets it to `size` to print that
 * field of the order's `scene_form`.
 */
export const sceneFormData = '$.SceneForm'
/**
 * Passed as `more`, which is spread after the other fields, so its 28 replaces the font size of
 * 20.
 */
const large = { fontSize: 28, h: 2 }

/**
 * Each `value` pairs the placeholder with a sample shown in its place. Specification and extras
 * joined are an entry of their own, because the whole text is matched, not its two halves. The
 * time's sample is in seconds: 1607400480 reads 2020-12-08 12:08 at UTC+8.
 */
export const labelWidgetCatalogue: CatalogueGroup[] = [
  {
    title: '数据组件',
    widget: [
      value('店铺名称', '{{ $.Merchant.Title }}', '演示店铺', 'merchant', 210, large),
      value('订单号', '#{{ $.MerchantNumber }}', '#128', 'title', 70, large),
      value('分类日单号', '{{ $.TypeNumber }}', 'W128', 'title', 70, large),
      value('商品序号', '{{ $v.Id }}/{{ $.GoodsNum }}', '1/7', 'goodsGroup', 50),
      value('商品标题', '{{ $v.Title }}', '杨枝甘露', 'goodsGroup', 300, large),
      value('商品附加信息', '{{ $v.ExtInfo }}', 'B区 1208号', 'goodsGroup', 300, { fontSize: 18, h: 2 }),
      value('商品单价', '￥{{ $v.Price | formatFloat }}', '￥18.88', 'tags', 100),
      value('商品规格&附加规格', '{{ $v.Standard }}{{ $v.Attach }}', '大杯[布丁][椰果]', 'tags', 288),
      value('商品规格', '{{ $v.Standard }}', '大杯', 'tags', 100),
      value('附加规格', '{{ $v.Attach }}', '[布丁][椰果]', 'tags', 200),
      value('商品重量', '{{ $v.Weight }}g', '128g', 'tags', 50),
      value('订单备注', '{{ $.Remark }}', '给我带瓶水', 'inviteCode', 100),
      value('用户下单次数', '{{ $.MerchantCountNumber }}', '7', 'form-number', 50),
    ],
  },
  {
    title: '基础组件',
    widget: [
      text('文本', 'parse', { text: '山川异域，风月同天', width: 300 }),
      image('条码', 'qrcode', { data: 'qrcode', src: sampleCode, w: 5 }),
      image('商户LOGO', 'merchant', { data: 'logo', src: 'assets/ui/shop.png', w: 50 }),
      value('时间', 'now', '1607400480', 'form-time', 260, {
        format: 'yyyy-mm-dd hh:MM',
        lineHeight: 1.5,
        background: '',
      }),
    ],
  },
  {
    title: '其它组件',
    widget: [value('超级场景', sceneFormData, '用户填写的内容', 'form-number', 240, { format: '', fontSize: 16 })],
  },
]
