/*
 * Checks which question a report asks, and which answer its rows belong to, when queries, repeated
 * reads, the clock and the user get in each other's way. Small screens set up here use `load`
 * functions that wait, fail or count their calls; the tests about ticked stores and hasty repeats
 * drive the app's own screen zongxiaoshoubiao by its texts. The day is 2026-12-22 until a test
 * moves the clock.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { keepScreen } from '@/app/screens'
import { feedback } from '@/common/feedback'
import type { Period } from '@/common/period'
import { CallError, reportService } from '@/common/requests'
import { choice, wordsWithin } from './reportFilters'
import { type Report, useReport } from './useReport'

/** A day's goods and their total, for a store that has to be chosen before the next day. */
async function openReport() {
  const store = choice('id', { title: '选择自助店', text: 'name', find: async () => [] })
  const name = wordsWithin('输入商品名称', 'name')
  // One function for each request, in the order of asking: `answers[1]!(2)` answers the second
  // request with the total 2, whether or not the first has been answered.
  const answers: ((total: number) => Promise<unknown>)[] = []
  const asked = vi.fn()
  let report!: Report<{ name: string }>
  const setup = () => {
    report = useReport({
      later: true,
      anyPeriod: true,
      filters: { store, name },
      checks: [() => !store.value && '请选择自助店'],
      load: ([day]: Period, { store }) => {
        asked(day, store)
        return new Promise(resolve =>
          answers.push(async head => {
            resolve({ rows: [{ name: '上海青' }, { name: '香菇' }], head })
            // `screen` is declared further down; that works because no answer is given before
            // `openScreen` has returned.
            await screen.settle()
          }),
        )
      },
    })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  const screen = await openScreen('/pages/report')
  return { screen, report, store, name, answers, asked }
}

test('a query goes without a store or a day, the way to the next day not without a store', async () => {
  const { screen, report, store, asked } = await openReport()
  // The check for a store stops the way to the next day before the period moves, so the day stays
  // as it was.
  report.shift(1)
  expect([feedback.toast, report.period?.[0]]).toEqual(['请选择自助店', '2026-12-22'])
  // With `anyPeriod` a cleared period is sent as two empty texts, and a store not chosen as an
  // empty one.
  report.period = undefined
  report.query()
  await screen.settle()
  store.chosen = { id: 6001 }
  // The cleared period first takes the day handed over, the 22nd, and then moves back by one, to
  // the 21st.
  report.shift(-1, ['2026-12-22', '2026-12-22'])
  await screen.settle()
  expect(asked.mock.calls).toEqual([
    ['', ''],
    ['2026-12-21', 6001],
  ])
})

test('the figures above belong to the newest answer; words narrow the rows that are here', async () => {
  const { screen, report, name, answers } = await openReport()
  name.value = '菇'
  report.query()
  report.query()
  await screen.settle()
  // The second query is answered first. The first one's answer then carries number 1 while the
  // newest is 2, so its total is dropped.
  await answers[1]!(2)
  await answers[0]!(1)
  expect([report.head, report.rows, report.summed]).toEqual([
    2,
    [{ name: '香菇' }],
    [{ name: '香菇' }],
  ])
  // Two queries made two requests; the word 菇 made none, as it narrows the rows that have come.
  expect(answers).toHaveLength(2)
})

test('rows that are read again answer what was asked, until the next query', async () => {
  const { screen, report, store, name, answers, asked } = await openReport()
  report.query()
  await screen.settle()
  await answers[0]!(1)
  name.value = '菇'
  // Words looked for within the rows count as empty in the comparison, so typing them changes
  // nothing, while another store does.
  expect(report.hasChanged).toBe(false)
  store.chosen = { id: 6001, name: '麓谷' }
  expect(report.hasChanged).toBe(true)
  // Reading again keeps the question and sends the empty store once more. The query after it drops
  // the question, and only then does 6001 go out.
  report.list.reload()
  await screen.settle()
  report.query()
  await screen.settle()
  await answers[2]!(2)
  expect(report).toMatchObject({
    hasChanged: false,
    asked: { entries: { store: { name: '麓谷' } } },
  })
  expect(asked.mock.calls.map(([, store]) => store)).toEqual(['', '', 6001])
})

test('a day that nobody has chosen goes on with the clock', async () => {
  const { screen, report, answers, asked } = await openReport()
  report.query()
  await screen.settle()
  await answers[0]!(1)
  // The period still equals the day it began with, so it moves on with the clock. The old question
  // is dropped along with it, or the repeated read would ask for the 22nd again.
  vi.setSystemTime('2026-12-23T09:00')
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(asked.mock.calls.map(([day]) => day)).toEqual(['2026-12-22', '2026-12-23'])
})

test('past midnight further pages belong to the rows above them, which could not be read again', async () => {
  const asked = vi.fn()
  let report!: Report<{ page: number }>
  const setup = () => {
    report = useReport({
      load: async ([day]: Period, _, page) => {
        asked(day, page)
        // The new day fails, so the rows of the 22nd stay and `asked` still names that day.
        if (day === '2026-12-23') throw new CallError('offline', '')
        return { rows: [{ page }], pages: 3 }
      },
    })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  const screen = await openScreen('/pages/report')
  vi.setSystemTime('2026-12-23T00:01')
  await screen.wait(30_000)
  // No question is held after the failure, so page 2 takes its day from `asked`. Taken from the
  // present choice, it would put rows of the 23rd below those of the 22nd.
  await report.more(true)
  expect(asked.mock.calls).toEqual([
    ['2026-12-22', 1],
    ['2026-12-23', 1],
    ['2026-12-22', 2],
  ])
})

test('nothing is asked while the stores are missing; a sheet left without 确定 changes nothing', async () => {
  let refuses = true
  const screen = await openScreen('zongxiaoshoubiao', {
    answer: (response, path) =>
      refuses && path.includes('getExperienceStoreList')
        ? Response.json({ code: 500, msg: '门店读取失败' })
        : response,
  })
  // A query asks for the failed list of stores once more; as that is refused again, the query
  // itself never goes out.
  await screen.tap('查询')
  expect(screen.text).toContain('门店读取失败 重新加载')
  expect(screen.sentTo('queryTotalSales')).toEqual([])
  // Nobody has asked for what is read as the app is shown again.
  await screen.wait(5000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(feedback.toast).toBe('')
  refuses = false
  await screen.tap('重新加载')

  await screen.tap('筛选')
  await screen.tap('选择自助店')
  // All stores start out ticked, so this tap takes 6002 away.
  await screen.tap('麓谷自助店')
  await screen.tap([...screen.root.querySelectorAll('[aria-label=关闭]')].at(-1)!)
  await screen.tap('查询')
  await screen.tap('选择自助店')
  await screen.tap('麓谷自助店')
  await screen.tap('确定')
  // The first query follows the reloaded stores, the second the sheet that was left by 关闭, with
  // 6002 still in it. The third is sent by 确定 itself.
  expect(screen.sentTo('queryTotalSales').map(({ tydId }) => tydId)).toEqual([
    '6001,6002,6003',
    '6001,6002,6003',
    '6001,6003',
  ])
})

test('a store that opens meanwhile doesn’t tick the others again', async () => {
  const screen = await openScreen('zongxiaoshoubiao')
  await screen.tap('筛选')
  await screen.tap('选择自助店')
  await screen.tap('麓谷自助店')
  await screen.wait(60_000)
  // The list now brings 6004 as well. Ticks are filled in anew only where there are none or the
  // list is empty, so neither 6004 nor the unticked 6002 is sent.
  screen.reply('experienceStoreList/getExperienceStoreList', {
    code: 200,
    data: [6001, 6002, 6003, 6004].map(communityId => ({ communityId })),
  })
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('确定')
  expect(screen.sentTo('queryTotalSales')).toMatchObject([{ tydId: '6001,6003' }])
})

test('who asks twice within a moment reads the report, not that it is done already', async () => {
  const screen = await openScreen('zongxiaoshoubiao')
  screen.reply('queryTotalSales', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('查询')
  expect(screen.text).not.toContain('重复操作')
  // Within this second the request goes out again without a tap, which makes two.
  await screen.wait(1000)
  expect(screen.sentTo('queryTotalSales')).toHaveLength(2)
})

test('a refused page can be asked again; a file holds every page, however many the first one tells', async () => {
  const load = vi.fn(async (_: Period, __: object, page: number) => {
    // The second call is the first try at page 2. The count of calls lets the next try through.
    if (page === 2 && load.mock.calls.length === 2) throw new CallError('refused', '请稍后再试')
    // Page 1 tells of 2 pages, page 2 of 3, and so on up to 6.
    return { rows: [{ page }], pages: Math.min(page + 1, 6) }
  })
  let report!: Report<{ page: number }>
  const setup = () => {
    report = useReport({ load })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  await openScreen('/pages/report')
  await report.list.more()
  expect(report.list).toMatchObject({ state: 'failed', problem: '请稍后再试' })
  await report.list.more()
  expect(report.rows).toEqual([{ page: 1 }, { page: 2 }])
  // The file starts over at page 1 and takes the number of pages from the latest answer, so it
  // goes on one page at a time until page 6 tells of no more.
  expect((await report.everyRow()).rows.map(({ page }) => page)).toEqual([1, 2, 3, 4, 5, 6])
})

test('a file that is saved before the first query asks for each page once', async () => {
  const load = vi.fn(async (_: Period, __: object, page: number) => ({
    rows: [{ page }],
    pages: 3,
  }))
  let report!: Report<{ page: number }>
  const setup = () => {
    report = useReport({ load, later: true })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  await openScreen('/pages/report')
  // Without rows the list is read first, which brings page 1 and the count of 3. Pages 2 and 3 are
  // then asked for side by side, and page 1 is not asked for again.
  expect((await report.everyRow()).rows).toEqual([{ page: 1 }, { page: 2 }, { page: 3 }])
  expect(load.mock.calls.map(([, , page]) => page)).toEqual([1, 2, 3])
})

test('a file that is saved while another day is still being read holds that day', async () => {
  let report!: Report<{ day: string }>
  const setup = () => {
    report = useReport({
      load: async ([day]: Period) => ({ rows: [{ day }], pages: 2 }),
    })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  await openScreen('/pages/report')
  report.period = ['2026-12-20', '2026-12-20']
  // The query is deliberately not awaited. `everyRow` waits for its answer before it looks at
  // `asked`, which until then names the 22nd.
  report.query()
  const { rows, period } = await report.everyRow()
  expect([rows[0], period[0]]).toEqual([{ day: '2026-12-20' }, '2026-12-20'])
})

test('a file holds what then shows: further columns may have come with newer rows', async () => {
  let answer = 0
  let report!: Report<object>
  const setup = () => {
    report = useReport({
      // The row raises the counter before the head reads it, so both carry the same number.
      load: async () => ({ rows: [{ answer: ++answer }], head: `column ${answer}` }),
    })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  await openScreen('/pages/report')
  // Opening the screen brought answer 1. A report in one piece is read again for the file, and the
  // screen then shows that same answer 2.
  expect((await report.everyRow()).rows).toEqual([{ answer: 2 }])
  expect([report.head, report.rows]).toEqual(['column 2', [{ answer: 2 }]])
})

test('a day without rows is no failure, whichever way the service says so; another refusal is', async () => {
  let body = { code: 200, msg: '', data: [{ page: 1 }] }
  let report!: Report<object>
  const setup = () => {
    report = useReport({
      load: async () => (await reportService.post<object[]>('test/sales')).data,
    })
  }
  keepScreen('/pages/report', { setup, render: () => null })
  const backend = createBackend()
  backend.on('test/sales', () => null)
  // The reply is made from `body` at the time of each request, so `ask` can change it between two
  // days.
  const screen = await openScreen('/pages/report', { backend, answer: () => Response.json(body) })
  const ask = async (code: number, msg: string) => {
    body = { code, msg, data: [] }
    await report.shift(1)
    return [report.list.state, report.rows.length, report.asked.period[0]]
  }
  // The period has moved to the 23rd, but the refused answer leaves the row and the asked day as
  // they were. The next step therefore reaches the 24th.
  expect(await ask(500, '服务繁忙')).toEqual(['failed', 1, '2026-12-22'])
  expect(await ask(101, '无数据')).toEqual(['ended', 0, '2026-12-24'])
  await screen.settle()
})
