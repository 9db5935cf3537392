import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { changeAppVersion, checkAppVersion } from '@/api/SystemCliApi'
import { notifyError, notifySuccess } from '@/core/notice'
import { keepFresh, useRead } from '@/core/read'
import { RequestError, responseCodes } from '@/core/request'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { followNodes, freshServices, recordNodes, type ServiceNodes } from './services'

const pollInterval = 3000
const progressDelay = 500
/** A dropped realtime connection is back within so many questions. */
const mostQuestions = 10
/** One for the window: a screen that opens anew takes it over. */
let pollTimer: ReturnType<typeof setInterval> | undefined

/** The offers come in any order, and the main system is the first of the installed modules. */
async function readOffer() {
  const { list = [] } = (await checkAppVersion()) ?? {}
  const [main] = await store.dispatch('app/getModList').catch(() => [])
  const offered = list.find(({ keys }) => keys === main?.keys) ?? list[0]
  return offered ? { update: offered.update, oVersion: main?.version, nVersion: offered.version } : {}
}

async function askServices() {
  const { code, data } = await store.$ws.ask<ServiceNodes[]>('service', pollInterval)
  return code === responseCodes.success && Array.isArray(data) ? data : undefined
}

/** The offer of a newer version, and the update to it. It begins once the installation's account is there. */
export function useSystemUpdate({ hasAccount, lacksServers }: Record<'hasAccount' | 'lacksServers', () => boolean>) {
  const offer = useRead<{ update?: boolean; oVersion?: string; nVersion?: string }>(readOffer, { of: hasAccount })
  keepFresh(offer)
  /** The offer that was used, refused or declined. A newer one shows again. */
  const withdrawn = ref<{ version?: string }>()
  const phase = ref<'idle' | 'running' | 'done' | 'refused'>('idle')
  const isWithdrawn = () => !!withdrawn.value && withdrawn.value.version === offer.data.value?.nVersion
  const isOffered = computed(() => !!offer.data.value?.update && !isWithdrawn() && !lacksServers())
  const state = reactive({
    /** While it runs there is nothing newer any more, but its button leads back to the status drawer. */
    update: computed(() => phase.value === 'running' || isOffered.value),
    oVersion: computed(() => offer.data.value?.oVersion),
    nVersion: computed(() => offer.data.value?.nVersion),
    changeLog: false,
    agreement: false,
    /** The status drawer is open. */
    updateLoading: false,
    phase,
    progress: 0,
    services: freshServices(),
  })
  let hasSnapshot = false

  /** A service that was restarted since the screen opened would count as updated. Without an answer the earlier nodes hold. */
  async function noteNodes() {
    const answer = await askServices()
    if (!answer) return
    hasSnapshot = true
    recordNodes(state.services, answer)
  }

  async function getServices() {
    if (!hasSnapshot) return noteNodes()
    const answer = await askServices()
    if (state.phase !== 'running') return
    const reached = followNodes(state.services, answer)
    await sleep(progressDelay)
    if (state.phase !== 'running') return
    state.progress = Math.max(state.progress, reached)
    if (state.progress < 100) return
    finish('done')
    // The next version has a log of its own, and replaces the nodes that run now.
    state.changeLog = hasSnapshot = false
    notifySuccess('您已成功更新系统')
    void offer.load()
  }

  function finish(outcome: 'done' | 'refused') {
    clearInterval(pollTimer)
    state.phase = outcome
  }

  async function changeVersion() {
    // The drawer was closed while the update runs: only show it again.
    if (state.phase === 'running') return void (state.updateLoading = true)
    if (!state.agreement) return notifyError('请先仔细阅读用户协议', '温馨提示')
    if (!state.changeLog) return notifyError('请先仔细查看更新日志', '温馨提示')
    state.updateLoading = true
    state.phase = 'running'
    state.progress = 0
    withdraw()
    // Without the present nodes nothing would tell a service that was replaced.
    await noteNodes()
    for (let asked = 1; !hasSnapshot && asked < mostQuestions; asked++) await noteNodes()
    clearInterval(pollTimer)
    pollTimer = setInterval(getServices, pollInterval)
    try {
      await changeAppVersion()
    } catch (error) {
      // The update may stop the gateway before it has answered: only the services tell then.
      const isLost = error instanceof RequestError && error.code === undefined
      if (!isLost) {
        finish('refused')
        throw error
      }
    }
    notifySuccess('更新需要一定的时间，且页面可能无法访问，请耐心等待', '正在更新', 10_000)
  }

  function withdraw() {
    withdrawn.value = { version: offer.data.value?.nVersion }
  }

  clearInterval(pollTimer)
  onScopeDispose(() => clearInterval(pollTimer))
  watch(hasAccount, (has) => has && noteNodes())

  return Object.assign(state, { changeVersion, withdraw })
}

export type SystemUpdate = ReturnType<typeof useSystemUpdate>
