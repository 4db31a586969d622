import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { device, unreadable } from '@/platform/simulatedPrinter'

const remembered = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }

test.each([
  ['60', 480],
  ['59.4', 320],
])('prints 50 labels with their copy marks on paper of %s mm', async (lenth, dots) => {
  Object.assign(device, { labels: [], dropping: 0, gone: false })
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  await screen.tap(screen.root.querySelector('.van-checkbox')!)
  const field = screen.root.querySelector<HTMLInputElement>('.van-stepper__input')!
  const print = async (number: string) => {
    field.value = number
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new FocusEvent('blur'))
    await screen.tap('打印标签')
  }
  await print('')
  expect(screen.text).toContain('所有打印的商品标签，必须输入打印数量')
  await print('0')
  expect(screen.text).toContain('所有打印的商品标签，输入打印数量不能为零')

  await print('50')
  screen.reply('offline/param/labelDetail', { code: 200, data: [{ selected: 100, lenth }] })
  await screen.tap('确定')
  await screen.wait(200_000)
  expect(device.labels.map(({ width }) => width)).toEqual(Array(50).fill(dots))
  expect(device.labels.flatMap(unreadable)).toEqual([])
  const marks = device.labels.map(label => label.marks.map(({ text }) => text))
  expect(marks.every((texts, copy) => texts.includes(`${copy + 1}/50`))).toBe(true)
  expect(screen.text).toContain('已打印 1')
})
