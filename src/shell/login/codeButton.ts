import { computed, onBeforeUnmount, reactive } from 'vue'
import { useAction } from '@/core/action'
import { notifySuccess } from '@/core/notice'

const waitSeconds = 60

/** The button that asks for an SMS code: after a code was sent, the next one has to wait. */
export function useCodeButton(send: () => Promise<unknown>) {
  const countdown = reactive({ running: false, second: waitSeconds })
  let timer: ReturnType<typeof setInterval> | undefined

  function tick() {
    if (--countdown.second >= 0) return
    clearInterval(timer)
    Object.assign(countdown, { running: false, second: waitSeconds })
  }
  onBeforeUnmount(() => clearInterval(timer))

  const { busy: sending, act: sendCode } = useAction(async () => {
    if (countdown.running) return
    await send()
    countdown.running = true
    timer = setInterval(tick, 1000)
    notifySuccess('验证码已发送')
  })
  return {
    sending,
    sendCode,
    waits: computed(() => countdown.running),
    label: computed(() => (countdown.running ? `${countdown.second}秒后重发` : '获取验证码')),
  }
}
