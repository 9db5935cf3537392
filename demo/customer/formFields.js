// How the customer app draws the form fields of a scene, with their default answers.
import { box, boxStyle, framed, listOf, picture, px, rpx, town } from './widgets.js'

/** Where the customer stands; a designer may send another place. */
export const customer = { address: '钟楼街 18 号' }

const grey = '#909399'
/**
 * Without a key this returns the empty key itself, not a picture. entry() relies on that to fall
 * through to its other endings.
 */
const icon = (key, size = 36) => key && picture(key, { width: rpx(size), height: rpx(size) }, 'aspectFit')
const arrow = () => box('', { color: grey }, '›')
/**
 * Zero and false count as answers, so a field with the value 0 shows 0 and not its placeholder.
 */
const isSet = (value) => value !== undefined && value !== null && value !== ''

/**
 * The frame shared by all fields but the addresses and the order: label, content, and a tip
 * beneath. Parts that do not apply reach box() as false or undefined, so box() must go on skipping
 * such children.
 */
function labelled(data, ...inside) {
  const isAbove = data.labelPosition === 'top'
  const label = box(
    'row centred field-label',
    { ...boxStyle(data.labelStyle), minWidth: rpx(data.labelWidth), justifyContent: data.labelAlign },
    icon(data.leftIcon),
    data.label,
    data.required && box('', { color: '#fa3534' }, '*'),
  )
  return box(
    'column field',
    { borderBottom: data.borderBottom && '1px solid #eee' },
    box(
      isAbove ? 'column field' : 'row field',
      {},
      (data.label || data.leftIcon) && label,
      box('column field grow', { flex: isAbove && 'none' }, ...inside),
    ),
    data.tipMsg && box('quiet', {}, data.tipMsg),
  )
}

/**
 * Draws the line one would type into. The right end shows the first that exists: the designer's
 * icon, the word for scanning, or the ending passed by the caller. Custom styles are spread first,
 * so the keys after them win; the background is therefore picked from them once more. A textarea
 * doubles the height, from 64 to 128 by default.
 */
function entry(data, answer, placeholder, ending) {
  const isLong = data.type === 'textarea'
  return box(
    'row field-entry',
    {
      ...boxStyle(data.customStyle),
      alignItems: isLong ? 'start' : 'center',
      minHeight: rpx((data.inputHeight ?? 64) * (isLong ? 2 : 1)),
      background: data.customStyle?.background || data.background,
      borderRadius: rpx(data.borderRadius),
      border: data.inputBorder && `1px solid ${data.inputBorderColor || '#dcdfe6'}`,
    },
    box(
      'grow one-line',
      { textAlign: data.inputAlign, color: !isSet(answer) && (data.placeholderColor || grey) },
      isSet(answer) ? answer : data.placeholder || placeholder,
    ),
    icon(data.rightIcon) || (data.rightScan ? box('', { color: grey }, '扫码') : ending),
  )
}

function input(data) {
  // A password always shows six dots, whatever its length, so the preview does not give that away.
  const answer = data.type === 'password' && isSet(data.value) ? '••••••' : data.value
  const words = listOf(data.preset).map((word) => box('tag field-word', {}, word))
  return labelled(data, entry(data, answer, '请输入内容'), words.length ? box('row wrap field', {}, words) : undefined)
}

/**
 * The caller decides what counts as chosen, which lets radio and checkbox share the drawing.
 */
function choices(data, isChosen) {
  const options = listOf(data.options).map((option) => {
    // The state is the first half of the property names: a chosen option reads activeColor,
    // activeBgColor and activeBorderColor, any other the inactive ones.
    const state = isChosen(option) ? 'active' : 'inactive'
    return box(
      'column field-option',
      {
        color: data[`${state}Color`],
        background: data[`${state}BgColor`],
        borderColor: data[`${state}BorderColor`],
        alignItems: { center: 'center', right: 'end' }[data.textAlign] ?? 'start',
      },
      option.thumb && box('', { marginBottom: rpx(data.imageBottom) }, framed(data.imageData ?? {}, option.thumb)),
      option.label,
    )
  })
  return labelled(
    data,
    options.length ? box('row wrap', { gap: rpx(data.gutter) }, options) : box('quiet field-label', {}, '还没有选项'),
  )
}

/**
 * Shows the value, else the minimum, else 0: a minimum of '3' gives 3, and one that is not a
 * number gives 0. The keys take the stepper's height as their width, which keeps them square.
 */
function stepper(data) {
  const height = rpx(data.inputHeight ?? 56)
  const key = (sign, color) =>
    box(
      'field-key',
      { width: height, color, background: data.btnBackground || '#f1f3f5', borderRadius: rpx(data.borderRadius) },
      sign,
    )
  return labelled(
    data,
    box(
      'row field-stepper',
      { height, background: data.background, borderColor: data.borderColor, borderRadius: rpx(data.borderRadius) },
      key('−', data.color),
      box(
        'field-key',
        { minWidth: rpx(data.inputWidth ?? 80), fontSize: rpx(data.size ?? 28) },
        String(data.value ?? (Number(data.min) || 0)),
      ),
      key('+', data.activeColor),
    ),
  )
}

