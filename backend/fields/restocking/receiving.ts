/*
 * Leads the delivery lines of the stores from arrival to the shelf, and takes complaints about
 * them. While a line waits, its count can be corrected; submitting checks the photos and hands the
 * lines to the shared receivings, unless a line is marked as missing or refused instead. Received
 * lines can then be put on display or complained about, up to the number received. The V2 calls
 * show the same lines by class and in two units, and check more before they use the same submit.
 */
import { sum } from '@/common/amount'
import { type Call, type Platform, refuse } from '../../platform'
import { parties } from '../../records/afterSales'
import { idsOf } from '../../records/cart'
import { FRUIT } from '../../records/goods'
import { merchantOf, timeText } from '../../records/orders'
import { people } from '../../records/people'
import {
  MISSING,
  RECEIVED,
  REFUSED,
  type ReceivingLine,
  receivingsOf,
  TO_RECEIVE,
} from '../../records/receivings'
import { storeOf } from '../../records/shipments'
import { storeCasesOf, storeProblems } from '../../records/storeCases'
import { storeDaysOf } from '../../records/storeDays'
import { sizedName } from '../../records/storeGoods'
import { labelSourcesOf } from './labelSources'
import { storeShelves, unique } from './storeShelves'

/**
 * Gives an empty array for null, undefined or empty text. Without the filter, splitting '' would
 * leave one empty name, and a line without photos would pass the photo checks.
 */
const names = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

