import { shallowRef } from 'vue'
import { choose } from '@/common/feedback'

/** The pictures that fill the screen; DeviceHost shows them. */
export const preview = shallowRef<{
  images: string[]
  startPosition: number
  onLongPress?: () => unknown
} | null>(null)

/** Fills the screen with pictures, this one first, until the user taps them away; a long press offers the same. */
export function showPictures(
  addresses: string[],
  first = 0,
  onLongPress: () => unknown = offerClose,
) {
  preview.value = { images: addresses, startPosition: first, onLongPress }
}

export function closePictures() {
  preview.value = null
}
async function offerClose() {
  if ((await choose(['关闭预览'])) !== null) closePictures()
}
