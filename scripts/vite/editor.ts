import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const installed = (path: string) => readFileSync(new URL(`../../node_modules/${path}`, import.meta.url), 'utf8')

const features = [
  'advlist',
  'anchor',
  'autolink',
  'autoresize',
  'charmap',
  'code',
  'fullscreen',
  'image',
  'insertdatetime',
  'link',
  'lists',
  'media',
  'nonbreaking',
  'searchreplace',
  'table',
  'visualblocks',
  'wordcount',
]
/** TinyMCE stays at 6, the last under the MIT licence: 7 and later are GPL, or paid for. */
const scripts = [
  'tinymce/tinymce.min.js',
  'tinymce/icons/default/icons.min.js',
  'tinymce/themes/silver/theme.min.js',
  'tinymce/models/dom/model.min.js',
  ...features.map((name) => `tinymce/plugins/${name}/plugin.min.js`),
  'tinymce-i18n/langs6/zh-Hans.js',
]
const styles = ['oxide', 'oxide-dark'].flatMap((skin) =>
  ['skin', 'content'].map((part) => `skins/ui/${skin}/${part}.min.css`),
)

/** By its path in the folder. The script's name tells the editor where its styles lie. */
const files: Record<string, () => string> = {
  'tinymce.min.js': () => scripts.map(installed).join('\n;'),
  'license.txt': () => installed('tinymce/license.txt'),
  ...Object.fromEntries(styles.map((path) => [path, () => installed(`tinymce/${path}`)])),
}

/** The rich-text editor as files under "/tinymce", which a page loads when it needs them: one script instead of twenty. */
export const richTextEditor: Plugin = {
  name: 'rich-text-editor',
  configureServer(server) {
    server.middlewares.use('/tinymce', (request, response, next) => {
      const path = request.url!.split('?')[0]!.slice(1)
      if (!Object.hasOwn(files, path)) return next()
      response.setHeader('Content-Type', path.endsWith('.css') ? 'text/css' : 'text/javascript').end(files[path]!())
    })
  },
  generateBundle() {
    for (const [path, read] of Object.entries(files))
      this.emitFile({ type: 'asset', fileName: `tinymce/${path}`, source: read() })
  },
}
