/*
 * Plays through the screens where fees and prices are set, and follows figures that were typed but
 * not saved: leaving the panel, changing store, signing out, or somebody else changing the same
 * goods meanwhile. A scenario types into fields, taps through the questions by their visible
 * texts, and then looks at what was sent or at the backend's records. Those records belong to the
 * opened screen and can be changed directly, which stands for a colleague at work. Input must have
 * settled before a step that relies on the draft.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch, topPage } from '@/common/navigation'
import { keepStored } from '@/common/storage'
import { errandsOf } from '../../../backend/records/errands'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { feeDrafts } from './feeDrafts'

test('unsaved fees outlast their panel, and all of them wait for the chosen day', async () => {
  const screen = await openScreen('tiyandianfuwufeishezhi', { as: 'manager' })
  // Looked up anew at each call, because the panel is left and returned to in between and its
  // inputs may be other elements by then.
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('[aria-label^=返佣设置]')]
  const type = async (place: number, text: string) => {
    const field = fields()[place]!
    field.value = text
    // Setting a value from a script fires no event, so the screen would not learn of the text
    // without this one.
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await screen.settle()
  }
  await type(0, '1.5')
  await type(1, '2')
  await screen.tap(screen.root.querySelector('.van-nav-bar__left')!)
  expect(topPage.value!.address).toBe('/pages/tiyandiantanchuang/tiyandiantanchuang')
  expect(screen.text).toContain('2 种产品的返佣')

  // This answers the question about leaving. It leads back to the panel with both texts still in
  // place and sends nothing, as the empty list of requests further down confirms.
  await screen.tap('保存')
  expect(
    fields()
      .map(({ value }) => value)
      .slice(0, 2),
  ).toEqual(['1.5', '2'])
  await screen.tap('保存修改 2')
  await screen.tap('指定日期')
  // The chosen way of saving needs a day, and none is picked yet, so this attempt has to stop at
  // the message.
  await screen.tap('保存')
  expect(screen.text).toContain('请选择生效日期')
  expect(screen.sentTo('experienceStore/ServiceFeeSet')).toEqual([])

  await screen.tap('选择时间')
  // Just the day is tapped. The expected 2026-12-24 therefore depends on the picker standing at
  // December 2026.
  await screen.tap('24')
  await screen.tap('保存')
  const [sent] = screen.sentTo('experienceStore/ServiceFeeSet')
  const waits = { shengxiaoFangshi: 1, shengxiaoState: 0, shengxiaoShijian: '2026-12-24' }
  // The array must match in length too, so exactly two changes went out, each with the same day.
  expect(Object.values(sent)).toMatchObject([
    { feiyongJine: '1.5', ...waits },
    { feiyongJine: '2', ...waits },
  ])
  // Once saved, the drafts are gone; otherwise the next attempt to leave would ask about them
  // again.
  expect(feeDrafts('rebate')).toEqual([])
})

test.each(['transformpricechange', 'autoadjustment'])(
  'prices typed in %s and not saved are asked about, and wait there',
  async panel => {
    const screen = await openScreen(panel)
    const input = () => screen.root.querySelectorAll<HTMLInputElement>('.card .prices input')[2]!
    const before = input().value
    input().value = '12.34'
    input().dispatchEvent(new Event('input'))
    await screen.settle()
    await screen.tap(screen.root.querySelector('.van-nav-bar__left')!)
    expect(screen.text).toContain('1 种产品的价格')
    await screen.tap('保存')
    expect(input().value).toBe('12.34')
    expect(screen.text).toContain('还没有保存')

    // Emptied, it shows again what stands there, and nothing is left to save.
    input().value = ''
    input().dispatchEvent(new Event('input'))
    // A browser reports `input` while somebody types and `change` when the field is left. A script
    // has to send both, in this order.
    input().dispatchEvent(new Event('change'))
    await screen.settle()
    expect(input().value).toBe(before)
    await screen.tap(screen.root.querySelector('.van-nav-bar__left')!)
    // Leaving raises no question now, so an emptied field counts as no draft rather than as a
    // price of nothing.
    expect(screen.text).not.toContain('种产品的价格')
  },
)

test('a price that waits further down is found to be saved', async () => {
  const screen = await openScreen('autoadjustment')
  const names = () => [...screen.root.querySelectorAll('.card .name')].map(one => one.textContent)
  // The third card is used so that the price does not stand at the top of the list; its name is
  // kept to recognise it after the list has been narrowed down.
  const [, , third] = names()
  const input = screen.root.querySelectorAll('.card')[2]!.querySelector('input')!
  input.value = '12.34'
  input.dispatchEvent(new Event('input'))
  await screen.settle()
  await screen.tap('查看未保存的 1 种价格')
  expect(names()).toEqual([third])
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.text).not.toContain('查看未保存')
})

test('whoever signs out is not asked about fees that went with them', async () => {
  const screen = await openScreen('tiyandianfuwufeishezhi', { as: 'manager' })
  const field = screen.root.querySelector<HTMLInputElement>('[aria-label^=返佣设置]')!
  field.value = '1.5'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  // The pattern fits nothing but an empty name, so no entry with a real name matches it. This has
  // to come before the relaunch, which would otherwise meet the drafts still stored.
  keepStored(/^$/)
  await relaunch('/pages/login/login')
  await screen.settle()
  expect(topPage.value!.address).toBe('/pages/login/login')
})

test('a fee that was locked after it was typed holds up none of the others', async () => {
  const screen = await openScreen('tiyandianfuwufeishezhi', { as: 'manager' })
  const fields = [...screen.root.querySelectorAll<HTMLInputElement>('[aria-label^=返佣设置]')]
  for (const field of fields.slice(0, 2)) {
    field.value = '1.5'
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  // Locks after both fees were typed, so the lock meets a draft that already exists.
  await screen.tap('锁定')
  await screen.tap('保存修改 2')
  await screen.tap('保存')
  expect(screen.text).toContain('已锁定，不会修改\n保存其他 1 种吗')
  await screen.tap('确定')
  const [sent] = screen.sentTo('experienceStore/ServiceFeeSet')
  const [one] = Object.values<{ tydProductId: number }>(sent)
  const { name } = storeGoodsOf(screen.backend).find(one!.tydProductId)!
  // Both fees are 1.5, so the amount can't tell which one was sent. The id is turned back into a
  // name and compared with the label of the second field.
  expect([Object.keys(sent).length, `返佣设置 ${name}`]).toEqual([
    1,
    fields[1]!.getAttribute('aria-label'),
  ])
})

test('a fee for goods that the store no longer has holds up none of the others', async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  await screen.tap('商品跑腿费')
  const fields = [...screen.root.querySelectorAll<HTMLInputElement>('[aria-label^=跑腿费设置]')]
  for (const field of fields.slice(0, 2)) {
    field.value = '1.5'
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  await screen.settle()
  // The label is five characters, a space and the name, so the name starts at 6.
  const name = fields[0]!.getAttribute('aria-label')!.slice(6)
  // Removed behind the screen's back, and from this store alone: goods of the same name elsewhere
  // stay.
  storeGoodsOf(screen.backend).remove(one => one.storeId === 6001 && one.name === name)
  await screen.tap('保存修改 2')
  await screen.tap('保存')
  expect(screen.text).toContain('已不在店里，不会修改\n保存其他 1 种吗')
  await screen.tap('确定')
  const [{ runFeeSetParamList: sent }] = screen.sentTo('experienceshopset/runfeeset')
  expect(sent).toHaveLength(1)
  // The removed goods can't be found any more, so an id that is found belongs to the other one.
  expect(storeGoodsOf(screen.backend).find(sent[0].tydProductId)).toBeTruthy()
})

test('base fees that were all deleted are asked about, and stay deleted until they are saved', async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  const tiers = () => screen.root.querySelectorAll('.tier')
  // Deletes the first tier again and again, which relies on the remaining ones moving up to take
  // its number.
  while (tiers().length) await screen.tap(screen.root.querySelector('[aria-label=删除第1档]')!)
  await screen.tap(screen.root.querySelector('.van-nav-bar__left')!)
  expect(screen.text).toContain('你删除了全部跑腿费')
  await screen.tap('保存')
  // An empty list is a draft as well and must not be mistaken for nothing typed, or the saved
  // tiers would come back here.
  expect(tiers()).toHaveLength(0)
  await screen.tap('保存修改')
  await screen.tap('保存')
  expect(screen.sentTo('experienceshopset/paotuifeisave')).toMatchObject([{ list: [] }])
})

test("a fee typed earlier replaces a colleague's newer one only after a question", async () => {
  const screen = await openScreen('tiyandianfuwufeishezhi', { as: 'manager' })
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('[aria-label^=返佣设置]')]
  const [field] = fields()
  const name = field!.getAttribute('aria-label')!.slice(5)
  field!.value = '1.5'
  field!.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  // Changes the goods in every store that has the name, after the draft was typed, so the fee the
  // screen began with is out of date.
  for (const one of storeGoodsOf(screen.backend).all) if (one.name === name) one.fwf = 7.25
  await screen.tap('保存修改 1')
  await screen.tap('保存')
  expect(screen.text).toContain('刚被改为 7.25，仍改为 1.5 吗')
  expect(screen.sentTo('experienceStore/ServiceFeeSet')).toEqual([])
  await screen.tap('确定')
  expect(Object.values(screen.sentTo('experienceStore/ServiceFeeSet')[0])).toMatchObject([
    { feiyongJine: '1.5' },
  ])
})

test('so does one that a colleague has saved for a day to come', async () => {
  const screen = await openScreen('tiyandianfuwufeishezhi', { as: 'manager' })
  const field = screen.root.querySelector<HTMLInputElement>('[aria-label^=返佣设置]')!
  field.value = '1.5'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  const change = { feiyongJine: 7.25, shengxiaoState: 0, shengxiaoShijian: '2026-12-30' }
  // The question comes up only if this is the goods of the first field, since that is where the
  // draft was typed.
  const { n000069: tydProductId } = storeGoodsOf(screen.backend).all.find(
    ({ cphtid, storeId }) => cphtid === 100_010 && storeId === 6001,
  )!
  const headers = {
    Authorization: JSON.parse(localStorage.cookie),
    'Content-Type': 'application/json',
  }
  const body = JSON.stringify([{ ...change, tydProductId }])
  // Sent past the screen, with the session it has stored, and awaited so that the change is in
  // place before the draft is saved.
  await fetch('/experienceStore/ServiceFeeSet', { method: 'POST', headers, body })
  await screen.tap('保存修改 1')
  await screen.tap('保存')
  expect(screen.text).toContain('刚被改为 7.25，仍改为 1.5 吗')
})

test("base fees that were typed earlier replace a colleague's newer ones only after a question", async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  await screen.tap(screen.root.querySelector('[aria-label=删除第1档]')!)
  // The screen's own request for the tiers tells which store it shows, so the change below reaches
  // the same one.
  const [{ tydid }] = screen.sentTo('experienceshopset/paotuifeiset')
  const tier = { startTime: '0', endTime: '15', jcfy: '9' }
  errandsOf(screen.backend).setTiers(Number(tydid), [tier])
  await screen.tap('保存修改')
  await screen.tap('保存')
  expect(screen.text).toContain('基础跑腿费刚被修改过')
  // A second change while the question is open: the answer was given about 9, but 8 stands there
  // now. Agreeing no longer counts, and nothing is sent.
  errandsOf(screen.backend).setTiers(Number(tydid), [{ ...tier, jcfy: '8' }])
  await screen.tap('确定')
  expect(screen.text).toContain('基础跑腿费刚被改动，请核对后再保存')
  expect(screen.sentTo('experienceshopset/paotuifeisave')).toEqual([])
})

test('a fee left unsaved in another store is asked about by its store, and found there again', async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  const field = () => screen.root.querySelector<HTMLInputElement>('[aria-label^=跑腿费设置]')!
  const chooseStore = async (from: string, to: string) => {
    await screen.tap(from)
    await screen.tap(to)
  }
  await screen.tap('商品跑腿费')
  field().value = '1.5'
  field().dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  await chooseStore('河畔自助店', '002--麓谷自助店')
  // The draft belongs to the first store and must not show up under the second, though the panel
  // is the same.
  expect(field().value).toBe('')
  await screen.tap(screen.root.querySelector('.van-nav-bar__left')!)
  expect(screen.text).toContain('1 种产品的跑腿费')
  expect(screen.text).toContain('河畔自助店')
  await screen.tap('保存')
  expect(field().value).toBe('1.5')
})

test.each([
  ['tiyandianfuwufeishezhi', [], '返佣设置', '50', '注意：返佣 50.00元 高于到店价 4.20元'],
  ['dianfeiyongshezhi', ['商品跑腿费'], '跑腿费设置', '2', '注意：跑腿费 0.20元 → 2.00元'],
])(
  'in %s the second goods gets a slipped fee only from who has read of it',
  async (panel, steps, label, typed, line) => {
    const screen = await openScreen(panel)
    for (const step of steps) await screen.tap(step)
    const [, second] = [...screen.root.querySelectorAll<HTMLInputElement>(`[aria-label^=${label}]`)]
    const one = storeGoodsOf(screen.backend)
      .at(6001)
      .find(({ name }) => second!.getAttribute('aria-label') === `${label} ${name}`)!
    // The two panels write to different records, so both fees are read. `before` then shows that
    // neither has moved.
    const fees = () => [one.fwf, errandsOf(screen.backend).feeOf(one.n000069)]
    const before = fees()
    await screen.type(second!.getAttribute('aria-label')!, typed)
    for (const answer of ['取消', '确定']) {
      expect(fees()).toEqual(before)
      // Cancelling leaves the save dialog open. The first round has to open it and save, while the
      // second just saves again to get the same question.
      await screen.tap(answer === '取消' ? '保存修改 1' : '保存')
      if (answer === '取消') await screen.tap('保存')
      expect(screen.text).toContain(`${one.name} 1斤\n${line}`)
      await screen.tap(answer)
    }
    expect(fees()).toContain(Number(typed))
  },
)

test('five times a fee of single goods is still a usual one, and saved without a question', async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  await screen.tap('商品跑腿费')
  const [, second] = [...screen.root.querySelectorAll('[aria-label^=跑腿费设置]')]
  expect(second!.closest('.card')!.textContent).toContain('当前商品跑腿费 0.20')
  // From 0.20 to 1 is five times as much and passes, while the 2 in the table above is ten times
  // as much and is asked about.
  await screen.type(second!.getAttribute('aria-label')!, '1')
  await screen.tap('保存修改 1')
  await screen.tap('保存')
  expect(second!.closest('.card')!.textContent).toContain('当前商品跑腿费 1.00')
})

test('a slipped base fee is told for the same minutes, above what is asked anyway', async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  await screen.tap(screen.root.querySelector('[aria-label=删除第1档]')!)
  // With the first tier deleted, the former second one, 30 to 60 minutes, is now called the first.
  // The warning must compare 40 with the 4.00 of those minutes, not with the deleted tier's fee.
  await screen.type('第1档基础费用', '40')
  await screen.tap('保存修改')
  await screen.tap('保存')
  expect(screen.text).toMatch(/注意：30~60分 4.00元 → 40.00元\s仍要保存吗/)
  await screen.tap('取消')
  const errands = errandsOf(screen.backend)
  // Every tier now costs 5, so the next warning has to start from 5.00, which shows that the old
  // figure is read again at each attempt.
  errands.setTiers(
    6001,
    errands.tiersOf(6001).map(tier => ({ ...tier, jcfy: '5' })),
  )
  await screen.tap('保存')
  expect(screen.text).toMatch(/注意：30~60分 5.00元 → 40.00元\s基础跑腿费刚被修改过/)
  await screen.tap('确定')
  // The draft replaces the whole list: the last tier keeps the 2 it had in the draft and does not
  // take over the 5 set meanwhile.
  expect(errands.tiersOf(6001).map(({ jcfy }) => jcfy)).toEqual(['40', '2'])
})
