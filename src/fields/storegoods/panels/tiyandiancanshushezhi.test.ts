import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { reportCalls } from '@/common/requests'

test('of two tolerances the one that nobody has typed stays as a colleague has set it', async () => {
  const screen = await openScreen('tiyandiancanshushezhi')
  await screen.tap('收货设置')
  async function save(more: string) {
    const input = screen.root.querySelectorAll('.card')[1]!.querySelector('input')!
    input.value = more
    input.dispatchEvent(new Event('input'))
    await screen.settle()
    await screen.tap('保存 1')
    await screen.tap('确定')
    return screen.sentTo('experienceshopreceivingset/save1').at(-1)[0]
  }
  const { cphtId } = await save('3')
  await reportCalls.post('/experienceshopreceivingset/save1', [{ cphtId, shao: '8' }])
  expect(await save('4')).toEqual({ cphtId, duo: '4', shao: '8' })
})