const upload = (data) =>
  labelled(
    data,
    box(
      'column field-tile',
      { width: rpx(data.width), height: rpx(data.height) },
      box('', { fontSize: px(22), lineHeight: 1 }, '+'),
      data.uploadText,
    ),
  )

/**
 * Serves both rows: end is 'start' or 'end' and forms the property names, so 'start' reads
 * startInit, startLabel, startIcon and so on. With 'merchant' the row shows the first shop's
 * title, with 'user' the customer's address, read at each drawing because it may be replaced. Any
 * other setting, or a town without shops, leaves the label and a hint.
 */
function addressRow(data, end, title) {
  const known = { merchant: town.shops[0]?.title, user: customer.address }[data[`${end}Init`]]
  const label = data[`${end}Label`] || title
  const isFixed = data[`${end}Init`] === 'merchant' && data[`${end}Edit`]
  const isSkipped = end === 'start' && data.optional && data.optionalMode === 1
  const hint = data[`${end}Address`] ? '请从地址簿选择' : `请选择${label}`
  const titleLook = { fontSize: rpx(data.titleSize ?? 32), fontWeight: data.titleBold && 600 }
  return box(
    'row centred field',
    boxStyle(data[`${end}Styles`]),
    icon(data[`${end}Icon`], data.iconSize),
    box(
      'grow',
      {},
      box('one-line', titleLook, isSkipped ? data.optionalLabel || '就近购买' : (known ?? label)),
      isSkipped
        ? box('quiet', { color: data.tipWarnColor }, data.optionalTip)
        : box('quiet', { color: data.tipColor }, known ? `${label}${isFixed ? ' · 不可修改' : ''}` : hint),
    ),
    data[`${end}Arrow`] && arrow(),
  )
}

function addresses(data) {
  const chosen = { background: data.btnBackground || '#fed000', color: data.btnColor }
  // Side 0 is the named address, side 1 the optional one. Mode 1 turns the comparison into 1 and
  // marks the second tag, and addressRow() then words the start row to match. Mode 2 hides both
  // tags.
  const sides = [data.requiredLabel || '指定地址', data.optionalLabel || '就近购买'].map((title, side) =>
    box('tag field-word', side === Number(data.optionalMode === 1) ? chosen : {}, title),
  )
  return box(
    'column field',
    {},
    data.optional && data.optionalMode !== 2 && box('row field', {}, sides),
    addressRow(data, 'start', '发件地址'),
    data.centerIcon && box('row', { justifyContent: 'center' }, icon(data.centerIcon, data.iconSize)),
    addressRow(data, 'end', '收件地址'),
  )
}

/**
 * Returns a list of rows, where the other fields return a single box, so whoever draws a field has
 * to take both.
 */
function order(data) {
  const line = (title, ...value) =>
    box('row centred spread field', boxStyle(data.endStyles), box('', {}, title), ...value)
  // Just the settings that entry() reads, so that the goods fee looks like any other input. Its
  // answer is passed as empty, which makes the placeholder show.
  const goodsFee = {
    placeholder: data.placeholder,
    placeholderColor: data.placeholderColor,
    background: data.background || '#f1f3f5',
    borderRadius: 8,
  }
  // Rows that are switched off come out as false or undefined and are filtered at the end, since
  // this list does not pass through box() itself.
  return [
    box(
      '',
      boxStyle(data.startStyles),
      box('', { fontSize: px(16), fontWeight: 600 }, data.label || '订单信息'),
      box('quiet', {}, data.tipMsg),
    ),
    data.goods &&
      line(
        data.goodsLabel || '商品费用',
        data.optional ? box('grow', {}, entry(goodsFee, '', '请输入金额（元）')) : box('quiet', {}, '以小票为准'),
      ),
    data.goods && box('quiet', { paddingLeft: rpx(10) }, data.goodsTip || '骑手垫付，完成配送后与骑手线下结算'),
    line(
      data.expectedLabel || '预计送达时间',
      box('row field', {}, data.expectedNowLabel || '立即送出', data.expected && arrow()),
    ),
    line(data.favourLabel || '红包', box('row field quiet', {}, '暂无可用', arrow())),
    line(data.sceneLabel || '服务费', box('quiet', {}, '填写后计算')),
    (data.protocolLabel || data.protocol > 0) &&
      box('quiet', { paddingLeft: rpx(10) }, `○ 我已阅读并同意《${data.protocolLabel || '服务协议'}》`),
  ].filter(Boolean)
}

/**
 * Maps a field's type in the scene to the function that draws it from its data; a new type needs
 * an entry here. Radio compares strictly, so the value '1' does not choose an option with 1, and
 * checkboxes start with none chosen. Calendar and time pass an empty answer and so show their
 * prompts.
 */
export const formFields = {
  'form-address': addresses,
  'form-order': order,
  'form-input': input,
  'form-radio': (data) => choices(data, ({ value }) => value === data.value),
  'form-checkbox': (data) => choices(data, () => false),
  'form-number': stepper,
  'form-upload': upload,
  'form-calendar': (data) =>
    labelled(data, entry(data, '', data.type === 'range' ? '开始日期 至 结束日期' : '请选择日期', arrow())),
  'form-time': (data) => labelled(data, entry(data, '', '请选择时间', arrow())),
}
