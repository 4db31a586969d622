import { computed, hasInjectionContext, inject, isRef, nextTick, reactive, ref, watch } from 'vue'
import { confirm, either, toast } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { replaceQuestion } from '@/common/mayReplace'
import { type OwnEntries, ownEntries } from '@/common/ownChanges'
import { textOf } from '@/common/textOf'
import { session } from '@/state/session'
import { readAgain } from '../useLoad'
import { openScreen } from '../useScreen'

/** What was typed into forms and not sent; it goes when somebody else signs in on this device. */
const drafts = keptRecords<{ typed: string; seen: Fields }>('drafts')

const idOf = (name: string) => `${session.shid},${name}`
/** For what was typed for something that is done with. */
export const forgetDraft = (name: string) => drafts.forget(idOf(name))

type Fields = Record<string, unknown>
const NOTHING = '{}'
const entriesOf = (list: unknown) => (list ?? []) as never[]

/**
 * What was typed outlives the page: the camera alone may cost the app its place in the phone's memory.
 * `form` is a ref of a record, which may still be coming, or a `reactive` of several values. The form calls
 * `offer` whenever it has been filled with what it starts with; `sent` follows once it is saved, by the action that
 * has this as its `draft`. Without `offer` nothing is kept, nor is what JSON can't hold, such as a `Set`. A field that
 * `fits` no longer is forgotten without a word.
 */