/** What arrives at the stores: counted, photographed, taken in, labelled and put on its shelf. */
export default function receiving(platform: Platform) {
  const receivings = receivingsOf(platform)
  const { classOf, placeOf, inUnits, inSmall } = storeShelves(platform)
  const { find } = people(platform)
  const person = (memberId: number) => find(memberId).name

  const day = ({ shipment }: ReceivingLine) => shipment.arriveTime.slice(0, 10)
  // Dates are compared as text, which works because they start with the year and have a fixed
  // width. Both ends count, and an empty bound leaves its side open.
  const within = (line: ReceivingLine, from: unknown, to: unknown) =>
    (!from || day(line) >= String(from)) && (!to || day(line) <= String(to).slice(0, 10))
  // Callers use two sets of field names. `??` moves on to the second only for null or undefined,
  // so an empty name stays and matches all goods.
  const linesOf = ({ data }: Call) =>
    receivings
      .lines()
      .filter(({ shipment }) => shipment.dianid === Number(data.dpId ?? data.storeId))
      .filter(({ state }) => state === Number(data.state))
      .filter(line => within(line, data.stime ?? data.startTime, data.etime ?? data.endTime))
      .filter(({ goods }) => goods.name.includes(data.cpName ?? data.productName ?? ''))

  /** One entry for each shipment, or for each day, that holds such lines. */
  function records(call: Call, keyOf: (line: ReceivingLine) => string | number) {
    // Groups keep the order in which their keys first appear, and each key comes from a line, so
    // `own[0]` exists. The type of the key tells the two kinds apart: a day is text, a shipment id
    // a number. For a day, the people shown are those of its first line. `nums` counts only the
    // lines that passed the filters.
    const lines = linesOf(call)
    return [...new Set(lines.map(keyOf))].map(receivingId => {
      const own = lines.filter(line => keyOf(line) === receivingId)
      const { shipment } = own[0]!
      const byDay = typeof receivingId === 'string'
      return {
        receivingId,
        rq: byDay ? receivingId : shipment.arriveTime.slice(5),
        documenter: person(shipment.sender),
        restocker: own[0]!.by || person(shipment.payer),
        type: byDay ? '全部到货' : (shipment.kind ?? '备货'),
        nums: own.length,
        driver: byDay ? '' : person(shipment.driver),
        driverTel: find(shipment.driver).phone,
      }
    })
  }
  /** Suppliers name the merchant for whom they look. */
  const speaksFor = ({ data, member }: Call) =>
    data.ghsId && merchantOf(platform.shop, member, data.ghsId)
  platform.on('experienceStoreReceiving/selectState', () => [
    { test: '待收货', id: TO_RECEIVE },
    { test: '已收货', id: RECEIVED },
    { test: '没来', id: MISSING },
    { test: '拒收', id: REFUSED },
  ])
  platform.on('experienceStoreReceiving/queryDaishouhuoNum', ({ data }) => {
    const waiting = receivings
      .lines()
      .filter(one => one.shipment.dianid === Number(data.dpid) && one.state === TO_RECEIVE)
    // First the shipments, then the days. Five waiting lines from two shipments of one day give 2
    // and 1.
    return [
      { nums: new Set(waiting.map(({ shipment }) => shipment)).size },
      { nums: new Set(waiting.map(day)).size },
    ]
  })
  platform.on('experienceStoreReceiving/selectReceivingRecords', call => {
    speaksFor(call)
    return records(call, ({ shipment }) => shipment.n000077Id)
  })
  platform.on('experienceStoreReceiving/selectReceivingRecordsByRiqi', call => {
    speaksFor(call)
    return records(call, day)
  })

  const row = (line: ReceivingLine) => ({
    mxId: line.mxId,
    cphtid: line.goods.cphtid,
    cpName: line.goods.name,
    mdj: line.goods.member,
    yj: line.goods.original,
    dw: line.goods.spec,
    shNums: line.received,
    bhNums: line.line.num,
    duo: receivings.spare(line),
    isYaoPaizhao: line.goods.weighed ? 100 : 101,
    picture: line.pictures,
    sfDy: line.printed ? 100 : 101,
    zt: line.state,
    children:
      line.state === TO_RECEIVE
        ? []
        : [
            {
              picture: line.pictures.join(),
              restocker: line.by,
              shRq: line.time,
              shishouNum: line.received,
            },
          ],
  })
  // Unlike `linesOf`, this doesn't look at the store, so callers have to narrow it by shipment, or
  // by day and store.
  const inState = ({ data }: Call) =>
    receivings
      .lines()
      .filter(({ state }) => state === Number(data.state))
      .filter(({ goods }) => goods.name.includes(data.cpName ?? data.productName ?? ''))
  platform.on('experienceStoreReceiving/selectReceiving_new', call => {
    speaksFor(call)
    const lines = inState(call).filter(
      ({ shipment }) => shipment.n000077Id === Number(call.data.receivingId),
    )
    return { data1: { notes: lines[0]?.shipment.notes ?? '' }, data2: lines.map(row) }
  })
  platform.on('experienceStoreReceiving/selectReceivingDetailByRiqi_new', call => {
    speaksFor(call)
    // The key in this call is a day, as `records` gave it out, and a day can hold lines of several
    // stores. The store the member has chosen narrows it, or 6001 when none was chosen.
    const store = platform.chosenStores.get(call.member.memberId) ?? 6001
    return inState(call)
      .filter(line => day(line) === call.data.receivingIds && line.shipment.dianid === store)
      .map(row)
  })

  function count(id: unknown, num: unknown) {
    const line = receivings.line(id)
    if (line.state !== TO_RECEIVE) refuse('已经收货，不能再修改')
    const received = Number(num)
    if (!(received >= 0)) refuse('收货数量有误')
    // The limit is the planned number plus what `spare` gives: with 10 planned and 2 spare, 12
    // passes and 13 is refused. Zero has passed the check above; negatives and text that is no
    // number have not.
    if (received > sum([line.line.num, receivings.spare(line)])) refuse('不能大于补货数')
    line.received = received
  }
  platform.on('experienceStoreReceiving/updateReceivingNum', ({ data }) =>
    count(data.mxid, data.num),
  )
  platform.on('experienceStoreReceiving/updateReceivingNumByRiqi', ({ data }) =>
    count(data.mxIds, data.num),
  )
  platform.on('experienceStoreReceiving/receivingPhoto', ({ data }) => {
    receivings.line(data.mxids).pictures = names(data.pictures)
  })
  platform.on('experienceStoreReceiving/refusalToReturn', ({ data, member }) => {
    const state = Number(data.state)
    // RECEIVED isn't accepted, as it would skip the photo check in `submit`.
    if (![MISSING, REFUSED].includes(state)) refuse('状态有误')
    receivings.mark(receivings.line(data.mxId), state, member)
  })
  function submit(ids: unknown, { member }: Call) {
    // The ids come as an array or as text with commas. Flattening and joining makes both alike:
    // [7, 8] and '7,8' both become '7,8'.
    const lines = idsOf([ids].flat().join()).map(receivings.line)
    if (!lines.length) refuse('请选择商品')
    // All lines are checked before `receive` is called, so one weighed item without a photo holds
    // back the whole batch.
    const bare = lines.find(({ goods, pictures }) => goods.weighed && !pictures.length)
    if (bare) refuse(`${bare.goods.name}请选择照片`)
    receivings.receive(lines, member)
  }
  platform.on('experienceStoreReceiving/submitReceiving_newKc', call =>
    submit(call.data.receivingDetailsIds, call),
  )
  platform.on('experienceStoreReceiving/queryLiucheng', ({ data }) => {
    const { shipment } = receivings.line(data.mxid)
    return [
      { name: '仓库发货', person: person(shipment.sender), time: shipment.arriveTime },
      { name: '司机送达', person: person(shipment.driver), time: shipment.arriveTime },
    ]
  })

  // Labels.
  const sources = labelSourcesOf(platform)
  sources.add(id => {
    // Undefined lets the next source try the id. The first source that knows an id wins, so the
    // ids of different sources must not overlap.
    const line = receivings.lines().find(({ mxId }) => mxId === id)
    if (!line) return undefined
    const { mxId, goods, received, shipment } = line
    // Filled at the moment of the lookup, so a count changed later needs a new one. `ptj` is 96%
    // of the member price, 9.6 for 10, and a `plu` of 37 becomes 0037.
    const entry = {
      mxids: mxId,
      shNums: received,
      cpName: goods.name,
      dw: goods.spec,
      sh: goods.supplier,
      mdj: goods.member,
      fhyj: goods.original,
      ptj: goods.member * 0.96,
      qrcode: `${goods.n000069},${goods.cphtid}`,
      cpHtId: goods.cphtid,
      n15069C1: String(goods.plu).padStart(4, '0'),
      stdId: goods.n000069,
      rq: shipment.arriveTime.slice(0, 10),
      tydName: storeOf(shipment).offlineStoreName,
    }
    return {
      entry,
      printed() {
        line.printed = true
      },
    }
  })
  platform.on('experienceStoreReceiving/labelPrintingBatch', ({ data }) =>
    (data.list as { mxids: number }[]).map(({ mxids }) => sources.find(mxids).entry),
  )
  platform.on('experienceStoreReceiving/newlabelPrintingBatch', ({ data }) =>
    (data.list as { mxids: number; number: number }[]).flatMap(({ mxids, number }) => {
      // One flat list comes out, with each label repeated: 2 for the first line and 3 for the
      // second give 5 entries. Looking a label up doesn't mark the line; `printed` has to be
      // called for that.
      const { entry, printed } = sources.find(mxids)
      printed()
      return Array.from({ length: number }, () => entry)
    }),
  )

  // Goods find their shelves.
  const toDisplay = (storeId: unknown) =>
    receivings
      .lines()
      .filter(one => one.state === RECEIVED && one.shipment.dianid === Number(storeId))
  platform.on('experienceStoreReceiving/commodityDisplay', ({ data }) =>
    unique(toDisplay(data.zzdId).map(({ shipment }) => ({ id: shipment.n000077Id, shipment }))).map(
      ({ id, shipment }) => ({
        n77Id: id,
        rq: shipment.arriveTime,
        type: shipment.kind ?? '备货',
        nums: shipment.lines.length,
      }),
    ),
  )
  platform.on('experienceStoreReceiving/productDisplayDetails', ({ data }) =>
    toDisplay(data.zzdId)
      .filter(({ shipment }) => shipment.n000077Id === Number(data.n77Id))
      .map(({ mxId, goods, received, displayed }) => {
        const { shelf, code } = placeOf(goods)
        return {
          n78Id: mxId,
          cpName: goods.name,
          dw: goods.spec,
          nums: received,
          sfwccl: displayed ? 100 : 101,
          wzbh: shelf && `${shelf} ${code}`,
        }
      }),
  )
  platform.on('experienceStoreReceiving/completeDisplay', ({ data }) => {
    // Each value in the request is taken as a line id, so it must carry nothing else. The first
    // line decides whose day gets the 商品陈列 entry, so there has to be at least one line, and all
    // should be of one store.
    const lines = Object.values(data).map(receivings.line)
    for (const line of lines) line.displayed = true
    storeDaysOf(platform).did(lines[0]!.shipment.dianid, '商品陈列')
  })

  // The same goods by class, in two units, with a look at them before they are taken in.
  const v2 = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`experiencestorereceivingV2/${path}`, answer)
  v2('receivingrecordsummary', call => records(call, ({ shipment }) => shipment.n000077Id))
  const ofShipment = (call: Call, id: unknown) =>
    inState(call).filter(({ shipment }) => shipment.n000077Id === Number(id))
  const category = ({ id, name }: { id: number; name: string }) => ({
    categoryId: id,
    categoryName: name,
  })
  // `detailsId` is the shipment's id here. This call, the next and `receivingrecorddetails` narrow
  // the lines from big class to small class to the lines themselves. All three keep to
  // `data.state`, so a class without lines in that state isn't offered.
  v2('searchbigcategory', call =>
    unique(ofShipment(call, call.data.detailsId).map(({ goods }) => classOf(goods).big)).map(
      category,
    ),
  )
  v2('searchsmallcategory', call =>
    unique(
      ofShipment(call, call.data.detailsId)
        .map(({ goods }) => classOf(goods))
        .filter(({ big }) => big.id === Number(call.data.bigCategoryId))
        .map(({ small }) => small),
    ).map(category),
  )
  v2('receivingrecorddetails', call =>
    ofShipment(call, call.data.receivingId)
      .filter(({ goods }) => classOf(goods).big.id === Number(call.data.bigCategoryId))
      .filter(({ goods }) => classOf(goods).small.id === Number(call.data.smallCategory))
      .map(line => {
        const got = inUnits(line.goods, line.received)
        return {
          detailsId: line.mxId,
          productId: line.goods.cphtid,
          productName: sizedName(line.goods),
          ...inUnits(line.goods, line.line.num),
          actualLargeQuantity: got.largeQuantity,
          actualSmallQuantity: got.smallQuantity,
          restocker: line.by,
          restockTime: line.time,
          picture: line.pictures.join(),
          isYaoPaizhao: line.goods.weighed ? 100 : 101,
          cphtid: line.goods.cphtid,
          cpName: sizedName(line.goods),
        }
      }),
  )
  v2('updateQuantity', ({ data }) => {
    const { goods } = receivings.line(data.detailsId)
    // Both quantities are turned into the small unit first, as `received` is kept in it, and then
    // pass the same checks as a plain count.
    count(data.detailsId, inSmall(goods, data.actualLargeQuantity, data.actualSmallQuantity))
  })
  function picked({ data }: Call) {
    const lines = idsOf([data.detailsIds].flat().join()).map(receivings.line)
    if (lines.some(({ shipment }) => shipment.dianid !== Number(data.storeId)))
      refuse('本店没有这张收货单')
    return lines
  }
  v2('submitCheck', call =>
    picked(call)
      .filter(({ line, received }) => received < line.num)
      .map(({ goods, line, received }) => `${sizedName(goods)}应收 ${line.num}，实收 ${received}`),
  )
  function submitWhole(call: Call) {
    // Fruit needs two photos here, while `submit` asks for one, and only for weighed goods.
    // `picked` also makes sure that the lines belong to the store, which `submit` doesn't do.
    const fruit = picked(call).find(
      ({ goods, pictures }) => classOf(goods).big.id === FRUIT && pictures.length < 2,
    )
    if (fruit) refuse('水果类商品收货必须上传毛重图片和去框图片')
    submit(call.data.detailsIds, call)
  }
  v2('submitReceiving', submitWhole)
  platform.on('updatemerchant/NewFZYDsubmitReceiving', submitWhole)

  afterSales(platform)
}

