/*
 * Turns one and the same operator row into the cells of two identity reports. The tax form copies
 * the row's fields by name and rewrites two of them, while the market regulator's form is
 * assembled from the platform's data, the business licence, the food licence and the row itself. A
 * row's has_license decides which name, number and codes it gets. Nothing is kept between calls,
 * but dates of filing are read from the clock each time.
 */
import type { OperatorIdentity } from '@/api/ConfigApi'
import { FilingType } from '@/api/codes/money'
import type { Cell } from '@/core/excel'
import {
  cellsAt,
  formDate,
  formLines,
  identityTypeLabel,
  isRegistered,
  type FilingContext,
  type FilingForm,
} from './filingForm'
import { fieldsOf, identityTitle, marketIdentityHeads, taxIdentityHeads } from './heads'

export const taxIdentityForm: FilingForm<OperatorIdentity> = {
  types: FilingType.taxIdentity,
  title: identityTitle,
  heads: taxIdentityHeads,
  names: ['name', 'personal_name'],
  byQuarter: true,
  // The last two keys must follow the spread, since they replace raw values that it copied:
  // id_type 201 becomes "201 居民身份证". The tax obligation belongs to the unregistered group, so a
  // registered operator gets an empty cell even if the flag is set.
  cellsOf: (row) => ({
    ...Object.fromEntries(fieldsOf(taxIdentityHeads).map((field) => [field, Reflect.get(row, field) as Cell])),
    id_type: identityTypeLabel(row.id_type),
    has_tax_obligation: isRegistered(row) ? '' : row.has_tax_obligation ? '是' : '否',
  }),
  template: {
    filepath: '/static/fellowInfo.xlsx',
    startRow: 6,
    colWidth: [10, 8, 16, 20, 8, 9, 10, 14, 8, 10, 8, 10, 12, 12, 8, 16, 15, 15, 12, 12, 16, 16, 13],
  },
  // Each entry is top, left and text. The positions are fixed for this template and do not follow
  // changes in the heads.
  fill(context) {
    const lines = formLines(context)
    return cellsAt([
      [3, 1, lines.enterprise],
      [3, 6, lines.creditCode],
      [3, 17, lines.platform],
      [3, 19, '□当期无身份信息需要报送'],
      [3, 23, lines.filedOn],
      [8, 14, lines.seal],
      [9, 1, lines.contact],
    ])
  },
}

// The market regulator's codes.
const MainType = { company: 1, soleTrader: 3, person: 4, institution: 5 }
const SelfStatement = { unregistered: 4, registered: 5 }
/** Operators above this yearly volume are marked. */
const markedQuota = 10
const notCollected = '未采集'

/**
 * The order of the tests decides. No licence gives 4 whatever the name says; then 公司 wins over a
 * school word, so 学院餐饮公司 is 1 and 某大学 is 5. Any other name, or none, gives 3.
 */
function mainTypeOf(row: OperatorIdentity) {
  if (!isRegistered(row)) return MainType.person
  if (row.name?.includes('公司')) return MainType.company
  return /学校|大学|学院/.test(row.name ?? '') ? MainType.institution : MainType.soleTrader
}

/**
 * Turns 2024/3/5 into 2024年3月5日 without padding. Text in another form passes unchanged, and a
 * missing date stays undefined.
 */
const contractDate = (date: string | undefined) => date?.replace(/^(\d+)\/(\d+)\/(\d+)$/, '$1年$2月$3日')

/** Empty for an operator whose code holds no shop number. */
function shopPage(page: string, { store_unique_id }: OperatorIdentity, { appURL }: FilingContext) {
  // Joins all digits of the code and drops leading zeros: M000123 gives 123. A missing code
  // becomes the text "undefined", which has no digits and so gives NaN.
  const merchantId = parseInt(String(store_unique_id).replace(/\D/g, ''), 10)
  // NaN and 0 both count as no shop. Without a base address there is no link either, rather than a
  // broken one.
  return merchantId && appURL ? `${appURL}/#/pages/${page}?merchant_id=${merchantId}` : ''
}

/**
 * These cells repeat on each row, because this form has no header lines to hold them.
 */
