/*
 * Covers the delivery address page: the form with its checks, the default address, deletion, and
 * the visits from a checkout that expects an address back. The requests to one endpoint are the
 * main evidence, since adding, changing, setting the default and deleting all go through it and
 * differ in operate. Several tests replace the address list or spoil an answer, because the page
 * has to compare its own state with what the service holds before it sends anything. The order of
 * taps matters, as positions refer to the list shown at that moment.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { deliveryAddresses, splitAddress } from '@/common/deliveryAddresses'
import { openPage, relaunch, topPage } from '@/common/navigation'
import { stepBack } from '@/components/useWayBack'

const PAGE = '/pages/xiugaixinxiNew/xiugaixinxiNew'
const OPERATE = 'deliveryaddressmanager/deliveryaddressoperate'
const asked = (screen: OpenedScreen) => screen.sentTo(OPERATE)

test('an address is added with all its parts, changed and deleted', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('新增地址')
  // Each pair holds the message expected from a save and the step that cures it, in the order in
  // which the form checks its fields. The ten-digit number cures the missing phone and thereby
  // brings up the message about its length.
  const steps: [string, () => Promise<void>][] = [
    ['请填写联系人姓名', () => screen.type('联系人', '刘姐')],
    ['请填写联系人电话', () => screen.type('手机号', '1380000000')],
    ['请填写11位的手机电话', () => screen.type('手机号', '13800000001')],
    ['请选择收货地址', () => choosePoint(screen)],
    ['请选择标签', () => screen.tap('公司', 1)],
    ['请填写详细地址', () => screen.type('门牌号', 'B12')],
  ]
  for (const [problem, mend] of steps) {
    await screen.tap('保存')
    expect(screen.text).toContain(problem)
    // A save that still has a problem must send nothing at all.
    expect(asked(screen)).toEqual([])
    await mend()
  }
  await screen.tap('保存')
  expect(asked(screen)).toEqual([
    {
      operate: '1',
      deliverAddressId: '',
      tagId: 30418,
      defaultTagNo: 1,
      locationAddress: '湖南省长沙市天心区黄兴中路五一广场',
      houseNumber: 'B12',
      longitude: '112.976446',
      latitude: '28.194749',
      contactName: '刘姐',
      contactPhone: '13800000001',
    },
  ])
  expect(screen.text).toContain('新增地址成功')
  await screen.wait(700)
  expect(screen.text).toContain('黄兴中路五一广场 B12')

  expect(screen.text).toMatch(/天心区 刘姐 13800000001 公司 默认 /)
  // The new address stands third in the list, hence position 2 here and for the deletion below.
  await screen.tap('修改', 2)
  await screen.type('门牌号', 'B14')
  await screen.tap('保存')
  await screen.wait(700)
  expect(screen.text).toContain('黄兴中路五一广场 B14')

  // The default address has no such button. While the third one is the default, position 1 among
  // the remaining buttons belongs to the second address.
  await screen.tap('设为默认', 1)
  await screen.wait(700)
  const defaults = [...screen.root.querySelectorAll('article')].map(
    ({ textContent }) => !textContent!.includes('设为默认'),
  )
  expect(defaults).toEqual([false, true, false])

  await screen.tap('删除', 2)
  await screen.tap('确定')
  await screen.wait(700)
  expect(screen.text).not.toContain('黄兴中路五一广场')
  // Setting the default is a change like any other, so it also goes out as '2'; only adding uses
  // '1' and deleting '3'. A new address has no id yet.
  expect(asked(screen).map(({ operate, deliverAddressId }) => [operate, deliverAddressId])).toEqual(
    [
      ['1', ''],
      ['2', 611],
      ['2', 602],
      ['3', 611],
    ],
  )
})

// What remains is the part after the district or county. In the second row 长沙 occurs in both the
// city and the county, and both have to go; an address without a region stays whole.
test.each([
  ['湖南省长沙市岳麓区桐梓坡西路204号', '桐梓坡西路204号'],
  ['湖南省长沙市长沙县漓湘东路9号星城小区', '漓湘东路9号星城小区'],
  ['五一广场', '五一广场'],
])('%s is known by %s', (address, street) => {
  expect(splitAddress(address).street).toBe(street)
})

/**
 * Clicks the map and confirms once the page has settled, so that the form gets the address text
 * along with the coordinates of the point.
 */
