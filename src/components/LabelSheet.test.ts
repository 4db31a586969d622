/*
 * Takes a sheet of labels from its rows to the simulated printer. A small host screen owns `show`
 * and `rows`, and the sheet reports its closing through `onUpdate:show`. The test changes copies,
 * adds a row while the sheet is open and confirms; `device.labels` then shows what came out, and
 * `onPrinted` that it is done.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { h, shallowReactive } from 'vue'
import { keepScreen } from '@/app/screens'
import { copies } from '@/common/labels/goodsLabel'
import { priceTag } from '@/common/labels/priceTag'
import { connectPrinter, printLabels } from '@/common/labels/printer'
import { device } from '@/platform/simulatedPrinter'
import LabelSheet from './LabelSheet.vue'

const goods = [
  { cpName: '上海青', dw: '斤', mdj: 3, number: 1.5 },
  { cpName: '鲜香菇', dw: '5斤', mdj: null, number: 4 },
  { cpName: '胡萝卜', dw: '斤', mdj: 2, number: 0 },
]
type Goods = (typeof goods)[number]

test('labels are printed of all that have a price, as many as the user wants', async () => {
  const printed = vi.fn()
  // Shallow, so the sheet is drawn anew when `rows` is replaced, but not when a row is pushed into
  // it.
  const host = shallowReactive({ show: true, rows: goods.slice(0, 2) })
  const sheet = () =>
    h(LabelSheet<Goods>, {
      show: host.show,
      'onUpdate:show': (open: boolean) => (host.show = open),
      rows: host.rows,
      text: ({ cpName }) => cpName,
      note: ({ dw }) => dw,
      copies: ({ number }) => number,
      prints: [
        {
          text: '打印价签',
          // A price of 3 gives false, which is no problem; null gives the text, and so would 0.
          problem: ({ mdj }) => !mdj && '请设置原价',
          print: chosen =>
            printLabels(
              chosen.flatMap(({ row, copies: number }) => copies(row, number)),
              priceTag,
            ),
        },
      ],
      onPrinted: printed,
    })
  keepScreen('/pages/labels', { render: sheet })
  const screen = await openScreen('/pages/labels')
  // Another size may have its price.
  expect(screen.text).toMatch(/鲜香菇\s*5斤\s*请设置原价/)
  Object.assign(device, { labels: [], dropping: 0, gone: false })
  await screen.tap('打印价签')
  expect(screen.text).toContain('请先连接蓝牙打印机')
  await connectPrinter({ name: '标签打印机', deviceId: '1' })

  await screen.tap(screen.root.querySelector('[aria-label^=减少上海青]')!)
  // The row arrives after 上海青 was reduced: the lower count has to outlast the new list, or the
  // total below would be more than 2.
  host.rows = [...host.rows, goods[2]!]
  await screen.settle()
  await screen.tap(screen.root.querySelectorAll('.van-stepper__plus')[1]!)
  await screen.tap(screen.root.querySelector('.van-overlay')!)
  await screen.tap('继续填写')
  await screen.tap('打印价签')
  expect(screen.text).toMatch(/2 种，共 2 张\s*鲜香菇：请设置原价/)
  await screen.tap('确定')
  // The sheet closes as soon as the printing is confirmed, while `onPrinted` waits until the
  // labels are out.
  expect([host.show, printed.mock.calls.length]).toEqual([false, 0])
  await screen.wait(60_000)
  expect(device.labels.map(({ marks }) => marks[0]!.text)).toEqual(['上海青', '胡萝卜'])
  expect(printed).toHaveBeenCalledOnce()
})
