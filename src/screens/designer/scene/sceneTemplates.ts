/*
 * Builds three ready-made scene designs: buying, fetching and delivering, and moving house. Each
 * pairs a layout, which holds a title and a price formula, with widgets made from palette entries.
 * A form field's `prop` links the two, since formulas and rules name it inside `{{ }}`; renaming
 * one means changing the other. The designs are built once, when the module loads.
 */
import { corners, widgetOf, type DesignTemplate, type DiyRecord, type PaletteEntry } from '../shared/diyPage'
import { entries } from '../frame/paletteEntries'
import { formEntries } from './scenePalette'

const { address, order, input, radio, checkbox, number, upload, calendar, time } = formEntries

/**
 * The merge is shallow: a key in `data` or `styles` replaces the entry's whole value. `widgetOf`
 * then clones the result, so palette entries and the shared style objects below aren't tied to a
 * design. It carries over no `guid`, which must be added afterwards.
 */
const widget = (entry: PaletteEntry, data: DiyRecord, styles?: DiyRecord) =>
  widgetOf({ ...entry, data: { ...entry.data, ...data }, styles: { ...entry.styles, ...styles } })
/**
 * `data` comes last, so it may override the label width. A field in the middle of a card passes no
 * `styles` and keeps the entry's own, or else the defaults.
 */
const field = (entry: PaletteEntry, prop: string, label: string, data?: DiyRecord, styles?: DiyRecord) =>
  widget(entry, { prop, label, labelWidth: 150, ...data }, styles)
/**
 * `{ 不加: 0, '2元': 2 }` gives two options with the values 0 and 2, in the written order. A label
 * that is a bare whole number, such as '2', would move to the front, as object keys do.
 */
const options = (values: Record<string, number>) =>
  Object.entries(values).map(([label, value]) => ({ label, value, thumb: '' }))

/** Fields that follow each other look like one card. */
const cardTop = { borderRadius: '20rpx 20rpx 0rpx 0rpx' }
/**
 * Radii run clockwise from the top left, so the last two are the bottom corners.
 */
const cardBottom = { borderRadius: '0rpx 0rpx 20rpx 20rpx' }
const card = { borderRadius: corners(20) }
const firstCard = { ...card, marginTop: '20rpx' }

/**
 * `computed` is the price formula. For 帮我买, a distance of 3500 and a tip of 2 give 5 + 2 * 2 + 2 =
 * 11; below 2000, `max` keeps the distance part at 0 instead of lowering the price.
 */
const settings = (title: string, desc: string, computed: string, controls: DiyRecord[] = []) => ({
  title,
  desc,
  computed,
  controls,
  titleShow: true,
  titleBold: true,
  pageBgColor: '#f5f5f7',
})
/**
 * The rule's action finds the floors widget by this value, so both must use it.
 */
const floorsGuid = 'uFloor'
/**
 * The 1 is the value of the option 走楼梯, which is also a factor in the price: 3 floors add 1 * 3 *
 * 10 = 30, while 有电梯, being 0, cancels the charge. Another value for that option would break this
 * rule and alter the price.
 */
const asksFloorsWithoutLift = {
  guid: 'uStair',
  logic: 'and',
  rules: [{ guid: 'uLift0', data: '{{ .stairs }}', condition: '==', value: 1 }],
  actions: [{ guid: 'uShow0', component: floorsGuid, handle: 'show', data: '', value: '', address: {} }],
}

