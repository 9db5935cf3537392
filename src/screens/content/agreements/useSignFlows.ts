import { reactive, ref } from 'vue'
import { fetchAgreementList, type AgreementQuery } from '@/api/OpenApi'
import { usePeriod } from '@/components/list/period'
import { endOfDay, startOfDay } from '@/core/dateRange'
import { useList } from '@/core/list'
import { useNewest } from '@/core/newest'
import { keepFresh } from '@/core/read'
import { RequestError } from '@/core/request'

const missingProfile = '请完善企业/联系人信息'
/** Where the organisation's and its contact's details are entered. */
export const profilePage = '/#/system/open'
const daysBack = 7

/** The signing flows with their filters, and the service's addresses that come with each answer. */
export function useSignFlows(start: { keyword: string; keywordType: number; remembered: boolean }) {
  const choices = reactive({
    keywordType: start.keywordType,
    timeType: 0,
    flowStatus: undefined as number | undefined,
  })
  /** Who comes from a person's or a company's record looks for all that they signed. */
  const period = usePeriod(() => (start.keyword ? null : [startOfDay(daysBack), endOfDay()]))
  /** Set while the organisation still has to register and be certified. */
  const authUrl = ref<string>()
  const consoleUrl = ref<string>()
  const reads = useNewest()

  async function fetchPage({ keywordType, timeType, flowStatus, ...query }: AgreementQuery) {
    const isNewest = reads.begin()
    try {
      const answer = await fetchAgreementList({
        ...query,
        ...(query.keyword && keywordType && { keywordType }),
        ...(query.startAt && timeType && { timeType }),
        ...(flowStatus && { flowStatus }),
      })
      if (isNewest()) {
        authUrl.value = answer?.authUrl
        consoleUrl.value = answer?.consoleUrl
      }
      return { items: answer?.signFlowInfos, total: answer?.total }
    } catch (error) {
      if (error instanceof RequestError && error.message === missingProfile) authUrl.value = profilePage
      throw error
    }
  }

  const flows = useList(
    fetchPage,
    { keyword: start.keyword },
    {
      remembered: start.remembered,
      extraQuery() {
        const { keywordType, timeType, flowStatus } = choices
        const { range } = period
        return {
          // The first kinds narrow nothing down.
          keywordType: keywordType || undefined,
          timeType: timeType || undefined,
          flowStatus,
          startAt: range?.[0] ?? null,
          endAt: range?.[1] ?? null,
        }
      },
    },
  )
  // The organisation is certified in another window.
  keepFresh({ data: authUrl, failed: flows.failed, refresh: flows.refresh })
  return { flows, choices, period, authUrl, consoleUrl }
}
