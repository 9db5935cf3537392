/*
 * Builds the delivery menu of the platform from groups for orders, teams, stations and buildings,
 * and ends it with the rider pages defined next door. Forms and detail pages are wrapped in
 * `openedFrom` with the address of the list they belong to.
 */
import { riderPages } from './riders'
import { anyRightTo } from './rights'
import { group, openedFrom, page, takeoutMenu } from './rows'

/**
 * The address given to `openedFrom` is the full path of a sibling: `/takeout/delivery`, then
 * `station`, then `list`. It is plain text, so renaming a group or a list means changing it by
 * hand. Where one screen fills two rows, as `ZoneList` does, `props` and a separate name tell them
 * apart.
 */
export const takeoutDelivery = takeoutMenu('/takeout/delivery', { title: '配送', icon: 'delivery' }, [
  group('order', { title: '配送订单', roles: ['GetDeliveryOrderListByAdmin'] }, [
    page('list', 'DeliveryOrderList', '配送订单', { name: 'TakeoutDeliveryOrderList' }),
    page('overTime', 'DeliveryOrderList', '超时配送', {
      name: 'TakeoutOverTimeDeliveryOrderList',
      props: { overtime: true },
    }),
    page('boxList', 'OrderBoxList', '箱子管理'),
  ]),
  group('team', { title: '配送团队', roles: ['GetTeamList'] }, [
    page('teamList', 'DeliveryTeamList', '团队列表'),
    page('areaTeamList', 'AreaTeamList', '区域团队'),
    page('areaList', 'TeamDelivererList', '团队骑手', { roles: ['SelectDelivererList'], noCache: true }),
  ]),
  group('station', { title: '中转站' }, [
    page('list', 'StationList', '中转站列表', { roles: anyRightTo.stations }),
    page('locker', 'PickupCabinetList', '取货柜', { roles: ['UpdateHub', 'BoxGetDeviceInfo'] }),
    page('config', 'StationConfig', '中转站设置', { roles: ['UpdateHubConfig'], keys: ['takeout_transfer_station'] }),
    ...openedFrom('/takeout/delivery/station/list', [
      page('add', 'StationEdit', '添加中转站', { name: 'StationAdd', roles: ['UpdateHub'], noCache: true }),
      page('edit/:id', 'StationEdit', '编辑中转站', { roles: ['UpdateHub'], noCache: true }),
    ]),
  ]),
  group('storey', { title: '楼宇配送', roles: ['GetDeliveryFloorConfig'] }, [
    page('zone', 'ZoneList', '楼宇管理', { roles: ['GetFloor'] }),
    page('basicZone', 'ZoneList', '分区简表', { name: 'BasicZoneList', roles: ['GetFloor'], props: { basic: true } }),
    page('config', 'StoreyConfig', '楼宇设置'),
    ...openedFrom('/takeout/delivery/storey/zone', [
      page('building', 'BuildingList', '楼栋列表', { roles: ['GetFloor'], noCache: true }),
    ]),
  ]),
  ...riderPages,
])
