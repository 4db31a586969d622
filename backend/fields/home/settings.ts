/*
 * Keeps three groups of settings: each member's cart style, the times for accepting orders and the
 * modules of the home page. They are held in this function and start from fixed values. Changing a
 * module may also change the image of the trade with the same name in the merchants' records.
 */
import { type Platform, refuse } from '../../platform'
import { merchantsOf } from '../../records/merchants'

/** Settings of the platform's staff and the member's cart style. */
export default function settings(platform: Platform) {
  const { industries } = merchantsOf(platform)
  // The numbers run from 30184 to 30186 in the order of the names.
  const styles = ['购物车', '购物车和订单', '隐藏'].map((styleName, place) => ({
    styleId: 30184 + place,
    styleName,
  }))
  /** By member number. */
  const chosen = new Map<number, number>()
  // A member who has not chosen gets the first style.
  platform.on('member/style/shoppingCart', ({ member }) => {
    const own = chosen.get(member.memberId) ?? styles[0]!.styleId
    return styles.map(style => ({ ...style, status: style.styleId === own ? 1 : 0 }))
  })
  platform.on('member/modify/shoppingCart', ({ data, member }) => {
    chosen.set(member.memberId, Number(data.styleId))
    return Number(data.styleId)
  })

  let received = {
    freshMerchantSwitch: 100,
    freshMerchantDuration: '24',
    unionMerchantSwitch: 101,
    unionMerchantDuration: '48',
  }
  // The variable is read on each request, which matters because saving replaces the object.
  platform.on('offline/param/autoReceiveOrderDuration', () => received)
  platform.on('offline/param/saveAutoReceiveOrderDuration', ({ data }) => {
    // Written as a negation so that a missing duration or a text, which become NaN, is refused
    // too.
    if (!(Number(data.freshMerchantDuration) > 0)) refuse('接单时间必须大于0')
    received = { ...received, ...data }
  })

  const modules = ['生鲜', '餐饮', '桶装水', '酒店', '家政'].map((moduleName, index) => ({
    moduleId: index + 1,
    moduleName,
    moduleRoute: `/pages/module/${index + 1}`,
    isqiyong: index === 4 ? 101 : 100,
    photo: index ? '' : '🥬 新鲜到家',
    img: ['🥬', '🍜', '💧', '🏨', ''][index]!,
  }))
  platform.on('offline/getSystem', () => modules)
  platform.on('offline/UpdateSystem', ({ data }) => {
    const module = modules.find(({ moduleId }) => moduleId === Number(data.moduleId))
    if (!module) return refuse('模块不存在')
    Object.assign(module, data)
    // Looked up after the change, so a renamed module finds the trade by its new name. An empty
    // image leaves the trade's own in place.
    const industry = industries.find(({ name }) => name === module.moduleName)
    if (industry) industry.img = module.img || industry.img
  })
}
