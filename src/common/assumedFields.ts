/**
 * Fields of replies whose names are assumed: the services' own documents don't give them. On the left stands what the
 * app reads, on the right what the service calls it: a name that turns out otherwise is changed there alone.
 */
export const assumedFields: Record<string, Record<string, string>> = {
  // Without these work stands still, or money and goods go astray.
  'eating/merchant/orderDetail': {
    status: 'status',
    tradeId: 'tradeId',
    address: 'address',
    deadLine: 'deadLine',
  },
  'experiencestorereceivingV2/receivingrecordsummary': { receivingId: 'receivingId' },
  'offline/afterSales/byDate': { receivingId: 'receivingId' },
  'IncreaseInventory/FindWzHao': { wzhId: 'wzhId' },
  'experienceshopreplenishment/getsiji': { id: 'id' },
  'experienceshopreplenishment/nbry': { id: 'id' },
  'Department/DepartmentList': { list: 'list' },
  'group/qljs': { id: 'id' },
  'offline/worker/refundDetail': { goodsDetailListList: 'goodsDetailListList' },
  'shouhoumk/shouhouddmx': { lsh: 'lsh' },
  'web/price_parity/get_order_detail': { ddmxid: 'ddmxid' },
  'experienceshopsupplier/sousuo': { tydProductId: 'tydProductId', cpId: 'cpId', ggSl: 'ggSl' },
  'shouhouquhui/quhuilb': { id: 'id' },
  'drainage/GetKhTClist': { tcid: 'tcid', tchzid: 'tchzid' },
  'zhaoshang/listShouQuanRenList': { n000149id: 'n000149id' },

  // Without these somebody is misled.
  'NewAllOrder/GetAllOrder': { zhjine: 'zhjine' },
  'eating/merchant/orderList': {
    buyerName: 'buyerName',
    totalAmount: 'totalAmount',
    productNum: 'productNum',
  },
  'activity/getProductionList': { price: 'price' },
  'suppliermanage/getsettlementpricelists': {
    productName: 'productName',
    norms: 'norms',
    supplierName: 'supplierName',
    shelfTime: 'shelfTime',
    settlementPrice: 'settlementPrice',
  },
  'homemarking/getmerchanthomemarkinglist': { serviceTime: 'serviceTime' },
  'other/08j602': { mcid: 'mcid' },
  'ordercomplete/getddmxhz': { spje: 'spje', yhje: 'yhje', yue: 'yue', sfje: 'sfje' },
  'groupchat/getOrderMessage': { shouhouid: 'shouhouid', state: 'state' },
  'orderdetail/zailaiyidan': { istaocan: 'istaocan' },
  'settlementprice/powers': { detailName: 'detailName' },
  'aftersaleCutoff/query': { dlmc: 'dlmc' },
  'directPrintingMerchants/vegetableLabelsListByRy': { name: 'name', cpName: 'cpName', dw: 'dw' },
  'offline/label/productList': { positionCode: 'positionCode' },
  'labelprint/total': { cpname: 'cpname', guige: 'guige' },
  'business/productpricelistnewRiqi240513': { name: 'name', mfname: 'mfname' },
}

/** Gives each record of a reply the names that the app reads, beside the service's own. */
export function withAppsNames<Body>(address: string, body: Body) {
  const [path] = address.split('?')
  for (const [asked, fields] of Object.entries(assumedFields)) {
    const others = Object.entries(fields).filter(([name, theirs]) => name !== theirs)
    if (others.length && path!.endsWith(asked)) addNames(body, others)
  }
  return body
}
function addNames(value: unknown, names: [string, string][], above: readonly string[] = []) {
  if (typeof value !== 'object' || !value) return
  const record = value as Record<string, unknown>
  // What the record above calls so may be another thing here: a field that stands there stays.
  const isFree = (name: string) => !(above.includes(name) && name in record)
  const known = names.filter(([name, theirs]) => theirs in record && isFree(name))
  const given = [...above, ...known.map(([name]) => name)]
  for (const one of Object.values(record)) addNames(one, names, given)
  // Read before any is written: two sums may go by each other's name.
  Object.assign(record, Object.fromEntries(known.map(([name, theirs]) => [name, record[theirs]])))
}
