import { createApp } from 'vue'
import { afterPaint } from '@/common/afterPaint'
import { baseImgUrl } from '@/common/config'
import { canAskAgain, isReplaced } from '@/components/soon'
import Page from './components/FirstPage.vue'
import StartState from './components/StartState.vue'
import { lastIndustries } from './industries'

/**
 * Runs in the page by itself, before the app's code is here (tools/vite/firstPage.ts): whoever starts on the
 * home page sees its industries at once. The app is then drawn beneath, and `leave` hands it their tap.
 * On every page it tells when the app does not start.
 */
const HOME = /^(#\/?(pages\/index\/index(_xinban)?)?(\?.*)?)?$/

export type FirstPage = ReturnType<typeof begin>

const after = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))
/** In the background nothing is painted, and the app starts all the same. */
const painted = () => Promise.race([afterPaint(() => {}), after(500)])

function begin(isHome: boolean, coming?: Promise<void>) {
  const place = document.body.appendChild(document.createElement('div'))
  let state = 'loading'
  function draw(now = state) {
    state = now
    const industries = state === 'failed' ? [] : lastIndustries()
    const page = isHome ? createApp(Page, { industries, state }) : createApp(StartState, { state })
    Object.assign(page.config.globalProperties, { baseImgUrl })
    page.mount(place)
    return painted()
  }

  // Without the app nothing here would ever react.
  const app = document.querySelector<HTMLScriptElement>('script[type=module]')
  const isApp = ({ target, filename }: ErrorEvent) => target === app || filename === app?.src
  const isHere = () => Boolean(document.querySelector('#app > *'))
  addEventListener('error', event => isApp(event) && !isHere() && fail(), true)
  async function fail() {
    // A page that was kept since the last version names code that is gone. Reloaded, it is the server's own.
    const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    const isKept = visit?.type !== 'reload' && (await Promise.race([isReplaced(), after(3000)]))
    if (isKept) location.reload()
    else draw('failed')
  }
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
    seen: isHome && draw(),
    async leave() {
      // The app has failed at its start.
      if (!isHere()) return fail()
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
  if (isHome)
    coming?.then(() => {
      page.seen = draw()
    })
  return page
}

function start() {
  // Those of a first visitor are under way (tools/vite/firstVisit.ts).
  const { hasIndustries } = globalThis as { hasIndustries?: Promise<void> }
  const isHome = HOME.test(location.hash) && Boolean(hasIndustries || lastIndustries().length)
  // Otherwise nothing is seen before the app's code has run.
  if (isHome) document.querySelector('script[blocking]')?.removeAttribute('blocking')
  Object.assign(globalThis, { firstPage: begin(isHome, hasIndustries) })
}
// The page is there, its styles and the app's code need not be.
document.addEventListener('readystatechange', start, { once: true })
