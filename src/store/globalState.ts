import { computed } from 'vue'
import { store } from '.'

// Every template has these by name; scripts import them.
export const deviceMobile = computed(() => store.state.app.device === 'mobile')
export const sysConfig = computed(() => store.state.config.sysConfig)

// What the platform calls its members' balance and points.
export const balanceLabel = computed(() => sysConfig.value.sys?.balance_label || '余额')
export const scoreLabel = computed(() => sysConfig.value.sys?.score_label || '积分')