/** What was wrong with goods that a store has taken in. */
function afterSales(platform: Platform) {
  const receivings = receivingsOf(platform)
  const { classOf, inUnits, costOf } = storeShelves(platform)
  const cases = storeCasesOf(platform)
  const on = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`offline/afterSales/${path}`, answer)

  on('problemList', () => storeProblems)
  on('productDetail', ({ data }) => {
    const { mxId, goods, received } = receivings.line(data.detailsId)
    return { detailsId: mxId, productName: sizedName(goods), ...inUnits(goods, received) }
  })
  on('submit', ({ data, member }) => {
    const line = receivings.line(data.detailsId)
    if (line.state !== RECEIVED) refuse('请先收货')
    const problemNum = Number(data.problemNum)
    // Earlier complaints about the same line count too. With 10 received and 4 and 3 already
    // reported, 3 more pass and 4 are refused.
    const before = cases.filter(one => one.line === line).map(one => one.problemNum)
    if (!(problemNum > 0) || sum([problemNum, ...before]) > line.received) refuse('售后数量有误')
    const { problemType, refundAmount, dutyType, notes, img } = data
    // Newest first. `problemType` is turned into a number because `productList` finds its text
    // with `===`; `dutyType` is stored as sent and converted there.
    cases.unshift({
      line,
      problemType: Number(problemType),
      problemNum,
      refundAmount,
      dutyType,
      notes,
      img,
      submitPeo: member.uname,
      submitTime: timeText(Date.now()),
    })
  })
  // `submitTime` is compared as text, so the bounds need its format, time of day included: a bare
  // end date would sort before all times of that day. Several complaints about one shipment make
  // one entry, and `nums` counts all of them, whatever the period.
  on('byDate', ({ data }) =>
    unique(
      cases
        .filter(({ line }) => line.shipment.dianid === Number(data.storeId))
        .filter(({ submitTime }) => submitTime >= data.beginTime && submitTime <= data.endTime)
        .filter(({ line }) => line.goods.name.includes(data.keyword))
        .map(({ line: { shipment } }) => ({ id: shipment.n000077Id, shipment })),
    ).map(({ id, shipment }) => ({
      receivingId: id,
      rq: shipment.arriveTime.slice(5),
      type: shipment.kind ?? '备货',
      nums: cases.filter(({ line }) => line.shipment === shipment).length,
    })),
  )
  const ofReceiving = ({ data }: Call) =>
    cases.filter(({ line }) => line.shipment.n000077Id === Number(data.receivingId))
  const category = ({ id, name }: { id: number; name: string }) => ({
    categoryId: id,
    categoryName: name,
  })
  on('bigCategoryList', call =>
    unique(ofReceiving(call).map(({ line }) => classOf(line.goods).big)).map(category),
  )
  on('subCategoryList', call =>
    unique(
      ofReceiving(call)
        .map(({ line }) => classOf(line.goods))
        .filter(({ big }) => big.id === Number(call.data.bigCategoryId))
        .map(({ small }) => small),
    ).map(category),
  )
  on('productList', call =>
    ofReceiving(call)
      .filter(({ line }) => classOf(line.goods).big.id === Number(call.data.bigCategoryId))
      .filter(({ line }) => classOf(line.goods).small.id === Number(call.data.subCategoryId))
      .filter(({ line }) => line.goods.name.includes(call.data.keyword ?? ''))
      .map(({ line, problemType, ...one }) => {
        // `line` and `problemType` were taken out of the case beforehand, so the spread of `one`
        // below adds the remaining fields without putting the raw type back over its text.
        const got = inUnits(line.goods, line.received)
        return {
          cpmcId: line.goods.cphtid,
          productName: sizedName(line.goods),
          status: '待处理',
          ...inUnits(line.goods, line.line.num),
          actualLargeQuantity: got.largeQuantity,
          actualSmallQuantity: got.smallQuantity,
          buyingPrice: costOf(line.goods),
          problemType: storeProblems.find(({ ID }) => ID === problemType)?.TEXT ?? '',
          dutyTypeName: parties.find(({ id }) => id === Number(one.dutyType))?.text ?? '',
          ...one,
          solvePeo: '',
          solveTime: '',
        }
      }),
  )
}
