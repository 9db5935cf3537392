// The column heads of the three filing forms. The lists show them, and scripts/reportTemplates.ts writes the templates from them.

export interface Head {
  title: string
  /** Of a column; a group of columns has `children` instead. */
  field?: string
  /**
   * A head with children is never a cell itself, even when the list is empty; only heads without
   * children are leaves.
   */
  children?: Head[]
}

export const incomeTitle = '平台内的经营者和从业人员收入信息报送表'
/**
 * Both identity forms carry this title. An export's file name begins with it, followed by the
 * quarter, such as 2025Q4.
 */
export const identityTitle = '平台内的经营者和从业人员身份信息报送表'

/**
 * The order of the keys is the order of the columns. That holds for names like these; a key that
 * is a whole number would jump to the front.
 */
const columns = (titles: Record<string, string>): Head[] =>
  Object.entries(titles).map(([field, title]) => ({ field, title }))
const group = (title: string, children: Head[]): Head => ({ title, children })
/**
 * Walks depth first, so the leaves come out from left to right as they stand under their groups,
 * at any depth.
 */
export const leavesOf = (heads: Head[]): Head[] =>
  heads.flatMap((head) => (head.children ? leavesOf(head.children) : head))
/**
 * Returns a new tree and leaves the given heads as they were, which matters because the groups
 * below are shared constants.
 */
export const withoutFields = (heads: Head[], fields: string[]): Head[] =>
  heads.flatMap((head) => {
    if (!head.children) return fields.includes(head.field!) ? [] : head
    // A group that loses all its columns stays, with an empty list of children.
    return { ...head, children: withoutFields(head.children, fields) }
  })
/**
 * The export lays out each row's cells in this order, so moving a head moves its column in the
 * workbook. The template's widths and the fixed positions in the form's fill have to move with it.
 */
export const fieldsOf = (heads: Head[]) => leavesOf(heads).map(({ field }) => field!)

/**
 * Besides the list's heads, this group decides which amounts incomeForm.ts reads from a registered
 * row and rounds. A field added here must therefore bear the name it has in the API's row.
 */
export const registeredIncomeHead = group('已取得登记证照的平台内经营者收入信息', [
  group(
    '销售货物收入信息',
    columns({ goods_total_income: '收入总额', goods_refund_amount: '退货金额', goods_count_income: '收入净额' }),
  ),
  group(
    '销售无形资产取得的收入',
    columns({
      intangible_total_income: '收入总额',
      intangible_refund_amount: '退款金额',
      intangible_net_income: '收入净额',
    }),
  ),
  group(
    '销售服务取得的收入',
    columns({ service_total_income: '收入总额', service_refund_amount: '退货金额', service_net_income: '收入净额' }),
  ),
])
/**
 * Used like the registered group, for rows without a licence. Its leaves lie at three different
 * depths, which is why leavesOf has to recurse.
 */
export const unregisteredIncomeHead = group('未取得登记证照的平台内的经营者和从业人员收入信息', [
  ...columns({ total_income: '总收入金额', total_refund_amount: '总退货金额' }),
  group('收入净额', [
    ...columns({ overseas_income: '小计' }),
    group(
      '其中：',
      columns({
        sell_goods: '销售货物',
        transport_service: '运输服务',
        labor_remuneration: '劳务报酬',
        royalty_fee: '稿酬',
        concession_fee: '特许权使用费',
      }),
    ),
  ]),
])

/**
 * The id is a running number that useFiling sets after cellsOf, so a row's own id never shows.
 * With 20 rows a page, the second page starts at 21.
 */
const leading = columns({ id: '序号', has_license: '是否已取得营业执照' })
/**
 * Kept as plain titles rather than as heads, so that each form can spread them between its own
 * columns.
 */
const creditCode = { unified_social_credit_code: '统一社会信用代码（纳税人识别号）' }
const identityDocument = { id_type: '证件类型', id_number: '证件号码', country_or_region: '国家或地区' }

/**
 * The two name columns are title and name, though the row has a single name: groupCells puts it in
 * one or the other.
 */
