// @vitest-environment happy-dom
import { afterEach, expect, it } from 'vitest'
import { isInternalUrl, needsFileApproval, shouldConfirmAIClientTool } from './approvalRules'

it.each([
  ['example.com/a', false],
  ['172.32.0.1', false],
  ['HTTP://192.168.1.1', true],
  ['172.16.0.1', true],
  ['http://2130706433', true],
  ['http://[::1]:80', true],
  ['printer.local', true],
  ['100.64.0.1', true],
  ['http://[::ffff:10.0.0.1]', true],
  ['fda.example', true],
  ['', true],
])('the address %j needs approval: %s', (url, asks) => {
  expect(isInternalUrl(url)).toBe(asks)
})

// `~/rarezu2/a` asks because roots are compared with a closing slash: `~/rarezu2/a/` doesn't start
// with `~/rarezu/`. When both paths are given, `file_path` is the one judged. `.git/config` may be
// read but not written, since only `Write` is tested for files that steer commands.
it.each([
  ['Read', { file_path: 'notes.txt' }, false],
  ['Read', { path: 'C:\\Users\\me\\rarezu\\a.txt' }, false],
  ['Write', { file_path: '~/rarezu/a.txt', cwd: '~/rarezu/' }, false],
  ['LS', {}, false],
  ['Read', { file_path: '/etc/passwd', path: 'notes.txt' }, true],
  ['Read', { path: 'a\\..\\..\\b' }, true],
  ['Write', { file_path: '~/rarezu2/a' }, true],
  ['LS', { cwd: '~' }, true],
  ['Read', { path: '\\Users\\me\\a' }, true],
  ['Read', { path: 'D:a' }, true],
  ['Read', { path: '\\\\host\\share\\a.txt' }, true],
  ['Read', { path: 'a.txt', cwd: '//host/share' }, true],
  ['Read', { path: '.git/config' }, false],
  ['Write', { path: '.git/config' }, true],
  ['Write', { path: 'config', cwd: '~/rarezu/.git' }, true],
  ['Write', { path: 'C:\\Users\\me\\rarezu\\git.EXE' }, true],
  ['Write', { path: 'git.exe/./' }, true],
  ['Write', { path: 'notes/head' }, true],
  ['Write', { path: './notes/config' }, true],
  ['Write', { path: 'config/HEAD.md' }, false],
  ['Write', { path: 'config.json' }, false],
])('%s with %j needs approval: %s', (tool, args, asks) => {
  expect(needsFileApproval(tool, args, 'C:\\Users\\me\\rarezu')).toBe(asks)
})

it.each([
  ['Bash', { command: 'ls' }, true],
  ['run_page_action', { action: 'article.submit' }, true],
  ['run_page_action', { action: 'article.get_context' }, false],
  ['get_system_context', {}, false],
])('%s with %j needs approval anywhere: %s', (tool, args, asks) => {
  expect(shouldConfirmAIClientTool(tool, args)).toBe(asks)
})

afterEach(() => {
  // The host object set by one case would otherwise still be there for the next test.
  delete window.electronAPI
})
// An address written with http also covers its https form, but not the reverse: `c.example` passes
// both ways, while `d.example`, written without a scheme, counts as https and asks over http. The
// internal address asks even though the user wrote it.
it.each([
  ['https://a.example/menu/', false],
  ['a.example/menu', false],
  ['http://a.example/menu', true],
  ['http://a.example:443/menu', true],
  ['http://c.example/', false],
  ['https://c.example/', false],
  ['http://d.example/', true],
  ['https://a.example/menu?phone=13800138000', true],
  ['https://a.example/men', true],
  ['https://a.example/menu 和 13800138000', true],
  ['https://b.example/menu', true],
  ['https://', true],
  ['http://192.168.1.1/', true],
])('the desktop host reads %s without approval only if the user wrote it', (url, asks) => {
  // An empty object will do, as `read_url` only looks at whether the host is present.
  window.electronAPI = {} as typeof window.electronAPI
  const prompts = '看看 https://a.example/menu 和 http://192.168.1.1/ 的价格，还有 http://c.example 和 d.example'
  expect(shouldConfirmAIClientTool('read_url', { url }, prompts)).toBe(asks)
})
