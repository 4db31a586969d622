/*
 * Drives the printing code against a simulated printer whose `device` collects the labels that
 * come out. All tests share it and the one `printer` state, so each starts with a cleared device
 * and a new connection. A run is started without awaiting it, then the fake timers are run out,
 * and only then is its result awaited; awaiting it first would hang on the pauses.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { device, simulatedBle, unreadable } from '@/platform/simulatedPrinter'
import { feedback } from '../feedback'
import { copies, goodsLabel } from './goodsLabel'
import { labelCommands } from './label'
import {
  connectPrinter,
  keepLabels,
  type PrintPacing,
  printer,
  printKept,
  printLabels,
  printNext,
  searchPrinter,
} from './printer'

const goods = {
  cpName: '东北五常稻花香大米真空包装礼盒',
  stdId: '68007,1207',
  mdj: 259.9,
  ptj: 1264.7,
  rq: '2026-12-22',
  merchantCode: '0137',
  sh: '金健粮油',
  norms: '5kg',
}
const jobs = copies(goods, 3)

// No screen is open here, so a run that ends also drops the connection. Without connecting again,
// the next `printLabels` would refuse and return false.
beforeEach(async () => {
  vi.useFakeTimers()
  Object.assign(device, { labels: [], dropping: 0, gone: false })
  await connectPrinter({ name: '标签打印机', deviceId: '1' })
})
afterEach(() => void vi.useRealTimers())

test.each([
  [60, [480, 320]],
  [40, [320, 240]],
])('long names and prices can be read on labels of %i mm', async (width, size) => {
  const run = printLabels(jobs, goodsLabel(width))
  await vi.runAllTimersAsync()
  expect(await run).toBe(true)
  expect(device.labels.map(label => [label.width, label.height])).toEqual(jobs.map(() => size))
  expect(device.labels.flatMap(unreadable)).toEqual([])
})

test.each<[PrintPacing]>([
  [{ slicePauseMs: 50, labelPauseMs: 300 }],
  [{ slicePauseMs: 0, labelPauseMs: 200 }],
])('a run keeps to the pace %o', async pacing => {
  const start = Date.now()
  const layout = goodsLabel(40)
  const run = printLabels(jobs, layout, pacing).then(() => Date.now() - start)
  await vi.runAllTimersAsync()
  // A part slice costs a full pause: 41 bytes go out as 3 slices. Three labels have two gaps, so
  // with pauses of 0 and 200 ms the run takes 400 ms.
  const slices = jobs.map(job => Math.ceil(labelCommands(layout(job)).length / 20))
  const writing = slices.reduce((sum, count) => sum + count) * pacing.slicePauseMs
  expect(await run).toBe(writing + 2 * pacing.labelPauseMs)
})

test('the phone stays awake until the last label is out', async () => {
  // Notes how many labels are out at the moment of release; `[3]` means a single release, after
  // the last label.
  const release = vi.fn(() => device.labels.length)
  vi.stubGlobal('navigator', { wakeLock: { request: async () => ({ release }) } })
  const run = printLabels(jobs, goodsLabel(40))
  await vi.runAllTimersAsync()
  await run
  vi.unstubAllGlobals()
  expect(release.mock.results.map(({ value }) => value)).toEqual([3])
})

test('lost writes are repeated until the label is whole', async () => {
  // `sendSlice` tries a slice six times with growing rests, so even four failures in a row leave
  // it two tries.
  device.dropping = 4
  const run = printLabels(jobs.slice(0, 1), goodsLabel(40))
  await vi.runAllTimersAsync()
  expect(await run).toBe(true)
  expect(device.labels[0]!.marks).toHaveLength(15)
})

test('what comes while a run is under way is printed after it, or left with the rest', async () => {
  const pacing = { slicePauseMs: 0, labelPauseMs: 300 } as const
  const next = jobs.slice(0, 2).map(goodsLabel(60))
  const run = printLabels(jobs, goodsLabel(40))
  // `printLabels` has set the run before its first await, so these two join its total, 3 + 2 = 5,
  // and go at its pace; `pacing` counts only when nothing is printing.
  printNext(next, pacing)
  expect(printer.left).toBe(5)
  await vi.runAllTimersAsync()
  expect([await run, printer.left]).toEqual([true, 0])
  expect(device.labels.map(({ width }) => width)).toEqual([320, 320, 320, 480, 480])
})

test('what was cut off half-sent does not spoil what a new connection prints', async () => {
  const write = await simulatedBle.connect('1')
  await write(new TextEncoder().encode('TEXT 1,2,"a'))
  await connectPrinter({ name: '标签打印机', deviceId: '1' })
  const run = printLabels(jobs.slice(0, 1), goodsLabel(40))
  await vi.runAllTimersAsync()
  expect([await run, device.labels.length]).toEqual([true, 1])
})

test.each([
  ['BLE permission denied', '附近的设备', ''],
  ['Bluetooth is off', undefined, '请手动打开蓝牙'],
])('why no printer can be looked for is told: %s', async (problem, question, told) => {
  vi.spyOn(simulatedBle, 'discover').mockRejectedValueOnce(new Error(problem))
  await searchPrinter('')
  await vi.advanceTimersByTimeAsync(1)
  expect(feedback.question?.message.match(/附近的设备/)?.[0]).toBe(question)
  expect(feedback.toast).toContain(told)
  feedback.question?.answer(null)
})

test('labels that come one by one are left to print from the first on, and are printed once', async () => {
  const layout = goodsLabel(40)
  const labels = jobs.slice(0, 2).flatMap(job => keepLabels([job], layout))
  expect(printer.left).toBe(2)
  // `printKept` says that the last two stored labels are the run's own. They are taken off before
  // the run stores its labels, so 2 stay 2; otherwise the count would be 4.
  const run = printKept(labels)
  expect(printer.left).toBe(2)
  await vi.runAllTimersAsync()
  expect([await run, printer.left, device.labels.length]).toEqual([true, 0, 2])
})

test('what a record lacks stays blank on its label', () => {
  const record: { name: string; grade: string | null; shop?: string } = {
    name: '青菜',
    grade: null,
  }
  // `grade` is null and `shop` is absent; both read as empty through the proxy around the record.
  const [label] = keepLabels([record], ({ name, grade, shop }) => ({
    size: [40, 30],
    texts: [[0, 0, 1, 1, `(${grade})${name}${shop}`]],
  }))
  expect(label!.texts[0]![4]).toBe('()青菜')
})