async function choosePoint(screen: OpenedScreen) {
  await screen.tap('收货地址', 1)
  screen.root
    .querySelector('.leaflet-container')!
    .dispatchEvent(new MouseEvent('click', { clientY: 320 }))
  await screen.settle()
  await screen.tap('确定')
}

test('an address that is there although the answer was lost is not added again', async () => {
  let lost = false
  const screen = await openScreen(PAGE, {
    as: 'restaurant',
    answer(response, path) {
      // Only the first response of this endpoint is spoilt. The backend has added the address by
      // then, but the page receives text it cannot read as a result.
      if (lost || !path.endsWith('deliveryaddressoperate')) return response
      lost = true
      return new Response('lost')
    },
  })
  await screen.tap('新增地址')
  await screen.type('联系人', '刘姐')
  await screen.type('手机号', '13800000001')
  await choosePoint(screen)
  await screen.tap('公司', 1)
  await screen.type('门牌号', 'B12')
  await screen.tap('保存')
  await screen.tap('保存')
  expect(screen.text).toContain('新增地址成功')
  // The second save reports success with no further request, so the address is not there twice.
  expect(asked(screen)).toHaveLength(1)
})

test('an address keeps a street though the map could not name its point at first', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('修改', 1)
  // The first lookup of the point fails, and the point is confirmed without a click on the map.
  // The address saved must still have its text, not an empty one.
  screen.reply('amap/v3/geocode/regeo', { status: '0' })
  await screen.tap('收货地址', 1)
  await screen.tap('确定')
  await screen.tap('保存')
  expect(asked(screen)).toMatchObject([
    { deliverAddressId: 602, locationAddress: expect.stringContaining('湖南省长沙市') },
  ])
})

test('a checkout gets the chosen address as the default one, unless that is refused', async () => {
  const screen = await openScreen('/pages/index/index_xinban', { as: 'restaurant' })
  await openPage(PAGE, { ids: 100 })
  await screen.settle()
  screen.reply(OPERATE, { code: 500, msg: '超出配送范围' })
  const home = '桐梓坡西路204号麓谷雅苑 7 栋 2 单元 901'
  await screen.tap(home)
  expect(screen.text).toContain('超出配送范围')
  // After a refusal the page stays open, as the checkout would otherwise go on with an address
  // that is not the default.
  expect(topPage.value?.address).toBe(PAGE)
  await screen.tap(home)
  expect(topPage.value?.address).toBe('/pages/index/index_xinban')
  expect(asked(screen).at(-1)).toMatchObject({
    operate: '2',
    deliverAddressId: 602,
    defaultTagNo: 1,
  })

  // Somebody else makes another one the default while this one still stands here as such.
  await openPage(PAGE, { ids: 100 })
  await screen.settle()
  const others = await deliveryAddresses()
  // The page was loaded with 602 as the default, while the list read next has no default at all.
  // Trusting the mark on the screen would skip the request.
  const deliveryAddress = others.map(address => ({ ...address, defaultTag: 0 }))
  screen.reply('deliveryaddressmanager/deliveryaddresslists', { code: 200, deliveryAddress })
  await screen.tap(home)
  expect(asked(screen).at(-1)).toMatchObject({ deliverAddressId: 602, defaultTagNo: 1 })
  // The refused request, the accepted one and this last one make three.
  expect(asked(screen)).toHaveLength(3)
})

test('who came for a new address may first delete an old one', async () => {
  const screen = await openScreen('/pages/index/index_xinban', { as: 'restaurant' })
  await openPage(PAGE, { ids: 102 })
  await screen.settle()
  // The step back leaves the list of this page in reach instead of returning to the home page, and
  // deleting must not end the visit either.
  await stepBack()
  await screen.settle()
  await screen.tap('删除', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('删除地址成功')
  expect(topPage.value?.address).toBe(PAGE)
})

test('a cancelled delete leaves the form for new addresses empty', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('删除')
  await screen.tap('取消')
  await screen.tap('新增地址')
  // The address that was picked for deletion must not linger as the one the form is editing.
  expect(screen.root.querySelector<HTMLInputElement>('input')!.value).toBe('')
  expect(asked(screen)).toEqual([])
})

