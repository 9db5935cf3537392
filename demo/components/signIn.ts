import { store } from '@/store'

export const accounts = [
  { name: 'admin', title: '平台', source: 'SYS' },
  { name: 'agent', title: '代理', source: 'AGENT' },
  { name: 'merchant', title: '商户', source: 'MERCHANT' },
] as const

/** Whom the address names: "?as=merchant"; the platform's account otherwise. */
export const account =
  accounts.find(({ name }) => name === new URLSearchParams(location.search).get('as')) ?? accounts[0]

/** The samples ask the demo platform as somebody; nothing of it is kept, so the console's own tabs stay as they are. */
export async function signIn() {
  store.commit('app/CHANGE_SOURCE', account.source)
  await store.dispatch('admin/login', { source: account.source, account: account.name, password: 'lumaro' })
  await store.dispatch('admin/getInfo')
  await Promise.all([
    store.dispatch('config/getSysConfig'),
    account.source === 'MERCHANT' && store.dispatch('merchant/setMerchantId', 1),
    account.source === 'AGENT' && store.dispatch('agent/setAreaId', 1),
    store.dispatch('app/getModList'),
    store.dispatch('app/changeModule', 'takeout'),
  ])
}
