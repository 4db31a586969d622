import { getStored } from '@/common/storage'

/** How a member wants the cart bar of goods and shop pages: the cart alone, with the orders, or none. */
export function cartStyle(): 'whole' | 'cart' | 'hidden' {
  if (getStored<boolean>('cartHidden')) return 'hidden'
  return Number(getStored('StyleId')) === CART_ALONE ? 'cart' : 'whole'
}

const CART_ALONE = 30184
