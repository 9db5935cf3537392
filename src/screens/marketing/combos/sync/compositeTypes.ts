/*
 * Holds, as data, the starting value, form layout, check and clean-up for template values that are
 * records, plus the fee list, which is an array. A record begins as the result of start, is edited
 * through the controls in fields, is judged by problem and is cut down by trim. Hiding a control
 * leaves its value in the record, so trim is where leftovers of an unchosen case are dropped or
 * blanked. The conditions compare option codes strictly, so codes in start, in the options and in
 * the conditions must agree in type as well as in value.
 */
import { weekdays } from '@/components/periods/periods'
import { codeOptions } from '@/core/codeTable'
import {
  area,
  check,
  checks,
  inner,
  isRecord,
  labelOf,
  number,
  numbered,
  picker,
  radios,
  rows,
  select,
  stepper,
  text,
  toggle,
  when,
  type Control,
  type Field,
  type Fields,
  type Option,
} from './controls'

/** A value type of Douyin's templates whose value is a record. */
export interface CompositeType {
  /**
   * A function, so that a new record never shares its nested lists or objects with an earlier one.
   */
  start: () => Fields
  /**
   * Two entries may write to the same key, as both content controls of NOTE do, provided their
   * conditions don't overlap.
   */
  fields: Field[]
  /** Why the record can't be sent. */
  problem?: (record: Fields) => string | false
  /** The record as it is sent; fields set to undefined are left out. Never changes the given one. */
  trim?: (record: Fields) => Fields
}

/**
 * The position is the code: 抖音码 is 1, 三方码 is 2 and 预导码 is 3. New labels go at the end, since
 * inserting one renumbers those after it.
 */
export const codeSources = numbered('抖音码', '三方码', '预导码')
const yesNo: [string, string] = ['是', '否']
const weekdayOptions = codeOptions(weekdays).map(({ id, title }): Option => [id, title])
/**
 * Codes run from 1 (元旦) to 9 (圣诞节) by position, so reordering would change the meaning of stored
 * choices.
 */
const holidays = numbered('元旦', '春节', '清明', '劳动节', '端午节', '中秋节', '国庆节', '情人节', '圣诞节')
const customFacility = '-1'
/**
 * Codes are strings here, unlike those from numbered: 空调 is '1', 免费Wifi is '13' and 行李寄存 is '24'.
 * The concatenated parts share one count, so a label added to an earlier part shifts the later
 * ones.
 */
const facilityOptions: Option[] = [
  ...['空调', '电视', '阳台', '窗户', '独立卫浴', '浴缸', '吹风机', '衣架', '热水', '洗衣机', '基本厨具', '冰箱']
    .concat(['免费Wifi', '电热水壶', '暖气', '智能马桶', '微波炉', '门禁系统', '智能门锁', '私家花园', '私家泳池'])
    .concat(['观景露台', '免费停车', '行李寄存'])
    .map((label, index): Option => [String(index + 1), label]),
  [customFacility, '自定义设施'],
]
/**
 * This code is 0, which is falsy, so it has to be compared with === and can't be tested by
 * truthiness.
 */
const customModel = 0
const carModels: Option[] = [
  ...numbered('全车型', '轿车', 'SUV/MPV', '7座SUV', '5座SUV', '皮卡', '仅MPV', '仅SUV', '仅油车', '仅电车'),
  [customModel, '自定义'],
]

/**
 * Gives an empty list for anything but an array, so the checks can read length on a missing or
 * malformed value. The items themselves aren't verified.
 */
const listIn = (value: unknown) => (Array.isArray(value) ? (value as Fields[]) : [])
const recordIn = (value: unknown) => (isRecord(value) ? value : {})
/**
 * Zero and false count as filled in; only undefined, null and the empty string don't.
 */
const isUnset = (value: unknown) => value === undefined || value === null || value === ''
const unlessEmpty = (value: unknown) => (listIn(value).length ? value : undefined)
/**
 * Builds a new object, which keeps trim from altering the record still being edited.
 */
