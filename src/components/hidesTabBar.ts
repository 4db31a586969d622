import { inject, onBeforeUnmount, type Ref, watch } from 'vue'
import { tabBar } from '@/common/tabBar'
import { openScreen } from './useScreen'

/** An open sheet takes the place of the tab bar, on its own page only. */
export function hidesTabBar(open: Ref<boolean>) {
  const page = inject(openScreen)!
  watch(
    () => open.value && page.visible.value,
    hidden => {
      tabBar.hidden = hidden
    },
  )
  onBeforeUnmount(() => {
    tabBar.hidden = false
  })
}
