import { computed } from 'vue'
import { store } from '.'

// Every template has these by name; scripts import them.
export const deviceMobile = computed(() => store.state.app.device === 'mobile')
export const sysConfig = computed(() => store.state.config.sysConfig)
