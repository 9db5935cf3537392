import { computed, type Ref } from 'vue'
import { useEditedActivity } from '../../form/activityEditor'
import type { PacketForm } from './packetForm'

/** For the field blocks: the red packet of the ActivityForm around them. */
export function useEditedPacket() {
  const { form, side } = useEditedActivity()
  /** Users may hold a stored packet already, so its amounts and thresholds stay. */
  const locked = computed(() => !!form.value.id || undefined)
  return { form: form as Ref<PacketForm>, side, locked }
}
