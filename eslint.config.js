import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'
import { areaBoundary } from './scripts/eslint/areaBoundary.js'

/** What each folder of src may not import: imports point one way, screens → components, devices → store → api → core. */
const above = {
  core: ['api', 'store', 'components', 'devices', 'shell', 'screens', 'host'],
  api: ['store', 'components', 'devices', 'shell', 'screens', 'host'],
  store: ['components', 'devices', 'shell', 'screens', 'host'],
  devices: ['shell', 'screens', 'host'],
  components: ['shell', 'screens', 'host'],
  screens: ['shell', 'host'],
  shell: ['screens', 'host'],
}
const folders = Object.entries(above).map(([folder, forbidden]) => ({
  files: [`src/${folder}/**/*.{ts,vue}`],
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: forbidden.flatMap((name) => [`@/${name}`, `../${name}/*`, `../../${name}/*`]),
            message: `src/${folder} may not import from this folder; src/main.ts hands in what it needs.`,
          },
          { group: ['**/demo/**'], message: 'The console imports nothing from the demo platform.' },
        ],
      },
    ],
  },
}))

/** The access directives take an element out of the page. These components are one element and leave nothing behind. */
const singleElements = [
  ...['BusyButton', 'AskButton', 'RowSwitch', 'SvgIcon', 'CaptionBar', 'Tip', 'router-link'],
  ...['button', 'link', 'tag', 'switch', 'checkbox', 'radio', 'input', 'select', 'form-item', 'card', 'row', 'col'].map(
    (name) => `el-${name}`,
  ),
]
const accessDirectiveWithoutEffect = {
  selector: `VElement[rawName=/^[A-Z]|-|^(template|slot|component)$/]:not([rawName=/^(${singleElements.join('|')})$/]) > VStartTag > VAttribute > VDirectiveKey[name.name=/^(permission|source|mod|app)$/]`,
  message: 'This directive would hide nothing here: use v-if with elPermission, elSource, elMod or elModApp.',
}

const deviceTestSpelledOut = {
  selector:
    "BinaryExpression[right.value=/^(mobile|desktop)$/]:matches([left.name='device'], [left.property.name='device'])",
  message: 'Use deviceMobile: templates have it, scripts import it from @/store/globalState.',
}
/** Fields that hold a code of the business, compared as `status`, `order.status` or `Number(order.status)`. */
const codeFields = '/^(select|initial|is_\\w+|\\w*(status|types?|method|mode|state|channel|source))$/'
const holdsCode = (path) => {
  const names = ['name', 'property.name', 'arguments.0.name', 'arguments.0.property.name']
  return `:matches(${names.map((name) => `[${path}.${name}=${codeFields}]`).join(', ')})`
}
const codeWithoutName = [
  `BinaryExpression[operator=/^[!=]==$/][right.raw=/^\\d+$/]${holdsCode('left')}`,
  `SwitchStatement${holdsCode('discriminant')} > SwitchCase[test.raw=/^\\d+$/]`,
  `CallExpression[callee.property.name='includes'][callee.object.elements.0.raw=/^\\d+$/]${holdsCode('arguments.0')}`,
].map((selector) => ({ selector, message: 'Compare with the name of the code, from src/api/codes.' }))
/** A 2 says no in most records, and yes in some. */
const flagWithoutName = {
  selector: 'Property[key.name=/^is_/][value.raw="2"]',
  message: 'Write Flag.off, or GoodsTag.on where a 2 says yes.',
}
const apiImportedWhole = {
  selector: 'ImportDeclaration[source.value=/Api$/] > ImportNamespaceSpecifier',
  message: 'Import request functions by name.',
}
const lookBehind = {
  selector: ':matches(Literal[regex.pattern=/\\(\\?<[=!]/], TemplateElement[value.raw=/\\(\\?<[=!]/])',
  message: 'Safari before 16.4 reads no look-behind, and shows a blank page in place of the screen.',
}
const elementInPascalCase = {
  selector: 'VElement[rawName=/^El[A-Z]/]',
  message: "Element Plus's components are written el-button, ours SvgIcon.",
}

