import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

type Patch = [wording: RegExp, replacement: string]

/**
 * Element Plus selects some parts by a piece of their class name. With such a selector on the page, each change of a class
 * makes the browser style everything inside that element again.
 */
const exactIcon: Patch = [/\[class\*="?el-icon-?"?\]/g, '.el-icon']

/** By the file's path in the package. */
const patches: Record<string, Patch[]> = {
  'theme-chalk/el-button.css': [exactIcon],
  'theme-chalk/el-checkbox-button.css': [exactIcon],
  'theme-chalk/el-link.css': [exactIcon],
  'theme-chalk/el-radio-button.css': [exactIcon],
  'theme-chalk/el-step.css': [exactIcon],
  'theme-chalk/el-input-number.css': [
    exactIcon,
    [/\[class\*="?(small|large)"?\]/g, '.el-input-number--$1'],
    [/\[class\*="?(increase|decrease)"?\]/g, '.el-input-number__$1'],
  ],
  // The cascader measures itself when it is mounted. Only tags need that, and the page is laid out for it.
  'es/components/cascader/src/cascader.vue_vue_type_script_setup_true_lang.mjs': [
    [/(const inputInnerHeight =) /, '$1 multiple.value && '],
    [/(inputInitialHeight =) (inputInner\.offsetHeight \|\|)/, '$1 multiple.value && $2'],
  ],
}

/** After an update that words it otherwise, nothing is built: the patch has to be looked at again. */
function patched(file: string) {
  const source = readFileSync(new URL(`../../node_modules/element-plus/${file}`, import.meta.url), 'utf8')
  return patches[file]!.reduce((code, [wording, replacement]) => {
    if (code.search(wording) < 0)
      throw new Error(
        `Element Plus's ${file} no longer holds ${wording}: look at its patch in scripts/vite/patches.ts.`,
      )
    return code.replace(wording, replacement)
  }, source)
}
const files = new Map(Object.keys(patches).map((file) => [file, patched(file)]))

export const patchedControls: Plugin = {
  name: 'patched-controls',
  enforce: 'pre',
  load: {
    filter: { id: /\/node_modules\/element-plus\// },
    handler: (id) => files.get(/element-plus\/([^?]+)/.exec(id)![1]!),
  },
}
