/*
 * Walks through whole tasks of staff and merchants on opened screens and checks what the simulated
 * backend holds afterwards. Screens are driven by the texts that they show, while the records
 * behind them are read straight from `screen.backend`. Several tests carry one backend through
 * more than one page, so their steps build on each other and cannot be reordered. The last test
 * skips the screens' buttons and sends its requests directly.
 */
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { openPage, relaunch } from '@/common/navigation'
import { setLine } from '../../../backend/records/cart'
import { bigClasses } from '../../../backend/records/goods'
import { merchantsOf } from '../../../backend/records/merchants'

const panel = (component: string) =>
  relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })

test('staff give the second merchant a member, say what it sells, and close and open it', async () => {
  const screen = await openScreen('merchantManage')
  const { merchants } = merchantsOf(screen.backend)
  // The list numbers its names, so the number and its point are cut off before the record is
  // looked up.
  const [, second] = [...screen.root.querySelectorAll('article .name')]
  const name = second!.textContent!.replace(/^\d+\./, '')
  const merchant = merchants.find(({ detail }) => detail.gysjc === name)!
  const { uname, phone, ccno } = screen.backend.member('driver')

  // The second argument counts from 0: it picks the button of the second merchant, and the first
  // one must stay as it is.
  await screen.tap('添加成员', 1)
  await screen.type('搜索手机号/名称..', phone)
  await screen.tap('搜索')
  await screen.tap(`${uname} ${phone}`)
  await screen.tap('确认')
  expect(merchant.detail.merchantRys).toMatchObject([{ id: ccno }])
  // Membership is kept on both sides, in the merchant's record and in the member's own.
  expect(screen.backend.member('driver').gysId).toBe(merchant.merchantId)

  await screen.tap('更多', 1)
  await screen.tap('运营状态')
  await screen.tap('禁用')
  // 101 marks a closed merchant. Comparing the whole list shows that no other one was closed along
  // with it.
  const closed = () => merchants.filter(({ enableFlag }) => enableFlag === 101)
  expect(closed()).toEqual([merchant])
  await openPage('/pages/jinyongshanghu/jinyongshanghuindex')
  await screen.settle()
  await screen.tap('开启')
  expect(closed()).toEqual([])

  await panel('shanghuguanli')
  await screen.settle()
  // This panel's second button belongs to the second merchant with the status 通过, which need not
  // be the second of all merchants.
  const [, seller] = merchants.filter(({ status }) => status === '通过')
  await screen.tap('操作', 1)
  await screen.tap(bigClasses[1]!.text)
  await screen.tap('百货')
  await screen.tap('日用品')
  await screen.tap('保存')
  expect(screen.sentTo('large_category_setting/setting')).toEqual([
    { gysid: seller!.merchantId, dlids: `${bigClasses[1]!.id},501` },
  ])
})

test('a merchant keeps its names apart, and its printer from its voice box', async () => {
  const screen = await openScreen('JiBenZiLiao', { as: 'supplier' })
  const names = { 商户简称: '甲', 名称简称: '乙', 开票简称: '丙', 采购简称: '丁', 联系人: '戊' }
  for (const [field, text] of Object.entries(names)) await screen.type(field, text)
  const merchant = merchantsOf(screen.backend).find(screen.backend.member('supplier').gysId)
  // Set in the backend after the page has read its record: saving the names must neither overwrite
  // this number nor strip its letters.
  const yhzh = 'FTE62220002001'
  merchant.detail.yhzh = yhzh
  await screen.tap('保存')
  const stored = { gysjc: '甲', mcjc: '乙', kljc: '丙', chsjc: '丁', lxr: '戊', yhzh }
  expect(merchant.detail).toMatchObject(stored)

  await panel('bindprint')
  await screen.settle()
  for (const [button, code] of [
    ['绑定打印机', 'P7'],
    ['绑定语音播报', 'V8'],
  ] as const) {
    await screen.tap(button)
    await screen.type('模拟扫码：输入编码', code)
    // The first one is the title.
    await screen.tap('扫码', 1)
  }
  expect(screen.text).toMatch(/打印 飞印-N10 P7 语音 小喇叭-V2 V8/)
  expect(screen.sentTo('eating/merchant/addPrinter')).toMatchObject([{ snAndKey: 'P7' }])
  expect(screen.sentTo('eating/merchant/addVoiceMachine')).toMatchObject([{ sn: 'V8' }])
})

