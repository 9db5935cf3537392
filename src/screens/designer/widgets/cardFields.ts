/*
 * Describes the editing controls for a card and, in a separate table, for an item with a picture,
 * title and link. Both are lists of rows whose conditions read the record being edited, so a
 * change to one field can reveal others.
 */
import { customIcon, negativeMarginTip, spans } from '../shared/commonFields'
import {
  caption,
  choice,
  either,
  flag,
  image,
  link,
  opaqueColor,
  shownWhen,
  sidesOf,
  slider,
  sliders,
  slot,
  text,
} from '../shared/fields'

/** A display of older items. No new one can choose it. */
const withIcon = 2

/**
 * The last two rows of `shownWhen` depend on a strict comparison with the number 2, so an item of
 * type 0, 1 or 3 doesn't show them.
 */
export const itemFields = [
  text('标题', 'title'),
  image('图片', 'thumb'),
  slider('图片高度', 'height', [50, 1440, 2]),
  slider('圆角幅度', 'borderRadius', [0, 200, 2]),
  choice('宽度', 'span', spans),
  choice('显示模式', 'type', [
    [0, '大图'],
    [1, '按钮'],
    [3, '文字'],
  ]),
  ...shownWhen(
    ({ type }) => type === withIcon,
    image('图标', 'icon', { tip: '建议尺寸100*100px' }),
    text('副标题', 'subTitle'),
  ),
  opaqueColor('背景颜色', 'bgColor'),
  opaqueColor('文字颜色', 'color'),
  link(),
]

/**
 * The position is the stored `chatType`: 0 for 区域, 1 for 业务, 2 for 商户. Reordering the list would
 * change the meaning of saved cards; new titles belong at the end.
 */
const chatOwners = ['区域', '业务', '商户']
const fanGroupFields = [
  choice(
    '类型',
    'chatType',
    chatOwners.map((title, value) => [value, title]),
  ),
  choice(
    '降级',
    'chatMode',
    [
      ['', '降级'],
      ['def', '普通'],
    ],
    { tip: '即当所选粉丝群SCRM会员未开通/已过期，是否降级处理给平台/代理粉丝群信息' },
  ),
  text(({ chatType }) => `${chatOwners[Number(chatType)] ?? '区域'}ID`, 'chatId', {
    // A `chatType` of 0 and an absent one both show the tip, just as the label falls back to 区域
    // for an absent type.
    tip: ({ chatType }) => (chatType ? '' : '若需要联系平台则此处为0'),
    // NFKC turns full-width digits into plain ones, so '１２' is stored as the number 12.
    // `parseFloat` takes a leading number, making '12ab' 12 as well; text that doesn't begin with
    // a number is stored as typed.
    write(record, typed) {
      const id = Number.parseFloat(String(typed).normalize('NFKC'))
      record.chatId = Number.isNaN(id) ? typed : id
    },
  }),
]

/**
 * `full` is true when the gaps at the screen's sides are hidden, and the outer border is offered
 * only then. The `background` row is a slot, which the component drawing this table has to fill.
 */
export const fields = [
  ...shownWhen(({ mode }) => mode === 'chat', ...fanGroupFields),
  caption('卡片设置'),
  slot('background', '背景类型'),
  flag('显示头部', 'showHead'),
  ...shownWhen(
    ({ showHead }) => showHead,
    image('标题图片', 'thumb'),
    slider('标题图片大小', 'thumbWidth', [20, 350, 2]),
    flag('标题图片圆形', 'thumbCircle'),
    text('标题内容', 'title', { placeholder: '如 粉丝福利群' }),
    opaqueColor('标题颜色', 'titleColor'),
    slider('标题字体', 'titleSize', [28, 72]),
    flag('标题加粗', 'titleBold'),
    text('副标题内容', 'subTitle', { placeholder: '如 更多' }),
    slider('副标题大小', 'subTitleSize', [24, 72]),
    opaqueColor('副标题颜色', 'subTitleColor'),
  ),
  either('屏幕两侧空隙', 'full', [true, '隐藏'], [false, '显示']),
  flag('外部边框', 'border', { when: ({ full }) => full }),
  flag('头部下边框', 'headBorderBottom'),
  flag('底部上边框', 'footBorderTop'),
  slider('圆角幅度', 'borderRadius', [0, 200, 2]),
  sliders('外边距', sidesOf('margin'), [-300, 300, 2], { tip: negativeMarginTip }),
  slider('内边距', 'padding', [0, 200, 2]),
  sliders('内容内边距', { 上下: 'paddingTB', 左右: 'paddingLR' }, [0, 300, 2]),
  slider('内容图片边距', 'bodyPadding', [0, 200, 2]),
  opaqueColor('内容背景颜色', 'bodyBgColor'),
  flag('显示尾部', 'showFoot'),
  text('尾部内容', 'footContent', { placeholder: '如 点击查看更多内容' }),
  opaqueColor('尾部颜色', 'footColor'),
  ...customIcon('左边图标类型', 'footIcon', 'checkmark-circle'),
]
