import type { Amount } from '@/common/amount'
import { gradeMark, type Label } from '@/common/labels/label'
import type { PrintPacing } from '@/common/labels/printer'

/** These printers take their slices without a rest. */
export const swift: PrintPacing = { slicePauseMs: 0, labelPauseMs: 300 }

/** A package that the factory prepares for the order of a self-service store. */
export interface StoreOrderLabel {
  ggname: string
  riqi: string
  xuhao: number | string
  mcname: string
  mcCode: string | number
  chehao: string
  zizhudian: string
  bgxuhao: string | number
}

export const storeOrderLabel = (label: StoreOrderLabel): Label => ({
  size: [60, 40],
  texts: [
    [20, 40, 1, 1, label.ggname],
    [160, 40, 1, 1, `日期:${label.riqi}`],
    [400, 40, 1, 1, label.xuhao],
    [20, 80, 1, 1, label.mcname],
    [50, 110, 4, 4, label.mcCode],
    [50, 200, 2, 2, label.chehao],
    [50, 260, 1, 1, label.zizhudian],
    [300, 260, 1, 1, label.bgxuhao],
  ],
})

/** A package of a merchant's goods for one customer. */
export interface MerchantLabel {
  xuhao: string | number
  guige: string
  riqi: string
  cpmc: string
  bianma: string | number
  chehao: string
  khname: string
  chexuhao: string | number
}

export const merchantLabel = (label: MerchantLabel): Label => ({
  size: [60, 40],
  texts: [
    [100, 40, 2, 2, `序号:${label.xuhao}`],
    [100, 90, 1, 1, `${label.guige}   ${label.riqi}`],
    [100, 130, 1, 1, label.cpmc],
    [100, 170, 2, 2, label.bianma],
    [100, 220, 2, 2, label.chehao],
    [100, 270, 1, 1, `${label.khname}   ${label.chexuhao}`],
  ],
})

/** A crate of vegetables. */
export interface CrateLabel {
  gg: string
  rq: string
  cpName: string
  bm: string | number
  shName: string
}

export const crateLabel = ({ gg, rq, cpName, bm, shName }: CrateLabel): Label => ({
  size: [60, 40],
  texts: [
    [100, 50, 1, 1, `${gg}  ${rq}`],
    [100, 90, 1, 1, cpName],
    [150, 140, 2, 2, bm],
    [150, 190, 2, 2, shName],
    [100, 240, 1, 1, ' '],
  ],
})

/** Goods for one kind of customer. */
export interface CustomerTypeLabel {
  danxuhao: number
  total: number
  ggcode: string
  cpname: string
  cpcode: string
  guige: string
  /** Grade. */
  djname: string
  riqi: string
  shName: string
  /** In the store, and ordered ahead. */
  mdprice: Amount
  ydprice: Amount
  n000069id: string | number
  lxname: string
  /** Families and companies order without a shop. */
  dpname: string
  gzdname: string
}

/** A longer shop name runs into what stands beside it. */
const SHORT = 6

export const customerLabel = (label: CustomerTypeLabel): Label => {
  const shop = `店铺:${label.dpname}`
  const long = Array.from(label.dpname).length > SHORT
  return {
    size: [60, 40],
    texts: [
      [20, 20, 1, 1, `${label.danxuhao}/${label.total}`],
      [300, 20, 1, 1, label.danxuhao],
      [120, 40, 1, 1, `${label.guige}  ${label.riqi}`],
      [20, 80, 1, 1, `${gradeMark(label.djname)}  ${label.cpname}`],
      [50, 130, 4, 4, label.ggcode],
      [100, 240, 1, 1, label.shName],
      [300, 240, 1, 1, label.lxname],
      [100, 270, 1, 1, shop],
      [long ? 100 : 300, long ? 295 : 270, 1, 1, `改造店:${label.gzdname}`],
    ],
  }
}

export const customerPriceLabel = (label: CustomerTypeLabel): Label => ({
  size: [60, 40],
  texts: [
    [20, 20, 1, 1, `${gradeMark(label.djname)} [${label.cpcode}]${label.shName}·${label.cpname}`],
    [20, 70, 1, 1, `规格:${label.guige}`],
    [230, 60, 2, 2, label.ggcode],
    [20, 120, 1, 2, '到店价:'],
    [110, 120, 2, 2, `${label.mdprice}元`],
    // Not all goods can be ordered ahead.
    [20, 190, 1, 2, Number(label.ydprice) > 0 ? `预订价:${label.ydprice}元` : ''],
    [20, 260, 1, 1, `${label.danxuhao}/${label.total}`],
    [140, 260, 1, 1, label.riqi],
    [330, 260, 1, 1, label.n000069id],
  ],
  qr: [320, 140, 4, label.n000069id],
})
