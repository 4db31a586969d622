import { computed, isRef, nextTick, reactive, ref, watch } from 'vue'
import { confirm, toast } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { mayReplace } from '@/common/mayReplace'
import { textOf } from '@/common/onTop'
import { session } from '@/state/session'
import { type Loaded, readAgain } from './useLoad'

/** What was typed into forms and not sent; it goes when somebody else signs in on this device. */
const drafts = keptRecords<{ typed: string }>('drafts')

type Fields = Record<string, unknown>
const NOTHING = '{}'

/**
 * What was typed outlives the page: the camera alone may cost the app its place in the phone's memory.
 * `form` is a ref of a record, which may still be coming, or a `reactive` of several values. The form calls
 * `offer` whenever it has been filled with what it starts with, and `sent` once it is saved; without `offer`
 * nothing is kept.
 */
export function useDraft(name: string, form: object) {
  const id = `${session.shid},${name}`
  const fields = () => ((isRef(form) ? form.value : form) ?? {}) as Fields
  const start = ref<Record<string, string>>()
  const saved = ref<string>()
  /** As the record was last sent, with or without an answer, since it was last read. */
  let tried: Record<string, string> = {}
  /** What stood there before a question that was answered with no: the next try asks again. */
  let unsettled: typeof start.value
  const differs = ([field, value]: [string, unknown]) =>
    start.value !== undefined && textOf(value) !== (start.value[field] ?? 'null')
  const texts = () =>
    Object.fromEntries(Object.entries(fields()).map(([field, value]) => [field, textOf(value)]))
  const fieldsThat = (fits: typeof differs) => {
    const found = Object.entries(fields()).filter(fits)
    return JSON.stringify(Object.fromEntries(found.map(([field, value]) => [field, value ?? null])))
  }
  /** The fields that differ from the start: the others come from the record as it is by then. */
  const typed = computed(() => fieldsThat(differs))
  let last = NOTHING
  watch(typed, text => {
    last = text
    if (text === NOTHING) drafts.forget(id)
    else drafts.keep(id, { typed: text })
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
    // Where only some fields have been filled, what was typed into the others is no start.
    const before = Object.keys(tried).length ? {} : (JSON.parse(last) as Fields)
    const isTyped = (field: string, text: string) =>
      field in before && textOf(before[field]) === text
    start.value = Object.fromEntries(
      Object.entries(texts()).map(([field, text]) => [
        field,
        isTyped(field, text) ? (start.value?.[field] ?? 'null') : text,
      ]),
    )
    tried = {}
    if (!isFirst) return putBack(last)
    const draft = drafts.of(id)?.typed
    if (!draft) return
    // Without an answer it may have been saved all the same.
    const goesOn =
      Object.entries(JSON.parse(draft)).some(differs) &&
      (await confirm('上次填写的内容还没有提交，继续填写吗？', {
        confirm: '继续填写',
        cancel: '重新填写',
      }))
    if (goesOn) await putBack(draft)
    else drafts.forget(id)
  }
  let offered: Promise<void> = Promise.resolve()

  return reactive({
    /** Nothing has changed since the form was saved: the same again would create a second one. */
    rests: computed(() => saved.value === textOf(fields())),
    offer() {
      offered = offer()
      return offered
    },
    /**
     * Before a record goes back as a whole: reads it again, so that it brings what a colleague has changed,
     * under what was typed here. `figures` names the fields whose typed figure replaces a colleague's only
     * after a question; `problem` tells what doesn't fit together any more. Answers whether the record may go.
     */
    async catchUp(
      record: Pick<Loaded<unknown>, 'state' | 'reload'>,
      figures: Record<string, string> = {},
      problem: () => string | false = () => false,
    ) {
      const sent = tried
      // A try without an answer may have been stored: what was set back since then counts as typed.
      const changes = fieldsThat(
        ([field, value]) =>
          differs([field, value]) || (field in sent && sent[field] !== textOf(value)),
      )
      const seen = unsettled ?? start.value
      const isHere = await readAgain(record)
      // Now the form is filled, and the draft offered again.
      await nextTick()
      await offered
      // Some forms are filled in several steps.
      await putBack(changes)
      if (!isHere) return false
      const figure = (field: string, record = start.value) => ({
        figure: JSON.parse(record?.[field] ?? 'null'),
      })
      const ours = texts()
      const replaced = Object.keys(figures)
        .filter(field => field in JSON.parse(changes))
        .map(field => ({
          name: figures[field],
          typed: figure(field, ours),
          now: figure(field),
          known: [figure(field, seen), figure(field, sent)],
        }))
      const found = problem()
      if (found) toast(found)
      const mayGo = !found && (await mayReplace(...replaced))
      unsettled = mayGo ? undefined : seen
      tried = mayGo ? ours : sent
      return mayGo
    },
    sent() {
      saved.value = textOf(fields())
      // Of a record that exists only what is typed from now on counts.
      if (start.value) start.value = { ...start.value, ...tried }
      tried = {}
      last = NOTHING
      drafts.forget(id)
    },
  })
}