test('what is typed for an address outlasts the page, and is offered for that one alone', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const house = () =>
    [...screen.root.querySelectorAll<HTMLInputElement>('input')].find(
      ({ placeholder }) => placeholder === '楼栋、楼层、门牌号',
    )!.value
  await screen.tap('修改', 1)
  const before = house()
  await screen.type('门牌号', '9 栋')
  await relaunch(PAGE)
  await screen.settle()
  await screen.tap('修改', 0)
  expect(screen.text).not.toContain('继续填写')
  // The form shows another address here, so the absent offer above is not due to opening the same
  // one.
  expect(house()).not.toBe(before)
  await screen.tap(screen.root.querySelector('.sheet [aria-label=关闭]')!)
  await screen.tap('修改', 1)
  await screen.tap('继续填写')
  expect(house()).toBe('9 栋')
  await screen.tap('保存')
  await screen.wait(700)
  await screen.tap('修改', 1)
  expect(screen.text).not.toContain('继续填写')
  // The single entry shows that closing the other form and taking up the draft sent nothing by
  // themselves.
  expect(asked(screen)).toMatchObject([{ deliverAddressId: 602, houseNumber: '9 栋' }])
})

test('what a colleague has changed of an address stays, and its place is replaced after a question', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const stored = {
    deliverAddressId: 602,
    tagId: 30417,
    defaultTag: 0,
    locationAddress: '湖南省长沙市岳麓区桐梓坡西路204号',
    houseNumber: '8 栋',
    longitude: 112.9,
    latitude: 28.2,
    contactName: '陈静',
    contactPhone: '13900000009',
  }
  // Answers the next read of the list with the address as a colleague has left it; the backend's
  // own record stays as it was.
  const changeElsewhere = (change: Partial<typeof stored>) =>
    screen.reply('deliveryaddressmanager/deliveryaddresslists', {
      code: 200,
      deliveryAddress: [{ ...stored, ...change }],
    })
  changeElsewhere({})
  await screen.tap('设为默认')
  // The default must go out with the contact, tag and house number just read, not with those on
  // the screen. defaultTag is taken out because the request calls it defaultTagNo, and the
  // coordinates are not compared.
  const { defaultTag: _, longitude: __, latitude: ___, ...kept } = stored
  expect(asked(screen)).toMatchObject([{ ...kept, defaultTagNo: 1 }])

  await screen.tap('修改', 1)
  await screen.type('门牌号', '9 栋')
  // Without the list nobody knows what the colleague has changed.
  screen.reply('deliveryaddressmanager/deliveryaddresslists', { code: 200 })
  await screen.tap('保存')
  expect(asked(screen)).toHaveLength(1)
  changeElsewhere({ houseNumber: '10 栋' })
  await screen.tap('保存')
  expect(screen.text).toMatch(/收货地址刚被改为 .*10 栋，仍改为 .*9 栋/)
  await screen.tap('取消')
  // Still only the request for the default: neither the unreadable list nor the cancelled question
  // let the house number through.
  expect(asked(screen)).toHaveLength(1)
})

test('a contact and a door that are typed back after lost answers are the ones that count', async () => {
  let isLost = true
  const screen = await openScreen(PAGE, {
    as: 'restaurant',
    answer(response, path) {
      // The backend has already handled the change when the error is thrown, so its data and the
      // form's idea of it drift apart.
      if (isLost && path === `/${OPERATE}`) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const { contactName, houseNumber } = (await deliveryAddresses())[1]!
  const before = { contactName, houseNumber }
  const other = { contactName: '刘姐', houseNumber: '9 栋' }
  const save = async (typed: typeof before) => {
    await screen.type('联系人', typed.contactName)
    await screen.type('门牌号', typed.houseNumber)
    await screen.tap('保存')
  }
  await screen.tap('修改', 1)
  await save(other)
  // This one doesn't even get there.
  screen.reply(OPERATE, { code: 500, msg: '系统繁忙' })
  await save(before)
  isLost = false
  await save(before)
  // The backend took the first request and refused the second, so it still holds 9 栋. The third
  // must go out although it repeats the second and equals what the form was opened with.
  expect(asked(screen)).toMatchObject([other, before, before])
})