export const incomeHeads: Head[] = [
  ...leading,
  group('已取得登记证照', columns({ title: '名称（姓名）', ...creditCode })),
  group('未取得登记证照', columns({ name: '姓名', ...identityDocument })),
  ...columns({
    platform_name: '收入来源的互联网平台名称',
    store_name: '收入来源的店铺（用户）名称',
    store_unique_id: '收入来源的店铺（用户）唯一标识码',
  }),
  registeredIncomeHead,
  unregisteredIncomeHead,
  ...columns({
    other_platform_net_income: '从事其他网络交易活动取得的收入（净额）',
    platform_commission: '支付给平台的佣金、服务费合计金额',
    transaction_count: '交易（订单）数量（笔）',
  }),
]

/**
 * taxIdentityForm copies the cells from the row by these field names, so a renamed field comes out
 * empty unless the form sets it itself.
 */
export const taxIdentityHeads: Head[] = [
  ...leading,
  group(
    '已取得登记证照',
    columns({ name: '名称（姓名）', ...creditCode, professional_service_id: '专业服务机构标识' }),
  ),
  group(
    '未取得登记证照',
    columns({
      personal_name: '姓名',
      ...identityDocument,
      has_tax_obligation: '是否负有纳税义务',
      taxpayer_type: '纳税人类型',
    }),
  ),
  ...columns({
    address: '地址',
    store_name: '店铺（用户）名称',
    store_unique_id: '店铺（用户）唯一标识码',
    website_link: '网址链接',
  }),
  group(
    '结算账户信息',
    columns({
      settlement_bank_name1: '开户银行/非银行支付机构',
      account_name1: '账户名称',
      bank_or_payment_account1: '银行账号/支付账户',
    }),
  ),
  ...columns({
    contact_name: '联系人姓名',
    contact_phone: '联系电话',
    contract_start_date: '经营开始时间',
    contract_end_date: '经营结束时间',
    info_status_id: '信息状态标识',
  }),
]

/**
 * A flat list without groups. The fields are the cells that businessHandler builds, not those of
 * the API's row; one that it does not build, such as reg_cap or ip_address, stays empty in the
 * list and the workbook.
 */
export const marketIdentityHeads = columns({
  id: '序号',
  plat_name: '平台名称',
  plat_ent_name: '平台企业名称',
  plat_ent_code: '平台企业统一社会信用代码',
  plat_ent_reg_address: '平台企业注册地址',
  plat_ent_address_region: '平台企业注册地区划代码',
  plat_ent_link_man: '平台企业联系人',
  plat_ent_link_phone: '平台企业联系电话',
  submit_date: '报送日期',
  submit_mode: '报送方式',
  main_type: '主体类型',
  unit_code: '统一社会信用代码/身份证件号码',
  ent_name: '经营者名称（姓名）',
  register_type: '登记类型',
  register_org: '登记机关',
  register_status: '登记状态',
  lerep: '法定代表人（负责人）',
  reg_cap: '注册资本',
  est_date: '成立日期',
  bus_sdate: '经营期限自',
  bus_edate: '经营期限至',
  appr_date: '核准日期',
  reg_address: '住所',
  reg_address_region: '住所区划代码',
  bus_loc: '经营场所',
  bus_loc_region: '经营场所区划代码',
  bus_scope: '经营范围',
  self_stat_infor: '无需登记的自我声明',
  bus_quota_ident: '年交易额超过10万元标识',
  bus_year_quota: '年交易额',
  act_bus_address: '实际经营地址',
  act_bus_address_region: '实际经营地址区划代码',
  site_name: '网店名称',
  site_url: '网址链接',
  ip_address: 'IP地址',
  e_comm_type: '电子商务类型',
  site_in_loc: '网站接入地',
  site_ofr_loc: '网站服务器所在地',
  link_man: '联系人',
  job: '职务',
  link_phone: '联系电话',
  shop_type: '网店类型',
  up_date: '开店日期',
  dsr: '店铺评分',
  nodis_place: '通知送达地址',
  licfile_no: '许可文件编号',
  licfile_name: '许可文件名称',
  start_date: '有效期自',
  expiry_date: '有效期至',
  lic_org: '许可机关',
  lic_content: '许可内容',
  record_org: '备案机关',
  record_content: '备案内容',
  announce_url: '证照公示链接',
  cert: '营业执照图片',
  announce_detail: '许可证图片',
  self_announce: '自我声明公示链接',
})
