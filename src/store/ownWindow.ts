import { computed, ref } from 'vue'

/** The path that this window shows; the router keeps it. */
export const shownPath = ref(typeof location === 'undefined' ? '' : location.hash.slice(1).split('?')[0]!)
/** True from the moment an address changes the workplace until its navigation ends. No screen exists in that time. */
export const isSwitchingWorkplace = ref(false)
/** The customer-facing window of the cash desk. Decided once, at the start. */
export const isCustomerDisplay = shownPath.value.startsWith('/business/store/secondaryScreen')
/** The queue call display: it plays speech, but handles no orders and shows no notices. */
export const isQueueWall = computed(() => shownPath.value.startsWith('/business/store/queue/process'))
