import { OperationLevel } from '@/api/codes/system'

const { ordinary, warning, urgent } = OperationLevel

/** Changes that the operation log knows by their request alone. Those with a name or an amount to tell log themselves. */
export const loggedChanges: Record<string, [remark: string, level: number]> = {
  'PUT config/baseConfig': ['修改系统基础设置', warning],
  'PUT config/storage': ['修改上传与存储', urgent],
  'PUT config/sms': ['修改短信/语音服务', urgent],
  'PUT config/paymentConfig': ['修改支付设置', urgent],
  'PUT config/paymentConfigList': ['修改支付配置', urgent],
  'POST config/receiver': ['添加分账接收方', urgent],
  'DELETE config/receiver': ['删除分账接收方', urgent],
  'POST admin/withdrawMch': ['支付账户提现', urgent],
  'PUT takeout/baseConfig': ['修改外卖基础设置', ordinary],
  'PUT takeout/notify': ['修改通知设置', ordinary],
  'PUT merchant/updateTakeoutSettleConfig': ['批量修改服务抽成', warning],
  'PUT merchant/updateMerchantWithdrawConfig': ['批量修改提现设置', warning],
  'PUT agent/agentConfig': ['批量修改代理抽成', warning],
  'PUT agent/withdrawConfig': ['批量修改代理提现设置', warning],
  'POST merchant/createMerchantType': ['新增商户分类', ordinary],
  'PUT merchant/updateMerchantType': ['修改商户分类', ordinary],
  'DELETE merchant/removeMerchantType': ['删除商户分类', warning],
  'DELETE role/role': ['删除角色', warning],
}
