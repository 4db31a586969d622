import { shallowRef } from 'vue'

/** The pictures that fill the screen; DeviceHost shows them. */
export const preview = shallowRef<{
  images: string[]
  startPosition: number
  onLongPress?: () => unknown
} | null>(null)

/** Fills the screen with pictures, this one first, until the user taps them away. */
export function showPictures(addresses: string[], first = 0, onLongPress?: () => unknown) {
  preview.value = { images: addresses, startPosition: first, onLongPress }
}

export function closePictures() {
  preview.value = null
}
