/*
 * Runs real shell commands in a temporary folder and checks the result that comes back, with only
 * the host's approval box replaced. Most cases compare exit code, outputs and the time-out flag;
 * the slow ones share a helper that lets a faked clock run out once the command is known to have
 * begun. The commands need bash and Unix tools.
 */
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, describe, expect, it, vi } from 'vitest'
import { aiToolBash } from './command'

const confirmInHost = vi.hoisted(() => vi.fn(async (_question: string, _subject: string) => {}))
vi.mock('./approvalBox', () => ({ confirmInHost }))

const cwd = mkdtempSync(join(tmpdir(), 'command-'))
afterAll(() => rmSync(cwd, { recursive: true }))
const bash = (command: string, more = {}) => aiToolBash({ command, cwd, approved: true, ...more })

describe('a command', () => {
  it('runs only when the user agreed', async () => {
    // Only the boolean true counts as consent, not values that merely look like it.
    for (const approved of [undefined, 'true', 1])
      await expect(bash('touch x', { approved })).rejects.toThrow('执行本地命令需要用户确认')
    await expect(bash('  ')).rejects.toThrow('缺少 command')
    // The folder was empty at first, so an empty listing proves that no refused "touch" ran.
    expect(await bash('ls')).toMatchObject({ exit_code: 0, stdout: '', stderr: '', timed_out: false })
  })

  // A signal's exit code is 128 plus its number: SIGKILL is 9, which gives 137.
  it.each([
    ['ends well', 'echo out; echo err >&2', { exit_code: 0, stdout: 'out\n', stderr: 'err\n', timed_out: false }, {}],
    ['fails', 'exit 3', { exit_code: 3, stderr: '' }, {}],
    ['is killed', 'kill -9 $$', { exit_code: 137, stderr: '命令被信号 SIGKILL 终止', timed_out: false }, {}],
    ["can't start", 'true', { exit_code: 127, stderr: '找不到工作目录 /nowhere' }, { cwd: '/nowhere' }],
    ['reads what nobody types', 'cat; echo done', { exit_code: 0, stdout: 'done\n' }, {}],
  ])('that %s says so', async (_what, command, result, more) => {
    expect(await bash(command, more)).toMatchObject(result)
  })

  /** Its time is up once the file "begun" is there. */
  async function runTooLong(command: string) {
    const begun = join(cwd, 'begun')
    // An earlier test leaves this file behind, and the time would then run out before the command
    // had begun.
    rmSync(begun, { force: true })
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const run = bash(command, { timeout_ms: 300 })
    await expect.poll(() => existsSync(begun)).toBe(true)
    vi.advanceTimersByTime(300)
    vi.useRealTimers()
    return run
  }

  it('that takes too long says so', async () => {
    expect(await runTooLong('echo out; touch begun; sleep 1000; echo never')).toMatchObject({
      exit_code: 143,
      stdout: 'out\n',
      stderr: '命令运行超过 300 毫秒，已停止',
      timed_out: true,
    })
  })

  it('that leaves a detached child still answers at its time-out', async () => {
    const { stdout, timed_out } = await runTooLong('setsid sleep 1000 & echo $!; touch begun')
    // The child has a session of its own, so the signal to the group misses it and the test must
    // end it.
    process.kill(Number(stdout))
    expect(timed_out).toBe(true)
  })

  it('that takes too long takes its children with it', async () => {
    const { stdout } = await runTooLong('sleep 1000 & echo $!; touch begun; wait')
    // "kill -0" only asks whether the process exists; it answers 1 once the child is gone.
    await expect.poll(() => bash(`kill -0 ${stdout.trim()}`).then(({ exit_code }) => exit_code)).toBe(1)
  })

  it('returns the beginning of a long output, and stops when it never ends', async () => {
    // Exactly 12000 characters pass whole. One more cuts off the final x, and the note adds 8
    // characters.
    expect(await bash('printf "%12000s" x')).toMatchObject({ stdout_truncated: false })
    const { stdout, stdout_truncated, exit_code } = await bash('printf "%12001s" x')
    expect([stdout.length, stdout.endsWith(' \n[输出已截断]'), stdout_truncated, exit_code]).toEqual([
      12_000 + 8,
      true,
      true,
      0,
    ])
    // Too much output sets the same flag as a time-out. SIGTERM is 15, hence 143.
    expect(await bash('yes')).toMatchObject({ exit_code: 143, stderr: '命令输出过多，已停止', timed_out: true })
  })
})
