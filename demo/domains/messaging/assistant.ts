import { randomUUID } from 'node:crypto'
import type { ImMessage } from '@/api/ImApi'
import { ImContentType, ImSessionType } from '@/api/codes/im'
import { now, text, type Fields } from '../../kit'
import { messageHandlers } from '../../messages'
import type { Platform } from '../../platform'
import { playScript, type Reply } from './assistantScript'
import { deliver, find, pause, say, type Chat } from './chats'

const pieceLength = 4
const pieceInterval = 25
const thinkingTime = 400
/** For how long the assistant waits for a tool's result or a confirmation. */
const patience = 5 * 60_000

class Stopped extends Error {}

/** One reply: it streams, waits for the window's answers, and is stored at its end. */
class Turn implements Reply {
  private id = randomUUID()
  private readonly startedAt = Date.now()
  private readonly awaited = new Map<string, (answer?: Fields) => void>()
  private text = ''
  private isOver = false

  constructor(
    private readonly platform: Platform,
    private readonly chat: Chat,
  ) {}

  private send(content_type: number, content: object, client_msg_id: string = randomUUID()) {
    const [send_id, recv_id] = this.chat.parties
    deliver(this.platform, this.chat, {
      client_msg_id,
      send_id,
      recv_id,
      send_time: now(),
      session_type: ImSessionType.single,
      sender_names: '智能助手',
      content_type,
      content: JSON.stringify(content),
    })
  }

  private async wait(milliseconds: number) {
    await pause(milliseconds)
    if (this.isOver) throw new Stopped()
  }

  async write(markdown: string) {
    for (let at = 0; at < markdown.length; at += pieceLength) {
      await this.wait(pieceInterval)
      const content = markdown.slice(at, at + pieceLength)
      this.text += content
      this.send(ImContentType.aiFrame, { content }, this.id)
      const halted = at > markdown.length / 2 && this.platform.takeTrouble('msg/halfReply', false)
      if (halted) await this.wait(halted.delay ?? 0)
    }
  }

  async control(frame: Fields) {
    await this.wait(pieceInterval)
    this.send(ImContentType.aiControl, frame)
  }

  private async ask(idField: string, frame: Fields) {
    const id = randomUUID()
    const answered = new Promise<Fields | undefined>((resolve) => this.awaited.set(id, resolve))
    await this.control({ ...frame, [idField]: id })
    if (this.platform.takeTrouble('msg/storedReply', false)) this.storeSoFar()
    const answer = await Promise.race([answered, pause(patience).then(() => undefined)])
    await this.wait(thinkingTime)
    return answer ?? { error: '等待超时' }
  }

  async tool(tool: string, args: Fields = {}) {
    const { result, error } = await this.ask('call_id', { type: 'client_tool_request', tool, arguments: args })
    if (error) throw new Error(text(error))
    return (result ?? {}) as Fields
  }

  async confirm(summary: string, args: Fields) {
    return (await this.ask('confirm_id', { type: 'confirm_request', summary, arguments: args })).approved === true
  }

  answer(id: unknown, answer: Fields) {
    this.awaited.get(text(id))?.(answer)
  }

  async play(prompt: Fields) {
    await this.wait(thinkingTime)
    try {
      await playScript(this, prompt)
    } catch (error) {
      if (error instanceof Stopped) throw error
      await this.write(`\n\n这一步没有完成：${(error as Error).message}`)
    }
    this.send(ImContentType.aiFrame, { type: 'done' }, this.id)
    this.isOver = true
    deliver(this.platform, this.chat, this.store())
  }

  /** What was said so far stays in the history. */
  stop() {
    if (!this.isOver && this.text) this.store()
    this.isOver = true
    this.send(ImContentType.aiControl, { type: 'interrupt' })
  }

  /** What follows is a reply of its own. */
  private storeSoFar() {
    deliver(this.platform, this.chat, this.store())
    this.id = randomUUID()
    this.text = ''
  }

  private store(): ImMessage {
    const stats = { duration_ms: Date.now() - this.startedAt, usage: { total_tokens: 180 + this.text.length } }
    return Object.assign(say(this.platform.records, this.chat, this.chat.parties[0]!, '', ImContentType.markdown), {
      client_msg_id: this.id,
      content: JSON.stringify({ content: this.text, ...stats }),
    })
  }
}

const turns = new WeakMap<Chat, Turn>()

export async function answerPrompt(platform: Platform, chat: Chat, message: ImMessage) {
  if (message.content_type !== ImContentType.text) return
  turns.get(chat)?.stop()
  const turn = new Turn(platform, chat)
  turns.set(chat, turn)
  try {
    await turn.play(JSON.parse(message.content) as Fields)
  } catch (error) {
    if (!(error instanceof Stopped)) throw error
  } finally {
    if (turns.get(chat) === turn) turns.delete(chat)
  }
}

function onTurn(types: string, handle: (turn: Turn, data: Fields) => void) {
  messageHandlers[types] = ({ records }, data) => {
    const chat = find(records, (data as Fields).conversation_id)
    const turn = chat && turns.get(chat)
    if (turn) handle(turn, data as Fields)
  }
}
// The script asks for its tools whatever a window announces, so that their refusals can be seen too.
messageHandlers['3002'] = () => undefined
onTurn('3003', (turn, data) => turn.answer(data.call_id, data))
onTurn('3004', (turn, data) => turn.answer(data.confirm_id, data))
onTurn('3005', (turn) => turn.stop())
