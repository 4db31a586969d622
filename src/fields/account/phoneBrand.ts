/** In this order: some user agents name several. */
const brands: [RegExp, string][] = [
  [/iphone|ipad|ipod/, 'iphone'],
  [/huawei|honor/, 'huawei'],
  [/oppo|pacm00/, 'oppo'],
  [/vivo/, 'vivo'],
  [/mi\s|redmi|mix\s|xiaomi/, 'xiaomi'],
]

export const judeBrand = (userAgent: string) =>
  brands.find(([pattern]) => pattern.test(userAgent.toLowerCase()))?.[1] ?? 'other'
