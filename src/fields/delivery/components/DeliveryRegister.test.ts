/*
 * Drives the registration screen through taps and typing while a colleague's changes are made
 * directly with `updateRegistration`, so that screen and store disagree at chosen moments. Each
 * test then reads the list anew and compares the stored fee and deduction, not merely what is
 * displayed. The colleague and the buttons tapped with index 1 concern the same person, the second
 * of the first day. The order of steps is what is tested: whether the colleague writes before or
 * after the form opens or is confirmed decides what the screen can know.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { relaunch } from '@/common/navigation'
import { registrationDays, updateRegistration } from '../assumedCalls'

test('what is paid in addition comes on top of what a colleague has paid meanwhile, and once', async () => {
  let isLost = false
  const screen = await openScreen('peisongdengji', {
    as: 'warehouse',
    // Runs when the response already exists, so throwing here loses the answer and not the update:
    // the fee is 120 although the screen saw a failure.
    answer(response, path) {
      if (isLost && path.endsWith('deliveryRegistration/update')) throw new TypeError('lost')
      return response
    },
  })
  const second = async () => (await registrationDays('', ''))[0]!.list[1]!
  const { gzId } = await second()
  await updateRegistration(gzId, 100, 0)
  await screen.tap('补发', 1)
  await screen.type('补发费用', '20')
  isLost = true
  await screen.tap('确定')
  isLost = false
  // The sheet may have been closed, or the app.
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component: 'peisongdengji' } })
  await screen.settle()
  // The same 20 again must be recognised as the payment that got through. Added blindly, it would
  // make 140.
  await screen.tap('补发', 1)
  await screen.type('补发费用', '20')
  await screen.tap('确定')
  expect(screen.text).toContain('已经补发')
  expect(Number((await second()).sfGz)).toBe(120)
})

test('an addition that was refused is not taken for paid, though a colleague has paid as much', async () => {
  const screen = await openScreen('peisongdengji', { as: 'warehouse' })
  const second = async () => (await registrationDays('', ''))[0]!.list[1]!
  const { gzId } = await second()
  await updateRegistration(gzId, 100, 0)
  await screen.tap('补发', 1)
  await screen.type('补发费用', '20')
  // This refusal is used up by the next update, which stores nothing. The colleague's update after
  // it passes.
  screen.reply('other/deliveryRegistration/update', { code: 500, msg: '系统繁忙' })
  await screen.tap('确定')
  // The stored fee now equals 100 + 20, just what the refused addition would have left. Since that
  // one is known to have failed, confirming again must still add: 120 + 20 = 140.
  await updateRegistration(gzId, 120, 0)
  await screen.tap('确定')
  expect(Number((await second()).sfGz)).toBe(140)
})

test('a changed deduction leaves the fee as a colleague has set it meanwhile', async () => {
  const screen = await openScreen('peisongdengji', { as: 'warehouse' })
  const second = async () => (await registrationDays('', ''))[0]!.list[1]!
  const { gzId } = await second()
  await screen.tap('编辑', 1)
  // Comes after the form was opened, which therefore still holds the older fee. Sending the form
  // as it stands would undo the 300; the typed deduction of 5 does replace the 10.
  await updateRegistration(gzId, 300, 10)
  await screen.type('扣款', '5')
  await screen.tap('确定')
  expect(await second()).toMatchObject({ sfGz: 300, kk: 5 })
})

test('a fee that a colleague has changed meanwhile is replaced only after a question', async () => {
  const screen = await openScreen('peisongdengji', { as: 'warehouse' })
  const second = async () => (await registrationDays('', ''))[0]!.list[1]!
  const { gzId } = await second()
  await screen.tap('编辑', 1)
  await screen.type('费用', '250')
  await updateRegistration(gzId, 300, 0)
  await screen.tap('确定')
  expect(screen.text).toContain('刚被改为 300，仍改为 250')
  // Nothing may be stored while the question is open; the 250 goes out once it is answered.
  expect(Number((await second()).sfGz)).toBe(300)
  feedback.question!.answer('')
  await screen.settle()
  expect(Number((await second()).sfGz)).toBe(250)
})

test('a deduction that is typed back after a lost answer counts, and the fee stays as a colleague has set it', async () => {
  let isLost = true
  const screen = await openScreen('peisongdengji', {
    as: 'warehouse',
    answer(response, path) {
      if (isLost && path.endsWith('deliveryRegistration/update')) throw new TypeError('lost')
      return response
    },
  })
  const second = async () => (await registrationDays('', ''))[0]!.list[1]!
  const { gzId, kk } = await second()
  await screen.tap('编辑', 1)
  // The colleague's update goes to the same path and would throw as well, so answers are let
  // through for it.
  isLost = false
  await updateRegistration(gzId, 300, kk)
  isLost = true
  await screen.type('扣款', '5')
  await screen.tap('确定')
  expect(await second()).toMatchObject({ sfGz: 300, kk: 5 })
  isLost = false
  // This is the value the form was opened with, yet the store holds 5 by now. A comparison with
  // the opening value alone would find nothing to send and leave the 5 there.
  await screen.type('扣款', String(kk))
  await screen.tap('确定')
  expect(await second()).toMatchObject({ sfGz: 300, kk })
})

test('no deduction goes beyond a fee that a colleague has lowered meanwhile', async () => {
  const screen = await openScreen('peisongdengji', { as: 'warehouse' })
  const second = async () => (await registrationDays('', ''))[0]!.list[1]!
  const { gzId } = await second()
  await screen.tap('编辑', 1)
  await screen.type('扣款', '150')
  // 150 has to be measured against the 100 stored now, not against the fee the form was opened
  // with. The refusal leaves the colleague's 10 in place.
  await updateRegistration(gzId, 100, 10)
  await screen.tap('确定')
  expect(screen.text).toContain('扣款不能超过费用')
  expect(await second()).toMatchObject({ sfGz: 100, kk: 10 })
})

test('on a slow network the addition goes to the person whose button was tapped, as it was typed then', async () => {
  let slow = false
  const screen = await openScreen('peisongdengji', {
    as: 'warehouse',
    async answer(response, path) {
      if (slow && path.endsWith('deliveryRegistration/list')) await typeMore()
      return response
    },
  })
  const people = async () => (await registrationDays('', ''))[0]!.list
  const before = await people()
  async function typeMore() {
    // Cleared first, so that the typing happens during one read of the list and the later reads
    // pass untouched.
    slow = false
    const field = screen.root.querySelector<HTMLInputElement>('.sheet input')!
    field.value = '77'
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  await screen.tap('补发', 1)
  await screen.type('补发费用', '7')
  slow = true
  await screen.tap('确定')
  // Shows that the list was read after the confirmation and the typing fell into that gap; without
  // it the test could pass with no delay at all.
  expect(slow).toBe(false)
  // Differences per person: those who got nothing give 0 and are filtered out, so a single 7
  // remains. A 77 would mean that the field was read too late, a 7 elsewhere that the wrong person
  // was paid.
  const paid = (await people()).map(({ sfGz }, place) => Number(sfGz) - Number(before[place]!.sfGz))
  expect(paid.filter(Boolean)).toEqual([7])
  expect(paid[1]).toBe(7)
})
