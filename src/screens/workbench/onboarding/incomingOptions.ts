/*
 * Holds the choices offered in the application form, as tables from code to title and a plain list
 * of banks. The codes are the values that the form itself carries.
 */
import type { CodeTable } from '@/core/codeTable'
import { mainlandIdCard } from './incomingForm'

/**
 * 2 and 4 are also what licence recognition writes, and 2401 and 2500 are the types that
 * incomingProblem exempts from a licence. Keep them in step.
 */
export const subjectTypes: CodeTable = {
  4: { title: '个体工商户' },
  2: { title: '企业' },
  2401: { title: '小微商户' },
  2500: { title: '个人卖家' },
}
export const documentTypes: CodeTable = {
  [mainlandIdCard]: { title: '中国大陆居民身份证' },
  IDENTIFICATION_TYPE_OVERSEA_PASSPORT: { title: '其他国家或地区居民护照' },
  IDENTIFICATION_TYPE_HONGKONG: { title: '中国香港居民来往内地通行证' },
  IDENTIFICATION_TYPE_MACAO: { title: '中国澳门居民来往内地通行证' },
  IDENTIFICATION_TYPE_TAIWAN: { title: '中国台湾居民来往大陆通行证' },
}
/**
 * 74 is also set by the form's auto-fill when the account takes the business's name.
 */
export const accountTypes: CodeTable = { 74: { title: '对公账户' }, 75: { title: '对私账户' } }
/**
 * 65 is the form's start value.
 */
export const contactTypes: CodeTable = { 65: { title: '经营者/法人' }, 66: { title: '经办人' } }

export const bankList = [
  '工商银行',
  '交通银行',
  '招商银行',
  '民生银行',
  '中信银行',
  '浦发银行',
  '兴业银行',
  '光大银行',
  '广发银行',
  '平安银行',
  '北京银行',
  '华夏银行',
  '农业银行',
  '建设银行',
  '邮政储蓄银行',
  '中国银行',
  '宁波银行',
  '其他银行',
]
