export { activityTag } from './activityTags'
export { askCancel, cancelLine, goesAlong, owes, sendCancel } from './cancelLine'
export {
  addPiece,
  type CartProfile,
  followCart,
  freshCart,
  merchandiseCart,
  quantityOf,
  setCartQuantity,
  shopCart,
  typedQuantity,
} from './cart'
export { claim, validity } from './claims'
export { default as ActivityTag } from './components/ActivityTag.vue'
export { default as CartLineRow } from './components/CartLineRow.vue'
export { default as CartTick } from './components/CartTick.vue'
export { default as CheckoutFoot } from './components/CheckoutFoot.vue'
export { default as ClaimList } from './components/ClaimList.vue'
export { default as ClaimSheet } from './components/ClaimSheet.vue'
export { default as CouponSheet } from './components/CouponSheet.vue'
export { default as Cartcontrol } from './components/cartcontrol.vue'
export { default as DeliveryCard } from './components/DeliveryCard.vue'
export { default as GoodsCategories } from './components/GoodsCategories.vue'
export { default as GoodsGallery } from './components/GoodsGallery.vue'
export { default as GoodsPage } from './components/GoodsPage.vue'
export { default as GoodsRow } from './components/GoodsRow.vue'
export { default as GoodsScroller } from './components/GoodsScroller.vue'
export { default as GoodsSearch } from './components/GoodsSearch.vue'
export { default as IconActions } from './components/IconActions.vue'
export { default as Kuaijiezujian } from './components/kuaijiezujian.vue'
export { default as MerchandiseBar } from './components/MerchandiseBar.vue'
export { default as NothingToPay } from './components/NothingToPay.vue'
export { default as PaidCard } from './components/PaidCard.vue'
export { default as PaySheet } from './components/PaySheet.vue'
export { default as PickupCode } from './components/PickupCode.vue'
export { default as PriceTrend } from './components/PriceTrend.vue'
export { default as QuantityStepper } from './components/QuantityStepper.vue'
export { default as ShareGoods } from './components/ShareGoods.vue'
export { default as SpecChips } from './components/SpecChips.vue'
export { default as SummaryCard } from './components/SummaryCard.vue'
export { default as Shangpinwuliufei } from './components/shangpinwuliufei.vue'
export { askFriend, INSTEAD_OF_FRIEND } from './friendPay'
export {
  besidePrice,
  type GoodsItem,
  type GoodsSpec,
  goodsOrders,
  largestFirst,
  type Mode,
  modeOf,
  prepareGoods,
  sizeText,
  specsOf,
} from './goods'
export { modeOfLink, useAllowedMode } from './keptMode'
export { isFresh, openCart } from './openCart'
export { REFUNDED, readOrder, statusOf } from './orderDetail'
export { findEntry, isCalledOff, isClosed, isUndone, isUnpaid } from './orderEntries'
export {
  hasArrived,
  hasBeenPaid,
  type Payment,
  type PayOrderRequest,
  type PayType,
  payOrder,
  payTypes,
  reportPayment,
  takePayment,
  tellPayment,
} from './payOrder'
export { isTaken, type PlacedOrder, placeOrder, TAKEN_UNSAID } from './placeOrder'
export { type Arrival, goodsOfLines, receipts } from './receipts'
export { cancelPaid, refundState, tellCancelled } from './refunds'
export { bookedBefore, followReopened } from './reopened'
export { Seen } from './seen'
export { signInFromWechat, takeOverLogin } from './signInFromWechat'
export { amountsOf, type CheckoutSummary } from './summary'
export { type CardAlong, useCardAlong } from './useCardAlong'
export { type Cart, type CartLine, useCart } from './useCart'
export { lacksRequired, useCartTotals, useShopTotals } from './useCartTotals'
export { type Check, type Ordered, useCheckout } from './useCheckout'
export { type Coupons, noteCoupons, useCoupons } from './useCoupons'
export { type Delivery, isAddress, useDelivery, useDeliverySlot } from './useDelivery'
export { communityCodeOf, isBrought, usePickup, verbOf } from './usePickup'
export { withMarks } from './usePurchaseCart'
export { type PaymentEnd, useUnclearPayments } from './useUnclearPayments'
export { type Booked, keepWaiting, waitingOrder } from './waitingOrders'
