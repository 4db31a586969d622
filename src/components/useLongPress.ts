import { onBeforeUnmount } from 'vue'

/** A long press on something that answers to taps as well: `v-on="pressing.on(row)"`. */
export function useLongPress<Row>(hold: (row: Row) => unknown) {
  let timer: ReturnType<typeof setTimeout>
  let held = false
  const release = () => clearTimeout(timer)
  onBeforeUnmount(release)
  return {
    on: (row: Row) => ({
      pointerdown() {
        held = false
        release()
        timer = setTimeout(() => {
          held = true
          hold(row)
        }, 500)
      },
      pointerup: release,
      pointerleave: release,
      pointercancel: release,
      contextmenu: (event: Event) => event.preventDefault(),
    }),
    /** The tap that ends a long press is none. */
    tapped: () => !held,
  }
}