const platformCells = ({ app }: FilingContext) => ({
  plat_name: app.store_name,
  plat_ent_name: app.name,
  plat_ent_code: app.unified_social_credit_code,
  plat_ent_reg_address: app.business_data?.['地址'],
  plat_ent_address_region: app.business_data?.['区划代码'],
  plat_ent_link_man: app.contact_name,
  plat_ent_link_phone: app.contact_phone,
  submit_date: formDate(),
  submit_mode: 1,
})

/**
 * Without licence data the cells are undefined, except lerep, which falls back to the contact's
 * name; an empty 法人 does the same.
 */
const registrationCells = ({ business_data: licence, contact_name }: OperatorIdentity) => ({
  register_type: licence?.['登记类型'],
  register_org: licence?.['登记机关'],
  lerep: licence?.['法人'] || contact_name,
  est_date: licence?.['成立日期'],
  appr_date: licence?.['核准日期'],
  bus_loc: licence?.['地址'],
  bus_loc_region: licence?.['区划代码'],
  bus_scope: licence?.['经营范围'],
})

/**
 * Tells two gaps apart: 无 when there is no licence record, 未采集 when the record lacks the item.
 * With only 日常监督管理机构 given, lic_org takes that value and licfile_no reads 未采集. The two validity
 * dates get no placeholder, and record_content reads 未采集 in both cases.
 */
function foodLicenceCells({ service_data: licence }: OperatorIdentity) {
  const missing = licence ? notCollected : '无'
  return {
    licfile_no: licence?.['许可证编号'] || missing,
    licfile_name: licence?.['许可证编号'] ? '食品经营许可证' : missing,
    start_date: licence?.['签发日期'],
    expiry_date: licence?.['有效期至'],
    lic_org: licence?.['发证机关'] || licence?.['日常监督管理机构'] || missing,
    lic_content: licence?.['经营项目'] || missing,
    record_org: licence?.['日常监督管理机构'] || missing,
    record_content: notCollected,
  }
}

/** The form's other columns stay empty. */
function businessHandler(row: OperatorIdentity, context: FilingContext) {
  const registered = isRegistered(row)
  // Serves twice: as the shop's link, and as the self-declaration link of an unregistered
  // operator.
  const site_url = shopPage('merchant/goodsList', row, context)
  return {
    ...platformCells(context),
    ...registrationCells(row),
    ...foodLicenceCells(row),
    main_type: mainTypeOf(row),
    unit_code: registered ? row.unified_social_credit_code : row.id_number,
    ent_name: registered ? row.name : row.personal_name,
    register_status: registered ? 1 : '',
    bus_sdate: contractDate(row.contract_start_date),
    bus_edate: contractDate(row.contract_end_date),
    up_date: contractDate(row.contract_start_date),
    self_stat_infor: registered ? SelfStatement.registered : SelfStatement.unregistered,
    bus_quota_ident: (row.year_quota ?? 0) > markedQuota ? 1 : 0,
    bus_year_quota: row.year_quota || 0,
    act_bus_address: row.address,
    nodis_place: row.address,
    site_name: row.store_name,
    site_url,
    link_man: row.contact_name,
    link_phone: row.contact_phone,
    announce_url: shopPage('business/license', row, context),
    cert: context.pictureUrl(row.business_license),
    announce_detail: context.pictureUrl(row.service_license),
    self_announce: registered ? '无' : site_url,
  }
}

/**
 * One column holds either kind of name, so both entries of names are ent_name. As byQuarter is
 * false, the query carries no period, and the export is named after the previous quarter.
 */
export const marketIdentityForm: FilingForm<OperatorIdentity> = {
  types: FilingType.marketIdentity,
  title: identityTitle,
  heads: marketIdentityHeads,
  names: ['ent_name', 'ent_name'],
  byQuarter: false,
  cellsOf: businessHandler,
  template: {
    filepath: '/static/business.xlsx',
    startRow: 4,
    colWidth: [
      10, 20, 20, 23, 36, 30, 15, 16, 16, 16, 10, 14, 41, 23, 10, 23, 10, 24, 10, 16, 13, 13, 10, 6, 19, 10, 23, 46, 32,
      21, 22, 14, 28, 16, 25, 16, 14, 30, 13, 25, 10, 13, 10, 16, 14, 13, 24, 16, 13, 13, 23, 53, 10, 13, 39, 42, 44,
      19,
    ],
  },
  // Nothing to write outside the rows: the platform's details and the filing date are already in
  // each of them.
  fill: () => [],
}
