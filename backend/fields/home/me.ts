/*
 * Serves a member's own page: favourites, profile, the shares of a contract and wished-for
 * products. Favourites are kept on the shop and turned into cards when read. Profile changes and
 * shares are held in this function, by member number and by contract, and go when it goes. The
 * share routes check that the contract is the member's own before they read or add anything.
 */
import { body, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { customerShopsOf } from '../../records/customerShops'
import { accountOf } from '../../records/recruiting'
import type { Favourite } from '../../records/shop'
import { productTypes, wantedProductsOf } from '../../records/wantedProducts'

/** What a member's own page shows and keeps. */
export default function me(platform: Platform) {
  const { shop } = platform
  const { goods, shops } = shop
  const { currentOf, checkOwn } = customerShopsOf(platform)

  // Changes the member's record itself, so nothing has to be stored afterwards.
  platform.on('mine/modifymypicture', ({ data, member }) => {
    member.avatarUrl = data.imgurl
  })

  /** Job posts stand among the goods, without a size or a price. */
  const isJob = (mcid?: number) => goods.find(one => one.mcid === mcid)?.specs.length === 0
  // Makes a card of a favourite or of goods. Without a mcid it stands for the shop: the fallback
  // gives only an image, and name and price stay undefined. The shid must belong to a known shop,
  // or reading its trade throws. A member price of 12500 becomes 12.5. The distance is not
  // measured but follows the place in the list: 0.4, 1.4, 2.4.
  const cardOf = ({ shid, mcid }: Omit<Favourite, 'memberId'>, place: number) => {
    const merchant = shops.find(one => one.shid === shid)!
    const { name, img, specs } = goods.find(one => one.mcid === mcid) ?? { img: '🏪' }
    return {
      favoriteId: mcid ?? shid,
      industryId: isJob(mcid) ? 17 : merchant.hyid,
      merchantId: shid,
      merchantName: merchant.name,
      productId: mcid,
      productName: name,
      img,
      price: specs?.[0] && specs[0].prices.member / 1000,
      distance: 0.4 + place,
    }
  }
  // Works as a switch: a favourite that is already there is removed, a new one is added at the
  // end.
  const keep = ({ memberId, shid, mcid }: Favourite) => {
    const others = shop.favourites.filter(
      one => one.memberId !== memberId || one.shid !== shid || one.mcid !== mcid,
    )
    // If the filter took nothing out, the favourite was not there yet.
    const isNew = others.length === shop.favourites.length
    shop.favourites = isNew ? [...others, { memberId, shid, mcid }] : others
  }
  const keptBy = ({ memberId }: Member) => shop.favourites.filter(one => one.memberId === memberId)
  // A missing or zero productId becomes undefined, which marks the shop itself as the favourite.
  platform.on('mine/favorites', ({ data, member: { memberId } }) =>
    keep({ memberId, shid: Number(data.merchantId), mcid: Number(data.productId) || undefined }),
  )
  platform.on('mine/searchfavorites', ({ data, member }) => {
    needs(data, 'n112')
    // Tab 3 holds jobs, 2 other goods and 1 shops. The job test comes first, because a job has a
    // mcid as well.
    const tabOf = (mcid?: number) => (isJob(mcid) ? 3 : mcid ? 2 : 1)
    // The comparison is strict, so tablIdx has to arrive as a number.
    const ofTab = keptBy(member).filter(({ mcid }) => data.tablIdx === tabOf(mcid))
    // The search runs over the whole card as JSON, so the merchant's name and the numbers match as
    // well as the goods' name.
    const favorites = ofTab
      .map(cardOf)
      .filter(({ industryId }) => !data.inudstyId || industryId === Number(data.inudstyId))
      .filter(one => !data.search || JSON.stringify(one).includes(data.search))
    // New favourites are added at the end, so reversing puts the latest first. It must happen
    // before paging.
    if (Number(data.searchType) === 2) favorites.reverse()
    return { favorites: paged(favorites, data) }
  })
  // Since the favourite handed to keep is one that exists, keep can only remove it. Type 1 reads
  // ids as a shop, any other type as goods.
  platform.on('mine/removefavoritestravil', ({ data, member }) =>
    keep(
      keptBy(member).find(({ shid, mcid }) =>
        Number(data.type) === 1 ? !mcid && shid === Number(data.ids) : mcid === Number(data.ids),
      ) ?? refuse('该收藏已移除'),
    ),
  )
  platform.on('mine/guessyoulike', ({ data }) => {
    // These are places in the goods list, which therefore needs at least 134 entries. Goods no
    // longer on offer are left out after that.
    const liked = [60, 75, 101, 133].map(place => goods[place]!.mcid)
    const found = shop.offered().filter(({ mcid }) => liked.includes(mcid))
    return { guessLikes: paged(found, data).map(cardOf) }
  })

  const profiles = new Map<number, Record<string, string>>()
  // Saved values replace the defaults above them, and htrid comes last so that it always follows
  // the current shop.
  platform.on('web/myhome/profile/info', ({ member }) => ({
    username: member.uname,
    phone: member.phone,
    sfzhm: '',
    ...profiles.get(member.memberId),
    htrid: currentOf(member.memberId)?.htid,
  }))
  platform.on('web/myhome/profile/username/update', ({ data, member }) => {
    member.uname = data.username
  })
  // Each row gives the end of the path, the field sent and the field kept. The idCard route stores
  // its value as sfzhm, the name under which the profile is read.
  for (const [path, sent, kept] of [
    ['account', 'phone', 'phone'],
    ['idCard', 'idCard', 'sfzhm'],
  ] as const)
    platform.on(`web/myhome/profile/${path}/update`, ({ data, member }) => {
      if (path === 'account' && !/^1\d{10}$/.test(data.phone)) refuse('手机号格式不正确')
      // The earlier entry is spread first, so saving the phone does not lose the sfzhm. The
      // member's own record keeps its old phone.
      profiles.set(member.memberId, { ...profiles.get(member.memberId), [kept]: data[sent] })
    })

  // The shop that the member orders for.
  platform.on('web/dianpu', ({ data, member }) => {
    needs(data, 'type')
    return body({ code: 200, msg: '', result: { htrid: currentOf(member.memberId)?.htid } })
  })

  const shares: { contract: number; mcid: number }[] = []
  /** Since the start, of one goods or of all. */
  const sharesOf = (contract: unknown, mcid?: number) =>
    shares.filter(one => one.contract === Number(contract) && (!mcid || one.mcid === mcid)).length
  // The count begins at 3, so two shares of the contract reach the task of 5.
  platform.on('web/share/today_task', ({ data, member }) => {
    checkOwn(member.memberId, data.contract_id)
    needs(data, 'gr')
    return {
      actual_share_num: 3 + sharesOf(data.contract_id),
      share_task_num: 5,
      actual_reading_num: 10,
      reading_task_num: 20,
    }
  })
  platform.on('web/share/to_share', ({ data, member }) => {
    checkOwn(member.memberId, data.contract_id)
    if (!(data.gr || data.product_id)) refuse('请选择商品')
    // When just gr is sent, mcid becomes NaN. Such a share counts for the contract but for no
    // goods, since NaN equals nothing.
    shares.push({ contract: Number(data.contract_id), mcid: Number(data.product_id) })
  })
  platform.on('web/share/history_buy_list', ({ data, member }) => {
    checkOwn(member.memberId, data.contract_id)
    needs(data, 'sort')
    return [2, 21, 88].map((place, index) => {
      const { mcid, name, specs } = goods[place]!
      // Prices are in thousandths. A price of 4560 gives 456 cents, shown as 4.56, and 20 jin cost
      // 456 * 20 / 100 = 91.2. Multiplying whole cents avoids rounding errors.
      const cents = Math.round(specs[0]!.prices.member / 10)
      const jin = 20 * (index + 1)
      return {
        cpid: mcid,
        product_name: name,
        small_specs: '斤',
        small_specs_price: cents / 100,
        buy_num: jin,
        price: (cents * jin) / 100,
        share_num: index + sharesOf(data.contract_id, mcid),
        reading_num: index * 4,
      }
    })
  })

  const wanted = wantedProductsOf(platform)
  platform.on('web/myhome/product_type_list', () => productTypes)
  platform.on('web/myhome/put_new_product_by_text', ({ data, member }) => {
    needs(data, 'c58607', 'c58610', 'c58613', 'c58614', 'buy_channel')
    wanted.add({
      name: data.c58608,
      typeId: Number(data.c58609),
      spec: data.c58611,
      price: data.c58612,
      monthly: data.month_requirement,
      memberId: member.memberId,
    })
  })
  platform.on('web/myhome/put_new_product_by_img', ({ data, member }) => {
    needs(data, 'c58607', 'c58610', 'c58614')
    // The same field names mean other things than in the text form: c58609 is the price here and
    // the type there. Type and spec are stored as 0 and an empty text.
    const { c58608: name, c58609: price, month_requirement: monthly } = data
    wanted.add({ name, typeId: 0, spec: '', price, monthly, memberId: member.memberId })
  })

  // A member without a current shop appears under their own name and has no htid. The supplier's
  // entry needs a gysId.
  platform.on('web/myhome/my_query', ({ member }) => ({
    data1: [
      {
        mytitle: currentOf(member.memberId)?.dpmc ?? member.uname,
        myye: accountOf(platform, member.memberId).balance,
        qiankuan: 0,
        myimg: '🏪',
        htid: currentOf(member.memberId)?.htid,
      },
    ],
    data3: member.gysId ? [{ id: 1000095, name: '供应商汇总', lj: '' }] : [],
  }))
}
