import { computed, reactive, ref, watch, type Ref } from 'vue'
import {
  fetchMerchantIncoming,
  recognizeLicenseImage,
  updateMerchantIncoming,
  type IncomingForm,
  type Merchant,
  type MerchantIncoming,
} from '@/api/MerchantApi'
import { IncomingStatus } from '@/api/codes/merchant'
import { isSame } from '@/core/merge'
import { useRecord, type RecordState } from '@/core/record'
import { refuseOutdated, RequestError, required } from '@/core/request'
import { store } from '@/store'
import { loadFileAddresses } from '@/store/fileAddresses'
import { earliestExpiry, incomingBody, incomingForm, incomingProblem, unmasked } from './incomingForm'
import { incomingStep } from './incomingStep'
import { applyRecognition, isReadable, type DocumentKind, type Recognition } from './recognition'

type Target = 'storeName' | 'idCardName' | 'accountName' | 'contactName' | 'contactIdCardNumber'
const corporateAccount = '74'
const pictureSize = 800

/** Fields that follow others, for as long as they are empty or hold what was filled in here. */
function useAutoFill(form: Ref<IncomingForm>) {
  const touched = new Set<Target>()
  const synced = new Set<Target>()

  function fill<Field extends string>(
    target: Target,
    record: { [F in NoInfer<Field>]?: string },
    field: Field,
    value?: string,
  ) {
    const mayFill = !!value && !touched.has(target) && (!record[field] || synced.has(target))
    if (!mayFill) return false
    record[field] = value
    synced.add(target)
    return true
  }
  const merchantName = () => form.value.business_license_info.merchant_name
  const cardName = () => form.value.id_card_info.id_card_name

  watch(merchantName, (name) => fill('storeName', form.value.sales_scene_info, 'store_name', name))
  watch(cardName, (name) => fill('contactName', form.value.contact_info, 'contact_name', name))
  watch(
    () => form.value.business_license_info.legal_person,
    (name) => fill('idCardName', form.value.id_card_info, 'id_card_name', name),
  )
  watch(
    () => form.value.id_card_info.id_card_number,
    (number) => fill('contactIdCardNumber', form.value.contact_info, 'contact_id_card_number', number),
  )
  watch([merchantName, cardName], ([business, person]) => {
    const account = form.value.account_info
    if (fill('accountName', account, 'account_name', business || person) && business) {
      account.bank_account_type = corporateAccount
    }
  })

  return {
    touch: (target: Target) => touched.add(target),
    forget() {
      touched.clear()
      synced.clear()
    },
  }
}

