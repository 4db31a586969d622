/*
 * Reports the sales of fresh goods within one big class, one row per goods, along with the
 * merchant and small class lists such a report is narrowed by. A request is checked for its needed
 * fields, the sales between two days are filtered and grouped by goods, and line turns each group
 * into a row. The row keys are the Chinese column titles themselves, so renaming one changes the
 * answer.
 */
import { type Call, needs, type Platform } from '../../platform'
import { smallClasses } from '../../records/goods'
import { amount, fees, groups, type Sale, salesBetween, total } from '../../records/sales'
import { merchantsOf, rowsOrNone } from './statistics'

/**
 * The whole must not be 0, as the result would read NaN% or Infinity%. A part of 5 in 200 gives
 * 2.50%.
 */
const percent = (part: number, whole: number) => `${((100 * part) / whole).toFixed(2)}%`

/** The sales of one category, goods by goods. */
export default function goodsSales(platform: Platform) {
  const { shops, fresh: goods } = platform.shop

  // Needs at least one sale. Sales are grouped by goods, not by spec, so the unit and size shown
  // are those of the group's first sale.
  function line(sales: Sale[]) {
    const [{ goods, spec }] = sales as [Sale]
    // Converts packs to units before adding: 2 packs of 10 and 1 of 5 make 25, which is also what
    // the average price is divided by.
    const quantity = total(sales, ({ quantity, spec }) => quantity * spec.units)
    const sold = total(sales, amount)
    const { 服务费, 包邮费 } = fees(sales)
    return {
      供应商: shops.find(({ shid }) => shid === goods.shid)!.name,
      产品名称: goods.name,
      数量: quantity,
      单位: spec.zxdw,
      均价: sold / quantity,
      金额: sold,
      规格: `${spec.smsl}${spec.smdw}`,
      重量: quantity,
      服务费,
      服务费占比: percent(服务费, sold),
      包邮费,
      包邮费占比: percent(包邮费, sold),
    }
  }

  // Both report names below share this handler. The big class is required, since a missing one
  // becomes NaN and matches nothing, while small class, shop and store narrow the sales only when
  // sent.
  const sold = ({ data }: Call) => {
    needs(data, 'ccno', 'companyid', 'suoid')
    return rowsOrNone(
      groups(
        salesBetween(platform, data.c57863.slice(0, 10), data.c54612.slice(0, 10)).filter(
          ({ goods, store }) =>
            goods.bigClass === Number(data.c51371) &&
            (!data.c54611 || goods.smallClass === Number(data.c54611)) &&
            (!data.shid || goods.shid === Number(data.shid)) &&
            (!data.xiaoquid || store.offlineStoreId === Number(data.xiaoquid)) &&
            goods.name.includes(data.c51372),
        ),
        ({ goods }) => goods.mcid,
      ).map(line),
    )
  }
  platform.on('sj10g508_tyd', sold)
  platform.on('10g508', sold)

  platform.on('offline/n102MerchantList', ({ data }) =>
    rowsOrNone(
      merchantsOf(shops).filter(({ shid }) =>
        goods.some(
          each => each.shid === Number(shid) && (!data.dlid || each.bigClass === Number(data.dlid)),
        ),
      ),
    ),
  )
  platform.on('09g802', ({ data }) => {
    needs(data, 'companyid', 'suoid')
    return rowsOrNone(
      smallClasses(Number(data.c52023)).map(({ id, text }) => ({ ID: id, TEXT: text })),
    )
  })
}
