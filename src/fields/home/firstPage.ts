import { createApp } from 'vue'
import { afterPaint } from '@/common/afterPaint'
import { baseImgUrl } from '@/common/config'
import Page from './components/FirstPage.vue'
import { lastIndustries } from './industries'

/**
 * Runs in the page by itself, before the app's code is here (tools/vite/firstPage.ts): whoever starts on the
 * home page sees its industries at once. The app is then drawn beneath, and `leave` hands it their tap.
 */
const HOME = /^(#\/?(pages\/index\/index(_xinban)?)?(\?.*)?)?$/

export type FirstPage = ReturnType<typeof begin>

const painted = () => afterPaint(() => {})

function begin(coming?: Promise<void>) {
  const place = document.body.appendChild(document.createElement('div'))
  function draw() {
    const page = createApp(Page, { industries: lastIndustries() })
    Object.assign(page.config.globalProperties, { baseImgUrl })
    page.mount(place)
    return painted()
  }

  let tap: { part: HTMLElement; x: number; y: number } | undefined
  place.addEventListener('click', ({ target, x, y }) => {
    const part = (target as Element).closest<HTMLElement>('button, footer')
    if (tap || !part) return
    tap = { part, x, y }
    part.classList.add('tapped')
  })

  const page = {
    /** The app's code would be in the way of the drawing. */
    seen: draw(),
    async leave() {
      // A finger that is down ends its tap where it began.
      while (place.querySelector(':active')) await painted()
      place.remove()
      if (!tap) return
      const button = document.elementFromPoint(tap.x, tap.y)?.closest('button')
      // The tabs have no names yet; people know them by their place.
      const { textContent: name } = tap.part
      if (!name || name === button?.textContent) button?.click()
    },
  }
  coming?.then(() => {
    page.seen = draw()
  })
  return page
}

function start() {
  // Those of a first visitor are under way (tools/vite/firstVisit.ts).
  const { hasIndustries } = globalThis as { hasIndustries?: Promise<void> }
  if (!HOME.test(location.hash) || !(hasIndustries || lastIndustries().length)) return
  // Otherwise nothing is seen before the app's code has run.
  document.querySelector('script[blocking]')?.removeAttribute('blocking')
  Object.assign(globalThis, { firstPage: begin(hasIndustries) })
}
// The page is there, its styles and the app's code need not be.
document.addEventListener('readystatechange', start, { once: true })
