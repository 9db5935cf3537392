import type { TinyMCE } from 'tinymce'
import { loadScript } from '@/core/browser'
import { environment } from '@/core/environment'

declare global {
  interface Window {
    tinymce?: TinyMCE
  }
}

/** Texts that the editor's Chinese translation lacks. */
const texts = {
  'Block {0}': '段落 {0}',
  'Font size {0}': '字号 {0}',
  'Font {0}': '字体 {0}',
  'Format {0}': '格式 {0}',
  'Alignment {0}': '对齐 {0}',
  'Text color {0}': '文字颜色 {0}',
  'Background color {0}': '背景颜色 {0}',
  'Reveal or hide additional toolbar items': '更多',
  'Image uploading...': '图片上传中…',
  'Browse files': '浏览文件',
  'Browse links': '浏览链接',
}

/** The editor's script, loaded at the first call, however many ask. After a failure the next call tries again. */
export async function loadEditor(): Promise<TinyMCE> {
  if (!window.tinymce) {
    await loadScript(environment.editorScript)
    window.tinymce!.addI18n('zh-Hans', texts)
  }
  return window.tinymce!
}
