import type { MemberLevel } from '@/api/MemberApi'
import { Dice, now, Table, type Domain } from '../kit'
import { addressIn, mobileNumber, personName, town } from '../town'
import type { MemberRow } from './memberRecords'

const nicknames = {
  first: ['爱吃', '半糖', '晚风', '橘子', '小满', '不加', '一只', '山里', '加班的', '慢慢', '西街', '周末', '早睡的', '微辣', '多云', '隔壁', '南方', '薄荷', '追光', '阿'],
  second: ['辣椒', '奶茶', '香菜', '汽水', '猫', '小鹿', '老王', '青年', '团子', '冰块', '云朵', '豆浆', '先生', '小姐', '柚子', '土豆', '海风', '铃铛', '月亮', '树'],
}

const level = (id: number, title: string, rank: number, grow_score: number, order_num: number, discount: number): MemberLevel & { merchant_id: number } => ({
  id, merchant_id: 0, title, icon: `demo/level-0${id}.webp`, level: rank, grow_score, order_num, order_money: grow_score, disabled: 2, score_mul: Math.max(1, rank), discount,
  is_week: 2, week_list: [], is_period: 2, period_at: [], scene: [1, 2], upgrade_bonus: [],
})

export const members: Domain = {
  seed(records) {
    const dice = new Dice(500)
    records.memberLevels = new Table([level(1, '普通会员', 0, 0, 0, 0), level(2, '银卡会员', 1, 300, 10, 9.8), level(3, '金卡会员', 2, 1200, 40, 9.5), level(4, '黑卡会员', 3, 5000, 150, 9)])
    records.memberGroups = new Table(['新客', '学生', '上班族', '街坊邻居', '企业团餐'].map((title, at) => ({ id: at + 1, title, merchant_id: 0, names: '', icon: `demo/group-0${at + 1}.webp`, order_price: 0, order_num: 0, score: 0, level: 0, disabled: 0 })))
    records.members = new Table()
    records.addresses = new Table()
    for (let id = 1; id <= 500; id++) {
      const real = personName(dice)
      const mobile = mobileNumber(dice)
      const area_id = dice.of([1, 1, 1, 2, 2, 2, 3])
      const gender = dice.of([1, 2, 2, 0])
      const vip = dice.chance(0.12)
      const member: MemberRow = {
        id, code: `M${String(id * 7919).padStart(10, '0')}`, user_name: dice.chance(0.2) ? real : dice.of(nicknames.first) + dice.of(nicknames.second), real_name: dice.chance(0.6) ? real : '', avatar: dice.chance(0.85) ? `demo/avatar-${String(dice.whole(1, 40)).padStart(2, '0')}.webp` : '',
        mobile, gender, status: dice.chance(0.985) ? 1 : 2, balance: 0, swell_balance: 0, score: 0, level_id: dice.of([1, 1, 1, 1, 2, 2, 3, 4]), group_id: dice.of([0, 0, 1, 2, 3, 4, 5]), area_id,
        is_vip: vip ? 1 : 2, vip_end_at: vip ? now() + dice.whole(3, 300) * 86400 : 0, register_at: now() - (500 - id) * 86400 - dice.whole(0, 80000), order_num: 0, order_money: 0,
        inviter_id: id > 20 && dice.chance(0.18) ? dice.whole(1, id - 1) : 0, entity_code: '',
        ...(dice.chance(0.25) ? { cid: `cid${id}` } : {}), ...(dice.chance(0.75) ? { mp_wx_openid: `demo-mp-${id}` } : {}), ...(dice.chance(0.35) ? { h5_wx_openid: `demo-h5-${id}` } : {}), ...(dice.chance(0.12) ? { ali_user_id: `2088${id}` } : {}), ...(dice.chance(0.06) ? { mp_tt_openid: `demo-tt-${id}` } : {}),
      }
      records.members.add(member)
      for (let nth = dice.of([1, 1, 2]); nth > 0; nth--) {
        const place = addressIn(dice, area_id)
        records.addresses.add({
          uid: id, area_id, name: real.slice(0, 1) + (gender === 1 ? '先生' : '女士'), mobile, gender, poi_address: place.quarter, address: place.door,
          province: town.province, city: town.city, district: '青禾区', longitude: place.lng, latitude: place.lat, floor_id: 0,
        })
      }
    }
    records.memberships = new Table()
    records.memberLogs = new Table()
    records.scoreLogs = new Table()
    records.memberRecharges = new Table()
  },
  endpoints: {},
}
