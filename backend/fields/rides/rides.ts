/*
 * Answers the taxi requests of the app, from the price estimate through the call for a car to its
 * payment. An estimate hands out a key for each car type, and the call for a car must bring that
 * key back before a ride is opened in the records. Later requests find the ride among the calling
 * member's own rides, then read it, cancel it or mark it paid. Passengers and addresses live in
 * maps created with the handlers, so they last only as long as those do. Fares are counted in
 * hundredths of a yuan, while the balance is in yuan.
 */
import { times } from '@/common/amount'
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { accountOf } from '../../records/recruiting'
import { carTypes, driverOf, feesOf, type Ride, rideStates, ridesOf } from '../../records/rides'

/**
 * Four stages of a ride share one label, so the label cannot be turned back into a state. The
 * Record type makes the compiler ask for a label whenever a state is added.
 */
const stateNames: Record<Ride['state'], string> = {
  waiting: '进行中',
  coming: '进行中',
  arrived: '进行中',
  trip: '进行中',
  unpaid: '待支付',
  paid: '已完成',
  cancelled: '已取消',
}

/** Hails cars: what they cost, who comes, and what the ride comes to. */
export default function rides(platform: Platform) {
  const records = ridesOf(platform)
  // Searches only the rides of the given member, so somebody else's order number ends in the same
  // refusal as an unknown one. Callers use the result unchecked and rely on refuse not returning.
  const ridden = ({ memberId }: Member, isIt: (ride: Ride) => boolean) =>
    records.of(memberId).find(isIt) ?? refuse('没有这个行程')
  // The comparison is strict: an orderId sent as another type than orderNo finds nothing.
  const own = ({ data, member }: Call) => ridden(member, ({ orderNo }) => orderNo === data.orderId)
  // Puts the taxi prefix before the path. Routes marked open have to cope without a member, which
  // is why the estimate reads member?.memberId while the others read member.memberId.
  const on = (path: string, answer: Parameters<Platform['on']>[1], open = false) =>
    platform.on(`taketaxi/${path}`, answer, { open })

  // The coordinates are only checked for presence; whatever they are, the city code is the same.
  on(
    'searchcitycode',
    ({ data }) => (data.latitude && data.longitude ? { cityCode: '0731' } : refuse('没有这个城市')),
    true,
  )
  // Copies id and value alone, so the rate of each car type stays out of the answer.
  on('gettaketaxicartype', () => carTypes.map(({ id, value }) => ({ id, value })), true)

  /** Two yuan forty for each kilometre, and the start. */
  function priceOf(data: Record<string, unknown>, rate: number) {
    // The straight line between the two points, measured in degrees. Missing coordinates become
    // NaN and carry through to the price.
    const way = Math.hypot(
      Number(data.toLongitude) - Number(data.fromLongitude),
      Number(data.toLatitude) - Number(data.fromLatitude),
    )
    // A degree counts as 100 kilometres. With 0.05 degrees and a rate of 1 that is 5 kilometres,
    // 1200 on top of the 900 for the start, so 2100, or 21 yuan. The rate multiplies the start as
    // well, and rounding comes last to keep the fare a whole number.
    return Math.round((900 + way * 100 * 240) * rate)
  }
  on(
    'estimatepricedetail',
    ({ data, member }) => {
      needs(data, 'orderType', 'departureTime')
      if (!data.cityCode) refuse('该城市暂未开通')
      // catType may be one value or a list; flat and Number bring both to a list of numbers. Types
      // that carTypes does not know drop out silently.
      const estimates = carTypes
        .filter(({ id }) => [data.catType].flat().map(Number).includes(id))
        .map(({ id, value, rate }) => {
          // This exact figure goes into priceKey too, so a price of 2100 for type 3 gives the key
          // 3-2100. Change the form of the key only together with the check in call.
          const price = priceOf(data, rate)
          return {
            carType: id,
            carTypeName: value,
            price,
            vipPrice: records.memberFare(price, member?.memberId),
            priceKey: `${id}-${price}`,
            duration: 1620,
            durationName: '27分钟',
          }
        })
      // Only the minimum is converted to yuan; the prices in the list stay in hundredths.
      return {
        minVIPAmount: Math.min(...estimates.map(({ vipPrice }) => vipPrice)) / 100,
        estimatePriceWithDetails: estimates,
      }
    },
    true,
  )

  // Keyed by memberId. A member without an entry reads as an empty list.
  const passengers = new Map<
    number,
    { passengerId: number; userName: string; mobilePhone: string }[]
  >()
  on('getpassengers', ({ member }) => passengers.get(member.memberId) ?? [])
  on('operatorpassenger', ({ data, member }) => {
    const known = passengers.get(member.memberId) ?? []
    const { userName, mobilePhone } = data
    // A tag of 1 removes the passenger named by operatorId, and an unknown id changes nothing. Any
    // other tag appends a passenger. Both ways store a new array instead of altering the old one.
    passengers.set(
      member.memberId,
      Number(data.tag) === 1
        ? known.filter(({ passengerId }) => passengerId !== Number(data.operatorId))
        : [...known, { passengerId: Date.now() % 1_000_000, userName, mobilePhone }],
    )
  })

  // Serves both ordering routes. The refusals come before records.call, so a refused request opens
  // no ride.
  const call = ({ data, member }: Call) => {
    if (!data.callerPhone) refuse('请选择乘车人')
    if (records.unpaid(member.memberId)) refuse('您有未支付的行程，请先支付')
    // The flat form of the request, brought to the shape of an entry in service_type_price so that
    // both forms are read alike below. Of a list, only the first entry is used.
    const single = {
      serviceType: data.carType,
      estimateKey: data.estimatePriceKey,
      estimatePrice: data.estimatePrice,
    }
    const [{ serviceType, estimateKey, estimatePrice }] = data.service_type_price ?? [single]
    // Type 3 at 2100 must come with the key 3-2100; a key from another type or an earlier price is
    // refused.
    if (estimateKey !== `${serviceType}-${estimatePrice}`) refuse('预估价已失效，请重新叫车')
    // Numbers may arrive as text, so they are converted here, before the ride is stored and later
    // calculated with.
    const called = {
      memberId: member.memberId,
      phone: data.callerPhone,
      cityCode: data.cityCode,
      carType: Number(serviceType),
      price: Number(estimatePrice),
      from: {
        name: data.startName,
        address: data.startAddress,
        latitude: Number(data.fromLatitude),
        longitude: Number(data.fromLongitude),
      },
      to: {
        name: data.endName,
        address: data.endAddress,
        latitude: Number(data.toLatitude),
        longitude: Number(data.toLongitude),
      },
    }
    const { orderNo, extOrderId } = records.call(called, data.departureTime)
    return { orderNo, extOrderId }
  }
  on('taketaxiordercar', call)
  on('moretaketaxiordercar', call)

  // Drops name and address, which the detail sends in fields of their own.
  const place = ({ latitude, longitude }: Ride['from']) => ({ latitude, longitude })
  on('gettaketaxiorderdetail', call => {
    const ride = own(call)
    const { state, from, to } = ride
    // While the ride is waiting there is no driver to show, so driverInfoVo stays undefined. The
    // real start is the same point as the requested one.
    return {
      basicOrderVO: {
        extOrderId: ride.extOrderId,
        status: rideStates[state],
        orderTime: ride.ordered,
        cityCode: ride.cityCode,
        startLocation: from.name,
        startAddress: from.address,
        endLocation: to.name,
        endAddress: to.address,
        fromLocation: place(from),
        toLocation: place(to),
        realStartLocation: place(from),
        simultaneouslyServiceType: ride.carType,
        callerPhone: ride.phone,
        revokeReason: ride.reason ?? '',
      },
      driverInfoVo: state === 'waiting' ? undefined : driverOf(ride),
      orderFeeVo: feesOf(ride),
    }
  })
  on('gettaketaxidriverlocation', call => {
    const { state } = own(call)
    // Fixed figures while the car is on its way; in every other state nothing is left to travel.
    return state === 'coming'
      ? { travelKm: 1.2, travelMinute: 4 }
      : { travelKm: 0, travelMinute: 0 }
  })
  on('canceltaketaxiorder', call => {
    needs(call.data, 'cancelCode', 'whoCancel')
    const ride = own(call)
    // Once the trip has begun the ride can't be cancelled, nor can one that is unpaid, paid or
    // already cancelled.
    if (!['waiting', 'coming', 'arrived'].includes(ride.state)) refuse('订单开始计费后无法取消')
    return { cancelFee: records.cancel(ride, call.data.cannelReson) }
  })
  on('getneartaketaxirecord', ({ data, member }) => ({
    lists: paged(records.of(member.memberId), data).map(ride => ({
      statusName: stateNames[ride.state],
      orderTime: ride.ordered,
      takeTaxiOrderId: ride.orderNo,
      extOrderId: ride.extOrderId,
      takeTaxiFromAddress: ride.from.name,
      takeTaxiToAddress: ride.to.name,
      vipPrice: ride.fee.member,
      originalPrice: ride.fee.full,
      fromLongitude: ride.from.longitude,
      fromLatitude: ride.from.latitude,
      toLongitude: ride.to.longitude,
      toLatitude: ride.to.latitude,
    })),
  }))

  on('gettaketaxiorderinfo', ({ data, member }) => {
    // Looks up by extOrderId, not by the orderNo that own uses.
    const ride = ridden(member, ({ extOrderId }) => extOrderId === data.extorderId)
    // The balance pays first.
    const { balance } = accountOf(platform, member.memberId)
    // The balance is turned into hundredths first. With a balance of 12.5 and a fare of 2100, 1250
    // is deducted and 850 remains; with a balance of 30 the deduction stops at 2100 and nothing
    // remains. This only works out the split and takes nothing from the balance.
    const pointDeduction = Math.min(times(balance, 100), ride.fee.member)
    return {
      shoppingCartId: `ride-${ride.orderNo}`,
      hyid: 67,
      supplierId: 2001,
      vipId: member.dpVipId ?? '',
      pointDeduction,
      vipOrderMoney: ride.fee.member - pointDeduction,
      orderId: ride.orderNo,
      originalOrderMoney: ride.fee.full,
      orderMoney: ride.fee.member,
    }
  })
  on('usefeeconfirm', call => {
    needs(call.data, 'allowanceAmount', 'caoAllowanceAmount')
    const ride = own(call)
    // Confirming does not collect money: the ride must already carry its charge. The state is then
    // set on the ride object itself, so records.of has to hand out the stored rides, not copies.
    if (!ride.charged) refuse('还没有收到付款')
    ride.state = 'paid'
  })

  // From member to tag to address, so a member has at most one address for each tag.
  const addresses = new Map<number, Map<number, Record<string, unknown>>>()
  // Creates the inner map on first use and stores it, so what callers change in the result is
  // kept.
  const addressesOf = (memberId: number) => {
    if (!addresses.has(memberId)) addresses.set(memberId, new Map())
    return addresses.get(memberId)!
  }
  platform.on('addressmanager/gettaketaxiaddress', ({ member }) => [
    ...addressesOf(member.memberId).values(),
  ])
  platform.on('addressmanager/deliveryaddressoperate', ({ data, member }) => {
    const { tagId, locationAddress: address, longitude, latitude } = data
    const saved = addressesOf(member.memberId)
    // The id follows from the tag: tag 2 gives 98002. A deletion must name the id that belongs to
    // its tag.
    const deliverAddressId = 98_000 + Number(tagId)
    // An operate of 1 deletes; anything else saves, replacing the address already under that tag.
    if (Number(data.operate) === 1) {
      if (Number(data.deliverAddressId) !== deliverAddressId) refuse('没有这个地址')
      saved.delete(Number(tagId))
    } else
      saved.set(Number(tagId), {
        tagId: Number(tagId),
        address,
        longitude,
        latitude,
        deliverAddressId,
      })
  })

  // Without a merchantName every shop matches. A shop with no discount set shows an empty text
  // instead of 0.
  platform.on('merchant/carHailing/queryCarHailingDiscount', ({ data }) =>
    platform.shop.shops
      .filter(({ name }) => name.includes(data.merchantName ?? ''))
      .map(({ shid, name }) => ({
        merchantId: shid,
        merchantName: name,
        merchantShort: name.slice(0, 4),
        discount: records.companies.get(shid) ?? '',
      })),
  )
  // Writes the map that the query above reads. The key must be a number, because shid is looked up
  // as one.
  platform.on('merchant/carHailing/setCarHailingDiscount', ({ data }) => {
    records.companies.set(Number(data.merchantId), Number(data.discount))
  })
}
