import { notifyError } from '@/core/notice'

const largestFile = 12 * 1024

/** The file by which an outside platform verifies a domain. Nothing, after a notice, if it can't be taken. */
export async function readVerificationFile(file: File): Promise<{ name: string; content: string } | undefined> {
  if (file.size > largestFile) return void notifyError('文件大小不能超过12kb')
  try {
    return { name: file.name, content: await file.text() }
  } catch {
    return void notifyError('无法读取文件内容')
  }
}
