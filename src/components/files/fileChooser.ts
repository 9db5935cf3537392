import { watch } from 'vue'
import { FileType } from '@/api/codes/file'
import { store } from '@/store'

/** The library's file types and their upload restrictions. */
export const fileTypes = {
  [FileType.video]: { name: 'video', label: '视频', accept: '.mp4', megabytes: 300 },
  [FileType.picture]: { name: 'image', label: '图片', accept: '.jpg,.jpeg,.png,.gif,.webp', megabytes: 15 },
  [FileType.audio]: { name: 'audio', label: '音频', accept: '.acc,.mp3,.caf', megabytes: 3 },
  [FileType.other]: { name: 'other', label: '其他文件', accept: '*', megabytes: 64 },
} as const

let receiver: ((key: string) => void) | undefined

/** Opens the global file drawer. Only the latest caller receives the chosen file's key. */
export function chooseFile(fileType: FileType, receive: (key: string) => void) {
  receiver = receive
  void store.dispatch('selector/openFileSelector', fileType)
}

export function receiveFile(key: string) {
  receiver?.(key)
  void store.dispatch('selector/closeFileSelector')
}

// Drop the callback when the drawer closes without a choice.
watch(
  () => store.state.selector.fileSelector,
  (isOpen) => {
    if (!isOpen) receiver = undefined
  },
)
