/*
 * Words the confirmation for deleting a zone from two counts fetched in parallel: the buildings in
 * it and the member addresses tied to it.
 */
import { fetchFloorList, type FloorNode } from '@/api/DeliveryApi'
import { fetchAddressList } from '@/api/MemberApi'
import { FloorLevel } from '@/api/codes/delivery'
import { rowsIn } from '@/core/list'
import { required } from '@/core/request'
import { checkPermission } from '@/store/access'

/** So many buildings are named. */
const namedBuildings = 5

/**
 * Only the total matters, so one row is asked for. Without the permission the count is 0, and the
 * question leaves addresses out.
 */
async function addressesIn(zone: FloorNode) {
  if (!checkPermission(['GetAddressList'])) return 0
  return required(await fetchAddressList({ floor_id: zone.id, page: 1, limit: 1 })).total ?? 0
}

/** The question before a zone is deleted: its buildings go too, and the members' addresses lose theirs. */
export async function zoneRemovalQuestion(zone: FloorNode): Promise<string> {
  const ofZone = { level: FloorLevel.building, floor_id: zone.id, page: 1, limit: namedBuildings }
  const [answer, addresses] = await Promise.all([fetchFloorList(ofZone), addressesIn(zone)])
  const names = rowsIn(answer).map(({ title }) => title || '未命名')
  // A missing total falls back to the rows received. A total of 8 with 5 names reads 8栋楼 and ends
  // the names with 等.
  const buildings = Math.max(required(answer).total ?? 0, names.length)
  const contents = [
    buildings ? `${buildings}栋楼（${names.join('、')}${buildings > names.length ? '等' : ''}）` : '',
    addresses ? `${addresses}个用户地址` : '',
  ].filter(Boolean)
  if (!contents.length) return `确定要删除“${zone.title}”吗？`
  return `“${zone.title}”里有${contents.join('和')}，确定要删除吗？`
}