export function useDraft(
  name: string,
  form: object,
  fits: (field: string, value: unknown) => boolean = () => true,
) {
  const id = idOf(name)
  const page = hasInjectionContext() ? inject(openScreen, null) : null
  const fields = () => ((isRef(form) ? form.value : form) ?? {}) as Fields
  /** The record as it was read. */
  const start = ref<Fields>()
  /** What was typed when it was last to be saved: without an answer it may be stored. */
  const tried = ref<Fields>({})
  /** What stood there when it was typed over, if the record was read again since: colleagues may have changed it. */
  let before: Fields = {}
  /** What was added to lists or taken out of them, by their fields. */
  const lists = new Map<string, OwnEntries<never>>()
  function listOf(field: string, idOf: (entry: never) => unknown, seen: Fields) {
    const own = lists.get(field) ?? ownEntries(entriesOf(seen[field]), idOf)
    lists.set(field, own)
    return own
  }
  const saved = ref<string>()
  const isTyped = ([field, value]: [string, unknown]) => {
    const differs = (known: Fields) => textOf(value) !== textOf(known[field])
    return differs(start.value!) || (field in tried.value && differs(tried.value))
  }
  let last = NOTHING
  /** An answer without the record, which was here before: what was typed waits for the next one. */
  const isGone = () => Boolean(start.value) && isRef(form) && !form.value
  /** The fields that are the user's own: the others come from the record as it is by then. */
  const typed = computed(() => {
    if (isGone()) return last
    const own = start.value ? Object.entries(fields()).filter(isTyped) : []
    return JSON.stringify(Object.fromEntries(own.map(([field, value]) => [field, value ?? null])))
  })
  /**
   * The record as it stood when the user typed over it, maybe before the app was closed: where the form has
   * `ownChanges`, too, they begin with this.
   */
  const typedOver = <Held extends object>(record: Held): Held => ({ ...record, ...before })
  watch(typed, text => {
    last = text
    if (text === NOTHING) return drafts.forget(id)
    const known = typedOver(start.value ?? {})
    const seen = Object.keys(JSON.parse(text)).map(field => [field, known[field]])
    drafts.keep(id, { typed: text, seen: Object.fromEntries(seen) })
  })

  async function putBack(text: string) {
    // A choice may empty what depends on it, which then comes back after it.
    for (let time = 0; time < 2; time++) {
      Object.assign(fields(), JSON.parse(text))
      await nextTick()
    }
  }

  async function offer() {
    const isFirst = !start.value
    const filled = JSON.parse(JSON.stringify(fields())) as Fields
    for (const [field, value] of Object.entries<unknown>(JSON.parse(last))) {
      if (!(field in before)) before[field] = start.value![field]
      // Perhaps only one field was filled: what was typed into the others is no start.
      if (textOf(filled[field]) === textOf(value)) filled[field] = start.value![field]
    }
    start.value = filled
    if (!isFirst) return putBack(last)
    const kept = drafts.of(id)
    if (!kept) return
    const draft = Object.entries<unknown>(JSON.parse(kept.typed)).filter(one => fits(...one))
    // Its first words, which are no name of a field, tell whether it is about the shop or goods that the form is
    // opened for now.
    const [, words = ''] = /"([^"\\]*\p{Script=Han}[^"\\]*)(?:\\|"(?!:))/u.exec(kept.typed) ?? []
    const question = `${drafts.when(id)}填写的内容还没有提交，继续填写吗？\n${words.slice(0, 20)}`
    const wording = { confirm: '继续填写', cancel: '重新填写' }
    // What the form starts with may come late: over the next page nobody would know what is asked. The draft was read
    // before, since what is chosen there takes its place.
    if (page && !page.visible.value)
      await new Promise(resolve => watch(page.visible, resolve, { once: true }))
    // Without an answer it may have been saved all the same.
    const goesOn = draft.some(isTyped) && (await either(question.trim(), wording)) !== false
    if (!goesOn) return drafts.forget(id)
    before = kept.seen
    await putBack(JSON.stringify(Object.fromEntries(draft)))
  }
  let offered: Promise<void> = Promise.resolve()

  function forget() {
    last = NOTHING
    drafts.forget(id)
  }

  return reactive({
    /** Nothing has changed since the form was saved: the same again would create a second one. */
    rests: computed(() => saved.value === textOf(fields())),
    offer() {
      offered = offer()
      return offered
    },
    typedOver,
    /**
     * Drivers and customers go by the point on the map, whatever the address says: who has changed only the address
     * is asked. Answers whether the form may go.
     */
    async staysOnMap(address: string, ...point: string[]) {
      const changes = JSON.parse(typed.value) as Fields
      const isThere = point.every(field => fields()[field] && Number(fields()[field]) !== 0)
      const isLeft = isThere && !point.some(field => field in changes)
      if (!isLeft || !(address in changes) || !start.value?.[address]) return true
      const wording = { confirm: '位置没变', cancel: '去改位置' }
      return confirm('地址改了，地图位置还是原来的。司机和导航都按地图位置走。', wording)
    },
    /**
     * Before a record goes back as a whole: reads it again, so that it brings what a colleague has changed,
     * under what was typed here. `special` names the fields whose typed figure replaces a colleague's only after a
     * question, and says by what the entries of a list are known if a colleague's go along with those that were added
     * here: `{ price: '会员价', pictures: String }`. `problem` tells what doesn't fit together any more, and
     * `question` may add to what is asked. Answers whether the record may go.
     */
    async catchUp(
      record: Parameters<typeof readAgain>[0],
      special: Record<string, string | ((entry: never) => unknown)> = {},
      problem: () => string | false = () => false,
      question = (replaces: string) => replaces,
      agreed?: { lines: readonly string[]; known: Fields },
    ): Promise<boolean> {
      const changes = JSON.parse(typed.value) as Fields
      const [seen, sent] = [start.value!, tried.value]
      if (!(await readAgain(record))) return false
      if (isGone()) {
        toast('没有得到完整的结果，请稍后再试')
        return false
      }
      // Now the form is filled, perhaps in several steps, and the draft offered again.
      await nextTick()
      await offered
      const now = start.value!
      const known = agreed?.known ?? { ...seen, ...before }
      const asked = []
      for (const [field, kind] of Object.entries(special)) {
        if (!(field in changes)) continue
        const own = changes[field]
        if (typeof kind === 'string')
          asked.push({ field, name: kind, typed: { [field]: own }, now, known: [known, sent] })
        else
          changes[field] = listOf(field, kind, known).taken(entriesOf(own), entriesOf(now[field]))
      }
      await putBack(JSON.stringify(changes))
      const found = problem()
      const lines = question(replaceQuestion(...asked)).split('\n')
      const isAgreed = lines.every(line => !line || agreed?.lines.includes(line))
      if (found) toast(found)
      else if (isAgreed || (await confirm(lines.join('\n')))) {
        tried.value = changes
        before = {}
        // A colleague may have changed something else while the question stood there.
        return isAgreed || this.catchUp(record, special, problem, question, { lines, known })
      }
      // The next try asks the same again.
      for (const { field } of asked) {
        now[field] = seen[field]
        // What stood there at first may be typed back by then: it is the user's own, too.
        tried.value = { [field]: changes[field], ...tried.value }
      }
      return false
    },
    sent() {
      saved.value = textOf(fields())
      // Of a record that exists only what is typed from now on counts.
      if (start.value) Object.assign(start.value, tried.value)
      tried.value = {}
      lists.clear()
      before = {}
      forget()
      // A form that is emptied after it was saved counts as typed otherwise.
      nextTick().then(() => nextTick(forget))
    },
  })
}
