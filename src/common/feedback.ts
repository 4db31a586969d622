import { reactive, watch } from 'vue'

/** What the app says over its screens; FeedbackHost draws it. */
export const feedback = reactive({
  toast: '',
  masks: [] as { id: number; text: string; firm: boolean }[],
  question: null as Question | null,
})

interface Question {
  title: string
  message: string
  confirm: string
  cancel: string
  /** An input to fill in; its start value. */
  input?: string
  /** It is a figure: the phone shows the keys for it. */
  figure?: boolean
  placeholder?: string
  /** Hears each letter: who backs out sends nothing, but may have written much. */
  type?(text: string): void
  /** Choices in place of buttons. */
  choices?: string[]
  /** null is the left button, undefined the phone's way back. */
  answer(value?: string | number | null): void
}

let toastTimer: ReturnType<typeof setTimeout>
/** What was said since the last tap. */
let said = ''
let isBelow = false

/** From here on something else is under way, after a tap, a key, a pull, a swipe, a scanned code or an opened notice. */
export function beginAnew() {
  said = ''
}
for (const event of ['click', 'keydown']) addEventListener(event, beginAnew, { capture: true })

export function toast(text: string, milliseconds?: number) {
  if (isBelow)
    return show(said && said !== text ? `${said}\n页面没有更新：${text}` : text, milliseconds)
  said = text
  show(text, milliseconds)
}

function show(text: string, milliseconds = text.includes('\n') ? 4000 : 2000) {
  clearTimeout(toastTimer)
  feedback.toast = text
  toastTimer = setTimeout(() => {
    feedback.toast = ''
  }, milliseconds)
}

/** What `say` says stands below what was said since the tap: whoever no longer reads that they have saved saves twice. */
export function below(say: () => void) {
  isBelow = true
  try {
    say()
  } finally {
    isBelow = false
  }
}

/** What a page says of what it shows, as a load that somebody has asked for of its answer. */
export const remark = (text: string, milliseconds?: number) =>
  show([said, text].filter(Boolean).join('\n'), milliseconds)

let maskCount = 0

/**
 * Blocks touches while the work runs. It ends with the work, however that ends. The phone's way back
 * leaves the page all the same, unless the work is `firm`: then the page has to tell its outcome.
 */
export async function masked<T>(text: string, work: () => Promise<T>, firm = false): Promise<T> {
  const id = ++maskCount
  feedback.masks.push({ id, text, firm })
  try {
    return await work()
  } finally {
    feedback.masks = feedback.masks.filter(mask => mask.id !== id)
  }
}

export type Wording = Partial<Omit<Question, 'answer' | 'message'>>

/** Milliseconds after which a figure is taken for whole. */
const REST = 1000
/** The field that somebody is still in, and when they last typed there. */
let typing: { field: Element; at: number } | undefined
addEventListener(
  'input',
  ({ target }) => {
    typing = { field: target as Element, at: Date.now() }
  },
  { capture: true },
)
for (const end of ['change', 'blur', 'click', 'popstate'])
  addEventListener(
    end,
    () => {
      typing = undefined
    },
    { capture: true },
  )
// A clock that was put back holds nothing up.
const isTyping = () => typing?.field.isConnected === true && Math.abs(Date.now() - typing.at) < REST
/**
 * What comes of the row before, once its figure was checked, would take the focus from whoever types into the next one:
 * "1" on the way to "15" would count.
 */
export async function typingRests() {
  while (isTyping()) await new Promise(resolve => setTimeout(resolve, REST / 4))
}

let asked: Promise<unknown> = Promise.resolve()

/** One question at a time; the next one waits for the answer. */
function ask<T>(message: string, wording: Wording): Promise<T | null | undefined> {
  const answer = asked.then(async () => {
    if (isTyping()) await typingRests()
    return new Promise<T | null | undefined>(resolve => {
      feedback.question = {
        title: '',
        confirm: '确定',
        // Beside a question that is about cancelling, it would read as its answer.
        cancel: [wording.title, message, ...(wording.choices ?? [])].join(' ').includes('取消')
          ? '返回'
          : '取消',
        ...wording,
        message,
        answer(value) {
          feedback.question = null
          resolve(value as T | null | undefined)
        },
      }
    })
  })
  asked = answer
  return answer
}

/** The user is asked something, or waits for what they have sent: both belong to the page that they see. */
export const isAtWork = () => Boolean(feedback.question || feedback.masks.length)

/** What a question names stays as it is until it is answered, and what follows the answer has gone out. */
export function afterQuestion(act: () => unknown, isOpen = () => Boolean(feedback.question)) {
  if (isOpen()) watch(isOpen, () => setTimeout(afterQuestion, 0, act, isOpen), { once: true })
  else act()
}

/** Resolves true when the user agrees. An empty `cancel` leaves only one button. */
export const confirm = async (message: string, wording?: Wording) =>
  (await either(message, wording)) === true

/** Where the left button does something, too: false is that button, undefined the phone's way back. */
export async function either(message: string, wording: Wording = {}) {
  const answer = await ask<string>(message, { title: '提示', ...wording })
  return answer === undefined ? undefined : answer !== null
}

/** Resolves the typed text, or null when the user backs out. `about` names what it belongs to. */
export const promptText = async (title: string, wording: Wording = {}, about = '') =>
  (await ask<string>(about, { input: '', placeholder: '请输入', ...wording, title })) ?? null

/** A sheet of choices: resolves the position of the chosen one, or null. */
export const choose = async (choices: string[], title = '') =>
  (await ask<number>('', { choices, title })) ?? null

/** The same for what a row or a page can do: the chosen action runs. */
export async function offer(
  actions: readonly (readonly [text: string, act: () => unknown])[],
  title = '',
) {
  const chosen = await choose(
    actions.map(([text]) => text),
    title,
  )
  if (chosen !== null) await actions[chosen]![1]()
}
