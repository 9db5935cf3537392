import type { RawEditorOptions } from 'tinymce'

/** The rows of buttons and the features that a document's editor has. */
export const usualToolbar = [
  'undo redo | imageSelect videoSelect | linkSelect | aiAssistant | blocks fontsize | bold italic underline forecolor backcolor | bullist numlist | alignleft aligncenter alignright | strikethrough aiRemoveFormat lineheight outdent indent | table link hr anchor charmap insertdatetime | searchreplace visualblocks code fullscreen',
]
export const usualPlugins =
  'advlist anchor autolink charmap code fullscreen image insertdatetime link lists media nonbreaking searchreplace table visualblocks wordcount'

/** A text outside the console's page can't see its colours, so they are handed over by these names. */
const colours = [
  '--el-bg-color',
  '--el-fill-color',
  '--el-border-color',
  '--el-text-color-primary',
  '--el-text-color-secondary',
  '--el-color-primary',
  '--el-color-primary-light-9',
  '--el-font-family',
  '--ground-of-dark-text',
]
export function lendColours(page: Document) {
  const given = getComputedStyle(document.documentElement)
  for (const name of colours) page.documentElement.style.setProperty(name, given.getPropertyValue(name))
  page.documentElement.style.colorScheme = given.colorScheme
}

const contentStyle = `
body { margin: 14px 16px; background: var(--el-bg-color); color: var(--el-text-color-primary); font: 14px/1.7 var(--el-font-family); overflow-wrap: anywhere; }
body > :first-child { margin-top: 0; }
a { color: var(--el-color-primary); }
[style*='color'], [color] { background-color: var(--ground-of-dark-text); }
img, video { max-width: 100%; }
img { height: auto; }
table { border-collapse: collapse; }
td, th { padding: 6px 8px; border: 1px solid var(--el-border-color); }
hr { border: 0; border-top: 1px solid var(--el-border-color); }
blockquote { margin: 1em 0; padding-left: 1em; border-left: 3px solid var(--el-border-color); color: var(--el-text-color-secondary); }
code { padding: 2px 5px; border-radius: 4px; background: var(--el-fill-color); }
.nonEditable { padding: 1px 3px; border-radius: 4px; background: var(--el-color-primary-light-9); color: var(--el-color-primary); font-weight: 500; }
.mce-object-iframe { background: var(--el-fill-color); }
.mce-object-iframe iframe { visibility: hidden; }
.mce-object-iframe::after { content: '内嵌网页（编辑时不显示）'; position: absolute; inset: 0; display: grid; place-items: center; color: var(--el-text-color-secondary); pointer-events: none; }
@media print { body { background: none; color: #000; } }`

export const commonOptions: RawEditorOptions = {
  language: 'zh-Hans',
  branding: false,
  promotion: false,
  content_css: false,
  content_style: contentStyle,
  // Menus stand beside the editor: within a drawer, whose focus stays inside, they would be out of reach elsewhere.
  ui_mode: 'split',
  toolbar_mode: 'sliding',
  resize: false,
  elementpath: false,
  // Addresses stay as they are; what leads to a script is refused by the editor itself.
  convert_urls: false,
  // Embedded frames stay in the text for the customer app, but neither load nor run in the editor.
  content_security_policy: "frame-src 'none'; object-src 'none'; script-src 'none'; form-action 'none'",
  invalid_elements: 'object,embed,param,form,input,button,select,option,optgroup,datalist,textarea',
  link_default_target: '_blank',
  link_title: false,
  paste_webkit_styles: 'color background-color text-align',
  object_resizing: true,
  nonbreaking_force_tab: true,
  noneditable_class: 'nonEditable',
  advlist_bullet_styles: 'square',
  advlist_number_styles: 'default',
}

export const documentOptions: RawEditorOptions = {
  element_format: 'xhtml',
  remove_trailing_brs: true,
  contextmenu: 'selectedText link image table',
}

/** One line of a template. Its encoder knows these entities; any other would be printed as it is written. */
export const lineOptions: RawEditorOptions = {
  element_format: 'html',
  remove_trailing_brs: false,
  forced_root_block: 'div',
  newline_behavior: 'linebreak',
  contextmenu: false,
  entity_encoding: 'named',
  entities: '160,nbsp',
  min_height: 0,
  autoresize_bottom_margin: 0,
}