export default typescript.config(
  {
    ignores: [
      'dist/',
      'dist-demo/',
      'release/',
      'node_modules/',
      'public/',
      'demo/assets/',
      'test-results/',
      'playwright-report/',
    ],
  },
  ...typescript.configs.recommended,
  ...vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: typescript.parser } } },
  {
    files: ['{src,demo,test,scripts}/**/*.{ts,vue}'],
    // The linter's own tests use this name. There is no such file, so no types either.
    ignores: ['src/screens/Sample.vue'],
    languageOptions: {
      parserOptions: { project: ['tsconfig.json', 'tsconfig.tools.json'], extraFileExtensions: ['.vue'] },
    },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-non-null-assertion': 'off',
      'no-console': 'off',
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/host/**', 'src/core/browser.ts', '**/*.test.ts'],
    rules: {
      'vue/no-v-html': 'error',
      'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }],
      'vue/component-name-in-template-casing': [
        'error',
        'PascalCase',
        { registeredComponentsOnly: false, ignores: ['/^(el-|router-|transition|keep-alive$|teleport$|component$)/'] },
      ],
      'no-restricted-syntax': [
        'error',
        deviceTestSpelledOut,
        ...codeWithoutName,
        flagWithoutName,
        apiImportedWhole,
        lookBehind,
      ],
      'vue/no-restricted-html-elements': [
        'error',
        { element: ['el-input-number', 'ElInputNumber'], message: 'It writes when it appears: use NumberInput.' },
        { element: ['el-slider', 'ElSlider'], message: 'It writes when it appears: use SliderInput.' },
        { element: 'iframe', message: 'Use WebFrame: it checks the address, the sandbox and the sender of messages.' },
      ],
      'vue/no-restricted-syntax': [
        'error',
        accessDirectiveWithoutEffect,
        deviceTestSpelledOut,
        ...codeWithoutName,
        flagWithoutName,
        elementInPascalCase,
        {
          selector:
            "VElement[name='el-avatar'] > VStartTag:not(:has(VAttribute[key.name='alt'], VAttribute[key.argument.name='alt']))",
          message: 'Give the avatar an alt text: an empty one where its name stands beside it.',
        },
        {
          selector: "VDirectiveKey[name.name='on'][argument.name='keyup'] > VIdentifier.modifiers[name='enter']",
          message:
            'The Enter that confirms a word in the input method comes here too: take keydown and ask isComposing.',
        },
      ],
      'no-restricted-properties': [
        'error',
        {
          object: 'window',
          property: 'open',
          message: 'Use openAddress or openOwnPage: not every address may be opened.',
        },
      ],
    },
  },
  {
    files: ['demo/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', ...codeWithoutName] },
  },
  {
    files: ['src/host/**/*.ts'],
    ignores: ['src/host/bridge.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: [{ group: ['@/!(host)/**'], message: 'The desktop host is a program of its own.' }] },
      ],
    },
  },
  {
    files: ['src/store/{app,globalState}.ts'],
    rules: { 'no-restricted-syntax': ['error', apiImportedWhole, lookBehind] },
  },
  {
    files: ['src/screens/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    plugins: { local: { rules: { 'area-boundary': areaBoundary } } },
    rules: { 'local/area-boundary': 'error' },
  },
  {
    files: ['src/**/*.vue'],
    ignores: ['src/components/list/ListTable.vue', 'src/components/forms/FormTable.vue', 'src/components/pickers/**'],
    // The plugin under a second name: the rule's other entries stay in force in the files left out here.
    plugins: { tables: vue },
    rules: {
      'tables/no-restricted-html-elements': [
        'error',
        { element: 'el-table', message: "Use ListTable (`source` or `rows`), or FormTable to edit a form's rows." },
      ],
    },
  },
  ...folders,
)
