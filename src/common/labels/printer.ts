import { reactive, watch } from 'vue'
import { confirm, either, masked, toast } from '@/common/feedback'
import { today } from '@/common/period'
import { getStored, removeStored, setStored, storedList } from '@/common/storage'
import { keepAwake } from '@/platform/awake'
import { ble, type FoundDevice, type Write } from '@/platform/ble'
import { offerSettings } from '@/state/Permissions'
import { type Label, labelCommands } from './label'
import { printerList } from './printerList'

/** The phone's label printer, one for all screens. */
export const printer = reactive({
  device: undefined as FoundDevice | undefined,
  connected: false,
  /** The run under way: how many of its labels are printed. */
  run: undefined as { done: number; total: number; stopped?: boolean } | undefined,
  /** So many labels were left when a run ended early, or the app did. */
  left: 0,
  /** The day of the oldest of them: prices may have changed since. */
  leftSince: '',
  /** What the last search has found. */
  found: [] as FoundDevice[],
})
let write: Write

const REMEMBERED = 'dayinduixiang'
const LEFT = 'dayinshengyu'

export async function connectPrinter({ name, deviceId }: FoundDevice) {
  try {
    write = await masked('连接中', async () => (await ble()).connect(deviceId))
  } catch (problem) {
    console.warn(name, problem)
    toast('连接失败')
    return false
  }
  toast('连接成功')
  printer.device = { name, deviceId }
  printer.connected = true
  setStored(REMEMBERED, { name, deviceId, services: [] })
  return true
}

let screens = 0

/** A printing screen opens: the printer that was used last is connected again. */
export async function openPrinter() {
  screens++
  if (!printer.run) tellLeft(leftLabels())
  if (printer.connected || printer.run) return
  await (await ble()).reset()
  printer.device = getStored<FoundDevice>(REMEMBERED)
  if (printer.device) await connectPrinter(printer.device)
  release()
}

export function closePrinter() {
  screens--
  release()
}

/** A run goes on without its screen; the connection ends with the last of them. */
async function release() {
  if (screens || printer.run) return
  printer.connected = false
  await (await ble()).reset()
}

/** Older phones count the search for devices as locating. */
const FORBIDDEN =
  'Velmora 还不能连接打印机。请在设置里允许使用蓝牙（有的手机叫“附近的设备”），较旧的手机还要允许定位。'

/** Opens the list of the printers nearby. */
export async function searchPrinter(hint = '请确保手机蓝牙已打开再点击蓝牙连接') {
  const { lacking, discover } = await ble()
  if (lacking) return toast(lacking, 4000)
  toast(hint)
  printer.found = []
  printerList.value = true
  const search = new AbortController()
  watch(printerList, () => search.abort(), { once: true })
  try {
    await discover(list, search.signal)
  } catch (problem) {
    // Whoever has said no is not asked again, whatever is switched on.
    if (/permission denied/i.test(String(problem))) offerSettings(FORBIDDEN, '没有蓝牙权限')
    else toast('蓝牙连接失败，请手动打开蓝牙后再点击')
  }
}

/** Some printers tell their name late, or never. */
function list({ deviceId, name }: FoundDevice) {
  const device = { deviceId, name: name === '未知设备' ? '' : name }
  const place = printer.found.findIndex(one => one.deviceId === deviceId)
  if (place < 0) printer.found.push(device)
  else if (device.name) printer.found[place] = device
}

/** Why nothing can be printed now. */
export function printRefusal() {
  if (printer.run) return '上一批标签还在打印，请稍候'
  return !printer.connected && '请先连接蓝牙打印机'
}

/** The same for the checks of what somebody taps: the list of printers opens where there is none. */
export function printerNeeded() {
  const refusal = printRefusal()
  if (refusal && !printer.run) searchPrinter(refusal)
  return refusal
}

/** So for labels that follow a run under way. One that was stopped would leave them unprinted with its rest. */
export const printerNeededNext = () =>
  (!printer.run || Boolean(printer.run.stopped)) && printerNeeded()

const MOST = 9999
/** Why so many labels can't be meant, to be asked before any is made: a barcode was scanned into the field. */
export const tooManyLabels = (labels: number) =>
  labels > MOST && `一次最多打印 ${MOST} 张标签，请核对张数`

/** What a run would print, to be said before it starts: "16 种，共 118 张". */
export const runText = (kinds: number, labels: number) => `${kinds} 种，共 ${labels} 张`

/** The label that is being printed comes out whole. */
export async function stopPrinting() {
  const { run } = printer
  if (!run) return
  const left = `还有 ${run.total - run.done} 张没有打印，要停止吗？`
  if (await confirm(left, { confirm: '停止打印', cancel: '继续打印' })) run.stopped = true
}

/** What a service leaves out stays blank; a layout would print the word "null" or "undefined". */
const filled = <Job>(job: Job): Job =>
  job instanceof Object
    ? new Proxy(job, { get: (record, field) => Reflect.get(record, field) ?? '' })
    : job
const draw = <Job>(jobs: readonly Job[], layout: (job: Job) => Label) =>
  jobs.map(job => layout(filled(job)))

