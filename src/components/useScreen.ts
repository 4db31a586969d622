import { type InjectionKey, inject, onBeforeUnmount, onMounted, type Ref, watch } from 'vue'
import { type Channel, pageEvents } from '@/common/events'
import { goBack, openPage, type Query, replacePage } from '@/common/navigation'
import { silently } from './unasked'

interface OpenScreen {
  query: Ref<Record<string, string | undefined>>
  /** The page lies on top of the stack. */
  visible: Ref<boolean>
}

/** What the page stack gives to all that stands on one page, panels included. */
export const openScreen: InjectionKey<OpenScreen> = Symbol('screen')

type Moment = () => unknown

/** A page was opened by reload or by a link, without what it shows. Its frame offers the way back. */
export class MissingQuery extends Error {}

/** The values a screen was opened with and the moments of its life. */
export function useScreen() {
  const page = inject(openScreen)!

  const { query } = page

  function record<T>(name: string): T | undefined {
    try {
      return JSON.parse(query.value[name] ?? '')
    } catch {
      return undefined
    }
  }

  let open = true
  onBeforeUnmount(() => {
    open = false
  })

  const listen = <T>(channel: Channel, event: string, hear: (payload: T) => unknown) =>
    onBeforeUnmount(channel.on(event, hear))

  let leaving = false
  /** Closes this screen and the ones below it, and no others if the user has left it meanwhile. */
  function leave(pages: number) {
    if (!open || !page.visible.value || leaving) return
    // A second reason to go may come before the page has gone.
    leaving = true
    goBack(pages).finally(() => {
      leaving = false
    })
  }

  return {
    /** The query's texts, decoded. */
    query,

    /** A record that travelled in the query as JSON text; undefined when there is none to read. */
    record,

    /** A text of the query, or a record, that the screen can't do without. Call it while setting up. */
    needed(name: string) {
      const text = query.value[name]
      if (!text || text === 'undefined' || text === 'null') throw new MissingQuery(name)
      return text
    },
    neededRecord<T extends object>(name: string): T {
      const found = record<T>(name)
      if (!found || typeof found !== 'object') throw new MissingQuery(name)
      return found
    },

    /** Closes this screen, and no other one if the user has left it while a message stood. */
    back: () => leave(1),
    leave,

    /** Leads on in place of this screen. Another one that the user has gone to meanwhile stays beneath. */
    leadOn: (address: string, query?: Query) =>
      (open && page.visible.value ? replacePage : openPage)(address, query),

    /** Each time the page is shown: once it has opened, and whenever the user comes back to it. */
    onShow(run: Moment) {
      onMounted(() => page.visible.value && run())
      watch(page.visible, visible => visible && run())
    },

    /** The user comes back to the app, in which the page is shown. */
    onAppShown: (run: Moment) => listen(pageEvents, 'appShown', () => page.visible.value && run()),

    /** Only when the user comes back to the page. */
    onReturn: (run: Moment) => watch(page.visible, visible => visible && run()),

    /**
     * Loads and lists are read again by themselves: this is for what isn't one of them, or must be new whatever is
     * typed. Nobody has asked for it, so nobody is told that it failed.
     */
    readOnReturn: (read: Moment) => watch(page.visible, visible => visible && silently(read)),

    /** Another page covers this one. */
    onHide: (run: Moment) => watch(page.visible, visible => !visible && run()),

    /** Hears an event until the screen closes. */
    listen,
  }
}
