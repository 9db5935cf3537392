/** A JSONPath expression, or several that are tried in order. */
export type FieldPath = string | string[]

/** `$` selects the nodes; the other members are written from one such node. An empty `$` leaves the group unread. */
export interface FieldGroup {
  $?: string
  [member: string]: FieldPath | undefined
}

export type FieldGroupName = 'merchant' | 'cate' | 'goods' | 'attach' | 'attachValues' | 'attr'

/** Where the menu import finds its fields in another platform's JSON. */
export interface MenuFieldMap extends Partial<Record<FieldGroupName, FieldGroup>> {
  /** Stands before every relative picture key. */
  imgHost?: string
  stringPrice?: boolean
  centsPrice?: boolean
  /** Built-in maps only: whether a category of this `type` is skipped. */
  handleCate?: (type: unknown) => unknown
}

export const defaultMenuFieldMap = (): MenuFieldMap => ({
  merchant: { $: '$.merchant', title: '$.name', mobile: '$.mobile', thumb: '$.thumb' },
  cate: { $: '' },
  goods: {
    $: '$.goods[*]',
    title: '$.name',
    cate_id: '$.cate_id',
    thumb: '$.thumb',
    box_fee: '$.box_fee',
    inventory: '$.stock',
    start_num: '$.min',
    weight: '$.weight',
    virtual_sales: '$.sale_count',
    price: '$.price',
    describe: '$.describe',
  },
  attach: { $: '' },
  attachValues: { $: '' },
  attr: { $: '' },
})
