import { onBeforeMount, onBeforeUnmount, onMounted, watch } from 'vue'
import { useRoute } from 'vue-router'
import { store } from '@/store'
import { deviceMobile } from '@/store/globalState'

const narrowBelow = 980

const $_isMobile = () => document.body.getBoundingClientRect().width - 1 < narrowBelow

function $_resizeHandler() {
  if (document.hidden) return
  const isMobile = $_isMobile()
  void store.dispatch('app/toggleDevice', isMobile ? 'mobile' : 'desktop')
  if (isMobile) void store.dispatch('app/closeSideBar', { withoutAnimation: true })
}

/** Switches between the desktop and the mobile layout. On mobile, each navigation closes the sidebar. */
export function useResizeHandler() {
  const route = useRoute()
  // One for each frame: the next frame begins to listen before the last one stops.
  const onResize = () => $_resizeHandler()

  onBeforeMount(() => window.addEventListener('resize', onResize))
  onBeforeUnmount(() => window.removeEventListener('resize', onResize))
  onMounted(() => {
    if ($_isMobile()) $_resizeHandler()
  })
  watch(
    () => route.fullPath,
    () => {
      if (deviceMobile.value && store.state.app.sidebar.opened)
        void store.dispatch('app/closeSideBar', { withoutAnimation: false })
    },
    { flush: 'post' },
  )
}
