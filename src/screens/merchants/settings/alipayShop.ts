/*
 * Prepares the form for an Alipay shop by laying the shop's current name, mobile and position over
 * the stored application. Both sources may be missing: `values` still gets its two nested objects,
 * so the form can bind to their fields.
 */
import type { AlipayShopForm, Merchant, MerchantIncoming } from '@/api/MerchantApi'

type Values = AlipayShopForm & Required<Pick<AlipayShopForm, 'contact_info' | 'business_license_info'>>
export type AlipayShopApplication = MerchantIncoming<Values> & { values: Values }

/** The stored application, with what the shop's own record knows laid over it. */
export function alipayApplication(
  stored: MerchantIncoming<AlipayShopForm> | undefined,
  merchant?: Partial<Merchant> | null,
): AlipayShopApplication {
  const { title, mobile, lat, lng } = merchant ?? {}
  const values = stored?.values
  // An empty title or mobile keeps the stored value. Latitude and longitude are replaced only as a
  // pair, as text.
  return {
    ...stored,
    values: {
      ...values,
      ...(title && { merchant_shortname: title }),
      contact_info: { ...values?.contact_info, ...(mobile && { mobile_phone: mobile }) },
      business_license_info: {
        ...values?.business_license_info,
        ...(lat && lng ? { latitude: String(lat), longitude: String(lng) } : {}),
      },
    },
  }
}
