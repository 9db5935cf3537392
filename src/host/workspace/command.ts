import { spawn, type ChildProcess } from 'node:child_process'
import { existsSync } from 'node:fs'
import { readdir, realpath } from 'node:fs/promises'
import { constants } from 'node:os'
import { join, relative, sep } from 'node:path'
import { isProgram } from '../../core/surroundings'
import { confirmInHost } from './approvalBox'
import {
  AI_TOOL_DEFAULT_TIMEOUT,
  AI_TOOL_MAX_BUFFER,
  AI_TOOL_MAX_TIMEOUT,
  aiToolLimit,
  aiToolText,
  aiToolTruncate,
  type ToolArguments,
} from './limits'
import { aiToolApproved, aiToolCwd, aiToolIsInWorkspace } from './paths'

const onWindows = process.platform === 'win32'
/** What shells answer for a command that could not be started. */
const notStarted = 127
/** How long a stopped command may tidy up. */
const graceToEnd = 2000
const longestProgramList = 20

interface Run {
  exitCode: number
  stdout: string
  stderr: string
  stopped: boolean
}

export async function aiToolBash(args: ToolArguments) {
  const command = aiToolText(args.command).trim()
  if (!command) throw new Error('缺少 command')
  if (!aiToolApproved(args)) throw new Error('执行本地命令需要用户确认')
  const cwd = await aiToolCwd(args.cwd)
  const subject = `${command}\n\n工作目录：${cwd}${await programsIn(cwd)}`
  await confirmInHost('允许在这台电脑上执行以下命令吗？', subject)
  const timeout = aiToolLimit(args.timeout_ms, AI_TOOL_DEFAULT_TIMEOUT, AI_TOOL_MAX_TIMEOUT)
  const started = Date.now()
  const run = await runCommand(command, cwd, timeout)
  const stdout = aiToolTruncate(run.stdout)
  const stderr = aiToolTruncate(run.stderr)
  return {
    command,
    cwd,
    exit_code: run.exitCode,
    stdout: stdout.text,
    stderr: stderr.text,
    stdout_truncated: stdout.truncated,
    stderr_truncated: stderr.truncated,
    timed_out: run.stopped,
    duration_ms: Date.now() - started,
  }
}

/** The workspace holds what the assistant has written, and a harmless-looking command may run it. The nearest come first. */
async function programsIn(cwd: string) {
  const folder = await realpath(cwd).catch(() => '')
  if (!folder || !(await aiToolIsInWorkspace(folder))) return ''
  const files = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => [])
  const programs = files
    .filter((file) => !file.isDirectory() && isProgram(file.name))
    .map((file) => relative(folder, join(file.parentPath, file.name)))
    .sort((one, other) => one.split(sep).length - other.split(sep).length)
  if (!programs.length) return ''
  const more = programs.length > longestProgramList ? ` 等 ${programs.length} 个` : ''
  return `\n命令可能运行助手写在这里的程序：${programs.slice(0, longestProgramList).join('、')}${more}`
}

/** Runs a command to its end, or until it took too long or printed too much. Never fails: the result says what happened. */
function runCommand(command: string, cwd: string, timeout: number): Promise<Run> {
  return new Promise((resolve) => {
    // A group of its own, so that stopping ends what the command started as well.
    const child = spawn(command, {
      cwd,
      shell: onWindows || '/bin/bash',
      detached: !onWindows,
      windowsHide: true,
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    let failure = ''
    let stopped = false
    // A child that left the process group may hold the outputs open for ever, also after the shell has exited.
    const closeOutputsIfOver = () => {
      const hasExited = child.exitCode !== null || child.signalCode !== null
      if (stopped && hasExited) for (const stream of [child.stdout, child.stderr]) stream.destroy()
    }
    const stop = (reason: string) => {
      if (stopped) return
      stopped = true
      failure = reason
      stopGroup(child)
      closeOutputsIfOver()
    }
    const timer = timeout ? setTimeout(() => stop(`命令运行超过 ${timeout} 毫秒，已停止`), timeout) : undefined
    const [stdout, stderr] = [child.stdout, child.stderr].map((stream) => {
      const chunks: Buffer[] = []
      let size = 0
      stream.on('data', (chunk: Buffer) => {
        chunks.push(chunk.subarray(0, Math.max(0, AI_TOOL_MAX_BUFFER - size)))
        size += chunk.length
        if (size > AI_TOOL_MAX_BUFFER) stop('命令输出过多，已停止')
      })
      return () => Buffer.concat(chunks).toString()
    }) as [() => string, () => string]

    const finish = (exitCode: number) => {
      clearTimeout(timer)
      resolve({ exitCode, stdout: stdout(), stderr: stderr() || failure, stopped })
    }
    child.on('error', (error) => {
      failure = existsSync(cwd) ? error.message : `找不到工作目录 ${cwd}`
      finish(notStarted)
    })
    child.on('exit', closeOutputsIfOver)
    child.on('close', (code, signal) => {
      if (signal) failure ||= `命令被信号 ${signal} 终止`
      finish(code || (signal ? 128 + constants.signals[signal] : stopped ? 1 : 0))
    })
  })
}

function stopGroup(child: ChildProcess) {
  if (onWindows)
    return void spawn('taskkill', ['/pid', String(child.pid), '/t', '/f'], { stdio: 'ignore', windowsHide: true })
  signalGroup(child, 'SIGTERM')
  setTimeout(() => signalGroup(child, 'SIGKILL'), graceToEnd).unref()
}

function signalGroup(child: ChildProcess, signal: NodeJS.Signals) {
  try {
    process.kill(-child.pid!, signal)
  } catch {
    // The group has ended.
  }
}