const leftLabels = () => storedList<Label>(LEFT)
function tellLeft(labels: readonly Label[]) {
  printer.left = labels.length
  printer.leftSince = labels[0]?.day ?? ''
}
function leave(labels: readonly Label[]) {
  const day = today()
  const dated = labels.map(label => ({ ...label, day: label.day || day }))
  tellLeft(dated)
  // A run of thousands may not fit on the device: after a restart an older one must not stand in its place.
  removeStored(LEFT)
  setStored(LEFT, dated)
}
export const dropLeft = () => leave([])

/**
 * For labels that come one after the other, each counted as printed from then on: they are left to print
 * until a run begins with them.
 */
export function keepLabels<Job>(jobs: readonly Job[], layout: (job: Job) => Label) {
  const labels = draw(jobs, layout)
  leave([...leftLabels(), ...labels])
  return labels
}
/** Prints the labels that `keepLabels` has kept last. */
export const printKept = (labels: readonly Label[], pacing?: PrintPacing) =>
  printLabels(labels, label => label, pacing, labels.length)

/**
 * For labels that are counted as printed by now: they are left to print, too, if the printer has gone meanwhile, and
 * follow a run that is still under way.
 */
export async function printCounted<Job>(
  jobs: readonly Job[],
  layout: (job: Job) => Label,
  pacing?: PrintPacing,
) {
  if (!printer.run) return printKept(keepLabels(jobs, layout), pacing)
  printNext(draw(jobs, layout))
  return true
}

/** Goes on where earlier runs have ended. */
export async function printLeft() {
  const { device, connected, run } = printer
  if (device && !connected && !run) await connectPrinter(device)
  const refusal = printRefusal()
  if (refusal) return toast(refusal)
  const labels = leftLabels()
  dropLeft()
  return printLabels(labels, label => label)
}

export interface PrintPacing {
  /** Milliseconds of rest after each slice of 20 bytes. */
  slicePauseMs: 50 | 0
  /** And between two labels. */
  labelPauseMs: 300 | 200
}

/** The labels of the run under way, printed ones included. */
let running: Label[] = []

/**
 * Prints one label after the other. Resolves whether all were printed: the user may stop it, and when
 * the printer stops answering, go on from the label that failed. The services count all of them as
 * printed, so what is left can be printed later.
 */
export async function printLabels<Job>(
  jobs: readonly Job[],
  layout: (job: Job) => Label,
  { slicePauseMs, labelPauseMs }: PrintPacing = { slicePauseMs: 50, labelPauseMs: 300 },
  kept = 0,
) {
  const refusal = printRefusal() || (!jobs.length && '没有可打印的标签')
  if (refusal) {
    toast(refusal)
    return false
  }
  const labels = draw(jobs, layout)
  const left = leftLabels()
  const before = left.slice(0, Math.max(0, left.length - kept))
  printerList.value = false
  running = labels
  printer.run = { done: 0, total: labels.length }
  const { run } = printer
  leave([...before, ...labels])
  // Fifty labels take minutes, and a phone that locks itself sends nothing.
  const letSleep = keepAwake()
  try {
    while (run.done < run.total) {
      if (run.stopped) return false
      if (run.done) await rest(labelPauseMs)
      const printed = await send(labelCommands(labels[run.done]!), slicePauseMs)
      if (printed) leave([...before, ...labels.slice(++run.done)])
      else if (!(await goOn(run.done + 1, run.total))) return false
    }
    return true
  } finally {
    letSleep()
    printer.run = undefined
    release()
  }
}

/** Prints at once, or after the run under way: whoever takes on one order after the other waits for no printer. */
export function printNext(labels: readonly Label[], pacing?: PrintPacing) {
  const { run } = printer
  if (!run) return void printLabels(labels, label => label, pacing)
  running.push(...labels)
  run.total += labels.length
  leave([...leftLabels(), ...labels])
}

const SLICE = 20
/** A busy printer refuses slices for a moment: how long to rest before each further try. */
const PATIENCE = [50, 100, 200, 400, 800, 1600]

async function send(commands: Uint8Array<ArrayBuffer>, pause: number) {
  for (let start = 0; start < commands.length; start += SLICE) {
    if (!(await sendSlice(commands.slice(start, start + SLICE)))) return false
    await rest(pause)
  }
  return true
}

async function sendSlice(slice: Uint8Array<ArrayBuffer>) {
  for (const patience of PATIENCE) {
    try {
      await write(slice)
      return true
    } catch {
      await rest(patience)
    }
  }
  return false
}

const rest = (milliseconds: number) =>
  milliseconds && new Promise(resolve => setTimeout(resolve, milliseconds))

async function goOn(label: number, total: number) {
  printer.connected = false
  const question = `第 ${label} 张标签没有打印出来（共 ${total} 张）。请检查打印机，再从这一张继续。`
  const wording = { title: '打印中断', confirm: '继续打印', cancel: '停止打印' }
  do {
    if ((await either(question, wording)) === false) return false
  } while (!(await connectPrinter(printer.device!)))
  return true
}
