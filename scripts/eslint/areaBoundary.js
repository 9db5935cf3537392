import { dirname, relative, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const src = fileURLToPath(new URL('../../src', import.meta.url))
/** The folders of a path below src/screens, its area first; ".." first for a path outside. */
const belowScreens = (path) => relative(resolve(src, 'screens'), path).split(sep)

/** An area imports from another only through its shared/ folder, whether by alias or by a relative path. */
export const areaBoundary = {
  meta: { messages: { private: 'This is private to "{{area}}": import from its shared/ folder, or move it there.' } },
  create(context) {
    const [ownArea] = belowScreens(context.filename)
    function check({ source }) {
      const path = source?.value
      if (typeof path !== 'string' || !/^(@\/|\.)/.test(path)) return
      const [area, folder] = belowScreens(
        path.startsWith('@/') ? resolve(src, path.slice(2)) : resolve(dirname(context.filename), path),
      )
      if (area !== '..' && area !== ownArea && folder !== 'shared')
        context.report({ node: source, messageId: 'private', data: { area } })
    }
    return { 'ImportDeclaration, ImportExpression, ExportNamedDeclaration, ExportAllDeclaration': check }
  },
}
