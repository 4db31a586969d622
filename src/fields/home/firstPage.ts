import { createApp } from 'vue'
import { afterPaint } from '@/common/afterPaint'
import { baseImgUrl } from '@/common/config'
import { canAskAgain } from '@/components/soon'
import Page from './components/FirstPage.vue'
import { lastIndustries } from './industries'

/**
 * Runs in the page by itself, before the app's code is here (tools/vite/firstPage.ts): whoever starts on the
 * home page sees its industries at once. The app is then drawn beneath, and `leave` hands it their tap.
 */
const HOME = /^(#\/?(pages\/index\/index(_xinban)?)?(\?.*)?)?$/

export type FirstPage = ReturnType<typeof begin>

/** In the background nothing is painted, and the app starts all the same. */
const painted = () =>
  Promise.race([afterPaint(() => {}), new Promise(resolve => setTimeout(resolve, 500))])

function begin(coming?: Promise<void>) {
  const place = document.body.appendChild(document.createElement('div'))
  let state = 'loading'
  function draw(now = state) {
    state = now
    const industries = state === 'failed' ? [] : lastIndustries()
    const page = createApp(Page, { industries, state })
    Object.assign(page.config.globalProperties, { baseImgUrl })
    page.mount(place)
    return painted()
  }

  // Without the app nothing here would ever react.
  const app = document.querySelector<HTMLScriptElement>('script[type=module]')
  const isApp = ({ target, filename }: ErrorEvent) => target === app || filename === app?.src
  addEventListener('error', event => isApp(event) && draw('failed'), true)
  async function tryAgain() {
    draw('loading')
    if (await canAskAgain()) location.reload()
    else draw('failed')
  }

  let tap: { part: HTMLElement; x: number; y: number } | undefined
  place.addEventListener('click', event => {
    const part = (event.target as Element).closest<HTMLElement>('button, footer')
    if (part?.matches('.link')) tryAgain()
    else if (part && !tap) {
      // Keys have no place of their own.
      const { x, y } = event.detail ? event : part.getBoundingClientRect()
      tap = { part, x, y }
      part.classList.add('tapped')
    }
  })

  const page = {
    /** The app's code would be in the way of the drawing. */
    seen: draw(),
    async leave() {
      // The app has failed at its start.
      if (!document.querySelector('#app > *')) return draw('failed')
      // A finger that is down ends its tap where it began.
      while (place.querySelector(':active')) await painted()
      place.remove()
      if (!tap) return
      // The tabs have no names yet; people know them by their place.
      const { textContent: name } = tap.part
      const beneath = document.elementFromPoint(tap.x, tap.y)
      const button = beneath?.closest<HTMLElement>(name ? 'button' : 'nav button')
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