test.each(['closed', 'removed'])(
  'what lies in a cart can no longer be ordered once staff have %s the merchant',
  async change => {
    const { backend } = await openScreen('/pages/my/my', { as: 'restaurant' })
    const { shop } = backend
    const goods = shop.offered(1).find(({ specs }) => specs[0]!.buhuo)!
    shop.cart = []
    // The line is put into the cart while the merchant is still open; only then is the merchant
    // closed or removed.
    setLine(shop, backend.member('restaurant').memberId, goods.specs[0]!.cphtid, 1)
    const ids = String(shop.cart[0]!.gwcid)
    const merchants = merchantsOf(backend)
    const merchant = merchants.find(goods.shid)
    if (change === 'closed') merchants.enable(merchant, 101)
    else merchants.remove(merchant)
    const headers = { Authorization: JSON.parse(localStorage.cookie) }
    const body = new URLSearchParams({ ids })
    const reply = await fetch('/web/doorder', { method: 'POST', headers, body })
    expect((await reply.json()).msg).toContain(`${goods.name}已下架`)
    // The refused order leaves the line in the cart, and the page opened next must cope with goods
    // whose merchant is gone.
    expect(shop.cart).toHaveLength(1)
    const { text } = await openScreen('shopindex2', { backend })
    expect(text).toContain('商户推广费')
  },
)

test("a video of a merchant's story that was taken without a signal is stored once there is one", async () => {
  const screen = await openScreen('merchantFeatures', { as: 'supplier' })
  const videos = () => screen.root.querySelectorAll('.van-icon-play-circle-o').length
  const before = videos()
  await screen.tap(screen.root.querySelector('[aria-label=添加]')!)
  await screen.tap('视频')
  await screen.tap('相机拍摄')
  // The signal is lost only after the camera was chosen, so that it is the upload that fails and
  // not the way to it.
  screen.network.down = true
  await screen.pickFiles(new File(['story'], 'story.mp4', { type: 'video/mp4' }))
  await screen.wait(3000)
  expect(screen.text).toContain('1 个视频还没有上传')
  screen.network.down = false
  await screen.tap('重新上传')
  // Exactly one more: the retry must not store the video twice.
  expect(videos()).toBe(before + 1)
})

// The first two paths take tenths, 8, and the third a share, 0.80. All of them must end as 8 at
// the shop and 0.8 in the merchant's record.
test.each([
  ['supplier', 'eating/modifyVipPriceParam', { paramId: 30_035, flag: 8 }],
  ['supplier', 'eating/modifyVipPriceParamNew', { merchantId: 2001, discount: 8 }],
  ['manager', 'merchant/discount/modifyPromotionFee', { merchantId: 2001, discount: '0.80' }],
] as const)(
  'a discount that a %s sets by %s is the merchant’s everywhere',
  async (as, path, set) => {
    const { backend } = await openScreen('merchantManage')
    await send(backend, as, path, { fee: 0.03, feeFlag: 101, ...set })
    expect(backend.shop.shops.find(({ shid }) => shid === 2001)!.discount).toBe(8)
    expect(Number(merchantsOf(backend).find(2001).detail.discount)).toBe(0.8)
    // Reading it back gives tenths again, as text, whichever path has set it.
    const { data } = await send(backend, as, 'eating/vipPriceParamNew', { merchantId: 2001 })
    expect(data).toBe('8')
  },
)
