/*
 * Leads one merchant number through signing and the split application, and holds the state of the
 * dialog that shows both. `open` reads the signing status and either stops at signing or asks for
 * an earlier application; `sign` goes on to that same query after any method but the link.
 * `takeState` writes the answer into the form and the step. `apply` loads the receiver, checks the
 * application and files it, and leaves a refusal in `refusedText`, from which `steps` marks the
 * step as faulty.
 */
import { computed, onScopeDispose, reactive, ref } from 'vue'
import {
  applySuixingSign,
  applySuixingSplit,
  fetchSuixingSignStatus,
  querySuixingSplitApply,
  type SuixingSplit,
} from '@/api/MerchantApi'
import { SignType } from '@/api/codes/merchant'
import { closeLater } from '@/core/newest'
import { notifyError, notifySuccess, notifyWarning } from '@/core/notice'
import { RequestError, required } from '@/core/request'
import { elPermission } from '@/store/access'
import { loadFileAddresses } from '@/store/fileAddresses'
import { signStates } from '../shared/signStates'
import { blankSplit, notAuthenticatedText, onboardingSteps, splitRefusal, SplitStep } from './splitRules'
import { channelOf, isAuthenticated, isSuixingNumber, type NumberField, type SuixingRecord } from './suixingRecord'
import type { SuixingRecords } from './useSuixingRecords'

export interface SplitParty {
  merchantId: number
  field: NumberField
  payer: SuixingRecord
  records: SuixingRecords
  /** The platform's organisation number at the provider. */
  org?: string
}

/** The step bar changes first; its notice follows. */
const noticeDelay = 1000
const applicationThrough = '00'

