import { watch } from 'vue'
import { openAddress } from '@/core/browser'
import { confirmBox } from '@/core/confirm'
import { environment } from '@/core/environment'
import { createNewest } from '@/core/newest'
import { ifPossible } from '@/core/request'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import type { LocalPrinter } from '@/store/merchant'
import { ticketTools } from './ticket'

/** The local print service as its client offers it: what the engine calls, and nothing else of it. Lengths are texts such as "4mm". */
export interface PrintService {
  GET_PRINTER_COUNT(): number
  GET_PRINTER_NAME(index: number): string
  PRINT_INIT(task: string): void
  PRINT_INITA(top: string, left: string, width: string, height: string, task: string): void
  SET_PRINTER_INDEX(index: number | string): void
  /** In tenths of a millimetre. Orientation 3: the length follows the content; 0: a label. */
  SET_PRINT_PAGESIZE(orientation: number, width: number, height?: number): void
  NEWPAGE(): void
  NEWPAGEA(): void
  SET_PRINT_STYLE(name: string, value: string | number): void
  /** Item 0 is the one added last. */
  SET_PRINT_STYLEA(item: number, name: string, value: string | number): void
  ADD_PRINT_TEXT(top: string, left: string, width: string, height: string, text: string): void
  ADD_PRINT_HTM(top: number | string, left: string, width: string, height: string, html: string): void
  ADD_PRINT_BARCODE(top: string, left: string, width: string, height: string, type: string, value: string): void
  /** False when the task was not taken. Some versions of the service return nothing. */
  PRINT(): boolean | undefined
  /** Each character of `data` carries one byte. */
  WRITE_PORT_DATA(port: string, data: string): void
}

declare global {
  interface Window {
    getCLodop?: () => PrintService | undefined
    CLODOP?: { CVERSION?: string }
  }
}

/** A printer of the service; printing chooses it by its place in the service's list. */
export interface ServicePrinter {
  id: number
  title: string
  type: 'local'
}

const ports = [8000, 18000]
const oldestVersion = '4.1.0.4'
/** Between two tries, and so long a caller joins an attempt that is under way. */
const patience = 10_000

let service: PrintService | undefined
let loading: 'none' | 'loading' | 'complete' = 'none'
/** Resolves when the client has come, and fails when it can't. */
let clientComing: Promise<void> = Promise.reject(new Error('not asked for'))
clientComing.catch(() => {})
let onThisComputer = false
let shared: { attempt: Promise<PrintService | null>; until: number } | undefined
let asking = false
/** Dropped when the service is to be found anew: older searches end, and what they load doesn't count. */
const searches = createNewest()

async function setStatus(value: boolean) {
  if (store.state.merchant.lodopStatus !== value)
    await store.dispatch('merchant/setPrinterSetting', { key: 'lodopStatus', value })
}

/** Whether this browser can speak to the service. One on another computer is always worth a try. */
export function useCLodopService({ userAgent } = navigator, address = store.state.merchant.lodopBaseURL): boolean {
  const version = (name: string) => Number(new RegExp(`${name}/(\\d+)`).exec(userAgent)?.[1] ?? 0)
  const isExplorer = /Trident|MSIE/.test(userAgent)
  if (
    address !== 'localhost' ||
    /Windows Phone|iPhone|iPod|iPad|Android|Edge\/\d/.test(userAgent) ||
    (/x64/.test(userAgent) && !isExplorer)
  )
    return true
  if (version('Firefox')) return version('Firefox') >= 41 || /x86_64|WOW64/.test(userAgent)
  if (version('OPR')) return version('OPR') >= 32
  return !isExplorer && version('Chrome') >= 41
}

/** Where the service's client may come from. An address with a port of its own names the only place. */
export function serviceEndpoints(address: string): string[] {
  const base = (/^http/.test(address) ? address : `http://${address || 'localhost'}`).replace(/\/+$/, '')
  const places = /:\d+$/.test(base) ? [base] : ports.map((port) => `${base}:${port}`)
  return places.map((place, index) => `${place}/CLodopfuncs.js${index ? '' : '?priority=1'}`)
}

function loadClient(address: string) {
  return new Promise<void>((resolve, reject) => {
    const script = document.createElement('script')
    const isWanted = searches.current()
    script.onload = script.onerror = () => {
      script.remove()
      if (!isWanted()) forgetClient()
      if (window.getCLodop) resolve()
      else reject(new Error(`No print service at ${address}`))
    }
    script.src = address
    document.head.append(script)
  })
}

function forgetClient() {
  delete window.getCLodop
  delete window.CLODOP
}

/** For another address, and for a service that was started late: the next search begins at once. */
export function forgetService(): void {
  searches.drop()
  service = shared = undefined
  loading = 'none'
  forgetClient()
}

function loadCLodopScripts(): void {
  if (loading !== 'none') return
  loading = 'loading'
  const endpoints = serviceEndpoints(store.state.merchant.lodopBaseURL)
  onThisComputer = endpoints.every((address) => /\/\/(localho|127\.0\.0.)/.test(address))
  const clients = endpoints.map(loadClient)
  const complete = () => {
    loading = 'complete'
  }
  Promise.race(clients).then(complete, complete)
  clientComing = Promise.any(clients)
  clientComing.catch(() => {})
}

/** "10.0.0.1" is newer than "4.1.0.4". */
export function isOlder(version: string, than: string): boolean {
  const [parts, others] = [version, than].map((text) => text.split('.').map(Number)) as [number[], number[]]
  const differing = others.findIndex((part, index) => (parts[index] ?? 0) !== part)
  return differing >= 0 && (parts[differing] ?? 0) < others[differing]!
}

