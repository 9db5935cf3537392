import { watch } from 'vue'
import { store } from '@/store'

/** The kinds of file in the library, with what an upload may be. */
export const fileTypes = {
  1: { name: 'video', label: '视频', accept: '.mp4', megabytes: 300 },
  2: { name: 'image', label: '图片', accept: '.jpg,.jpeg,.png,.gif,.webp', megabytes: 15 },
  3: { name: 'audio', label: '音频', accept: '.acc,.mp3,.caf', megabytes: 3 },
  4: { name: 'other', label: '其他文件', accept: '*', megabytes: 64 },
} as const
export type FileType = keyof typeof fileTypes

let receiver: ((key: string) => void) | undefined

/** Opens the window's file drawer; the key of the chosen file goes to whoever asked last. */
export function chooseFile(fileType: FileType, receive: (key: string) => void) {
  receiver = receive
  void store.dispatch('selector/openFileSelector', fileType)
}

export function receiveFile(key: string) {
  receiver?.(key)
  void store.dispatch('selector/closeFileSelector')
}

// Closed without a choice, nobody waits any longer.
watch(
  () => store.state.selector.fileSelector,
  (isOpen) => {
    if (!isOpen) receiver = undefined
  },
)
