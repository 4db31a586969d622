import { type Component, defineAsyncComponent } from 'vue'
import { afterPaint } from '@/common/afterPaint'

/**
 * Whether the app's own server answers. Code that didn't come is asked for again only then: iPhones wait
 * forever for a file that has failed twice.
 */
export const isReached = () =>
  fetch(location.pathname, { cache: 'no-store' }).then(
    () => true,
    () => false,
  )

/** A component that the first drawing need not wait for: its code follows, by a weak network later. */
export const soon = <Part extends Component>(load: () => Promise<Part>) =>
  defineAsyncComponent<Part>({
    loader: () => afterPaint(load),
    async onError(_problem, retry) {
      do await new Promise(resolve => setTimeout(resolve, 1000))
      while (!(await isReached()))
      retry()
    },
  })
