/**
 * Builds links to one admin console; the hash picks the page.
 */
const page = (name: string) => ({
  to: `https://work.weixin.qq.com/wework_admin/frame#${name}`,
  text: '企业微信管理后台',
})

export const weComPages = { profile: page('profile'), apps: page('apps'), tools: page('manageTools') }
