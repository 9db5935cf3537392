import type { Editor } from 'tinymce'
import { environment } from '@/core/environment'
import { isComposing } from '@/core/inputMethod'

/** A value that the template fills in. `type` is the group it is offered in. */
export interface TemplateValue {
  type: string
  label: string
  data?: string
  default?: string
}

/** How a printed line looks. */
export interface LineFormat {
  index: number
  align: 'left' | 'center' | 'right'
  big: number
  len: number
  width: number
  bold: boolean
}

export type LineMode = 'print' | 'voice' | 'scene'
export type HelpTopic = 'time' | 'computed' | 'voice'

/** What the buttons need of the field around the editor. */
export interface LineHost {
  values: () => TemplateValue[]
  format: () => LineFormat
  changeFormat: (format: LineFormat) => void
  remove: () => void
  /** Enter was pressed in front of `rest`, which belongs to the next line now. */
  next: (rest: string) => void
  help: (topic: HelpTopic) => void
  test: () => void
}

const groups: Record<string, string> = {
  common: '通用信息',
  merchant: '商户信息',
  time: '时间',
  form: '表单信息',
  other: '其他信息',
  order: '外卖',
  pickup: '自取',
  store: '店内',
  goods: '加购',
  queue: '排队',
  fpay: '当面付',
  refund: '退款申请',
}

/** The templates' encoders look for exactly these tokens. */
export function tokenOf(
  { label, data, default: argument = '' }: TemplateValue,
  escape: (text: string) => string,
): string {
  const attributes = data ? ` data-type="${escape(data)}" data-value="${escape(argument)}"` : ''
  return `<strong class="nonEditable"${attributes}>[${escape(label)}]</strong>`
}

const aligns = [
  ['printerAlignLeft', '向左对齐', 'left'],
  ['printerAlignCenter', '居中对齐', 'center'],
  ['printerAlignRight', '向右对齐', 'right'],
] as const
const sizes = [
  {
    name: 'printerBig',
    title: '字体放大',
    icon: 'table-delete-table',
    field: 'big',
    steps: ['不加大', '加大一倍', '加大两倍'],
  },
  {
    name: 'printerLen',
    title: '字体加高',
    icon: 'table-delete-column',
    field: 'len',
    steps: ['不加高', '加高一倍', '加高两倍'],
  },
  {
    name: 'printerWidth',
    title: '字体加宽',
    icon: 'table-delete-row',
    field: 'width',
    steps: ['不加宽', '加宽一倍', '加宽两倍'],
  },
] as const
const operators = [
  ['scenePlus', '加', '+'],
  ['sceneMinus', '减', '-'],
  ['sceneMul', '乘', '*'],
  ['sceneDiv', '除', '/'],
] as const
const spoken = [
  ['voiceMedia', '音频', `"${environment.voiceSample}"`],
  ['voiceBreak', '停顿', '‘1208’'],
  ['voicePrice', '金额', '(12.08)'],
] as const

const formatCommands = /^(bold|italic|underline|strikethrough|formatblock|mcetoggleformat)$/i

/** A line is text and tokens, a formula also line breaks. Any other markup would end up in the template. */
function allowOnlyTokens(editor: Editor, mode: LineMode) {
  editor.on('BeforeExecCommand', (event) => {
    if (formatCommands.test(event.command)) event.preventDefault()
  })
  editor.on('PastePostProcess', ({ node }) => {
    if (mode !== 'scene') for (const lineBreak of node.querySelectorAll('br')) lineBreak.replaceWith(' ')
    for (const element of node.querySelectorAll(':not(br, .nonEditable)')) element.replaceWith(...element.childNodes)
  })
  editor.on('PreInit', () =>
    editor.serializer.addNodeFilter('div,p,strong,b,em,i,u', (elements) => {
      for (const element of elements) if (!element.attr('class')?.includes('nonEditable')) element.unwrap()
    }),
  )
  // An empty block is written out with a line break or a blank as padding.
  editor.on('GetContent', (event) => {
    if (/^(<br>|&nbsp;)$/.test(event.content) && !editor.getBody().textContent) event.content = ''
  })
}

