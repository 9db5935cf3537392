import { elMod, elPermission } from '@/store/access'
import { notifyKindOrder, notifyKinds, scrm } from '../shared/notice'

/** The channels by which the signed-in account may send. */
export const offeredKinds = () =>
  notifyKindOrder.filter((kind) => elPermission(notifyKinds[kind]!.roles) && (kind !== scrm || elMod(['scrm'])))
