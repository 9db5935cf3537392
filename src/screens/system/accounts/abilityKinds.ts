/*
 * Gives an ability's title and icon by its id. A direct look-up in the table can miss, while
 * `abilityKind` has an answer for unknown ids too.
 */
import type { CodeTable, IconEntry } from '@/core/codeTable'

/**
 * One object serves the ids 5 to 8, so a change here shows under all four.
 */
const asiaPacific = { title: '亚太主险', icon: 'l-ins' }

/** The paid abilities of the open platform. */
export const abilityKinds: CodeTable<Required<Pick<IconEntry, 'title' | 'icon'>>> = {
  0: { title: '应用', icon: 'app' },
  1: { title: '泰康主险', icon: 'l-ins' },
  2: { title: '平安主险', icon: 'l-pingan' },
  3: { title: '华泰财险', icon: 'l-ins' },
  4: { title: '华泰财险(校园)', icon: 'l-ins' },
  5: asiaPacific,
  6: asiaPacific,
  7: asiaPacific,
  8: asiaPacific,
  20: { title: '随行付', icon: 'bank' },
  30: { title: '高德地图', icon: 'l-amap' },
  40: { title: '短信业务', icon: 'b-feedback' },
  41: { title: '语音业务', icon: 'b-tel' },
  50: { title: '电子合同', icon: 'l-esign' },
  60: { title: 'AI & API', icon: 'ai' },
  70: { title: 'CPS', icon: 'l-cps' },
  90: { title: 'SSL证书', icon: 'l-cert' },
  100: { title: '抖音OEM', icon: 'tiktok' },
}

/**
 * An id without an entry, such as 9, reads `能力 9`.
 */
export const abilityKind = (id: number) => abilityKinds[id] ?? { title: `能力 ${id}`, icon: 'app' }
