import { computed, shallowRef } from 'vue'
import { fetchFinanceList, type FilingQuery, type PlatformEnterprise } from '@/api/ConfigApi'
import { FilingType } from '@/api/codes/money'
import { useSigning } from '@/components/signing/useSigning'
import { saveFile } from '@/core/download'
import type { Cell } from '@/core/excel'
import { useExport } from '@/core/export'
import { useList, type ListPaging } from '@/core/list'
import { appURL, loadAppURL } from '@/store/appLinks'
import { loadFileAddresses, type AddressOf } from '@/store/fileAddresses'
import { sysConfig } from '@/store/globalState'
import type { FilingContext, FilingForm } from './filingForm'
import { fieldsOf } from './heads'
import { previousQuarter, quarterRange, quarterSuffix, type Quarter } from './quarters'

const pictureSize = 800

/** A quarterly report: its list, its workbook and its seal. The list's rows are the cells that the workbook gets. */
export function useFiling<Row>(form: () => FilingForm<Row>) {
  /** Rows, note, file names and exports are all of this quarter: whatever changes it also reads anew. */
  const quarter = shallowRef(previousQuarter())
  const app = shallowRef<Partial<PlatformEnterprise>>({})

  const contextOf = (filed: Quarter, addressOf?: AddressOf): FilingContext => ({
    app: app.value,
    platformName: app.value.store_name || sysConfig.value.sys?.sys_title || '',
    quarter: filed,
    appURL: appURL(),
    pictureUrl: (key) => addressOf?.(key, pictureSize) ?? '',
  })

  const pagesOf =
    ({ cellsOf }: FilingForm<Row>) =>
    async (query: FilingQuery & ListPaging) => {
      const withPictures = query.types === FilingType.marketIdentity
      const [answer, addressOf] = await Promise.all([
        fetchFinanceList(query),
        withPictures ? loadFileAddresses() : undefined,
        withPictures && loadAppURL(),
      ])
      app.value = answer?.app ?? app.value
      const rows = ((query.types === FilingType.income ? answer?.balance_list : answer?.info_list) ?? []) as Row[]
      const first = query.limit * (query.page - 1) + 1
      const context = contextOf(quarter.value, addressOf)
      const items = rows.map((row, index): Record<string, Cell> => ({ ...cellsOf(row, context), id: first + index }))
      return { items, total: answer?.total }
    }

  const rows = useList(
    (query: FilingQuery & ListPaging) => pagesOf(form())(query),
    { source: 0 },
    {
      extraQuery: () => ({ types: form().types, ...(form().byQuarter && quarterRange(quarter.value)) }),
    },
  )
  /** After a change of the question. The former rows go first: they must not stand under a new name if the read fails. */
  function ask() {
    rows.list.value = []
    return rows.search()
  }

  const { exportList, exportingText } = useExport()
  const { agreementUrl, sign } = useSigning('seal')

  /** Form, rows, period and name are fixed at the click, so that they agree: others may be chosen during the export. */
  function exportReport(deliver: (workbook: Blob, name: string) => unknown) {
    const exported = form()
    const filed = exported.byQuarter ? quarter.value : previousQuarter()
    const fields = fieldsOf(exported.heads)
    return exportList({
      title: exported.title,
      fetchPage: pagesOf(exported),
      query: rows.query(),
      async write(cells) {
        const { export_edit_excel } = await import('@/core/excel')
        const data = cells.map((row) => fields.map((field) => row[field]))
        const fill = exported.fill(contextOf(filed))
        const workbook = await export_edit_excel({ ...exported.template, data, fill, type: 'blob' })
        await deliver(workbook, exported.title + quarterSuffix(filed))
      },
    })
  }

  void rows.load()
  return {
    form: computed(() => form() as Omit<FilingForm<Row>, 'cellsOf'>),
    quarter,
    rows,
    ask,
    show(chosen: Quarter) {
      quarter.value = chosen
      void ask()
    },
    exportingText,
    agreementUrl,
    save: () => exportReport((workbook, name) => saveFile(workbook, `${name}.xlsx`)),
    seal: () => exportReport((workbook, title) => sign(workbook, { title })),
  }
}

export type Filing = ReturnType<typeof useFiling<never>>
