export { default as ActivityTag } from './cart/ActivityTag.vue'
export { activityTag } from './cart/activityTags'
export { default as CartLineRow } from './cart/CartLineRow.vue'
export { default as CartTick } from './cart/CartTick.vue'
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
} from './cart/cart'
export { default as Cartcontrol } from './cart/cartcontrol.vue'
export { default as DeliveryCard } from './cart/DeliveryCard.vue'
export { default as Kuaijiezujian } from './cart/kuaijiezujian.vue'
export { default as MerchandiseBar } from './cart/MerchandiseBar.vue'
export { default as QuantityStepper } from './cart/QuantityStepper.vue'
export { type Cart, type CartLine, goodsOfLines, useCart } from './cart/useCart'
export { lacksRequired, useCartTotals, useShopTotals } from './cart/useCartTotals'
export { type Delivery, isAddress, useDelivery, useDeliverySlot } from './cart/useDelivery'
export { withMarks } from './cart/usePurchaseCart'
export { default as GoodsCategories } from './catalogue/GoodsCategories.vue'
export { default as GoodsGallery } from './catalogue/GoodsGallery.vue'
export { default as GoodsPage } from './catalogue/GoodsPage.vue'
export { default as GoodsRow } from './catalogue/GoodsRow.vue'
export { default as GoodsScroller } from './catalogue/GoodsScroller.vue'
export { default as GoodsSearch } from './catalogue/GoodsSearch.vue'
export { default as IconActions } from './catalogue/IconActions.vue'
export { default as PriceTrend } from './catalogue/PriceTrend.vue'
export { default as ShareGoods } from './catalogue/ShareGoods.vue'
export { default as SpecChips } from './catalogue/SpecChips.vue'
export { default as Shangpinwuliufei } from './catalogue/shangpinwuliufei.vue'
export { uploadCard } from './catalogue/sharing'
export { default as CheckoutFoot } from './checkout/CheckoutFoot.vue'
export { default as ClaimList } from './checkout/ClaimList.vue'
export { default as ClaimSheet } from './checkout/ClaimSheet.vue'
export { default as CouponSheet } from './checkout/CouponSheet.vue'
export { claim, validity } from './checkout/claims'
export { bookedBefore, followReopened } from './checkout/reopened'
export { default as SummaryCard } from './checkout/SummaryCard.vue'
export { type CardAlong, useCardAlong } from './checkout/useCardAlong'
export { type Check, UNREAD, useCheckout } from './checkout/useCheckout'
export { type Coupons, noteCoupons, useCoupons } from './checkout/useCoupons'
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
export { askCancel, cancelLine, goesAlong, owes, sendCancel } from './orders/cancelLine'
export { default as FoldHead } from './orders/FoldHead.vue'
export { default as PickupCode } from './orders/PickupCode.vue'
export { cancelPaid, refundState, tellCancelled } from './orders/refunds'
export { communityCodeOf, isBrought, usePickup, verbOf } from './orders/usePickup'
export { askFriend, INSTEAD_OF_FRIEND } from './payment/friendPay'
export { default as NothingToPay } from './payment/NothingToPay.vue'
export { default as PaidCard } from './payment/PaidCard.vue'
export { default as PaySheet } from './payment/PaySheet.vue'
export {
  type Bill,
  findMoney,
  isBillPaid,
  type Payment,
  type PayType,
  payBill,
  payTypes,
  reportPayment,
} from './payment/payBill'
export { hasBeenPaid, payOrder, tellPayment } from './payment/payOrder'
export {
  isTaken,
  type Ordered,
  type PlacedOrder,
  placeOrder,
  TAKEN_UNSAID,
} from './payment/placeOrder'
export { receipts } from './payment/receipts'
export { Seen } from './payment/seen'
export { amountsOf, type CheckoutSummary } from './payment/summary'
export { type PaymentEnd, useUnclearPayments } from './payment/useUnclearPayments'
export {
  type Arrival,
  type Booked,
  keepWaiting,
  type PayTerms,
  waitingOrder,
} from './payment/waitingOrders'
