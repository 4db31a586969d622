/*
 * Manages the places a member orders for. A binding ties a member to a shop or private address by
 * htid, and one binding of each member is current. Whatever may change the current place goes
 * through deliverTo, which points the buyer's deliveries at it and hands over its coupons.
 * Registering creates a place and then binds it like an existing one. Details that do not fit a
 * shop's record are kept beside it by htid.
 */
import { today } from '../../../src/common/period'
import { body, done, type Platform, refuse } from '../../platform'
import { addressChangesOf } from '../../records/addressChanges'
import { deliverBuyerTo } from '../../records/buyers'
import { communityRanges } from '../../records/communityRanges'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'
import { kilometres } from '../../records/fronts'
import { partsOfRegion, regions } from '../../records/regions'

/** The shops and private addresses that goods are delivered to, and who orders for them. */
export default function places(platform: Platform) {
  const { shops, bindings, find: shop, currentOf } = customerShopsOf(platform)
  // One counter serves both bindings and new places. The first registration takes 9001 as its htid
  // and 9002 for the binding.
  let nextId = 9001

  const own = (memberId: number) => bindings.filter(one => one.memberId === memberId)
  // Searches the member's own bindings only, so a rid of somebody else is refused like an unknown
  // one.
  const binding = (memberId: number, rid: unknown) =>
    own(memberId).find(({ id }) => id === Number(rid)) ?? refuse('没有绑定这个门店')

  // Takes province, city and district in this order, because each is looked up among the parts of
  // the one before. An unknown id gives an empty text, and the result has as many names as ids
  // were given.
  const regionName = (...ids: unknown[]) => {
    const levels = [regions, partsOfRegion(ids[0]), partsOfRegion(ids[1])]
    return ids.map((id, level) => levels[level]!.find(one => one.id === Number(id))?.name ?? '')
  }

  /** The cart delivers to the current place, and what that has been given without an account is the member's. */
  function deliverTo(memberId: number) {
    // Coupons given to a place carry its htid where the member's number would stand. They pass to
    // the member as soon as the place is current.
    const place = currentOf(memberId)
    deliverBuyerTo(platform.shop, memberId, place)
    for (const coupon of platform.shop.coupons)
      if (coupon.memberId === place?.htid) coupon.memberId = memberId
  }

  function bind(memberId: number, htid: number) {
    // The first binding becomes current and later ones do not. The arguments are evaluated before
    // the push, so the new binding does not count itself.
    bindings.push({ id: nextId++, memberId, htid, current: !own(memberId).length })
    deliverTo(memberId)
  }

  platform.on('web/myhome/store/list', ({ member }) =>
    own(member.memberId).map(({ id, htid, current }) => {
      // Each binding must point to a known shop, or the whole list fails. Places are therefore
      // never to be removed while bound.
      const { dpmc, lxr, lxdh, kind, shdz, shenid, shiid, xid } = shop(htid)!
      return {
        id,
        htid,
        a1: dpmc,
        a2: current ? '正常' : '',
        a3: shdz,
        a4: lxr,
        a5: lxdh,
        a6: dpmc,
        a7: lxdh,
        dzLx: kind,
        detailaddress: regionName(shenid, shiid, xid).join(''),
      }
    }),
  )

  platform.on('web/myhome/store/switch', ({ data, member }) => {
    const chosen = binding(member.memberId, data.rid)
    // Goes over all of the member's bindings, so that exactly one stays current. This has to come
    // before deliverTo, which reads the current place.
    for (const one of own(member.memberId)) one.current = one === chosen
    deliverTo(member.memberId)
  })

  // Both paths remove just the binding and differ in their message; the shop's record stays. The
  // current one cannot go, so a member who has bindings keeps a current place, and a sole binding
  // cannot be removed.
  for (const path of ['unbind', 'delete'])
    platform.on(`web/myhome/store/${path}`, ({ data, member }) => {
      const chosen = binding(member.memberId, data.rid)
      if (chosen.current) refuse('当前门店不能解绑，请先切换到其他门店')
      bindings.splice(bindings.indexOf(chosen), 1)
      return done(path === 'unbind' ? '解绑成功' : '删除成功')
    })

  platform.on('web/myhome/store/search', ({ data }) => {
    // The phone must match in full. Finding nothing is still an answer with code 200, an empty
    // list and its own message.
    const found = shops.filter(({ lxdh }) => lxdh === data.phone)
    return body({
      code: 200,
      msg: found.length ? `找到 ${found.length} 个门店` : '没有用这个手机号登记的门店',
      data: found.map(({ htid, dpmc, kind, shdz, shenid, shiid, xid, lxr, lxdh }) => ({
        id: htid,
        a1: dpmc,
        a2: `KH${htid}`,
        yhlx: kind === '个人地址' ? 1910 : 1909,
        a3: shdz,
        dzms: regionName(shenid, shiid, xid).join(''),
        a4: lxr,
        a5: lxdh,
        name: String(htid),
        value: '',
      })),
    })
  })

  platform.on('web/myhome/store/bind', ({ data, member }) => {
    const chosen = shop(data.htid) ?? refuse('请先选择要绑定的门店')
    // Without this check the same shop would be listed twice for the member, and the bindings
    // could differ in which is current.
    if (own(member.memberId).some(({ htid }) => htid === chosen.htid)) refuse('已绑定过这个门店')
    bind(member.memberId, chosen.htid)
  })

  platform.on('web/myhome/profile/get', ({ data }) => {
    const { kind: _, ...profile } = shop(data.htid) ?? refuse('没有这个门店的资料')
    const [shenmc, shimc, xmc] = regionName(profile.shenid, profile.shiid, profile.xid)
    const { htid, dpmc, lxdh, shdz, mtz } = profile
    const info = {
      rid: htid + 6000,
      khmc: dpmc,
      dhhm: lxdh,
      sfz: '',
      dzmc: dpmc,
      dzms: '',
      xxdz: shdz,
      qu: xmc,
      wjlj: mtz,
    }
    // Later parts win: defaults, then what the account's form saved, then the shop's own fields,
    // and last the names of its regions. The map is declared further down, which works because
    // this runs on a request, after the whole function has run.
    return { ...info, ...infos.get(htid), ...profile, shenmc, shimc, xmc }
  })

  /** What is known of the customer beside the shop, by contract. */
  const infos = new Map<number, object>()
  // Lets through the fields that the first shop has, apart from ids, kind, dates and locks, which
  // a form must not set. The list of shops may not be empty.
  const written = (data: Record<string, unknown>) =>
    Object.fromEntries(
      Object.entries(data).filter(
        ([name]) =>
          name in shops[0]! &&
          !/^(htid|dprid|kind|khlx|htsj|ryId|tkdid|lockedAt|lockedBy)$/.test(name),
      ),
    ) as Partial<CustomerShop>

  /** The account's own form has names of its own for what it shares with that of a place. */
  function ofAccount(data: Record<string, string>) {
    // Both refusals come before infos is written, so a refused form leaves nothing behind.
    const { khmc: dpmc, dhhm: lxdh, xxdz: shdz, wjlj, qu, sfz, dzmc, dzms } = data
    if (!dpmc) refuse('请填写客户名称')
    const { shiid, xid: former } = shop(data.htid) ?? refuse('没有这个门店的资料')
    infos.set(Number(data.htid), { sfz, dzmc, dzms })
    // The form sends the district's name, which is looked up within the shop's present city. An
    // unknown name keeps the former district.
    const xid = partsOfRegion(shiid).find(({ name }) => name === qu)?.id ?? former
    // Cuts the image's path down to what follows the fixed folder; a path without that folder
    // stays as it is.
    return { dpmc, lxdh, shdz, mtz: wjlj!.replace(/^.*\/Corvid\//, ''), xid }
  }
  platform.on('web/myhome/profile/info/update', ({ data }) => {
    const isOfAccount = 'khmc' in data
    // The translated fields come last and win over the raw ones. For a place's form the condition
    // is false, and spreading false adds nothing.
    const typed = { ...data, ...(isOfAccount && ofAccount(data)) }
    const place = addressChangesOf(platform).correct(data.htid, written(typed))
    // A private address is called after whoever receives there.
    if (place.kind === '个人地址' && !isOfAccount) place.dpmc = place.lxr || place.dpmc
    return done('保存成功')
  })

  function register(memberId: number, kind: CustomerShop['kind'], data: Record<string, unknown>) {
    const texts = { gender: '', cfwz: '', zdmj: '', mtz: '' }
    // The first shop serves as a pattern for the fields of a new one. Its htid is taken out, and
    // its texts, tkdid and lock are blanked so that they do not carry over.
    const { htid: _, ...blank } = { ...shops[0]!, ...texts, tkdid: 0, lockedAt: '', lockedBy: '' }
    const htid = nextId++
    const since = { htsj: today(), khlx: kind === '个人地址' ? '家庭' : '餐馆' }
    // The ids and the kind come last, so nothing before them can replace them. An htid of 9001
    // gives the dprid 12001.
    shops.push({ ...blank, ...since, ...written(data), htid, dprid: htid + 3000, kind })
    bind(memberId, htid)
    return done('新增成功')
  }
  platform.on('web/myhome/register', ({ data, member }) => {
    if (!data.dpmc) refuse('请填写店铺名称')
    return register(member.memberId, '企业地址', data)
  })
  platform.on('web/myhome/register/registerNearbyCommunity', ({ data, member }) => {
    const { shr, xxdz, province, city, quid } = data
    if (!shr) refuse('请填写收货人')
    // This form has other names for the same fields. The receiver becomes both the contact and the
    // name of the place.
    const fields = { dpmc: shr, lxr: shr, shdz: xxdz, shenid: province, shiid: city, xid: quid }
    return register(member.memberId, '个人地址', { ...data, ...fields })
  })

  platform.on('web/myhome/selectNearbyCommunity', ({ data: { jd, wd } }) => {
    const metres = (point: { longitude: number; latitude: number }) =>
      1000 * kilometres({ longitude: Number(jd), latitude: Number(wd) }, point)
    // Takes the first community whose range covers the point, not the nearest. A distance of 0.8
    // kilometres is 800 metres and fits a range of 1000. If none fits, the answer is undefined.
    const near = platform
      .keep(communityRanges)
      .find(range => metres(range) <= Number(range.communityRange))
    return near && { id: near.communityId, addr: near.communityAddress, xqmc: near.communityName }
  })

  platform.on('web/myhome/area', ({ data }) =>
    partsOfRegion(data.shi).map(({ id, name }) => ({ id, name })),
  )
  platform.on('merchant/base/province/list', () =>
    regions.map(({ id, name }) => ({ province_id: id, province_name: name })),
  )
  platform.on('merchant/base/city/list', ({ data }) =>
    partsOfRegion(data.province_id).map(({ id, name }) => ({ city_id: id, city_name: name })),
  )
  platform.on('merchant/base/county/list', ({ data }) =>
    partsOfRegion(data.city_id).map(({ id, name }) => ({ county_id: id, county_name: name })),
  )
}