/** A token that was clicked is selected: what is typed then goes behind it. */
function typeBehindToken(editor: Editor) {
  const leaving = ['Process', 'Enter', 'Home', 'End']
  editor.on('keydown', ({ key, ctrlKey, metaKey, altKey }) => {
    const node = editor.selection.getNode()
    const isMeant = (key.length === 1 || leaving.includes(key)) && !ctrlKey && !metaKey && !altKey
    if (!isMeant || !editor.dom.is(node, '.nonEditable')) return
    editor.selection.setCursorLocation(node.parentNode!, editor.dom.nodeIndex(node) + Number(key !== 'Home'))
  })
}

/** A line is printed in one row, so Enter leads to another line. */
function leaveAtEnter(editor: Editor, { next }: LineHost) {
  editor.on('keydown', (event) => {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    if (!editor.selection.isCollapsed()) editor.execCommand('Delete')
    const rest = editor.selection.getRng().cloneRange()
    rest.setEnd(editor.getBody(), editor.getBody().childNodes.length)
    // At the end there is nothing to take along, and deleting nothing would delete the last letter.
    if (!rest.toString().replaceAll('\uFEFF', '')) return next('')
    editor.selection.setRng(rest)
    const text = editor.selection.getContent()
    editor.execCommand('Delete')
    next(text)
  })
}

export function addLineButtons(editor: Editor, mode: LineMode, host: LineHost) {
  allowOnlyTokens(editor, mode)
  typeBehindToken(editor)
  if (mode !== 'scene') leaveAtEnter(editor, host)
  addValueMenu(editor, host)
  const { registry } = editor.ui
  registry.addButton('printerRemove', { icon: 'remove', tooltip: '删除此行', onAction: host.remove })
  if (mode === 'print') {
    addFormatButtons(editor, host)
    addTokenForms(editor, host)
    return
  }
  const insert = (text: string) => editor.insertContent(editor.dom.encode(text))
  for (const [name, text, inserted] of mode === 'voice' ? spoken : [])
    registry.addButton(name, { text, tooltip: text, onAction: () => insert(inserted) })
  for (const [name, tooltip, sign] of mode === 'scene' ? operators : [])
    registry.addButton(name, {
      text: sign === '*' ? '×' : sign === '/' ? '÷' : sign,
      tooltip,
      onAction: () => insert(sign),
    })
  registry.addButton('helpTip', {
    text: '帮助',
    icon: 'help',
    tooltip: '帮助',
    onAction: () => host.help(mode === 'voice' ? 'voice' : 'computed'),
  })
  if (mode === 'scene')
    registry.addButton('sceneTest', { text: '验证', icon: 'arrow-right', tooltip: '验证', onAction: host.test })
}

function addValueMenu(editor: Editor, { values }: LineHost) {
  editor.ui.registry.addMenuButton('customData', {
    text: '数据信息',
    icon: 'info',
    tooltip: '数据信息',
    fetch: (show) =>
      show(
        [...new Set(values().map(({ type }) => type))].map((type) => ({
          type: 'nestedmenuitem',
          text: groups[type] ?? type,
          getSubmenuItems: () =>
            values()
              .filter((value) => value.type === type)
              .map((value) => ({
                type: 'menuitem',
                text: value.label,
                onAction: () => editor.insertContent(tokenOf(value, (text) => editor.dom.encode(text))),
              })),
        })),
      ),
  })
}

/** A button keeps to what the line is, also when another button changed it. */
const following = (editor: Editor, isActive: () => boolean) => (button: { setActive(active: boolean): void }) => {
  const show = () => button.setActive(isActive())
  show()
  editor.on('NodeChange', show)
  return () => editor.off('NodeChange', show)
}