/** Each brings its own rules and formula: those of the replaced widgets would name fields that are gone. */
export const pagesData: DesignTemplate[] = [
  {
    name: '帮我买',
    icon: 'b-goods',
    description: '就近或到指定地址代买，按距离计费',
    layout: settings(
      '帮我买',
      '想买什么，骑手替你跑一趟',
      '5 + max(ceil(({{ .distance }} - 2000) / 1000), 0) * 2 + {{ .tip }}',
    ),
    components: [
      widget(
        address,
        {
          startLabel: '购买地址',
          endLabel: '收货地址',
          startInit: '',
          requiredLabel: '指定地址',
          optionalLabel: '就近购买',
          optionalTip: '骑手将在周边2公里内帮您购买',
        },
        firstCard,
      ),
      field(
        input,
        'remark',
        '想买什么',
        {
          type: 'textarea',
          labelPosition: 'top',
          required: true,
          placeholder: '请写下商品的名称和数量',
          preset: ['奶茶', '水果', '日用品', '鲜花'],
        },
        cardTop,
      ),
      field(radio, 'tip', '小费', { options: options({ 不加: 0, '2元': 2, '5元': 5 }) }, cardBottom),
      widget(
        order,
        {
          label: '订单信息',
          tipMsg: '最多只能帮买价值500元以内的商品',
          sceneLabel: '跑腿费',
          goods: true,
          optional: true,
          goodsLabel: '商品预估价',
          expected: true,
        },
        card,
      ),
    ],
  },
  {
    name: '帮我取送',
    icon: 'form-address',
    description: '同城取件送件，按距离和重量计费',
    layout: settings(
      '帮我取送',
      '文件、钥匙、快递，同城即取即送',
      '6 + ceil({{ .distance }} / 1000) + max(ceil(({{ .weight }} - 5000) / 1000), 0) * 2',
    ),
    components: [
      widget(
        address,
        {
          startLabel: '取件地址',
          endLabel: '收件地址',
          startInit: 'user',
          endInit: '',
          optional: false,
          startArrow: true,
        },
        firstCard,
      ),
      field(radio, 'kind', '物品类型', { options: options({ 文件: 1, 快递: 2, 蛋糕: 3 }), value: 1 }, cardTop),
      field(number, 'weight', '重量（克）', { min: 500, max: 20000, step: 500, value: 1000, inputWidth: 110 }),
      field(input, 'code', '取件码', { placeholder: '没有可不填' }, cardBottom),
      widget(order, { label: '订单信息', sceneLabel: '配送费', expected: true }, card),
    ],
  },
  {
    name: '搬家服务预约',
    icon: 'form-calendar',
    description: '车型、附加服务、楼层和上门时间',
    layout: settings(
      '搬家服务预约',
      '明码标价，师傅准时上门',
      '{{ .vehicle }} + {{ .extras_check_sum }} + {{ .stairs }} * {{ .floors }} * 10',
      [asksFloorsWithoutLift],
    ),
    components: [
      widget(
        address,
        {
          startLabel: '搬出地址',
          endLabel: '搬入地址',
          startInit: 'user',
          endInit: '',
          optional: false,
          startArrow: true,
        },
        firstCard,
      ),
      field(
        radio,
        'vehicle',
        '车型',
        { required: true, options: options({ 小面: 98, 中面: 158, 厢货: 268 }), value: 98 },
        cardTop,
      ),
      field(checkbox, 'extras', '附加服务', { options: options({ 打包: 30, 拆装: 50, 清运: 20 }) }),
      field(radio, 'stairs', '电梯', { options: options({ 有电梯: 0, 走楼梯: 1 }) }),
      { ...field(number, 'floors', '楼层', { min: 1, max: 30, value: 1, tipMsg: '每层加收10元' }), guid: floorsGuid },
      field(calendar, 'day', '上门日期', { required: true, type: 'date' }),
      field(time, 'hour', '上门时间', { params: ['hour', 'minute'], format: 'hh:MM' }),
      field(upload, 'photos', '物品照片', { width: 150, height: 150, tipMsg: '方便师傅准备工具' }),
      field(input, 'remark', '备注', { placeholder: '如 有一台冰箱' }, cardBottom),
      widget(order, { label: '费用', sceneLabel: '搬家费', protocolLabel: '搬家服务协议' }, card),
      widget(entries.alertTips, { title: '温馨提示', description: '贵重物品请随身携带' }),
    ],
  },
]
