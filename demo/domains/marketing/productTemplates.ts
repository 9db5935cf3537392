import type { ProductTemplateAttr } from '@/api/MerchantApi'

// An outside platform's categories and their templates. An id is its parent's with one more digit.

const children: Record<string, string[]> = {
  0: ['美食', '休闲娱乐'],
  1: ['中式正餐', '小吃快餐', '饮品甜点'],
  2: ['生活美容', '亲子乐园'],
  21: ['综合服务（全部属性）', '体验课（无需属性）', '到店礼（无模板）', '医疗美容（平台拒收）'],
}
const meals = ['单人餐', '双人餐', '多人餐', '代金券']

export const categoriesUnder = (parent: string) =>
  (children[parent] ?? (parent.length === 2 ? meals : [])).map((name, index) => ({
    name,
    category_id: `${parent === '0' ? '' : parent}${index + 1}`,
  }))

/** The platform creates no product here. */
export const refusedCategory = '214'

const attribute = (key: string, name: string, value_type: string, more: Partial<ProductTemplateAttr> = {}) => ({
  key,
  name,
  value_type,
  is_multi: false,
  is_required: false,
  desc: `请输入${name}`,
  ...more,
})
const required = { is_required: true }
const list = { is_multi: true }

const mealAttributes = [
  attribute('Description', '商品描述', 'STRING', required),
  attribute('FrontCategoryTag', '前台标签', 'STRING', { ...list, desc: '输入后按回车添加' }),
  attribute('image_list', '封面图', 'IMAGE', list),
  attribute('use_date', '可用日期', 'USE_DATE', required),
  attribute('use_time', '可用时间', 'USE_TIME', required),
  attribute('can_delivery', '支持配送', 'BOOL'),
  attribute('delivery_method', '配送方式', 'INT64'),
  attribute('show_channel', '投放渠道', 'INT64', required),
  attribute('rec_person_num', '建议人数', 'INT64', { ...required, value_demo: '例如：2' }),
  attribute('Notification', '使用须知', 'NOTIFICATION', list),
  attribute('description_rich_text', '图文详情', 'NOTE', list),
]
const skuAttributes = [
  attribute('commodity', '菜品搭配', 'COMMODITY', list),
  attribute('limit_rule', '限购规则', 'LIMIT_RULE'),
  attribute('code_source_type', '券码类型', 'INT64', required),
  attribute('settle_type', '结算方式', 'INT64', required),
  attribute('is_holiday_priced', '节假日加价', 'BOOL'),
]

const otherTypes = {
  DOUBLE: '市场价',
  '<UNSET>': '其他说明',
  IMAGE: '环境图',
  SERVICE_ITEM_IMAGE: '服务项目图',
  DATE: '上线日期',
  TIME: '开售时间',
  CONSUMPTION_SCENE: '消费场景',
  MEMBER_EXCLUSIVE_PRODUCT: '会员专享',
  CAN_NO_USE_DATE: '不可用日期',
  APPOINTMENT: '是否预约',
  NOTE: '温馨提示',
  LIMIT_USE_RULE: '使用张数限制',
  CUSTOMER_RESERVED_INFO: '用户留资',
  PREORDER_RULE: '预订规则',
  CUSTOM_POLICY: '自定义政策',
  REAL_NAME_INFO: '实名信息',
  HIGHLIGHT: '商品亮点',
  FACILITY: '设施',
  ADD_BED_RULE: '加床规则',
  DATE_RULE: '日期规则',
  BREAKFAST: '早餐',
  COMMODITY: '附带菜品',
  CHARGE_POLICY: '费用明细',
  LIMIT_BUY_RULE: '购买限制',
  APPLICATION_SCOPE: '适用范围',
  SALE_SPECS: '销售规格',
  ORDER_SETTLE_RULE: '结算规则',
  PLAY_DAYS_AVAILABLE: '可玩时长',
  TICKETS_RULE: '入园凭证',
  ATTACH_ITEM_DETAIL: '附赠项目',
  DOUYIN_MOVIE_LIMIT: '影片限制',
  QUALIFICATION_INFO: '资质信息',
  BREAK_RULES_DEPOSIT: '违章押金',
  APPLICABLE_MODELS: '适用车型',
  CATERING_VOUCHER_LIMIT_USE: '代金券限制',
  FREEBIE_INFO: '赠品信息',
  LIVE_ROOM: '专属直播间',
}
const everyAttribute = [
  ...mealAttributes,
  attribute('use_type', '使用方式', 'INT64'),
  attribute('MpSettleType', '小程序分账', 'INT64'),
  attribute('EntryType', '入口类型', 'INT64'),
  ...Object.entries(otherTypes).map(([type, name]) =>
    attribute(`extra_${type.replace(/\W/g, '').toLowerCase()}`, name, type),
  ),
]

export function templateOf(category: string) {
  if (category === '211') return { product_attrs: everyAttribute, sku_attrs: skuAttributes }
  if (category === '212') return { product_attrs: [], sku_attrs: [] }
  if (category === '213' || category === refusedCategory) return {}
  if (category.endsWith('4')) return { product_attrs: mealAttributes.slice(3, 5) }
  return { product_attrs: mealAttributes, sku_attrs: skuAttributes }
}
