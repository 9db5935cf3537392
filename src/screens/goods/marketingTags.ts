export const marketingTags = [
  { field: 'is_recommend', title: '推荐', type: 'warning', color: '#ffba00' },
  { field: 'is_hot', title: '热销', type: 'danger', color: '#ff4949' },
  { field: 'is_new', title: '新品', type: 'success', color: '#13ce66' },
] as const

/** The other way round than the switches. */
const [off, on] = [1, 2]

export const isTagSet = (code: number | undefined) => code === on
export const toggledTag = (code: number | undefined) => (isTagSet(code) ? off : on)
