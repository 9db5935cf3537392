/** One small shop as each outside platform would send it. */

type Choice = [title: string, price: number]

/**
 * The neutral record from which sampleMenus derives each platform's shape. Prices here are in
 * yuan; the shapes that want fen convert them on the way out.
 */
export interface SampleDish {
  /**
   * Has to be unique across the whole menu, not just its category: 'mts-follow-up' keys its
   * details by this id, so a repeat would replace the earlier dish.
   */
  id: number
  title: string
  /**
   * The price of the dish as a whole. Where sizes exist, their own prices go into the variants,
   * and 'txld' sends each size as its difference from this one.
   */
  price: number
  /** The number of its picture among the demo's dishes. */
  picture: number
  /** Its picture lies on the host that refuses to be read from another origin. */
  guarded?: boolean
  /**
   * Each size carries its full price, not a surcharge. Leave the member out for a dish with one
   * price; an empty list would give it no variants at all.
   */
  sizes?: Choice[]
  /**
   * Unlike sizes, these prices are extras on top of the dish, as the addPrice of 'mts-follow-up'
   * shows. Several shapes send the titles alone.
   */
  tastes?: Choice[]
}

/**
 * The order of categories and of their dishes carries through to the shapes. The id is also what
 * ties a dish to its category where a platform lists the two apart.
 */
export interface SampleCategory {
  id: number
  title: string
  dishes: SampleDish[]
}

/**
 * The first size costs the same as the dishes that use this list, 18, so 'txld' sends add_price 0
 * for it and 22 - 18 = 4 for the second.
 */
const sizes: Choice[] = [
  ['小份', 18],
  ['大份', 22],
]
const tastes: Choice[] = [
  ['微辣', 0],
  ['特辣', 0],
]

/**
 * Between them the dishes cover the cases the shapes treat differently: one with sizes and tastes,
 * one with neither and a fractional price, and one with a guarded picture. The full one has to
 * stay first, because 'ele-item-detail' describes the first dish only.
 */
const smallMenu: SampleCategory[] = [
  {
    id: 11,
    title: '巷口主食',
    dishes: [
      { id: 101, title: '番茄牛腩面', price: 18, picture: 1, sizes, tastes },
      { id: 102, title: '鲜肉水饺', price: 15.5, picture: 9 },
    ],
  },
  { id: 12, title: '现做饮品', dishes: [{ id: 103, title: '手打柠檬茶', price: 8, picture: 23, guarded: true }] },
]

const shop = { name: '巷口小馆', phone: '13800000000' }
const description = '现点现做'
/**
 * Rounds because the product can miss the whole number: 19.99 * 100 comes out just below 1999. A
 * price of 15.5 gives 1550.
 */
const fen = (yuan: number) => Math.round(yuan * 100)
/**
 * Turns 1 into "01" and leaves 23 alone. Picture numbers have to stay below 100, since sendPicture
 * reads exactly two digits back out of a name.
 */
const twoDigits = (number: number) => String(number).padStart(2, '0')