/** The road of one merchant number to its split contract. `party` is reactive. */
export function useSplitContract(party: SplitParty) {
  // Read once, so signing and queries keep this number. `party.payer` is read anew wherever its
  // details matter, and a reloaded record therefore shows in `steps`.
  const { mno } = party.payer
  const isOpen = ref(false)
  const step = ref<number>(SplitStep.signing)
  const signState = ref<(typeof signStates)[number]>()
  const signing = reactive({ type: SignType.link, letters: [] as string[], url: '' })
  const form = ref(blankSplit(party.merchantId, mno))
  const pictures = reactive({ agreements: [] as string[], scenes: [] as string[] })
  const receiver = computed(() => party.records.recordOf(form.value.sp_mno))

  const signedText = ref<string>()
  const refusedText = ref<string>()
  // An error takes the place of a step's description. Next comes the signing time, for the signing
  // step alone, and last the standard text.
  const steps = computed(() => {
    const errors: Record<number, string | undefined> = {
      [SplitStep.realName]: isAuthenticated(party.payer[channelOf(party.field)]) ? undefined : notAuthenticatedText,
      [SplitStep.application]: refusedText.value,
    }
    return onboardingSteps.map(({ title, description }, index) => ({
      title,
      description: errors[index] ?? (index === SplitStep.signing ? signedText.value : undefined) ?? description,
      hasError: !!errors[index],
    }))
  })

  let timer: ReturnType<typeof setTimeout> | undefined
  // There is one timer for all delayed notices, so a new one replaces one that is still waiting.
  function notifyLater(notify: () => void) {
    clearTimeout(timer)
    timer = setTimeout(notify, noticeDelay)
  }
  onScopeDispose(() => clearTimeout(timer))

  async function open() {
    signing.url = ''
    const { status, sign_time } = required(await fetchSuixingSignStatus({ mno }))
    const state = (signState.value = signStates[status])
    // A status that `signStates` doesn't know counts as not signed.
    if (!state?.isSigned) {
      step.value = SplitStep.signing
      signedText.value = undefined
      isOpen.value = true
      return
    }
    const signedAt = `分账签约时间 ${sign_time ?? ''}`
    signedText.value = `${state.title} ${signedAt}`
    notifyLater(() => (state.type === 'success' ? notifySuccess : notifyWarning)(signedAt, state.title))
    // For a signed merchant the dialog opens only after the query is done, and stays closed for a
    // user who may not query applications. The notice about the signing appears in both cases.
    isOpen.value = await queryApplication()
  }

  /** Resolves with whether the user may go on to the application. */
  async function queryApplication() {
    if (!elPermission(['SxQueryApply'])) return false
    try {
      takeState(required(await querySuixingSplitApply(form.value)))
    } catch (error) {
      // A refused query still lets the user fill in an application, so the result stays true.
      // Other errors go to the caller.
      if (!(error instanceof RequestError)) throw error
      step.value = SplitStep.application
    }
    return true
  }

  function takeState({ mno: heldUnder, status, request_no, split_ratio, explain }: Partial<SuixingSplit>) {
    // `request_mno` is set only when the application is held under another number than this one.
    Object.assign(form.value, { status, request_no }, heldUnder !== mno && { request_mno: heldUnder })
    step.value = status === applicationThrough ? SplitStep.done : SplitStep.application
    // A ratio in the answer replaces the one in the form and is named in `explain`: 40 gives
    // "当前分账比例40". Without a ratio the form keeps its own, 60 at first, and shows the provider's
    // explanation.
    if (status !== applicationThrough)
      Object.assign(form.value, split_ratio ? { split_ratio, explain: `当前分账比例${split_ratio}` } : { explain })
    // Pictures already chosen are kept. Otherwise the shop's door and indoor pictures are filled
    // in, and `flatMap` drops whichever is missing.
    if (!pictures.scenes.length)
      pictures.scenes = [party.payer.doorHeaderPic, party.payer.indoorScenesPic].flatMap((picture) => picture || [])
  }

  async function sign() {
    const { type, letters } = signing
    const close = closeLater(isOpen)
    signing.url = ''
    const addressOf = await loadFileAddresses()
    const answer = await applySuixingSign({
      mno,
      sign_type: type,
      ledger_letter: letters.map((key) => addressOf(key, 1200, 2000)),
    })
    // Signing by link ends here with the dialog open, since the user still needs the address. An
    // empty address is passed to `required` as undefined, just like an absent one.
    if (type === SignType.link) {
      signing.url = required(answer?.url || undefined)
      return
    }
    signing.url = answer?.url ?? ''
    notifySuccess(type === SignType.sms ? '签约申请提交成功，请注意查收短信' : '签约申请提交成功')
    // The dialog stays open for the application and closes only if the user may not query it.
    if (!(await queryApplication())) close()
  }

  async function loadReceiver(number = form.value.sp_mno) {
    // Called without an argument it takes the number in the form. An incomplete number is ignored.
    if (!isSuixingNumber(number)) return
    const { records, field } = party
    // `load` would hand back the finished read of a failed number, so only `reload` asks the
    // provider again.
    await (records.hasFailed(number) ? records.reload(number, field) : records.load(number, field))
  }

  async function apply() {
    const close = closeLater(isOpen)
    const addressOf = await loadFileAddresses()
    const pictureOf = (key: string) => addressOf(key, 1000, 5000)
    // A copy, so that edits made to the form's fields during the next request don't change what is
    // checked and sent. The organisation number is added to the copy's remark only; in the form it
    // would pile up with each attempt.
    const split: SuixingSplit = {
      ...form.value,
      remark: `${form.value.remark ?? ''}${party.org ? `[${party.org}]` : ''}`,
      agreement_pic: pictures.agreements.map(pictureOf),
      scenes_pic: pictures.scenes.map(pictureOf),
    }
    signing.url = ''
    // Must finish before the check, which refuses a receiver whose record hasn't been read.
    await loadReceiver(split.sp_mno)
    const refusal = splitRefusal(split, party.payer, party.records.recordOf(split.sp_mno))
    if (refusal) {
      refusedText.value = refusal.description
      return notifyLater(() => notifyWarning(refusal.warning, undefined, refusal.duration))
    }
    try {
      await applySuixingSplit(split)
    } catch (error) {
      // The provider's message goes under the step and into a notice. The error is thrown on in
      // either case, so the caller also learns that nothing was filed.
      if (error instanceof RequestError) {
        refusedText.value = error.message
        notifyLater(() => notifyError(error.message))
      }
      throw error
    }
    // Drops a waiting notice of an earlier refusal, which would otherwise appear after the
    // success.
    clearTimeout(timer)
    refusedText.value = undefined
    close()
    notifySuccess('提交申请成功')
  }

  return { isOpen, step, steps, signState, signing, form, pictures, receiver, open, sign, loadReceiver, apply }
}
