/*
 * Takes reports of goods that are cheaper elsewhere, shows them to members and lets staff judge
 * them. The handlers share one array of records and change it in place, so a new or judged report
 * shows up in the next list or count. A saved report starts in state 1470, and judging moves it to
 * 1471 or 1472; a valid one also brings its reporter a coupon. The handlers at the end edit the
 * sets of excluded specs, small classes and grades, which are consulted when a report is saved.
 */
import { divide, round, sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { body, done, needs, type Platform, paged, refuse } from '../platform'
import { isGuest } from '../records/accounts'
import { type Bounty, bountiesOf } from '../records/bounties'
import { findSpec, idsOf, priceOf, yuan } from '../records/cart'
import { grantCoupon, PLATFORM } from '../records/coupons'
import { customerShopsOf } from '../records/customerShops'
import { excludedClasses, exclusions, gradeOf, gradesOf } from '../records/exclusions'
import { bigClasses, EVERYTHING, smallClasses } from '../records/goods'
import { timeText } from '../records/orders'

/**
 * Used twice when a report is found valid: as the reward noted on the record and as the amount of
 * the coupon. Both have to stay equal, or the totals for staff would differ from what was granted.
 */
const REWARD = 10
/**
 * Not a state of a record but the choice in the staff list that turns the state filter off.
 */
const ALL = 1469
const stateNames = { 1467: '待复审', 1470: '审核中', 1471: '通过', 1472: '无效' }

/** Who finds a goods cheaper elsewhere reports it; whoever is right gets a coupon. */
export default function bounties(platform: Platform) {
  const { shop } = platform
  const records = bountiesOf(platform)
  const excluded = platform.keep(exclusions)
  // Goods, shops and members are looked up at each call and may be gone by then, so readers use ?.
  // and leave the field out instead of failing on an old report.
  const goodsOf = ({ mcid }: Bounty) => shop.goods.find(goods => goods.mcid === mcid)
  const shopName = (shid: number) => shop.shops.find(one => one.shid === shid)?.name
  const reporter = ({ memberId }: Bounty) =>
    platform.members.find(member => member.memberId === memberId)
  // Compares the times as text with the later one first, which works as long as the times share
  // one format that sorts by date.
  const newest = (one: Bounty, other: Bounty) => other.submitted.localeCompare(one.submitted)

  platform.on('xuanshang/weblist', ({ data, member }) => {
    // A missing state or shid lets all reports through, and myde 100 narrows them to the member's
    // own. The filters also make a new array, so the sort doesn't reorder the shared records.
    const found = records
      .filter(({ state }) => !data.state || state === Number(data.state))
      .filter(({ shid }) => !data.shid || shid === Number(data.shid))
      .filter(({ memberId }) => Number(data.myde) !== 100 || memberId === member.memberId)
      .sort(newest)
    const list = paged(found, data).map(one => ({
      id: one.sqid,
      mtz: goodsOf(one)?.img,
      lxdh: reporter(one)?.phone,
      titime: one.submitted,
      cpmc: goodsOf(one)?.name,
      jine: one.reward,
      state: one.state,
    }))
    return body({ code: 200, msg: '', list })
  })
  const count = (state: Bounty['state']) => records.filter(one => one.state === state).length
  platform.on('xuanshang/webCount', () =>
    body({ code: 200, msg: '', reslut: { youxiao: count(1471), wuxiao: count(1472) } }),
  )
  // An id that isn't a number becomes NaN, equals no sqid and is refused. Callers use the result
  // without a check, so refuse must not return.
  const find = (id: unknown) =>
    records.find(({ sqid }) => sqid === Number(id)) ?? refuse('没有这个悬赏')
  const ownPrice = (one: Bounty) => {
    // When the spec no longer exists this gives undefined, and spreading that into an answer adds
    // no fields.
    const spec = findSpec(shop, one.cphtid)?.spec
    return spec && { velmorajine: yuan(priceOf(spec, 'member')), ggdw: `${spec.smsl}${spec.smdw}` }
  }
  platform.on('xuanshang/datail', ({ data }) => {
    const one = find(data.xsid)
    const bean = {
      ...ownPrice(one),
      tijiaosj: one.submitted,
      tijiaoren: reporter(one)?.uname,
      jianglijine: one.reward,
      shanghu: shopName(one.shid),
      cpmc: goodsOf(one)?.name,
      qitapintaije: one.otherPrice,
      velmoratp: one.otherPicture,
    }
    return body({ code: 200, msg: '', bean })
  })

  platform.on('n15783/997001', ({ data }) => {
    needs(data, 'cphtid')
    // It names the spec that somebody has tapped.
    const { goods } = findSpec(shop, Number(data.mcid)) ?? refuse('商品已下架')
    // Kept in the order of the specs, so that place finds the price of the same spec below. The
    // lowest one is repeated on each row: prices of 12, 9 and 30 put 9 on all three.
    const prices = goods.specs.map(spec => yuan(priceOf(spec, 'member')))
    return {
      data1: [{ mcname: goods.name, img: goods.img }],
      data2: [{ shjc: shopName(goods.shid) }],
      data3: goods.specs.map((spec, place) => ({
        cphtid: spec.cphtid,
        cpmcid: goods.mcid,
        guige: `${spec.smsl}${spec.smdw}`,
        单规格价格: prices[place],
        最小Velmora金额: Math.min(...prices),
      })),
    }
  })
  platform.on('n15783/save', ({ data, member }) => {
    needs(data, 'dh', 'htid', 'lxr', 'pt', 'xshdid', 'ydj', 'yxdj')
    // Reports and rewards hang on the memberId, so guests are sent to log in before anything is
    // looked up.
    if (isGuest(member)) refuse('请先登录', 401)
    const found = findSpec(shop, Number(data.cphtid)) ?? refuse('请选择规格')
    const { goods, spec } = found
    // The call names both the goods and the spec; a spec that belongs to other goods is turned
    // away.
    if (goods.mcid !== Number(data.mcid)) refuse('没有这个商品')
    // One match is enough: the spec itself, its small class or the grade of its goods.
    if (
      excluded.goods.has(spec.cphtid) ||
      excluded.smallClasses.has(goods.smallClass) ||
      excluded.grades.has(gradeOf(goods).id)
    )
      refuse('该商品不参与悬赏')
    // A member can have one open report for each spec. A report that was already judged doesn't
    // block a new one, and neither does an open one of somebody else.
    const waits = records.some(
      ({ cphtid, memberId, state }) =>
        cphtid === spec.cphtid && memberId === member.memberId && [1467, 1470].includes(state),
    )
    if (waits) refuse('您已提交过该商品的悬赏，请等待审核')
    // The new sqid is one above the highest so far, so 3 and 7 are followed by 8. Shop and picture
    // are copied from the goods as they are now.
    records.push({
      sqid: 1 + Math.max(...records.map(({ sqid }) => sqid)),
      mcid: goods.mcid,
      shid: goods.shid,
      cphtid: spec.cphtid,
      memberId: member.memberId,
      state: 1470,
      submitted: timeText(Date.now()),
      remark: '',
      reward: 0,
      ownPicture: goods.img,
      otherPicture: String(data.img ?? ''),
      otherPlatform: String(data.pt),
      otherPrice: Number(data.xdj),
    })
    return done('提交成功，请等待审核')
  })

  // Staff judge the reports. These calls succeed with 100.
  const judged = (data: unknown, msg = '操作成功') => body({ code: 100, msg, data })
  platform.on('xuanshangling/huodonglbhz', ({ data }) => {
    needs(data, 'xslid')
    // Judging notes REWARD on valid reports and 0 on the others, so the rewards can be added up
    // without looking at the states.
    return judged({
      zongsl: records.length,
      yifafangjine: sum(records.map(({ reward }) => reward)),
      weishenhe: count(1470),
      weifuhesl: count(1467),
      tongguosl: count(1471),
      wuxiaosl: count(1472),
    })
  })
  platform.on('xuanshangling/huodonglb', ({ data }) => {
    needs(data, 'xslid')
    // The search looks at the shop's name, not at the goods. A report whose shop can't be found is
    // dropped even when nothing is searched for.
    const rows = records
      .filter(({ state }) => Number(data.stateid) === ALL || state === Number(data.stateid))
      .filter(({ shid }) => shopName(shid)?.includes(data.searchValue ?? ''))
      .sort(newest)
    return judged(
      paged(rows, data).map(one => {
        const address = customerShopsOf(platform).currentOf(one.memberId)
        // Orders in whatever state count here, since only the member is compared.
        const orders = shop.orders.filter(({ memberId }) => memberId === one.memberId)
        // Two orders of 30 and 50 show 40 below. Without orders the count of 0 is shown itself,
        // which avoids a division by zero.
        const spent = sum(orders.map(({ amount }) => amount))
        return {
          sqid: one.sqid,
          shenhestateid: one.state,
          shenhestate: stateNames[one.state],
          cpmc: goodsOf(one)?.name,
          dpmc: address?.dpmc ?? reporter(one)?.uname,
          quyu: address?.shdz.slice(0, 3),
          xiadancs: orders.length,
          // On average, as it is called there.
          xiadanje: orders.length && round(divide(spent, orders.length)),
          tijiaosj: one.submitted,
          shenhebeizhu: one.remark,
          shanghu: shopName(one.shid),
        }
      }),
    )
  })
  platform.on('business/getxsmx', ({ data }) => {
    // The cpid and htid in this answer are what the judging call expects back along with the sqid.
    const one = find(data.sqid)
    return {
      ...ownPrice(one),
      sqid: one.sqid,
      cpid: one.mcid,
      htid: one.cphtid,
      cpmc: goodsOf(one)?.name,
      shanghu: shopName(one.shid),
      tijiaoren: reporter(one)?.uname,
      tijiaosj: one.submitted,
      pt: one.otherPlatform,
      qitapintaije: one.otherPrice,
      shenhestateid: one.state,
      shenhestate: stateNames[one.state],
      shenhebeizhu: one.remark,
      vlmimg: one.ownPicture,
      yimg: one.otherPicture,
    }
  })
  platform.on('xuanshangling/huodongsh', ({ data }) => {
    const one = find(data.sqid)
    // Goods and spec must match the report, so a form that was filled in for another report can't
    // judge this one.
    if (one.mcid !== Number(data.cpid) || one.cphtid !== Number(data.htid)) refuse('没有这个商品')
    // A judged report stays judged. This also keeps a repeated call from granting a second coupon.
    if (![1467, 1470].includes(one.state)) refuse('该悬赏已审核')
    // Anything but 100 counts as a rejection, also a missing type.
    const valid = Number(data.type) === 100
    Object.assign(one, {
      state: valid ? 1471 : 1472,
      remark: data.beizhu ?? '',
      reward: valid ? REWARD : 0,
    })
    // The coupon has no threshold and is already claimed, so the reporter needn't fetch it.
    if (valid)
      grantCoupon(shop, one.memberId, {
        type: PLATFORM,
        merchantId: -1,
        tradeId: '',
        name: '悬赏奖励券',
        notes: '无门槛',
        amount: REWARD,
        threshold: 0,
        claimed: true,
        until: shiftDays(today(), 374),
      })
    return judged(null, '审核成功')
  })

  // What can't be reported.
  const big = bigClasses.filter(({ id }) => id !== EVERYTHING)
  // One row for each spec, built anew at each call so that it follows what is on offer. The size
  // is part of the name, and the search below therefore matches sizes too.
  const rows = () =>
    shop
      .offered(1)
      .flatMap(({ name, img, specs }) =>
        specs.map(({ cphtid, smsl, smdw }) => ({ cphtid, name: `${name} ${smsl}${smdw}`, img })),
      )
  const family = 'notRewardSetting/'
  platform.on(`${family}selectCpJs`, () => ({
    zongshu: rows().length,
    buxuanshang: excluded.goods.size,
  }))
  platform.on(`${family}selectNotRewardSettingDl`, () =>
    excludedClasses(excluded.smallClasses, excluded.grades),
  )
  // Lists just the excluded specs that are among the offered rows; others stay in the set without
  // showing up here.
  platform.on(`${family}selectNotRewardSettingCp`, () =>
    rows().filter(({ cphtid }) => excluded.goods.has(cphtid)),
  )
  // The name filter is skipped when cpName is the number 5. At most 60 rows are returned, so a
  // longer list has to be narrowed by name.
  platform.on(`${family}selectRewardSettingCp`, ({ data }) =>
    rows()
      .filter(({ cphtid }) => !excluded.goods.has(cphtid))
      .filter(({ name }) => data.cpName === 5 || name.includes(data.cpName))
      .slice(0, 60),
  )
  platform.on(`${family}selectDl`, () =>
    big.map(({ id, text }) => ({ big_type_id: id, big_type_name: text })),
  )
  platform.on(`${family}selectXl`, ({ data }) =>
    smallClasses(Number(data.big_type_id)).map(({ id, text }) => ({
      small_type_id: id,
      small_type_name: text,
    })),
  )
  platform.on(`${family}selectPj`, ({ data }) => gradesOf(Number(data.dlId)))
  // Pairs each live set with the ids sent for it, so that adding and deleting read a call in the
  // same way. Ids of products count only when type is 2.
  const sets = (data: Record<string, unknown>) =>
    [
      [excluded.goods, Number(data.type) === 2 ? data.cpIds : ''],
      [excluded.smallClasses, data.xlIds],
      [excluded.grades, data.pjIds],
    ] as const
  platform.on(`${family}setUpCategory`, ({ data }) => {
    // Adding an id twice changes nothing. Reports that were saved earlier stay open, because the
    // exclusions are checked just at saving.
    for (const [set, ids] of sets(data)) for (const id of idsOf(ids)) set.add(id)
  })
  platform.on(`${family}deleteCategory`, ({ data }) => {
    for (const [set, ids] of sets(data)) for (const id of idsOf(ids)) set.delete(id)
  })
}
