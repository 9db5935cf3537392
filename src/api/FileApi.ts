import { request, withQuery, type ItemResult, type ListResult, type Paging } from '@/core/request'

/** `types`: 1 films, 2 pictures, 3 sounds, 4 others. */
export interface FileGroup {
  id: number
  title: string
  types: number
}
export interface FileItem {
  id: number
  title: string
  key: string
  types: number
  group_id: number
  size: number
  created_at: number
}

/** Where to post one file as a form, and the fields that go before it; `data.key` is what the file will be called. */
export interface UploadTicket {
  url: string
  data: { key: string } & Record<string, string>
}

export const fetchFileGroupList = (query: { types: number }) =>
  request<ListResult<FileGroup>>({ url: 'file/fileGroupList', method: 'GET', params: query })
export const createFileGroup = (group: { title: string; types: number }) =>
  request<ItemResult<FileGroup>>({ url: 'file/fileGroup', method: 'POST', data: group })
export const removeFileGroup = (group: { id: number }) =>
  request({ url: withQuery('file/fileGroup', group), method: 'DELETE' })
export const fetchFileList = (
  query: Paging & { group_id: number; types?: number; keyword?: string; is_all?: boolean },
) => request<ListResult<FileItem>>({ url: 'file/fileList', method: 'GET', params: query })
/** `id` is the folder into which the files go. */
export const updateFiles = (files: { ids: number[]; id: number }) =>
  request({ url: 'file/files', method: 'PUT', data: files })
export const removeFiles = (files: { ids: number[] }) =>
  request({ url: withQuery('file/files', files), method: 'DELETE' })
export const fetchUploadPolicy = (file: { filename: string; group_id: number }) =>
  request<UploadTicket>({ url: 'file/upload', method: 'GET', params: file })
export const fetchUploadToken = (file: { name: string }) =>
  request<UploadTicket>({ url: 'file/token', method: 'GET', params: file })
export const fetchChatUploadPolicy = (file: { name: string }) =>
  request<UploadTicket>({ url: 'file/file', method: 'GET', params: file, quiet: true })
export const uploadMpMedia = (picture: { filename: string; url: string }) =>
  request<{ media_id: string }>({ url: 'file/uploadMp', method: 'POST', data: picture })
export const uploadWebserviceFile = (file: { name: string; content: string }) =>
  request({ url: 'file/webservice', method: 'POST', data: file })
export const fetchFileLoc = (file: { id?: number; key?: string }) =>
  request<{ url?: string }>({ url: 'file/getLoc', method: 'GET', params: file })

export interface ArticleGroup {
  id: number
  title: string
}
/** A document of the knowledge base. */
export interface Article {
  id?: number
  /** "draft" or "published". */
  type: string
  title: string
  /** HTML. */
  content: string
  abstract: string
  author?: string
  group_id: number
  cover: string
  /** A page link as JSON text. */
  link: string
  publish_at: number
  status: number
  /** Stars, 0 to 5. */
  sort: number
}
type Stored<Record extends { id?: number }> = Record & { id: number }

export const fetchArticleGroupList = () =>
  request<ListResult<ArticleGroup>>({ url: 'file/articleGroupList', method: 'GET' })
export const createArticleGroup = (group: { title: string }) =>
  request<ItemResult<ArticleGroup>>({ url: 'file/articleGroup', method: 'POST', data: group })
export const removeArticleGroup = (group: { id: number }) =>
  request({ url: withQuery('file/articleGroup', group), method: 'DELETE' })
export const fetchArticleList = (query: Paging & { group_id?: number; keyword?: string } = {}) =>
  request<ListResult<Stored<Article>>>({ url: 'file/articleList', method: 'GET', params: query })
export const fetchArticle = (id: number) =>
  request<ItemResult<Stored<Article>>>({ url: 'file/article', method: 'GET', params: { id } })
export const createArticle = (article: Article) =>
  request<ItemResult<Stored<Article>>>({ url: 'file/article', method: 'POST', data: article })
export const updateArticle = (article: Stored<Article>) =>
  request<ItemResult<Stored<Article>>>({ url: 'file/article', method: 'PUT', data: article })
export const removeArticle = (articles: { ids: number[] }) =>
  request({ url: withQuery('file/article', articles), method: 'DELETE' })

/** A document shown to an audience: 1 customers, 2 shops, 3 riders. `status`: 1 shown, 2 not. */
export interface Inform {
  id: number
  types: number
  status: number
  title: string
  article_id: number
  article: Pick<Stored<Article>, 'id' | 'title' | 'cover' | 'publish_at'>
}
export const fetchInformList = (query: Paging & { types?: number } = {}) =>
  request<ListResult<Inform>>({ url: 'file/informs', method: 'GET', params: query })
export const createInform = (inform: { article_id: number; types: number }) =>
  request<ItemResult<Inform>>({ url: 'file/inform', method: 'POST', data: inform })
export const updateInformStatus = (inform: { id: number; status: number }) =>
  request({ url: 'file/informStatus', method: 'PUT', data: inform })
export const removeInform = (informs: { ids: number[] }) =>
  request({ url: withQuery('file/inform', informs), method: 'DELETE' })

/** `client_types` says who wrote: 1 a customer, 2 a shop, 3 a rider. */
export interface Feedback {
  id: number
  created_at: number
  types: number
  client_types: number
  title: string
  content: string
  thumbs: string[]
  submitter_id: number
  mobile: string
  /** 1 can't be deleted. */
  initial?: number
}
export const fetchFeedbackList = (query: Paging & { client_types?: number | ''; types?: number | '' } = {}) =>
  request<ListResult<Feedback>>({ url: 'file/feedbackList', method: 'GET', params: query })
export const removeFeedback = (feedback: { id: number }) =>
  request({ url: 'file/feedback', method: 'DELETE', data: feedback })

/** Stores a document's picture for a payment application, apart from the file library. */
export function uploadWxFile(file: Blob, filename: string) {
  const form = new FormData()
  form.append('filename', filename)
  form.append('file', file, filename)
  return request<{ url: string }>({ url: 'file/uploadWx', method: 'POST', data: form })
}

/** A key or certificate for the back end's own disk. Answers with its name there. */
export function uploadLocalFile(file: File) {
  const data = new FormData()
  data.append('filename', file.name)
  data.append('file', file)
  return request<{ filename?: string }>({ url: 'file/uploadLoc', method: 'POST', data })
}
