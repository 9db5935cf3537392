import { ref } from 'vue'
import { fetchUploadToken } from '@/api/FileApi'
import { createAgreementFlow, type AgreementFlowRequest } from '@/api/OpenApi'
import { tryOpenAddress } from '@/core/browser'
import { notifyError, notifySuccess, notifyWarning } from '@/core/notice'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError } from '@/core/request'
import { uploadFile } from '@/core/upload'
import { loadFileAddresses } from '@/store/fileAddresses'

/** To be asked before `sign`. */
export const chargeWarning = '若成功发起签署流程，将会扣除余额并不可退还，请谨慎操作，文件加载空白请联系管理员!'

const wordings = {
  seal: {
    opened: '签章发起成功,即将跳转',
    blocked: '签章发起成功，请点击页面上方按钮跳转',
    noAddress: '签署链接为空',
  },
  contract: {
    opened: '合同发起成功,即将跳转',
    blocked: '合同发起成功，请点击页面上方按钮跳转',
    noAddress: '合同链接为空',
  },
}

interface SignedDocument extends Pick<AgreementFlowRequest, 'title' | 'signers'> {
  /** Its name in the storage and in the flow; by default the title. */
  fileName?: string
}

const { sendOnce } = createRepeatGuard('发起签署', '合同管理')

/** Starts a signing flow, which is charged. `attempts` gathers what a form has sent without an answer. */
export const startSigning = (request: AgreementFlowRequest, attempts?: string[]) =>
  sendOnce([JSON.stringify([request.title, request.signers])], () => createAgreementFlow(request), attempts)

/** Stores a document and starts its signing flow. Show a SigningLink with `agreementUrl` for blocked windows. */
export function useSigning(kind: keyof typeof wordings) {
  const wording = wordings[kind]
  /** The signing page of the latest flow. */
  const agreementUrl = ref('')

  /** Resolves when the flow has answered, or after a failure, which the user has been told. */
  async function sign(file: Blob, { title, fileName = title, signers }: SignedDocument) {
    try {
      const downloadUrl = await storeFile(file, fileName)
      if (!downloadUrl) return
      const flow = await startSigning({ title, docs: [{ fileName, downloadUrl }], ...(signers && { signers }) })
      agreementUrl.value = flow?.url ?? ''
    } catch (error) {
      if (error instanceof RequestError) return
      throw error
    }
    if (!agreementUrl.value) notifyError(wording.noAddress)
    else if (tryOpenAddress(agreementUrl.value)) notifySuccess(wording.opened)
    else notifyWarning(wording.blocked, '提示')
  }

  return { agreementUrl, sign }
}

/** Resolves with the file's public address, or with nothing after telling that it wasn't stored. */
async function storeFile(file: Blob, name: string) {
  const addressOf = await loadFileAddresses()
  const ticket = await fetchUploadToken({ name })
  // A key that begins with a slash would pass for a path of this site, which the signing service can't fetch.
  const address = addressOf(ticket?.data?.key?.replace(/^\/+/, ''))
  if (!ticket?.url || !address) return void notifyError('未获取到上传地址', '上传失败')
  try {
    await uploadFile(file, name, ticket)
    return address
  } catch (error) {
    notifyError((error as Error).message, '上传失败')
  }
}
