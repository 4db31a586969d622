import { feedback } from '@/common/feedback'
import { topPage } from '@/common/navigation'
import { typed } from '@/components/useFresh'
import type { OpenedScreen } from '../screen'
import { shown } from './open'

/** What lies over the page, if anything does. */
export const sheetOf = (screen: OpenedScreen) => shown(screen, '.van-popup').at(-1)

function within<Kind extends Element = Element>(screen: OpenedScreen, selector: string) {
  const sheet = sheetOf(screen)
  return shown<Kind>(screen, selector).filter(one => !sheet || sheet.contains(one))
}

/** As valid as before, and yet another one. */
const changed = (text: string) => text.replace(/.$/, end => (end === '1' ? '2' : '1')) || '1'

async function answer({ settle }: OpenedScreen, choice = 0) {
  const { choices, input } = feedback.question!
  const text = input === undefined ? '' : changed(input)
  feedback.question!.answer(choices ? Math.min(choice, choices.length - 1) : text)
  await settle()
}

/** Types into what is empty, or changes the last field. */
function type(screen: OpenedScreen) {
  const fields = within<HTMLInputElement>(
    screen,
    ':is(input:not([type=search], [type=file]), textarea):not([readonly], [disabled])',
  )
  const empty = fields.filter(({ value }) => !value)
  for (const field of empty.length ? empty : fields.slice(-1)) {
    const name = `${field.closest('.van-cell')?.textContent} ${field.placeholder}`
    field.value = !field.value && /电话|手机/.test(name) ? '13800001111' : changed(field.value)
    for (const event of ['input', 'change'])
      field.dispatchEvent(new Event(event, { bubbles: true }))
  }
  return screen.settle()
}

const CHOICES =
  'li, button.line, .van-cell, .van-cascader__option, [role=gridcell][tabindex]:not([class*=start])'

/** Takes the first choice wherever there is none yet. */
async function choose(screen: OpenedScreen) {
  const host = sheetOf(screen)
  const cells = host ? ', .van-cell--clickable:not(.van-field)' : ''
  for (const field of within<HTMLInputElement>(
    screen,
    `input[readonly], .field > .empty${cells}`,
  )) {
    if (field.value || !field.isConnected) continue
    await screen.tap(field)
    if (feedback.question) await answer(screen)
    // A class is chosen in several steps, a period by two days.
    for (let step = 0; step < 4 && sheetOf(screen) !== host; step++) {
      const sheet = sheetOf(screen)
      const [row] = within(screen, CHOICES)
      if (row) await screen.tap(row)
      const [end] = within(screen, '.van-button--primary, .van-picker__confirm')
      if (end && sheetOf(screen) === sheet) await screen.tap(end)
    }
  }
  const groups = within(screen, '[role=radiogroup]').map(group => [
    ...group.querySelectorAll('[role=radio]'),
  ])
  for (const boxes of [...groups, within(screen, '[role=checkbox]')])
    if (boxes.length && !boxes.some(({ ariaChecked }) => ariaChecked === 'true'))
      await screen.tap(boxes[1] ?? boxes[0]!)
}

/** Fills in what is missing. */
async function fill(screen: OpenedScreen) {
  await type(screen)
  await choose(screen)
  const [add] = within(screen, '[aria-label=添加图片]')
  if (!add) return
  await screen.tap(add)
  if (feedback.question) await answer(screen)
  if (document.querySelector('input[type=file]'))
    await screen.pickFiles(new File(['x'], 'x.png', { type: 'image/png' }))
}

/** How the app tells that an action has thrown. */
export const BROKEN_OFF = '没有得到完整的结果'

/**
 * Taps a button and goes on until it is done: agrees, takes this one of several choices, fills in what is
 * missing, taps the main button of what has opened.
 */
export async function act(
  screen: OpenedScreen,
  button: Element,
  choice: number,
  onFill: () => void,
) {
  const page = topPage.value!
  const sheet = sheetOf(screen)
  const steps: string[] = []
  let [choices, told] = [1, '']
  // What is sent no longer counts as typed.
  typed(0)
  for (let next: Element | undefined = button; next?.isConnected; ) {
    steps.push(next.textContent!.trim() || `${next.ariaLabel}`)
    feedback.toast = ''
    await screen.tap(next)
    while (feedback.question && steps.length < 12) {
      choices = Math.max(choices, feedback.question.choices?.length ?? 1)
      steps.push(feedback.question.message || feedback.question.title)
      await answer(screen, choice)
    }
    const { toast } = feedback
    const isOther = sheetOf(screen) !== sheet
    if (topPage.value !== page || steps.length > 6 || (toast && toast === told)) break
    // Nobody can mend a call that broke off.
    if (toast.startsWith(BROKEN_OFF)) break
    if (!isOther && (!page.typed || !toast)) break
    told = toast
    onFill()
    await fill(screen)
    next = isOther ? within(screen, '.van-button--primary').at(-1) : button
  }
  return { steps, choices, written: !page.typed }
}
