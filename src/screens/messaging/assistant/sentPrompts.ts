import { shallowRef } from 'vue'
import { thisComputer } from '@/core/computer'
import { readJson } from '@/core/storedJson'

// The assistant's calls are for the computer that has asked. Carried out on another one, too, they would happen twice.

const key = 'assistant-prompts'
const longestMemory = 50

const { storage } = thisComputer()
type Sent = [prompt: string, workplace: string][]
/** The last prompts that were sent from this computer, by id, with the place for which their calls are. */
const sent = shallowRef(new Map<string, string>())

/** Two windows may write at once: neither forgets its own. */
const learn = (more: Sent) => (sent.value = new Map([...new Map([...sent.value, ...more])].slice(-longestMemory)))
const learnStored = (text: string | null) => learn(readJson<Sent>(() => text, []))
learnStored(storage.read(key))
storage.follow((written, text) => written === key && learnStored(text))

/** Undefined for the prompt of another computer. */
export const workplaceOf = (prompt: string) => sent.value.get(prompt)

export function rememberPrompt(prompt: string, workplace: string) {
  learn([[prompt, workplace]])
  storage.write(key, JSON.stringify([...sent.value]))
}
