// @vitest-environment happy-dom
import { createApp, type App } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  createGoodsType,
  fetchGoodsTypeList,
  fetchMerchantAccount,
  fetchMerchantGoodsList,
  updateGoodsDetails,
} from '@/api/MerchantApi'
import { confirmBox } from '@/core/confirm'
import { notifyWarning } from '@/core/notice'
import { LostAnswer, RequestError } from '@/core/request'
import { newGoods, newGroup, priced, singleSpec } from '../parsers/builders'
import { useImportList, type ImportList } from './importList'

vi.mock('@/api/MerchantApi', () => ({
  createGoodsType: vi.fn(),
  fetchGoodsTypeList: vi.fn(async () => ({ items: [] })),
  fetchMerchantAccount: vi.fn(),
  fetchMerchantGoodsList: vi.fn(async () => {
    throw new RequestError('forbidden')
  }),
  updateGoodsDetails: vi.fn(),
}))
vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn(async () => false) }))
vi.mock('@/core/notice')

const lost = () => Promise.reject(new LostAnswer('offline'))
const dish = (title: string, price?: number, skuPrices: number[] = []) =>
  newGoods(
    { title, ...priced(price), price },
    skuPrices.length
      ? singleSpec(
          '份量',
          skuPrices.map((one) => ({ title: `${one}`, price: one })),
        )
      : {},
    { defaultImage: '' },
  )
const menu = (...goods: ReturnType<typeof dish>[]) => ({ list: [newGroup('主食', {}, goods)] })

let app: App
afterEach(() => app.unmount())
function openImport(options?: Parameters<typeof useImportList>[0]) {
  let importList!: ImportList
  app = createApp({
    setup() {
      importList = useImportList(options)
      return () => null
    },
  })
  app.mount(document.createElement('div'))
  return importList
}
const saved = () => vi.mocked(updateGoodsDetails).mock.calls.map(([{ form }]) => form.title)

beforeEach(() => {
  localStorage.clear()
  vi.mocked(updateGoodsDetails).mockReset()
})

it('a category or a goods whose answer was lost is not added twice', async () => {
  const { take, migrate, state } = openImport()
  vi.mocked(createGoodsType).mockImplementationOnce(lost)
  vi.mocked(fetchGoodsTypeList).mockResolvedValueOnce({ items: [{ id: 7, title: '主食' } as never] })
  await expect(take(menu())).rejects.toThrow()
  await take(menu(dish('面', 12), dish('饭', 9)))
  expect(state.list[0]!.type_id).toBe(7)
  expect(createGoodsType).toHaveBeenCalledOnce()

  vi.mocked(updateGoodsDetails).mockImplementationOnce(lost)
  await migrate()
  state.list[0]!.goods.push(dish('汤', 6))
  // Whoever doesn't want the doubtful one again gets the others.
  await migrate()
  expect(saved()).toEqual(['面', '饭', '汤'])
  vi.mocked(confirmBox).mockResolvedValueOnce(true)
  await migrate()
  expect(saved()).toEqual(['面', '饭', '汤', '面'])
})

it('after a reload, too, a goods that is not to be added again leaves the others their turn', async () => {
  vi.mocked(createGoodsType).mockResolvedValue({ item: { id: 7, title: '主食' } as never })
  const first = openImport()
  await first.take(menu(dish('面', 12)))
  vi.mocked(updateGoodsDetails).mockImplementationOnce(lost)
  await first.migrate()
  app.unmount()
  const { take, migrate } = openImport()
  await take(menu(dish('面', 12), dish('饭', 9)))
  await migrate()
  expect(saved()).toEqual(['面', '饭'])
})

it('what has no price waits for it', async () => {
  const { take, migrate, state } = openImport()
  vi.mocked(createGoodsType).mockResolvedValueOnce({ item: { id: 8, title: '主食' } as never })
  await take(menu(dish('无价'), dish('赠品', 0), dish('两种', 12, [12, 0]), dish('三种', 5, [5, 6, 7])))
  await migrate()
  expect(saved()).toEqual(['赠品', '三种'])
  expect(notifyWarning).toHaveBeenCalledWith('2 个商品缺少价格，填写后再导入', '提示')
  const [unpriced, , two] = state.list[0]!.goods
  unpriced!.form.price = 8
  two!.sku_list[1]!.item = { status: 1, price: 15 }
  await migrate()
  expect(saved().slice(2)).toEqual(['无价', '两种'])
})

it.each([
  [false, 15],
  [true, 10],
])('a corrected price, where the source has supply prices: %s', async (hasSupplyPrices, purchase_price) => {
  const { take, editing, setPrice, state } = openImport({ hasSupplyPrices })
  vi.mocked(createGoodsType).mockResolvedValueOnce({ item: { id: 9, title: '主食' } as never })
  await take(menu(dish('面', 10)))
  const row = state.list[0]!.goods[0]!
  editing.open(row)
  setPrice(row, 15)
  expect(row.form).toMatchObject({ price: 15, purchase_price, item: { price: 15, purchase_price } })
  editing.cancel(row)
  expect(row.form).toMatchObject({ price: 10, purchase_price: 10, item: { price: 10, purchase_price: 10 } })
})

it("a supplier's dishes are imported off sale until their prices are approved", async () => {
  const { take, migrate } = openImport()
  vi.mocked(fetchMerchantAccount).mockResolvedValueOnce({ item: { is_purchase: 2 } } as never)
  await take(menu(dish('面', 12), { ...dish('饭', 9), is_auth: 1 }))
  await migrate()
  expect(vi.mocked(updateGoodsDetails).mock.calls.map(([{ form }]) => form.is_up)).toEqual([2, 1])
  expect(notifyWarning).toHaveBeenCalledWith('价格审核通过后才能上架')
})

it('a menu that is imported again, and its categories, are recognised in spite of blanks', async () => {
  vi.mocked(createGoodsType).mockClear()
  vi.mocked(fetchGoodsTypeList).mockResolvedValueOnce({ items: [{ id: 7, title: '主食' } as never] })
  const { take, migrate, state } = openImport()
  await vi.waitFor(() => expect(state.typeListItems).toHaveLength(1))
  await take({ list: [newGroup('主食 ', {}, [dish('面 ', 12), dish('饭', 9)])] })
  expect([state.list[0]!.type_id, vi.mocked(createGoodsType).mock.calls]).toEqual([7, []])

  const shelves = [{ goods: null }, { goods: [{ title: '面' }, { title: '汤' }] }]
  vi.mocked(fetchMerchantGoodsList).mockResolvedValueOnce({ items: shelves as never })
  await migrate()
  expect(vi.mocked(confirmBox).mock.lastCall![0]).toContain('已有 1 个同名商品')
  expect(saved()).toEqual([])
  // Whoever can't be told isn't asked.
  await migrate()
  expect(saved()).toEqual(['面 ', '饭'])
})
