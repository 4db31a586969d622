/*
 * Serves the products that customers want, together with the people and types they can be filtered
 * by, and checks survey submissions for a picture and a remark.
 */
import { done, type Platform, refuse } from '../../platform'
import { productTypes, wantedProductsOf } from '../../records/wantedProducts'

/** What sales staff collect from customers. */
export default function surveys(platform: Platform) {
  const { products } = wantedProductsOf(platform)

  platform.on('propaganda/getkhxqxcry1', () =>
    platform.members
      .filter(({ memberId }) => products.some(product => product.memberId === memberId))
      .map(({ memberId, uname }) => ({ ryid: memberId, name: uname })),
  )
  platform.on('propaganda/getkhxqxcdl', () => productTypes)
  platform.on('propaganda/getkhxqcplist', ({ data }) => {
    const { kssj, jssj, ssval, flid, zt, ryid } = data
    // "all" leaves the filter open; other text is converted, so "3" fits 3.
    const fits = (chosen: string, value: number) => chosen === 'all' || Number(chosen) === value
    // Both end days are included. Days are compared as text, so kssj and jssj need the same format
    // as day. For zt, a listed product counts as 100 and an unlisted one as 101.
    return products
      .filter(({ day, name }) => day >= kssj && day <= jssj && name.includes(ssval))
      .filter(({ typeId, memberId }) => fits(flid, typeId) && fits(ryid, memberId))
      .filter(({ listed }) => fits(zt, listed ? 100 : 101))
      .map(({ name, spec, price, monthly }) => ({
        name,
        guige: spec,
        jingjia: price,
        yuexuqiu: monthly,
      }))
  })

  platform.on('propaganda/addsccd', ({ data }) => {
    if (!data.tp || !data.bz) refuse('图片或备注不能为空')
    return done('提交成功')
  })
}
