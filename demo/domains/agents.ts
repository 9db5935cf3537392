import { now, Table, type Domain } from '../kit'
import { areas as townAreas, pointAt } from '../town'
import { modules } from './mod'

const rules = { withdraw_cycle: 7, withdraw_min: 100, withdraw_percent: 0.6, withdraw_fee_min: 1, withdraw_fee_max: 50 }

/** The corners of a quarter, cut a little so that neighbours can be told apart on a map. */
function outline({ west, east, south, north }: (typeof townAreas)[number]) {
  const cut = 0.5
  return [[west + cut, south], [east - cut, south], [east, south + cut], [east, north - cut], [east - cut, north], [west + cut, north], [west, north - cut], [west, south + cut]]
    .map(([x, y]) => pointAt(x!, y!)).map(({ lat, lng }) => ({ lng, lat }))
}

export const agents: Domain = {
  seed(records) {
    const created = now() - 400 * 86400
    const agent = (id: number, names: string, real_name: string, mobile: string, uid: number) =>
      ({ id, uid, names, real_name, mobile, avatar: `demo/avatar-0${id + 1}.webp`, sync_scrm: 2, status: 1, initial: 2, ali_account: mobile, bank_code: 1002, bank_account: `622202000000${mobile.slice(-6)}`, created_at: created, ...rules })
    records.agents = new Table([
      agent(1, 'agent', '陈嘉禾', '13800000002', 1),
      agent(2, 'nanhu', '罗启明', '13800000022', 2),
      { ...agent(3, 'platform', '青禾直营', '13800000001', 3), initial: 1 },
    ])
    records.areas = new Table(townAreas.map((area) => {
      const mod = area.id === 3 ? [2, 3] : [2, 3, 5]
      return {
        id: area.id, agent_id: area.id === 3 ? 2 : 1, title: area.title, description: ['老城以西，学校和老街', '老城以东，写字楼和新小区', '江南新区，刚刚起步'][area.id - 1]!, thumb: `demo/area-0${area.id}.webp`,
        mobile: area.id === 3 ? '13800000022' : '13800000002', status: 1, area: outline(area), ringArea: Math.floor((area.east - area.west) * (area.north - area.south) * 1000) / 1000 - 0.5,
        mod, mod_list: mod.map((id) => ({ id: area.id * 10 + id, title: modules.find((one) => one.id === id)!.title, balance: 0 })),
        rake_type: 4, rake_pay_percent: 3, rake_agent_min: 0.1, rake_agent_max: 20, ladder_list: [{ price: null, percent: null }],
        store_rake: { rake_type: 1, rake_fix: 0.5, ladder_list: [{ price: null, percent: null }] }, scrm_rake: { merchant_fix: 99, rake_merchant: 10, rake_merchant_min: 1, cycle: 30 },
        app_secret: `demo-area-secret-${area.id}`,
      }
    }))
    records.areaLogs = new Table()
    records.areaWithdrawals = new Table()
    records.areaRecharges = new Table()
  },
  endpoints: {},
}