/** The application for a WeChat Pay account. It shares the licence with `base`, the shop's own form. */
export function useIncoming(
  base: RecordState<Merchant>,
  isShown: () => boolean,
  isLocked: (field: keyof Merchant) => boolean,
) {
  const review = ref<MerchantIncoming>({})
  /** The application as it is stored, without what was typed since. */
  const filed = computed(() => (review.value.values ? incomingForm(review.value.values) : undefined))

  const isOpened = computed(() => review.value.status === IncomingStatus.done)
  const isRepeated = (form: IncomingForm) => isOpened.value && isSame(form, filed.value)
  /** Nothing can be changed meanwhile. */
  const isWithWechat = computed(() => step.value.step > 1 && !isOpened.value)

  async function file(form: IncomingForm) {
    // It may have been handed on since the form was opened. The locked form then shows what WeChat has.
    if (isWithWechat.value) {
      void application.startOver()
      throw refuseOutdated('资料已提交给微信支付，暂时不能修改')
    }
    const item = incomingBody(form)
    await updateMerchantIncoming({ item })
    Object.assign(review.value, { status: IncomingStatus.inReview, values: item })
  }

  async function read() {
    const answer = await fetchMerchantIncoming()
    // Nothing at all comes back for a shop that has never filed one. What was filed can't have gone.
    if (filed.value) required(answer)
    const values = unmasked(answer?.values, review.value.values)
    review.value = { ...answer, values }
    return { item: incomingForm(values ?? undefined) }
  }

  const application = useRecord<IncomingForm>(read, file, {
    of: () => store.state.merchant.merchantId,
    main: false,
    blank: incomingForm,
    check: (form) => (isRepeated(form) ? '进件资料没有修改，无需重新提交' : incomingProblem(form)),
    done: '保存进件信息成功',
  })
  const form = application.record

  /** Asked before the application is filed. */
  async function question() {
    // The account may have been opened since the form was.
    const known = review.value
    await application.load()
    // A failed read has been told, and leaves the review as it was.
    if (review.value === known) throw new RequestError('not read')
    return isOpened.value && !isRepeated(form.value) ? '账户已开通，重新提交后需要再次审核，确定提交吗？' : undefined
  }

  const shop = base.record
  const license = () => form.value.business_license_info
  const autoFill = useAutoFill(form)

  function offerExpiry(text?: string) {
    if (base.ready.value && !isLocked('license_time'))
      shop.value.license_time = earliestExpiry(shop.value.license_time, text)
  }
  function offerNumber(number?: string) {
    if (base.ready.value && !isLocked('license_no')) shop.value.license_no = number
  }
  const isLoaded = () => base.ready.value && application.ready.value
  watch([() => license().business_time?.[1], isLoaded], ([end, loaded], [, wasLoaded]) => {
    // The licence may have been renewed since its term was filed.
    if (loaded && (wasLoaded || !shop.value.license_time)) offerExpiry(end)
  })

  // Each number fills the other when that is empty, and an edit carries over while the two were equal.
  watch(
    [() => license().business_license_number ?? '', () => shop.value.license_no ?? '', base.ready, application.ready],
    ([filed, own], [filedBefore, ownBefore]) => {
      if (filed === own || !isLoaded()) return
      const wereEqual = filedBefore === ownBefore && !!filedBefore
      if (wereEqual ? filed !== filedBefore : !own) offerNumber(filed)
      else if (wereEqual || !filed) license().business_license_number = own
    },
  )

  const licenseOcrResult = reactive<Partial<Record<DocumentKind, Recognition['lines']>>>({})
  const latestImages = new Map<DocumentKind, string>()

  async function recognize(kind: DocumentKind, image = '', isPicked = true) {
    latestImages.set(kind, image)
    if (!isReadable(image)) licenseOcrResult[kind] = []
    if (!isReadable(image) || !isShown()) return
    try {
      const answer = await recognizeLicenseImage({
        image: image.startsWith('image') ? (await loadFileAddresses())(image, pictureSize) : image,
        ocr_type: kind,
        license_no: shop.value.license_no || undefined,
      })
      // A filed application may have been corrected by hand: its stored pictures must not overwrite it.
      const incomingUpdate = !!filed.value && !isPicked
      if (!answer?.data || latestImages.get(kind) !== image || incomingUpdate) return
      const { lines, licenseNumber, expiry } = applyRecognition(form.value, kind, answer.data)
      licenseOcrResult[kind] = lines
      if (licenseNumber) offerNumber(licenseNumber)
      offerExpiry(expiry)
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    }
  }

  // The stored pictures are read once both records are there, so that no answer lands in a form about to be replaced.
  for (const [kind, field] of [
    ['business_license', 'business_license'],
    ['food_business_license', 'food_service_license'],
  ] as const) {
    watch([() => shop.value[field], isLoaded], ([image, loaded], [, wasLoaded]) => {
      if (loaded) void recognize(kind, image ?? '', wasLoaded)
    })
  }

  async function changeAccount(account_info: IncomingForm['account_info']) {
    // The rest goes with it, as another window may have filed it since.
    await read()
    await file({ ...required(filed.value), account_info })
    autoFill.touch('accountName')
    form.value.account_info = account_info
    void application.load()
  }

  function reset() {
    latestImages.clear()
    autoFill.forget()
    form.value = incomingForm({ business_license_info: { business_license_number: shop.value.license_no } })
  }

  const step = computed(() => incomingStep(review.value, form.value.account_info))
  return {
    application,
    filed,
    isOpened,
    isWithWechat,
    question,
    changeAccount,
    step,
    licenseOcrResult,
    recognize,
    touch: autoFill.touch,
    reset,
  }
}
