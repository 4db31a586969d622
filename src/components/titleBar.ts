import { type ComputedRef, inject } from 'vue'

/** The title bar above: that of the screen, or of a panel's host; none above what is a page of its own. */
export const useTitleBar = () =>
  inject<ComputedRef<HTMLElement | undefined> | undefined>('titleBar', undefined)
