import { ref, watch } from 'vue'
import { keptRecords } from '@/common/keptRecords'
import { useScreen } from '@/components/useScreen'

const remarks = keptRecords<{ text: string }>('remarks')

/** What is written for the next order of a cart: it outlives a reload. */
export function useRemark(cart: string) {
  const written = () => remarks.of(cart)?.text ?? ''
  const remark = ref(written())
  // Goods that are added from a checkout lead to the cart again: what was written or ordered there holds here, too.
  useScreen().onReturn(() => {
    remark.value = written()
  })
  watch(remark, text => (text ? remarks.keep(cart, { text }) : remarks.forget(cart)))
  return remark
}