/** The texts to paste, by name; a name begins with its platform's key. `host` is where the outside platforms answer. */
export function sampleMenus(host: string, categories = smallMenu) {
  // One flat list for the shapes that don't nest dishes. Each entry is a shallow copy with its
  // category attached, so the input stays as it was. Callbacks that destructure `dishes` from a
  // category shadow this list: there the name means that category's dishes, and they have no
  // `category` member.
  const dishes = categories.flatMap((category) => category.dishes.map((dish) => ({ ...dish, category })))
  const file = ({ picture }: SampleDish) => `dish-${twoDigits(picture)}.webp`
  // The folder decides whether another origin may read the file, as sendPicture drops the header
  // for guarded ones. Picture 23 becomes guarded-pictures/dish-23.webp under the host. Shapes that
  // send only a hash or a bare file name lose this distinction.
  const picture = (dish: SampleDish) => `${host}/${dish.guarded ? 'guarded-pictures' : 'pictures'}/${file(dish)}`
  // Stands in for a picture's address where a platform sends a hash: 32 characters and then the
  // format. Picture 1 gives thirty times "a", then "01webp". The digits have to stay last before
  // the format, for sendPicture finds the picture by them.
  const hash = (dish: SampleDish) => `${twoDigits(dish.picture).padStart(32, 'a')}webp`
  const logo = `${host}/pictures/dish-06.webp`
  // Gives a dish without sizes a single variant at its own price, so callers can map over variants
  // without a special case: the dumplings yield one at 15.5, the noodles two at 18 and 22.
  const variants = (dish: SampleDish): Choice[] => dish.sizes ?? [['', dish.price]]
  // Returns a list of one group or none, which callers can use as it is or spread after a size
  // group. The callback builds the group in the platform's own shape, so the heading and the test
  // for tastes are kept in one place.
  const tasteGroups = <Group>(dish: SampleDish, group: (title: string, choices: Choice[]) => Group) =>
    dish.tastes ? [group('辣度', dish.tastes)] : []
  const names = (choices: Choice[]) => choices.map(([title]) => title)

  // The category comes in as `tag` because a dish taken from inside a category doesn't know it.
  // The skus are reversed on purpose of position: the noodles list their sizes as 18 then 22 in
  // attrs order, but their skus as 22 then 18, so the two lists can't be paired by index.
  const mtSpu = (dish: SampleDish, tag: number) => ({
    id: dish.id,
    tag: String(tag),
    name: dish.title,
    // This parser turns "http:" into "https:", which the demo doesn't speak.
    picture: picture(dish).replace(/^http:/, ''),
    description,
    unit: '份',
    month_saled: 120,
    praise_num: 12,
    min_price: dish.price,
    sku_label: '规格',
    attrs: [
      { name: '份量', values: names(variants(dish)).map((value) => ({ value })) },
      ...tasteGroups(dish, (name, choices) => ({ name, values: names(choices).map((value) => ({ value })) })),
    ],
    skus: variants(dish)
      .map(([, price]) => ({ spec: '', origin_price: price, box_price: 1, real_stock: -1 }))
      .reverse(),
  })
  // Without goods the categories keep their tags but have empty spus. The dishes then come from
  // 'mt-follow-up' as a flat list, where each dish's own tag, such as "11", leads back to its
  // category.
  const mtMenu = (withGoods: boolean) => ({
    data: {
      poi_info: { name: shop.name, pic_url: logo },
      food_spu_tags: categories.map(({ id, title, dishes }) => ({
        tag: String(id),
        type: 1,
        name: title,
        spus: withGoods ? dishes.map((dish) => mtSpu(dish, id)) : [],
      })),
    },
  })
  // `member` is the key under which this platform variant keeps its dishes, and `read` shapes one
  // dish. With 'items' the first category becomes cat1Id "11", its name, and an items list of two.
  const eleCategories = <Goods>(member: string, read: (dish: SampleDish) => Goods) =>
    categories.map(({ id, title, dishes }) => ({ cat1Id: String(id), name: title, [member]: dishes.map(read) }))
  // Sends each taste title as both name and value, and drops the prices.
  const eleTastes = (dish: SampleDish) =>
    tasteGroups(dish, (name, choices) => ({ name, details: names(choices).map((value) => ({ name: value, value })) }))
  // The cast only tells the compiler that a first dish exists. The categories passed in must hold
  // at least one, or building 'ele-item-detail' throws on the undefined value.
  const [signature] = dishes as [(typeof dishes)[number]]

  // Each key becomes the name of a paste. The same price leaves in several forms, which a change
  // has to preserve: 15.5 goes out as a number, as "15.5", as "15.50" through toFixed, or as 1550
  // fen. Where `dish.sizes?.map` gives undefined, JSON.stringify drops the member, so a dish
  // without sizes has no such key in the text. The '-categories' and '-follow-up' entries hold a
  // menu that arrives in parts, to be joined by category or dish id.
  const menus = {
    mt: mtMenu(true),
    'mt-categories': mtMenu(false),
    'mt-follow-up': { data: { product_spu_list: dishes.map((dish) => mtSpu(dish, dish.category.id)) } },
    'ele-foods': {
      rst: { name: shop.name, image_path: logo },
      menu: eleCategories('foods', (dish) => ({
        name: dish.title,
        description,
        image_path: hash(dish),
        sellText: '120',
        specifications: dish.sizes ? [{ name: '规格', values: names(dish.sizes) }] : [],
        specfoods: variants(dish).map(([name, price]) => ({ name, price, packing_fee: 1, stock: -1 })),
        attrs: tasteGroups(dish, (name, choices) => ({ name, values: names(choices) })),
      })),
    },
    'ele-items': {
      shopName: shop.name,
      shopLogo: logo,
      menuInfo: eleCategories('items', (dish) => ({
        name: dish.title,
        description,
        imageHash: hash(dish),
        specFoods: variants(dish).map(([value, price]) => ({
          price,
          packageFee: 1,
          stock: 50,
          specs: [{ name: '规格', value }],
        })),
      })),
    },
    'ele-item-list': {
      storeInfo: { storePoi: { name: shop.name, imagePath: logo } },
      itemCategoryList: eleCategories('itemList', (dish) => ({
        name: dish.title,
        description,
        mainPic: hash(dish),
        price: String(dish.price),
        attributes: eleTastes(dish),
        skuList: variants(dish).map(([value, price]) => ({ price, stock: -1, skuSpecs: [{ name: '规格', value }] })),
      })),
    },
    'ele-categories': {
      api: 'mtop.venus.shopcategoryservice.getcategory',
      data: { data: categories.map(({ id, title }) => ({ cat1Id: String(id), name: title })) },
    },
    'ele-follow-up': {
      api: 'mtop.venus.shopcategoryservice.getcategorydetail',
      data: {
        data: eleCategories('foods', (dish) => ({
          item: {
            itemId: dish.id,
            title: dish.title,
            mainPictUrl: picture(dish),
            currentPrice: { priceText: String(dish.price) },
          },
        })),
      },
    },
    'ele-item-detail': {
      data: {
        itemId: signature.id,
        name: signature.title,
        mainPic: hash(signature),
        price: signature.price,
        stock: -1,
        attributes: eleTastes(signature),
        ingredients: [{ name: '加料', skus: [{ name: '卤蛋', price: 2 }] }],
        specProperties: [{ name: '规格', details: names(variants(signature)).map((name) => ({ name })) }],
        skuArr: variants(signature).map(([name, price]) => ({
          specValues: [name],
          price: fen(price),
          stock: -1,
          packageFee: 1,
        })),
      },
    },
    lala: {
      store: { title: shop.name, telephone: shop.phone, logo },
      cateHasGoods: categories.map(({ id, title, dishes }) => ({
        id,
        title,
        goods: dishes.map((dish) => ({
          title: dish.title,
          thumb: picture(dish),
          content: description,
          price: String(dish.price),
          box_price: '1',
          total: '-1',
          options: dish.sizes?.map(([name, price]) => ({ name, price: String(price) })),
          attrs: tasteGroups(dish, (name, choices) => ({ name, label: names(choices) })),
        })),
      })),
    },
    sqb: {
      data: {
        store: { storeName: shop.name, contactPhone: shop.phone, storePhoto: { logoUrl: logo } },
        category: categories.map(({ id, title }) => ({ id, name: title, type: 1 })),
        goods: {
          pages: categories.map(({ id: category_id, dishes }) => [
            {
              category_id,
              items: dishes.map((dish) => ({
                category_id,
                name: dish.title,
                photo_url: picture(dish),
                price: fen(dish.price),
              })),
            },
          ]),
        },
      },
    },
    '0xiao': {
      sort: categories.map(({ id, title }) => ({ goods_sort_id: id, goods_sort_name: title, sort_type: 1 })),
      goods: dishes.map((dish) => {
        // Takes its parameters in the order tasteGroups passes them, so it serves for sizes
        // directly and for tastes as the callback.
        const options = (one_name: string, choices: Choice[]) => ({
          one_name,
          data: choices.map(([two_name, two_price]) => ({ two_name, two_price })),
        })
        // Tied to the sort list by goods_sort_id. The noodles get spec_length 2 and a spec_arr;
        // the dumplings get 0 and no spec_arr once the menu is text, while attr_arr is there for
        // both. The picture path has no host.
        return {
          goods_sort_id: dish.category.id,
          goods_name: dish.title,
          goods_path: `/${file(dish)}`,
          price: String(dish.price),
          spec_length: dish.sizes?.length ?? 0,
          spec_arr: dish.sizes && options('规格', dish.sizes),
          attr_arr: tasteGroups(dish, options),
        }
      }),
    },
    ai: {
      merchant: { name: shop.name, mobile: shop.phone, thumb: logo },
      goods: dishes.map((dish) => ({
        name: dish.title,
        thumb: picture(dish),
        price: dish.price,
        stock: 50,
        sale_count: 120,
      })),
    },
    qm: {
      data: {
        shop: { name: shop.name, phone: shop.phone, logo },
        categoryItems: categories.map(({ id, title, dishes }) => ({
          categoryId: id,
          categoryName: title,
          itemList: dishes.map((dish) => ({
            name: dish.title,
            pictureUrlList: [picture(dish)],
            skuList: variants(dish).map(([specName, salePrice]) => ({
              specName,
              salePrice,
              packingFee: 1,
              inventory: 50,
            })),
            practiceList: tasteGroups(dish, (practiceName, choices) => ({
              practiceName,
              valueList: choices.map(([practiceValue, price]) => ({ practiceValue, price })),
            })),
          })),
        })),
      },
    },
    mts: {
      data: {
        shopInfo: { shopName: shop.name, logoUrl: logo },
        categories: categories.map(({ id, title, dishes }) => ({
          categoryId: id,
          categoryName: title,
          spuIds: dishes.map((dish) => dish.id),
        })),
      },
    },
    'mts-follow-up': {
      spuDetail: Object.fromEntries(
        dishes.map((dish) => [
          dish.id,
          {
            spuId: dish.id,
            spuName: dish.title,
            dishPicUrls: [`${picture(dish)}@220w`],
            skuMenuItems: variants(dish).map(([value, originalPrice]) => ({
              originalPrice,
              stockCount: -1,
              specAttrs: [{ specificationName: '规格', value }],
              packageGroups: tasteGroups(dish, (groupName, choices) => ({
                groupName,
                groupLimit: 1,
                groupSkus: choices.map(([skuName, addPrice]) => ({ skuName, addPrice })),
              })),
            })),
          },
        ]),
      ),
    },
    keloop: {
      data: {
        merchant: { merchant_name: shop.name, tel: shop.phone, photo: logo },
        cate_list: categories.map(({ id, title }) => ({ cate_id: id, cate_name: title, sort: 0 })),
        goods_list: dishes.map((dish) => ({
          cate_id: dish.category.id,
          goods_name: dish.title,
          image: picture(dish),
          price: dish.price.toFixed(2),
          stock: 50,
          specs: dish.sizes?.map(([spec_name, price]) => ({ spec_name, price: price.toFixed(2) })),
        })),
      },
    },
    qld: {
      data: {
        store: { storeName: shop.name, phone: shop.phone, logo },
        groups: [
          { groupId: 1, groupType: 'hot', groupName: '热销', products: [] },
          ...categories.map(({ id, title, dishes }) => ({
            groupId: id,
            groupType: 'normal',
            groupName: title,
            products: dishes.map((dish) => {
              // Sizes and tastes share one form with prices in fen, so a large portion is 2200,
              // its full price, and a taste is 0.
              const group = (name: string, choices: Choice[]) => ({
                name,
                options: choices.map(([choice, price]) => ({ name: choice, price: fen(price) })),
              })
              // The size group comes first and is there even without sizes: the noodles have two
              // groups, the dumplings one, with a single option at 1550.
              const optionGroups = [group('规格', variants(dish)), ...tasteGroups(dish, group)]
              return {
                productName: dish.title,
                imageUrl: picture(dish),
                price: fen(dish.price),
                stock: 0,
                optionGroups,
              }
            }),
          })),
        ],
      },
    },
    txld: {
      data: {
        shop: { shop_name: shop.name, shop_phone: shop.phone, shop_logo: 'dish-06.webp' },
        classify: categories.map(({ id, title, dishes }) => ({
          id,
          name: title,
          goods: dishes.map((dish) => ({
            goods_name: dish.title,
            goods_imgs: JSON.stringify([file(dish)]),
            goods_price: dish.price.toFixed(2),
            sizes: dish.sizes?.map(([name, price]) => ({ name, add_price: price - dish.price })),
          })),
        })),
      },
    },
    vd: {
      result: {
        shop: { shopName: shop.name, shopLogo: logo },
        cateList: categories.map(({ id, title }) => ({ cateId: id, cateName: title })),
        itemList: dishes.map((dish) => ({
          cateId: dish.category.id,
          itemName: dish.title,
          itemImg: picture(dish),
          price: fen(dish.price),
          stock: 50,
          skus: dish.sizes?.map(([title, price]) => ({ title, price: fen(price) })),
        })),
      },
    },
    lwm: {
      data: {
        shop_info: { shopname: shop.name, orderphone: shop.phone, shopimage: logo },
        foodtype: categories.map(({ id, title }) => ({ type_id: String(id), name: title })),
        foodlist: dishes.map((dish) => {
          // Prices are texts in yuan here, "18" for a small portion and "0" for a taste.
          const nature = (naturename: string, choices: Choice[]) => ({
            naturename,
            data: choices.map(([naturevalue, price]) => ({ naturevalue, price: String(price) })),
          })
          // Unlike 'qld', this shape sends a size group only when the dish has sizes. The
          // dumplings have an empty nature list, so their price stands in `price` alone.
          return {
            type_id: String(dish.category.id),
            name: dish.title,
            img: picture(dish),
            price: String(dish.price),
            stock: '0',
            nature: [...(dish.sizes ? [nature('规格', dish.sizes)] : []), ...tasteGroups(dish, nature)],
          }
        }),
      },
    },
    yb: {
      data: {
        storeInfo: { name: shop.name, tel: shop.phone, icon: logo },
        list: categories.map(({ id, title, dishes }) => ({
          id,
          name: title,
          isHot: 0,
          goods: dishes.map((dish) => ({
            name: dish.title,
            icon: picture(dish),
            price: String(dish.price),
            isUnlimited: 1,
            specs: dish.sizes?.map(([specsName, specsPrice]) => ({ specsName, specsPrice })),
            attrs: tasteGroups(dish, (name, choices) => ({ name, values: names(choices) })),
          })),
        })),
      },
    },
    tx: { shopId: 7, campusId: 1, domitoryId: 3 },
  }

  /** What the platforms answer when the console fetches a menu itself. */
  const answers = {
    blRooms: [{ id: 7, openid: 'sample', room_name: shop.name }],
    blItems: dishes.flatMap((dish) =>
      variants(dish).map(([size, price]) => ({
        name: dish.title,
        img: picture(dish),
        price: fen(price),
        skitemgroups_shortname: size,
        itemtag_id: dish.category.id,
        itemtag: { id: dish.category.id, name: dish.category.title },
        specs_obj: tasteGroups(dish, (title, choices) => ({ title, specs: names(choices), dict: {} })),
      })),
    ),
    aly: {
      shop: { shop_name: shop.name, mobile: shop.phone, logo },
      categories: categories.map(({ id, title, dishes }) => ({
        id,
        name: title,
        goods: dishes.map((dish) => ({
          name: dish.title,
          image: picture(dish),
          price: String(dish.price),
          stock: 50,
          skus: dish.sizes?.map(([name, price]) => ({ name, price })),
        })),
      })),
    },
    tx: {
      shop: { shopName: shop.name, phone: shop.phone, logoUrl: logo },
      menus: categories.map(({ id, title, dishes }) => ({
        menuId: id,
        menuName: title,
        dishes: dishes.map((dish) => {
          // Despite the name it shapes sizes too; both then differ only by tasteName, with prices
          // in fen.
          const taste = (tasteName: string, choices: Choice[]) => ({
            tasteName,
            items: choices.map(([itemName, price]) => ({ itemName, price: fen(price) })),
          })
          // Sizes come first, through variants(), so every dish has at least this group unless its
          // sizes are an empty list.
          const all = [taste('规格', variants(dish)), ...tasteGroups(dish, taste)]
          return { dishName: dish.title, picUrl: picture(dish), price: fen(dish.price), tastes: all }
        }),
      })),
    },
  }

  // The two links are added as they are, since JSON.stringify would put quotes around them. They
  // come last, so they would win over a menu of the same name. The "sample" they carry is the
  // value menuAnswer accepts as a room key or shop id.
  const pastes: Record<string, string> = {
    ...Object.fromEntries(Object.entries(menus).map(([name, menu]) => [name, JSON.stringify(menu)])),
    bl: `${host}/shop?room_key=sample&from=share`,
    aly: `${host}/shop?shopCode=sample&from=share`,
  }
  // The pastes are texts for the sample page; the answers stay objects for menuAnswer to pick
  // from. Both are built anew on each call, because the picture addresses depend on `host`.
  return { pastes, answers }
}

/** A menu of many dishes, fifty to a category. */
export const largeMenu = (count: number): SampleCategory[] =>
  Array.from({ length: Math.ceil(count / 50) }, (_, category) => ({
    id: category + 1,
    title: `分类${category + 1}`,
    dishes: Array.from({ length: Math.min(50, count - category * 50) }, (_, index) => {
      // Counts on across categories, so ids stay unique in the whole menu. For a count of 120
      // there are three categories of 50, 50 and 20 dishes, and the second starts at 51.
      const id = category * 50 + index + 1
      // Pictures go round from 1 to 30: dish 29 has picture 30, dish 30 has picture 1 again. The
      // dishes share the same two lists of sizes and tastes, so changing one in place would change
      // them all.
      return { id, title: `招牌菜${id}`, price: 18, picture: (id % 30) + 1, sizes, tastes }
    }),
  }))
