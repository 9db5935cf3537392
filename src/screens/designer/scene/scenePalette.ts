/*
 * Defines the widgets that the scene designer offers, with the styles and data they start with.
 * Look constants are spread first into an entry's data, so that its own values win. The form
 * entries are then grouped with entries from the shared palette, and a flat list of all groups is
 * derived from the result.
 */
import { corners, paddings, type DiyRecord, type PaletteEntry, type PaletteGroup } from '../shared/diyPage'
import { documentGroup, entries, imageBlock } from '../frame/paletteEntries'

const fieldBox = { marginLeft: '20rpx', marginRight: '20rpx', background: '#ffffff', ...paddings(20, 20, 30) }
const blockBox = { ...fieldBox, marginTop: '10rpx', marginBottom: '12rpx', borderRadius: '20px 20px 20px 20px' }

/**
 * The key must equal the one in `sceneEditors` and, for fields with variables, the one in the
 * price formula's `variablesOf`. `more` comes last and replaces whole properties: `styles:
 * blockBox` leaves nothing of `fieldBox` unless `blockBox` includes it.
 */
const entry = (
  kind: string,
  name: string,
  total: number,
  data: DiyRecord,
  more?: Partial<PaletteEntry>,
): PaletteEntry => ({
  key: `form-${kind}`,
  name,
  total,
  layout: {},
  styles: fieldBox,
  data,
  ...more,
})

const addressBox = (background: string, radius: number) => ({
  marginTop: '0rpx',
  marginBottom: '0rpx',
  marginLeft: '0rpx',
  marginRight: '0rpx',
  ...paddings(20, 20, 20),
  background,
  borderRadius: corners(radius),
  color: '',
})
const labelLook = { labelPosition: 'left', labelAlign: 'left', labelWidth: 90, borderBottom: false }
const inputLook = {
  ...labelLook,
  customStyle: { paddingTop: '6rpx', paddingBottom: '6rpx' },
  inputAlign: 'left',
  borderRadius: 8,
  background: '#f1f3f5',
  placeholderColor: '#909399',
}
/**
 * Radio and checkbox share this one `options` array and `imageData`, so a widget made from an
 * entry needs its own copy before these are changed in place.
 */
const choiceLook = {
  ...labelLook,
  options: [],
  gutter: 20,
  textAlign: 'left',
  activeColor: '#ff9900',
  activeBgColor: '#fdfaec',
  activeBorderColor: '#ff9900',
  inactiveColor: '#444',
  inactiveBgColor: '#F4F5F7',
  inactiveBorderColor: '#F4F5F7',
  imageBottom: 12,
  imageData: imageBlock,
}
const addressData = {
  startStyles: addressBox('rgba(241, 243, 245, 1)', 20),
  endStyles: addressBox('', 0),
  labelWidth: 30,
  inputHeight: 64,
  borderRadius: 10,
  height: 64,
  endArrow: true,
  startArrow: false,
  iconSize: 48,
  centerIcon: '',
  startIcon: 'assets/map/qu.png',
  endIcon: 'assets/map/song.png',
  optional: true,
  startInit: 'merchant',
  endInit: 'user',
  startEdit: false,
}
const orderData = { startStyles: paddings(16, 16, 10), endStyles: paddings(16, 16, 10) }

/**
 * The starting types decide on formula variables: a text input has none until it becomes "number"
 * or "digit", and a calendar has a single one until its type is "range", which gives a start and
 * an end.
 */
export const formEntries = {
  address: entry('address', '地址选择', 1, addressData, { layout: { zIndex: 1000 }, styles: blockBox }),
  order: entry('order', '订单信息', 1, orderData, { styles: blockBox }),
  input: entry('input', '输入框', 20, { ...inputLook, type: 'text', max: 140 }),
  radio: entry('radio', '单选框', 10, { ...choiceLook, value: 0 }),
  checkbox: entry('checkbox', '多选框', 10, { ...choiceLook, max: 999 }),
  number: entry('number', '步进器', 20, {
    labelWidth: 90,
    borderRadius: 8,
    background: '#fff',
    max: 99,
    borderBottom: false,
  }),
  upload: entry('upload', '文件上传', 1, {
    labelPosition: 'top',
    labelWidth: 90,
    width: 200,
    height: 200,
    uploadText: '选择图片',
    max: 9,
    showProgress: true,
    borderBottom: false,
  }),
  calendar: entry('calendar', '日期选择', 1, { ...inputLook, placeholder: '请选择日期', type: 'number' }),
  time: entry('time', '时间选择', 3, { ...inputLook, placeholder: '请选择时间', type: 'number', showTimeTag: true }),
}

/**
 * `Object.values` keeps the order of `formEntries`, so moving an entry there moves it in this
 * group too.
 */
export const ScenePalette: PaletteGroup[] = [
  { title: '表单组件', components: Object.values(formEntries) },
  { title: '基础组件', components: [entries.gap, entries.bBtn, entries.grid, entries.titleBar] },
  documentGroup,
  { title: '数据组件', components: [entries.merchantGroup, entries.goodsGroup] },
  { title: '营销组件', components: [entries.advertise, entries.fanGroup] },
]

export const componentsList = ScenePalette.flatMap(({ components }) => components)
