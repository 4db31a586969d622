import { type Platform, refuse } from '../../platform'

/** Settings of the platform's staff and the member's cart style. */
export default function settings(platform: Platform) {
  let styles = [
    { styleId: 30184, styleName: '购物车', status: 1 },
    { styleId: 30185, styleName: '购物车和订单', status: 0 },
    { styleId: 30186, styleName: '隐藏', status: 0 },
  ]
  platform.on('member/style/shoppingCart', () => styles)
  platform.on('member/modify/shoppingCart', ({ data }) => {
    const chosen = Number(data.styleId)
    styles = styles.map(style => ({ ...style, status: style.styleId === chosen ? 1 : 0 }))
    return chosen
  })

  let received = {
    freshMerchantSwitch: 100,
    freshMerchantDuration: '24',
    unionMerchantSwitch: 101,
    unionMerchantDuration: '48',
  }
  platform.on('offline/param/autoReceiveOrderDuration', () => received)
  platform.on('offline/param/saveAutoReceiveOrderDuration', ({ data }) => {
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
  })
}
