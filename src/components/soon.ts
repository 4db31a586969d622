import { type Component, defineAsyncComponent } from 'vue'
import { afterPaint } from '@/common/afterPaint'

/** A component that the first drawing need not wait for: its code follows, by a weak network later. */
export const soon = <Part extends Component>(load: () => Promise<Part>) =>
  defineAsyncComponent<Part>({
    loader: () => afterPaint(load),
    onError: (_problem, retry) => setTimeout(retry, 1000),
  })
