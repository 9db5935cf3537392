/**
 * Describes one selectable voice and, below, lists the voices on offer in named groups. An entry's
 * `value` identifies it and differs from that of the others, while `label` and `desc` are text for
 * people.
 */
export interface Voice {
  /** The voice's name at the speech service. */
  value: string
  label: string
  desc: string
  thumb?: string
}

/**
 * `withDefaults` in the settings falls back to `aiqi` when no voice is stored, so that entry has
 * to stay here or the default would have no label.
 */
export const voiceGroups: { name: string; voices: Voice[] }[] = [
  {
    name: '通用',
    voices: [
      { value: 'aiqi', label: '艾琪', desc: '温柔女声' },
      { value: 'xiaoyun', label: '小云', desc: '标准女声' },
      { value: 'xiaogang', label: '小刚', desc: '标准男声' },
      { value: 'ruoxi', label: '若兮', desc: '温柔女声' },
      { value: 'aijia', label: '艾佳', desc: '标准女声' },
      { value: 'aicheng', label: '艾诚', desc: '标准男声' },
    ],
  },
  {
    name: '客服',
    voices: [
      { value: 'aixia', label: '艾夏', desc: '亲和女声' },
      { value: 'aimei', label: '艾美', desc: '甜美女声' },
      { value: 'aiyu', label: '艾雨', desc: '自然女声' },
      { value: 'aishuo', label: '艾硕', desc: '自然男声' },
    ],
  },
  {
    name: '童声',
    voices: [
      { value: 'aitong', label: '艾彤', desc: '儿童音' },
      { value: 'sitong', label: '思彤', desc: '儿童音' },
      { value: 'jielidou', label: '杰力豆', desc: '治愈童声' },
    ],
  },
  {
    name: '方言',
    voices: [
      { value: 'shanshan', label: '姗姗', desc: '粤语女声' },
      { value: 'chuangirl', label: '小玥', desc: '四川话女声' },
      { value: 'cuijie', label: '翠姐', desc: '东北话女声' },
      { value: 'xiaoze', label: '小泽', desc: '湖南话男声' },
    ],
  },
]