function addFormatButtons(editor: Editor, { format, changeFormat }: LineHost) {
  const { registry } = editor.ui
  const change = (part: Partial<LineFormat>) => {
    editor.selection.select(editor.getBody(), true)
    changeFormat({ ...format(), ...part })
  }
  registry.addToggleButton('printerBold', {
    icon: 'bold',
    tooltip: '加粗',
    onAction: () => change({ bold: !format().bold }),
    onSetup: following(editor, () => format().bold),
  })
  for (const [name, tooltip, align] of aligns)
    registry.addToggleButton(name, {
      icon: `align-${align}`,
      tooltip,
      onAction: () => change({ align }),
      onSetup: following(editor, () => format().align === align),
    })
  for (const { name, title, icon, field, steps } of sizes) {
    registry.addMenuButton(name, {
      icon,
      tooltip: title,
      fetch: (show) =>
        show(
          steps.map((text, size) => ({
            type: 'togglemenuitem',
            text,
            active: format()[field] === size,
            onAction: () => change({ [field]: size }),
          })),
        ),
    })
  }
}

const encrypted = ' | encryptionInfo'

function addTokenForms(editor: Editor, { help }: LineHost) {
  const { registry } = editor.ui
  const isToken = (kind: string) => (node: Node) => editor.dom.is(node, `.nonEditable[data-type="${kind}"]`)
  const token = () => editor.dom.getParent(editor.selection.getNode(), '.nonEditable[data-type]')
  const argumentOf = (chip: Element | null) => chip?.getAttribute('data-value') ?? ''
  const argument = () => argumentOf(token())
  // As one step that can be undone, which also tells the host of the change.
  const setArgument = (value: string, chip = token()) =>
    editor.undoManager.transact(() => {
      // The editor's `setAttrib` would remove an empty attribute, which the encoders need.
      chip?.setAttribute('data-value', value)
    })

  /** What was typed counts however the form is left, as in any other field. Escape gives it up. */
  function takeAlong() {
    // A click beside the chip selects something else before the form is left.
    const chip = token()
    // The form stands beside the editor.
    const place = editor.getContainer().parentElement!
    const fieldOf = (target: EventTarget | null) =>
      (target as Element).closest('.tox-pop')?.querySelector<HTMLInputElement>('input')
    const drop = (event: KeyboardEvent) => {
      const field = fieldOf(event.target)
      if (event.key === 'Escape' && !isComposing(event) && field) field.value = argumentOf(chip)
    }
    const leave = ({ target, relatedTarget }: FocusEvent) => {
      const field = fieldOf(target)
      const isInside = field?.closest('.tox-pop')!.contains(relatedTarget as Node | null)
      if (!field || isInside) return
      if (field.value !== argumentOf(chip)) setArgument(field.value, chip)
      // The editor closes the form only when its own text is left. From the help people come back to it.
      setTimeout(() => {
        if (!editor.hasFocus() && !document.activeElement?.closest('[role="dialog"]')) editor.dispatch('focusout')
      })
    }
    place.addEventListener('keydown', drop, true)
    place.addEventListener('focusout', leave)
    return () => {
      place.removeEventListener('keydown', drop, true)
      place.removeEventListener('focusout', leave)
    }
  }

  for (const kind of ['line', 'time']) {
    registry.addContextForm(`${kind}Data`, {
      label: '数据',
      predicate: isToken(kind),
      position: 'line',
      initValue: argument,
      commands: [
        {
          type: 'contextformbutton',
          text: '保存',
          tooltip: '保存',
          primary: true,
          onSetup: takeAlong,
          onAction: (form) => {
            setArgument(form.getValue())
            form.hide()
          },
        },
        ...(kind === 'time'
          ? [{ type: 'contextformbutton' as const, icon: 'help', tooltip: '帮助', onAction: () => help('time') }]
          : []),
      ],
    })
  }

  const choices = [
    ['encryptionOn', '加密', 'lock', encrypted],
    ['encryptionOff', '不加密', 'unlock', ''],
  ] as const
  for (const [name, text, icon, value] of choices) {
    registry.addToggleButton(name, {
      text,
      icon,
      tooltip: text,
      onSetup: following(editor, () => !!token() && argument() === value),
      onAction: () => {
        if (!isToken('encryption')(token()!)) return
        setArgument(value)
        editor.nodeChanged()
      },
    })
  }
  registry.addContextToolbar('encryptionData', {
    predicate: isToken('encryption'),
    position: 'line',
    items: choices.map(([name]) => name).join(' '),
  })
}
