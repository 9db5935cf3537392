import { fetchUploadToken } from '@/api/FileApi'
import { required } from '@/core/request'
import { randomId } from '@/core/tools'
import { uploadFile } from '@/core/upload'
import { fullUrlArticle } from './articleFiles'

export const uploadNotice = '图片正在上传，请稍候'

/** A pasted picture becomes a file: inside the text it would travel with every save and fill the drafts' space. */
export async function uploadPicture(
  { blob, filename }: { blob: () => Blob; filename: () => string },
  progress: (percent: number) => void,
): Promise<string> {
  try {
    const name = `${randomId()}.${filename().split('.').at(-1)}`
    const ticket = required(await fetchUploadToken({ name }))
    await uploadFile(blob(), name, ticket, { progress })
    return fullUrlArticle(ticket.data.key)
  } catch (error) {
    // The editor shows the message and takes the picture out.
    throw { message: `图片上传失败：${(error as Error).message}`, remove: true }
  }
}
