/*
 * Drives the discount screen as a manager would and checks what it sends, and in one test what a
 * discount does to fares in the test backend. The screen takes tenths while the service takes a
 * fraction, so most expectations turn on a division by ten.
 */
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { ridesOf } from '../../../backend/records/rides'

test('the discount of a company is typed in tenths and is that company’s alone', async () => {
  const screen = await openScreen('cartDiscountSetting')
  const discounts = () =>
    [...screen.root.querySelectorAll('.van-cell-group .van-cell')].map(
      row => row.querySelector('.van-cell__value')?.textContent ?? '',
    )
  // Kept so that the last check can show the neighbouring rows unchanged.
  const before = discounts()
  await screen.tap('2.老周鲜肉铺(老周鲜肉)')
  await screen.type('折扣', '9.25')
  await screen.tap('确定')
  expect(screen.sentTo('merchant/carHailing/setCarHailingDiscount')).toMatchObject([
    { discount: 0.925 },
  ])
  expect(discounts()).toEqual([before[0], '9.25折', ...before.slice(2)])
})

test('the people of a company pay its part of a fare', async () => {
  const { backend } = await openScreen('cartDiscountSetting')
  const path = 'merchant/carHailing/setCarHailingDiscount'
  // Sent straight to the backend, as this test is about the fare and not about the screen.
  await send(backend, 'manager', path, { merchantId: 2001, discount: 0.5 })
  const { memberFare } = ridesOf(backend)
  const fares = (['supplier', 'member'] as const).map(as =>
    memberFare(2000, backend.member(as).memberId),
  )
  // Half of 2000 is 1000 for the supplier. The member pays 1840, which is 92% of 2000, so the
  // halving doesn't reach those outside the company.
  expect(fares).toEqual([1000, 1840])
})

// 0.95 could be a fraction typed by mistake: taken as tenths it leaves 9.5% of the fare, so it
// needs a second yes. 0 and 1.5 go out unasked.
test.each([
  ['0.95', '老周鲜肉铺(老周鲜肉)只付车费的 9.5%，确定吗？', 0.095],
  ['0', undefined, 0],
  ['1.5', undefined, 0.15],
])('a discount of %s asks %s', async (typed, question, discount) => {
  const screen = await openScreen('cartDiscountSetting')
  await screen.tap('2.老周鲜肉铺(老周鲜肉)')
  await screen.type('折扣', typed)
  await screen.tap('确定')
  if (question) {
    expect(screen.text).toContain(question)
    // Nothing may leave before the question is answered; the next tap answers it.
    expect(screen.sentTo('merchant/carHailing/setCarHailingDiscount')).toEqual([])
    await screen.tap('确定')
  }
  expect(screen.sentTo('merchant/carHailing/setCarHailingDiscount')).toMatchObject([{ discount }])
})

test('the discount that a colleague has just given one of two companies of the same name is replaced only after a question', async () => {
  const path = 'merchant/carHailing/queryCarHailingDiscount'
  // Read anew at each answer, so changing it later plays the colleague.
  let given = 0.8
  const screen = await openScreen('cartDiscountSetting', {
    answer: async (response, asked) =>
      asked === `/${path}`
        ? Response.json({
            code: 200,
            data: [
              { merchantId: 1, merchantName: '乙' },
              { merchantId: 2, merchantName: '乙', discount: given },
            ],
          })
        : response,
  })
  await screen.tap('2.乙 编号 2')
  // Changed after the screen has read 0.8, so only a fresh read before saving can find it.
  given = 0.7
  await screen.type('折扣', '9.2')
  await screen.tap('确定')
  // 0.7 appears as 7, in the tenths that the user types, and the number tells the two namesakes
  // apart.
  expect(screen.text).toContain('乙 编号 2刚被改为 7，仍改为 9.2 吗？')
  expect(screen.sentTo('merchant/carHailing/setCarHailingDiscount')).toEqual([])
})