/** One question at a time, beside the printing. After a refusal only printing by hand asks again. */
function offerDownload(message: string, confirm: string, cancel: string) {
  if (asking || !store.state.merchant.lodopStatus) return
  asking = true
  void confirmBox(message, { confirm, cancel })
    .then((agreed) => (agreed ? void openAddress(environment.printServiceDownload) : setStatus(false)))
    .finally(() => {
      asking = false
    })
}

/** One try. When nobody `isAsked`, a missing service is no reason for a question. */
function acquireLodop(isAsked = true): PrintService | undefined {
  if (!window.getCLodop) {
    if (loading !== 'loading') {
      loading = 'none'
      loadCLodopScripts()
    }
    console.warn('CLodop 脚本未就绪，当前状态:', loading)
    return undefined
  }
  let found: PrintService | undefined
  try {
    found = window.getCLodop()
  } catch (error) {
    console.error(error)
  }
  if (!found && loading !== 'complete') {
    console.warn('CLodop 正在加载中，状态:', loading)
    return undefined
  }
  if (!found) {
    if (isAsked)
      offerDownload(
        `您未安装/未启动打印驱动，这将会导致您不能使用驱动打印，您也可以正常使用云打印${onThisComputer ? '(若已安装，请先启动程序)' : '(安装后刷新本页面/重启浏览器)'}`,
        '前去下载',
        '好的',
      )
    return undefined
  }
  if (isAsked && isOlder(window.CLODOP?.CVERSION ?? '', oldestVersion))
    offerDownload('您的CLodop打印服务驱动需要升级，请前去升级', '前去升级', '取消')
  void setStatus(true)
  service = found
  ticketTools().catch(() => {})
  return found
}

/** A client that is still on its way is tried as soon as it comes. */
const untilNextTry = () =>
  window.getCLodop ? sleep(patience) : Promise.race([sleep(patience), clientComing.catch(() => sleep(patience))])

async function tryToAcquire(tries: number): Promise<PrintService | null> {
  const isWanted = searches.current()
  loadCLodopScripts()
  for (let number = 1; number <= tries && isWanted(); number++) {
    const found = acquireLodop()
    console.log(`[CLodop] 第 ${number} 次，结果:${found ? '获取成功' : '未就绪'}`)
    if (found) return found
    await untilNextTry()
  }
  return null
}

/** The service, or null after so many failed tries. Callers that come together share one attempt. */
export function waitForLodop(tries = 10): Promise<PrintService | null> {
  if (shared && Date.now() < shared.until) {
    console.log('[CLodop] 10s 内已有请求，复用中')
    return shared.attempt
  }
  const attempt = tryToAcquire(tries).finally(() => {
    if (shared?.attempt === attempt) shared = undefined
  })
  shared = { attempt, until: Date.now() + patience }
  return attempt
}

/** The service for somebody who wants to print now: he is told again when it is missing. */
export async function serviceForPrinting(): Promise<PrintService | undefined> {
  if (!service && useCLodopService()) {
    await setStatus(true)
    await waitForLodop(3)
  }
  return service
}

/** The service for what prints by itself, which comes back later. After a failure its client is asked for it anew. */
export async function findService(hasFailed = false): Promise<PrintService | undefined> {
  if (hasFailed) service = undefined
  if (service || !useCLodopService()) return service
  if (!window.getCLodop) {
    if (loading === 'complete') loading = 'none'
    loadCLodopScripts()
    await clientComing.catch(() => {})
  }
  return service ?? (window.getCLodop && acquireLodop(false))
}

export const printersOf = (from: PrintService) =>
  Array.from({ length: from.GET_PRINTER_COUNT() }, (_, id): ServicePrinter => ({
    id,
    title: from.GET_PRINTER_NAME(id),
    type: 'local',
  }))

/** By its name: places change when a printer is installed. The place only tells printers of one name apart. */
export function findPrinter(printers: readonly ServicePrinter[], { id, title }: LocalPrinter) {
  const named = printers.filter((one) => one.title === title)
  return named.find((one) => one.id === id) ?? named[0]
}

/** Without hardware chosen in the settings, the service takes its own default. */
export const hasHardware = ({ id }: LocalPrinter) => id !== undefined && id !== ''
export function choosePrinter(to: PrintService, printer: LocalPrinter) {
  if (!hasHardware(printer)) return
  const found = findPrinter(printersOf(to), printer)
  if (!found) throw new Error(`No printer is called "${printer.title}"`)
  to.SET_PRINTER_INDEX(found.id)
}

/** The printers of this workplace. Also refreshes the shop's templates, so that the first print finds both ready. */
export async function loadLocalPrinters(): Promise<ServicePrinter[]> {
  await ifPossible(store.dispatch('merchant/getPrinterTmplList'))
  const isWanted = searches.current()
  if (!service && useCLodopService()) await waitForLodop()
  if (!service) {
    if (isWanted()) await setStatus(false)
    return []
  }
  let printers: ServicePrinter[] = []
  try {
    printers = printersOf(service)
  } catch (error) {
    console.warn('[CLodop]', error)
  }
  if (!printers.length) service = undefined
  return printers
}

// Another window may have entered the address. Synchronous, so that nobody still gets the service of the old one.
watch(
  () => store.state.merchant.lodopBaseURL,
  () => {
    forgetService()
    void loadLocalPrinters()
  },
  { flush: 'sync' },
)