const without = (record: Fields, ...fields: string[]) =>
  Object.fromEntries(Object.entries(record).filter(([field]) => !fields.includes(field)))

/**
 * Returns the raw value, so 0 and '' count as off just like false.
 */
const on = (field: string) => (record: Fields) => record[field]
const off = (field: string) => (record: Fields) => !record[field]
/**
 * No conversion takes place: a stored '1' doesn't match the code 1.
 */
const equals = (field: string, value: unknown) => (record: Fields) => record[field] === value
const allowsAllFilms = equals('limit_type', 1)
/** Switched off, the switch is all that is sent. */
const onlySwitch = (field: string) => (record: Fields) => (record[field] ? record : { [field]: false })
/** A count that starts at 0 takes its least value when its box is asked for. */
const atLeastOne = (field: string) => ({ follow: (record: Fields) => ({ [field]: record[field] || 1 }) })

/**
 * Called for the first period and for added rows alike, so that two rows never edit the same
 * object.
 */
const newPeriod = () => ({ use_start_time: '', use_end_time: '', end_time_is_next_day: false })

/**
 * The type must be the position of its unit in the ahead_time_type options: 1 day, 2 hour, 3
 * minute. Within APPOINTMENT, when adds the need_appointment condition to the one set here.
 */
const aheadNumber = (type: number, field: string, unit: string) =>
  number(field, { prefix: '提前', unit, min: 0, precision: 0, shown: equals('ahead_time_type', type) })

/** An extra that a hotel may offer, with its rule. */
const hotelExtra = (offer: string, rule: string, word: string): CompositeType => ({
  // The two keys are computed from the arguments: ADD_BED_RULE starts as can_add_bed false and
  // add_bed_rule ''.
  start: () => ({ [offer]: false, [rule]: '' }),
  fields: [
    check(offer, `支持${word}`),
    area(rule, `请输入${word}规则（最多200字）`, { maxLength: 200, shown: on(offer) }),
  ],
  // Withdrawing the offer blanks the rule but keeps its key, so text typed before the switch was
  // turned off isn't sent.
  trim: (record) => (record[offer] ? record : { ...record, [rule]: '' }),
})

/** The one composite value that is a list by itself. */
export const feeItems: Control = {
  kind: 'rows',
  addText: '添加费用项',
  boxed: true,
  // The amount is in fen, as its label says: 12.50 yuan is entered as 1250.
  blank: () => ({ item: '', qty: 1, unit: '', amount: 0 }),
  fields: [
    text('item', '费用项名称'),
    stepper('qty', '数量', 1),
    text('unit', '单位'),
    stepper('amount', '金额（分）', 0),
  ],
}

/**
 * The entries trim in different ways when something is switched off: some send the switch alone,
 * some remove single keys, and some keep the key with an empty value. Changing one style for
 * another changes the shape of what is sent.
 */
