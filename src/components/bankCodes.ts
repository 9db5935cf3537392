/** The banks that payouts to a card can reach, by the payment service's codes. */
export const BankCode = [
  { label: '工商银行', value: 1002 }, { label: '农业银行', value: 1005 }, { label: '建设银行', value: 1003 }, { label: '中国银行', value: 1026 }, { label: '交通银行', value: 1020 },
  { label: '招商银行', value: 1001 }, { label: '邮储银行', value: 1066 }, { label: '民生银行', value: 1006 }, { label: '平安银行', value: 1010 }, { label: '中信银行', value: 1021 },
  { label: '浦发银行', value: 1004 }, { label: '兴业银行', value: 1009 }, { label: '光大银行', value: 1022 }, { label: '广发银行', value: 1027 }, { label: '华夏银行', value: 1025 },
  { label: '宁波银行', value: 1056 }, { label: '北京银行', value: 4836 }, { label: '上海银行', value: 1024 }, { label: '南京银行', value: 1054 }, { label: '长子县融汇村镇银行', value: 4755 },
  { label: '长沙银行', value: 4216 }, { label: '浙江泰隆商业银行', value: 4051 }, { label: '中原银行', value: 4753 }, { label: '企业银行（中国）', value: 4761 },
  { label: '顺德农商银行', value: 4036 }, { label: '衡水银行', value: 4752 }, { label: '长治银行', value: 4756 }, { label: '大同银行', value: 4767 },
  { label: '河南省农村信用社', value: 4115 }, { label: '宁夏黄河农村商业银行', value: 4150 }, { label: '山西省农村信用社', value: 4156 }, { label: '安徽省农村信用社', value: 4166 },
  { label: '甘肃省农村信用社', value: 4157 }, { label: '天津农村商业银行', value: 4153 }, { label: '广西壮族自治区农村信用社', value: 4113 }, { label: '陕西省农村信用社', value: 4108 },
  { label: '深圳农村商业银行', value: 4076 }, { label: '宁波鄞州农村商业银行', value: 4052 }, { label: '浙江省农村信用社联合社', value: 4764 }, { label: '江苏省农村信用社联合社', value: 4217 },
  { label: '江苏紫金农村商业银行股份有限公司', value: 4072 }, { label: '北京中关村银行股份有限公司', value: 4769 }, { label: '星展银行（中国）有限公司', value: 4778 }, { label: '枣庄银行股份有限公司', value: 4766 },
  { label: '海口联合农村商业银行股份有限公司', value: 4758 }, { label: '南洋商业银行（中国）有限公司', value: 4763 },
] as const