export const compositeTypes: Record<string, CompositeType> = {
  USE_TIME: {
    // One blank period is there from the start, so choosing 2 shows a row to fill in at once.
    start: () => ({ use_time_type: 1, time_period_list: [newPeriod()] }),
    fields: [
      radios('use_time_type', numbered('全天可用', '仅指定时间可用')),
      rows('time_period_list', {
        shown: equals('use_time_type', 2),
        blank: newPeriod,
        addText: '添加时间段',
        removeText: '删除时间段',
        keepsFirst: true,
        fields: [
          picker('time', 'use_start_time', '开始时间'),
          picker('time', 'use_end_time', '结束时间'),
          check('end_time_is_next_day', '是否跨天'),
        ],
      }),
    ],
  },
  USE_DATE: {
    // The 0 lies below the stepper's minimum of 1. Choosing type 2 runs atLeastOne, which turns 0
    // into 1 and leaves a count such as 30 alone.
    start: () => ({ use_date_type: 1, use_start_date: '', use_end_date: '', day_duration: 0 }),
    fields: [
      radios('use_date_type', numbered('指定日期范围', '指定有效天数'), atLeastOne('day_duration')),
      ...when(
        equals('use_date_type', 1),
        { kind: 'date', field: 'use_start_date', placeholder: '开始日期' },
        { kind: 'date', field: 'use_end_date', placeholder: '结束日期', notBefore: 'use_start_date' },
      ),
      stepper('day_duration', '购买后有效天数', 1, { shown: equals('use_date_type', 2) }),
    ],
    // Only one way of limiting goes out. Type 2 with 30 days sends the type and day_duration 30
    // without the dates; any other type sends the dates without the count.
    trim: (record) =>
      equals('use_date_type', 2)(record)
        ? without(record, 'use_start_date', 'use_end_date')
        : without(record, 'day_duration'),
  },
  CAN_NO_USE_DATE: {
    // Enabled means restricted here, so the first switch text is 限制. No control edits
    // holiday_dates, which keeps its value and is sent along once enable is on.
    start: () => ({ enable: false, days_of_week: [], holidays: [], date_list: [], holiday_dates: {} }),
    fields: [
      toggle('enable', ['限制', '不限制']),
      ...when(
        on('enable'),
        checks('days_of_week', weekdayOptions, { label: '按日' }),
        checks('holidays', holidays, { label: '按节假日' }),
        picker('dates', 'date_list', '选择不可用日期', { label: '按日期' }),
      ),
    ],
    trim: onlySwitch('enable'),
  },
  APPOINTMENT: {
    // The three amounts are separate keys, and only the one matching ahead_time_type is shown.
    // With an appointment needed, the other two are sent as well with the values they hold.
    start: () => ({
      need_appointment: false,
      ahead_time_type: 1,
      ahead_day_num: 0,
      ahead_hour_num: 0,
      ahead_minute_num: 0,
      external_link: '',
      order_appointment_time_url: '',
    }),
    fields: [
      toggle('need_appointment', yesNo),
      ...when(
        on('need_appointment'),
        select('ahead_time_type', '选择提前预约时间类型', numbered('按天', '按小时', '按分钟')),
        aheadNumber(1, 'ahead_day_num', '天'),
        aheadNumber(2, 'ahead_hour_num', '小时'),
        aheadNumber(3, 'ahead_minute_num', '分钟'),
        text('external_link', '第三方预约入口链接'),
        text('order_appointment_time_url', '已预约订单查看入口链接'),
      ),
    ],
    trim: onlySwitch('need_appointment'),
  },
  NOTE: {
    // Text and picture share content, so switching the type leaves the former value in place until
    // it is replaced.
    start: () => ({ note_type: 1, content: '' }),
    fields: [
      radios('note_type', numbered('文本', '图片')),
      area('content', '请输入文本内容', { rows: 4, shown: equals('note_type', 1) }),
      { kind: 'file', field: 'content', asAddress: true, shown: equals('note_type', 2) },
    ],
    // Clears what was typed as text when the note has become a picture: type 2 with 'abc' is sent
    // with content ''. A value beginning with http: or https: stays, and a text note passes
    // through unchanged.
    trim: (note) =>
      equals('note_type', 2)(note) && !/^https?:/.test(String(note.content)) ? { ...note, content: '' } : note,
  },
  LIMIT_USE_RULE: {
    // The count already starts at its minimum, so unlike LIMIT_RULE this switch needs no follow.
    start: () => ({ is_limit_use: false, use_num_per_consume: 1 }),
    fields: [
      toggle('is_limit_use', ['限制使用', '无限制']),
      stepper('use_num_per_consume', '每人单次消费最多使用代金券张数', 1, { shown: on('is_limit_use') }),
    ],
    // Removes only the count, so the switch and any further keys of the record are still sent.
    trim: (record) => (record.is_limit_use ? record : without(record, 'use_num_per_consume')),
  },
  LIMIT_RULE: {
    // Ticking the box raises the 0 to 1, the least the stepper accepts. Unticking runs the same
    // follow, but trim then removes the count.
    start: () => ({ is_limit: false, total_buy_num: 0 }),
    fields: [
      check('is_limit', '启用限购', atLeastOne('total_buy_num')),
      stepper('total_buy_num', '每人最多购买数量', 1, { shown: on('is_limit') }),
    ],
    trim: (record) => (record.is_limit ? record : without(record, 'total_buy_num')),
  },
  CUSTOMER_RESERVED_INFO: {
    // With allow on, the other flags are sent too, including those that are false. With it off,
    // only allow remains.
    start: () => ({
      allow: false,
      allow_tel: false,
      allow_name: false,
      allow_identity: false,
      require_for_tel: false,
      need_for_all: false,
    }),
    fields: [
      toggle('allow', yesNo, { label: '启用用户留资' }),
      ...when(
        on('allow'),
        check('allow_tel', '允许用户留电话'),
        check('require_for_tel', '手机号必传', { disabled: off('allow_tel') }),
        check('allow_name', '允许用户留姓名'),
        check('allow_identity', '允许用户留身份证'),
        check('need_for_all', '每张券都需要留资'),
      ),
    ],
    trim: onlySwitch('allow'),
  },
  PREORDER_RULE: {
    // The keys for the earliest and latest order have no starting value, so they are absent until
    // someone fills them in.
    start: () => ({ time_type: 2, start_time: '08:00:00', end_time: '19:00:00', can_full_day_order: false }),
    fields: [
      radios('time_type', numbered('绝对时间', '提前时间')),
      ...when(
        equals('time_type', 1),
        picker('moment', 'soonest_order_time', '最早预约时间'),
        picker('moment', 'latest_order_time', '最晚预约时间'),
      ),
      ...when(
        equals('time_type', 2),
        stepper('soonest_order_sec_offset', '最早预约提前时间（秒）', 0),
        stepper('latest_order_sec_offset', '最晚预约提前时间（秒）', 0),
      ),
      picker('time', 'start_time', '开始销售时间', { label: '开始销售时间' }),
      picker('time', 'end_time', '结束销售时间', { label: '结束销售时间' }),
      check('can_full_day_order', '当日全天可约'),
      stepper('same_day_order_time', '当日预约提前时间（秒）', 0, { shown: off('can_full_day_order') }),
    ],
    // Two independent choices decide what goes. Type 1 with can_full_day_order on drops both
    // offsets and same_day_order_time; type 2 with it off drops only the two moments.
    trim: (record) =>
      without(
        record,
        ...(equals('time_type', 1)(record)
          ? ['soonest_order_sec_offset', 'latest_order_sec_offset']
          : ['soonest_order_time', 'latest_order_time']),
        ...(record.can_full_day_order ? ['same_day_order_time'] : []),
      ),
  },
  CUSTOM_POLICY: {
    start: () => ({ policy_rule_type: 1, policy_value: '', note: { content: '' } }),
    fields: [
      select('policy_rule_type', '选择规则类型', numbered('通用规则')),
      text('policy_value', '规则值'),
      inner('note', [area('content', '规则描述', { rows: 4 })]),
    ],
    // An empty rule value and a note without content become undefined and are thus left out.
    // Reading the note through recordIn keeps a missing or malformed one from throwing.
    trim: (record) => ({
      ...record,
      policy_value: record.policy_value || undefined,
      note: recordIn(record.note).content ? record.note : undefined,
    }),
  },
  REAL_NAME_INFO: {
    start: () => ({ enable: false, scene: 1 }),
    fields: [
      toggle('enable', ['实名制', '无限制']),
      select('scene', '选择场景', numbered('每张门票都要填写用户信息', '仅填写一位游客信息', '出行人姓名与手机号码')),
    ],
  },
  HIGHLIGHT: {
    // The keys are capitalised, unlike those of the other types, and have to match in start and
    // fields.
    start: () => ({ Content: '', Priority: 0 }),
    fields: [text('Content', '亮点内容'), number('Priority', { prefix: '优先级', precision: 0 })],
  },
  FACILITY: {
    start: () => ({ value: '', name: '', icon: '' }),
    fields: [
      select('value', '选择设施ID', facilityOptions, {
        // Choosing '3' writes 阳台 as the name. Choosing '-1' empties it, so that the previous
        // facility's name isn't taken for a custom one.
        follow: ({ value }) => ({ name: value === customFacility ? '' : labelOf(facilityOptions, value) }),
      }),
      text('name', '设施名称（不超过6字符）', { maxLength: 6, shown: equals('value', customFacility) }),
      text('icon', '设施图标URL'),
    ],
    // Only the custom choice needs checking, as the listed ones get their name from the follow
    // above.
    problem: ({ value, name }) => value === customFacility && !name && '自定义设施名称不能为空',
  },
  NOTIFICATION: {
    start: () => ({ title: '', content: '' }),
    fields: [text('title', '请输入标题'), area('content', '请输入内容', { rows: 4 })],
  },
  ADD_BED_RULE: hotelExtra('can_add_bed', 'add_bed_rule', '加床'),
  BREAKFAST: hotelExtra('can_add_breakfast', 'add_breakfast_rule', '加早'),
  DATE_RULE: {
    start: () => ({ unavailable_date: { date_list: [], weekday_list: [], not_available_on_holidays: false } }),
    fields: [
      inner('unavailable_date', [
        checks('weekday_list', weekdayOptions),
        picker('dates', 'date_list', '选择不可用日期'),
        check('not_available_on_holidays', '节假日不可用'),
      ]),
    ],
    // The lists sit one level down, so the inner record is copied as well. They are spread last to
    // override the originals: an empty list becomes undefined and is left out, while a filled one
    // and the holiday flag stay.
    trim(record) {
      const days = recordIn(record.unavailable_date)
      const lists = { date_list: unlessEmpty(days.date_list), weekday_list: unlessEmpty(days.weekday_list) }
      return { ...record, unavailable_date: { ...days, ...lists } }
    },
  },
  COMMODITY: {
    // Has the same shape as a group made by dishGroups in products.ts, so a key renamed here has
    // to be renamed there. The two counts are typed in and not derived from item_list.
    start: () => ({ group_name: '', total_count: 0, option_count: 0, item_list: [] }),
    fields: [
      text('group_name', '商品组名'),
      number('total_count', { prefix: '总数', min: 0, precision: 0 }),
      number('option_count', { prefix: '可选份数', min: 0, precision: 0 }),
      rows('item_list', {
        addText: '添加菜品',
        boxed: true,
        // The price stepper overrides the default precision of 0 with 2, so 12.50 can be entered;
        // the count takes whole numbers.
        blank: () => ({ name: '', price: 0, count: 0, unit: '' }),
        fields: [
          text('name', '菜名'),
          text('unit', '单位'),
          stepper('price', '单价', 0, { precision: 2 }),
          stepper('count', '总数', 0),
        ],
      }),
    ],
    problem: ({ item_list }) => !listIn(item_list).length && '菜品列表不能为空',
  },
  LIMIT_BUY_RULE: {
    start: () => ({ enable_limit: false, rule_list: [] }),
    fields: [
      check('enable_limit', '启用限制购买'),
      rows('rule_list', {
        shown: on('enable_limit'),
        addText: '添加限购规则',
        boxed: true,
        blank: () => ({ subject_type: 1, range_type: 1, limit_num: 1, unit: '' }),
        fields: [
          select('subject_type', '选择限购主体', numbered('UID', '联系人手机号', '身份证', '设备ID', '消费者手机号')),
          select('range_type', '选择限购范围', numbered('使用日期', '下单日期', '终身', '订单')),
          stepper('limit_num', '限购数量', 1),
          text('unit', '限购单位'),
        ],
      }),
    ],
    // The key is kept with an empty list, so rules entered before the limit was turned off don't
    // go out.
    trim: (record) => (record.enable_limit ? record : { ...record, rule_list: [] }),
  },
  APPLICATION_SCOPE: {
    start: () => ({ application_scope_type: 1, special_consumption_desc: '' }),
    fields: [
      select('application_scope_type', '选择适用范围类型', numbered('全场适用', '仅特殊消费适用', '排除特殊消费')),
      area('special_consumption_desc', '请输入特殊消费描述', {
        // Shown for codes 2 and 3. This condition and the one in trim must stay opposites, or a
        // visible description would be blanked.
        shown: (scope) => !equals('application_scope_type', 1)(scope),
      }),
    ],
    trim: (scope) => (equals('application_scope_type', 1)(scope) ? { ...scope, special_consumption_desc: '' } : scope),
  },
  SALE_SPECS: {
    start: () => ({ sale_specs: [] }),
    fields: [
      rows('sale_specs', {
        addText: '添加规格',
        boxed: true,
        // The order starts as null, the same value an emptied nullable box writes, so an untouched
        // and a cleared box are alike.
        blank: () => ({ spec_key: '', spec_name: '', spec_value: '', sequence: null }),
        fields: [
          text('spec_key', '请输入规格键'),
          text('spec_name', '请输入规格名称'),
          text('spec_value', '请输入规格值'),
          number('sequence', { placeholder: '请输入顺序', nullable: true }),
        ],
      }),
    ],
  },
  ORDER_SETTLE_RULE: {
    start: () => ({ order_settle_type: 1 }),
    fields: [select('order_settle_type', '选择结算类型', numbered('整单结算', '按使用次数结算'))],
  },
  PLAY_DAYS_AVAILABLE: {
    // The default length is one day: time 1 with unit code 3 (天).
    start: () => ({ allow_the_same_day: false, specific_time: { time: 1, time_type: 3 } }),
    fields: [
      check('allow_the_same_day', '仅当日有效'),
      inner(
        'specific_time',
        [
          number('time', { placeholder: '请输入时长' }),
          select('time_type', '选择时间单位', numbered('分钟', '小时', '天')),
        ],
        { shown: off('allow_the_same_day') },
      ),
    ],
    // The length is required only while its controls are shown. A time of 0 is refused like an
    // empty one, and a missing specific_time reads as an empty record and is refused too.
    problem({ allow_the_same_day, specific_time }) {
      const { time, time_type } = recordIn(specific_time)
      return !allow_the_same_day && (!time || !time_type) && '请填写指定日期起天数'
    },
  },
  TICKETS_RULE: {
    start: () => ({
      voucher_method: [],
      code_source_type: null,
      code_service_provider: '',
      voucher_copy_description: '',
    }),
    fields: [
      checks('voucher_method', numbered('身份证号码', '券号', '券码')),
      select('code_source_type', '选择券码类型', codeSources),
      text('code_service_provider', '请输入券码服务商账号'),
      area('voucher_copy_description', '请输入凭证文案说明'),
    ],
    // Of the four values only the voucher method is required; the code source may remain null.
    problem: ({ voucher_method }) => !listIn(voucher_method).length && '请选择至少一种凭证方式',
  },
  ATTACH_ITEM_DETAIL: {
    start: () => ({ attach_item_list: [] }),
    fields: [
      rows('attach_item_list', {
        addText: '添加附赠项目',
        boxed: true,
        // Null marks the numbers as not yet entered, which lets the check below tell an untouched
        // box from a deliberate 0.
        blank: () => ({ item_name: '', item_count: null, item_total_price: null }),
        fields: [
          text('item_name', '请输入项目名称'),
          number('item_count', { placeholder: '请输入项目份数', nullable: true }),
          number('item_total_price', { placeholder: '请输入总价值', nullable: true }),
        ],
      }),
    ],
    // An empty list gets its own message before the rows are looked at. A total price of 0 passes
    // because isUnset doesn't count zero, while '' or null in any of the three values stops the
    // record.
    problem({ attach_item_list }) {
      const items = listIn(attach_item_list)
      if (!items.length) return '请至少添加一个附赠项目'
      const isIncomplete = (item: Fields) => [item.item_name, item.item_count, item.item_total_price].some(isUnset)
      return items.some(isIncomplete) && '请填写完整的附赠项目信息'
    },
  },
  DOUYIN_MOVIE_LIMIT: {
    start: () => ({ limit_type: 1, movie_list: [] }),
    fields: [
      select('limit_type', '选择限制类型', numbered('不限制影片', '限制影片可用', '限制影片不可用'), {
        // Going back to 1 empties the film list, so hidden films aren't sent. Switching between 2
        // and 3 returns no changes and keeps them.
        follow: (record) => (allowsAllFilms(record) ? { movie_list: [] } : {}),
      }),
      rows('movie_list', {
        shown: (record) => !allowsAllFilms(record),
        addText: '添加影片',
        blank: () => ({ movie_name: '', chinese_movie_code: '' }),
        fields: [text('movie_name', '请输入电影名称'), text('chinese_movie_code', '请输入专资码')],
      }),
    ],
    // Films matter only under types 2 and 3, so type 1 passes whatever the list holds. A row needs
    // its film name; the code may stay empty.
    problem(record) {
      const films = listIn(record.movie_list)
      if (allowsAllFilms(record)) return false
      if (!films.length) return '请至少添加一个影片'
      return films.some((film) => !film.movie_name) && '请填写完整的影片信息'
    },
  },
  // It isn't known which of the two field names the platform reads, so both are sent.
  QUALIFICATION_INFO: {
    start: () => ({ qualification_identity: 1 }),
    fields: [select('qualification_type', '选择资质类型', numbered('主办批文资质', '票务代理资质'))],
  },
  BREAK_RULES_DEPOSIT: {
    // The starting 0 is refused by problem, so an amount has to be entered before sending.
    start: () => ({ num: 0, unit: '元' }),
    fields: [number('num', { placeholder: '请输入数值', unit: '元', min: 0 })],
    problem: ({ num }) => !num && '请输入数值',
    // Overwrites the unit whatever the record held, so it agrees with the 元 shown beside the box.
    trim: (record) => ({ ...record, unit: '元' }),
  },
  APPLICABLE_MODELS: {
    start: () => ({ key: customModel, value: '' }),
    fields: [
      select('key', '选择适用车型', carModels, {
        // Choosing 2 writes 轿车 as the value; choosing 0 clears it for the person's own text.
        follow: ({ key }) => ({ value: key === customModel ? '' : labelOf(carModels, key) }),
      }),
      text('value', '请输入自定义车型', { shown: equals('key', customModel) }),
    ],
    // One test covers both ways of filling the value: a custom model left blank, and a key that
    // isn't among the options, for which labelOf gives ''.
    problem: ({ value }) => !value && '请输入车型或选择适用车型',
  },
  CATERING_VOUCHER_LIMIT_USE: {
    start: () => ({ limit_type: 0, limit_use_num: '' }),
    fields: [area('limit_use_num', '请输入文本内容', { rows: 4 })],
  },
  FREEBIE_INFO: {
    // No control edits has_stock or total_stock_num, so they stay as the record began.
    start: () => ({ has_freebie: false, freebie_name: '', has_stock: '', total_stock_num: 0, exchange_rule_desc: '' }),
    fields: [
      toggle('has_freebie', yesNo, { label: '是否有赠品' }),
      ...when(
        on('has_freebie'),
        text('freebie_name', '请输入赠品名字'),
        area('exchange_rule_desc', '请输入兑换规则说明', { label: '兑换规则说明' }),
      ),
    ],
  },
}
