/*
 * Takes applications of shops and drivers through their forms: filling in, going back, uploading,
 * approving, correcting and resuming a draft. `stored` supplies drafts that were typed earlier,
 * and `merchantsOf` gives the backend's live records, which tests both check and change between
 * two taps. The `answer` hook runs when the backend has already produced its response, so throwing
 * there plays a request that took effect but whose answer was lost. `tapField` and `addPicture`
 * find their fields on the page that is in front, since pages left behind stay in the document.
 */
import { createBackend } from '@backend'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { placeChoice } from '@/platform/place'
import { merchantsOf } from '../../../../../backend/records/merchants'

test('a shop is filed, completed and approved without losing what it has filed', async () => {
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation')
  // Nothing is filled in yet, so the form has to stop and name the missing industry.
  await screen.tap('下一步')
  expect(screen.text).toContain('请选择行业')
  await tapField(screen, '请选择行业')
  await screen.tap('咖啡茶吧')
  await tapField(screen, '请选择店铺分类')
  await screen.tap('咖啡')
  await screen.type('企业全称', '橘子咖啡有限公司')
  await screen.type('店铺名称', '橘子咖啡')
  await screen.type('联系人', '小橘')
  await screen.type('联系电话', '13912345678')
  await tapField(screen, '省 / 市 / 区')
  for (const name of ['湖南省', '长沙市', '岳麓区', '选好了']) await screen.tap(name)
  await tapField(screen, '在地图上选择')
  // Nobody could name the point yet.
  placeChoice.value!.choose({ lat: 28.2, lon: 112.9, address: '' })
  await screen.settle()
  await screen.type('详细地址', '麓谷大道 27 号')
  await screen.tap('下一步')
  // Going back and on again must lose nothing; what is filed below would show it.
  await screen.wayBack()
  await screen.tap('下一步')

  await addPicture(screen, '营业执照')
  // Only the first of two required pictures is there. This tap must send nothing, so the first
  // call found below is that of the second tap.
  await screen.tap('提交审核')
  expect(screen.text).toContain('请上传食品许可证')
  await addPicture(screen, '食品许可证')
  await screen.tap('提交审核')
  // The city 430100 is derived from the chosen district 430104. The point came without an address,
  // so `locationAddress` has to begin from the names of the chosen region.
  const [filed] = screen.sentTo('merchant/submitMerchant')
  expect(filed).toMatchObject({ hyid: '9', city_id: '430100', county_id: '430104', type: 1 })
  expect(filed.locationAddress).toContain('湖南省长沙市')

  await screen.tap('知道了')
  expect(screen.text).toContain('1.橘子咖啡 审核中')

  // The first application after those of the demonstration.
  const shDetail = { merchantId: 3201, types: '我要开店', status: '待处理' }
  await openPage('/pages/addaMerchant/supplierDetails', { shDetail, index: 1 })
  await screen.settle()
  await screen.tap('通过')
  // Both are typed as percentages and sent as fractions: 5 becomes "0.05" in `hzfsz`, and 100
  // becomes "1.00" in `discount`.
  await screen.type('推广费', '5')
  await screen.type('会员折扣', '100')
  for (const field of ['开户名', '开户行', '银行卡号', '联行号']) await screen.type(field, '1')
  await screen.tap('保存并通过审核')
  expect(screen.text).toContain('请上传合同附件')
  await addPicture(screen, '合同附件')
  await addPicture(screen, '身份证')
  // A colleague rejects it while the record is being completed.
  const merchants = merchantsOf(screen.backend)
  // Entered after the page has read the application, so the page can learn of it only by asking
  // again before it saves.
  merchants.record(merchants.find(3201), screen.backend.member('service').ccno, '驳回了申请')
  await screen.tap('保存并通过审核')
  expect(screen.text).toContain('客服 唐敏刚驳回了申请')
  // Declining must send neither the record nor the approval. The next attempt has to ask again,
  // and only 确定 lets it through.
  await screen.tap('取消')
  expect(screen.sentTo('merchant/modifyMerchant')).toEqual([])
  await screen.tap('保存并通过审核')
  await screen.tap('确定')
  // The licence and the district were not touched on this page. They must go out as they were
  // filed, or completing the record would wipe them.
  expect(screen.sentTo('merchant/modifyMerchant')).toEqual([
    expect.objectContaining({
      yyzz: filed.yyzz,
      discount: '1.00',
      hzfsz: '0.05',
      county_id: '430104',
    }),
  ])
  expect(screen.sentTo('merchant/checkMerchant')).toHaveLength(1)
})

test('a corrected application keeps its organisation, and what staff have agreed on', async () => {
  const backend = createBackend()
  // `sxf` is 0 on purpose: a check for truthy values would drop it, though it was agreed on like
  // the others.
  const kept = { organizeId: 5, hzflx: 2135, jszq: 7, sxf: 0 }
  Object.assign(merchantsOf(backend).find(3104).detail, kept)
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation', {
    backend,
    query: { addmerchant: { merchantId: 3104, status: '拒绝' }, zero: 100 },
  })
  for (const tap of ['下一步', '提交审核']) await screen.tap(tap)
  expect(screen.sentTo('merchant/modifyMerchant')).toMatchObject([kept])
})

/**
 * A complete form, so the tests that resume it can go straight on to sending.
 */
const typed = {
  industry: { name: '酒店', ids: '3' },
  category: { name: '综合', ids: '31' },
  ...{ gysmc: '云麓酒店有限公司', shjc: '云麓河东店', lxr: '小岳', lxrdh: '13912345678' },
  ...{ region: { name: '湖南省', id: '430000||' }, address: '麓谷大道 27 号', yyzz: ['1'] },
  point: { latitude: 28.2, longitude: 112.9, address: '麓谷大道' },
}
/**
 * `at` is in milliseconds and lies years ahead, so the draft does not look old whenever the tests
 * run.
 */
const stored = {
  shid: 2001,
  drafts: { '2001,merchant,,,': { typed: JSON.stringify(typed), seen: {}, at: 2e12 } },
}
test.each([
  ['supplier', '5'],
  ['restaurant', ''],
] as const)(
  'a form that a supplier has opened adds the shop of the %s to business "%s"',
  async (as, business) => {
    const backend = createBackend()
    // The link names the supplier's own account. The business 5 is expected only when that same
    // account files the shop; for the restaurant the field goes out empty.
    const { ccno } = backend.member('supplier')
    const query = { organizeId: 5, ccno }
    const address = '/pages/addaMerchant/FillintheInformation'
    const screen = await openScreen(address, { as, backend, query, stored })
    for (const tap of ['继续填写', '下一步', '提交审核']) await screen.tap(tap)
    expect(screen.sentTo('merchant/submitMerchant')).toMatchObject([{ organizeId: business }])
  },
)

test('another branch of the company is filed without a question about the one that got no answer', async () => {
  let isLost = true
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation', {
    as: 'supplier',
    stored,
    answer(response, path) {
      // The backend has stored the application by now; only the page does not learn of it.
      if (isLost && path.endsWith('submitMerchant')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  for (const tap of ['继续填写', '下一步', '提交审核']) await screen.tap(tap)
  isLost = false
  // The same company and shop again, so the page has to ask first. 先核对 sends nothing, and after
  // the name is changed the question must not return. The two names at the end show that exactly
  // two calls went out.
  await screen.tap('提交审核')
  expect(screen.text).toContain('没有收到“云麓酒店有限公司 云麓河东店”的结果')
  for (const tap of ['先核对', '上一步']) await screen.tap(tap)
  await screen.type('店铺名称', '云麓河西店')
  for (const tap of ['下一步', '提交审核']) await screen.tap(tap)
  expect(screen.sentTo('merchant/submitMerchant').map(({ shjc }) => shjc)).toEqual([
    '云麓河东店',
    '云麓河西店',
  ])
})

test('a form that was left without sending it is gone on with', async () => {
  const form = '/pages/addaMerchant/addShopMerchart'
  const screen = await openScreen(form, { as: 'sales' })
  await screen.type('企业全称', '岳麓鲜果有限公司')
  await openPage(form)
  await screen.settle()
  await screen.tap('继续填写')
  // The first form is still in the document, marked inert, and has the same placeholder. Without
  // the `:not` the old field could be read instead of the reopened one.
  const field = '.page:not([inert]) [placeholder="与营业执照一致"]'
  expect(screen.root.querySelector<HTMLInputElement>(field)!.value).toBe('岳麓鲜果有限公司')
})

test.each([
  ['has not come at first', undefined],
  ['is refused', { code: 500, msg: '您不是招商人员' }],
])(
  'a recruiter whose own record %s is named in what they file, if they can be',
  async (_, refusal) => {
    const typed = {
      category: { name: '蔬菜', ids: '11' },
      ...{ gysmc: '岳麓鲜果有限公司', shjc: '岳麓鲜果', lxr: '小岳', lxrdh: '13912345678' },
      ...{ region: { name: '湖南省', id: '430000||' }, address: '麓谷大道 27 号' },
      point: { latitude: 28.2, longitude: 112.9, address: '' },
      ...{ hzfsz: '5', discount: '90', dkqc: '1', yhmc: '1', yhzh: '1', lhh: '1' },
      ...{ yyzz: ['1'], spjyxkz: ['2'], htfj: ['3'], sfz: ['4'] },
    }
    let isDown = true
    const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
      as: 'sales',
      query: { typeId: 100 },
      stored: {
        drafts: { ',merchant,,100,': { typed: JSON.stringify(typed), seen: {}, at: 2e12 } },
      },
      // With a refusal, every request for the recruiter's record is refused. Without one, it fails
      // only until `isDown` is cleared, so the form has to ask again later instead of settling for
      // the first failure.
      answer(response, path) {
        if (!path.endsWith('/selfInfo')) return response
        if (refusal) return Response.json(refusal)
        if (isDown) throw new TypeError('Failed to fetch')
        return response
      },
    })
    isDown = false
    for (const tap of ['继续填写', '下一步', '下一步', '提交审核']) await screen.tap(tap)
    const { ccno } = screen.backend.member('sales')
    const [filed] = screen.sentTo('merchant/submitMerchant')
    // A refused recruiter still gets the application through, just without a name in it.
    expect(filed.attractMerchantRys).toBe(refusal ? undefined : ccno)
  },
)

/**
 * The same placeholder can occur in pages left behind and in steps that are hidden, so fields
 * inside those are passed over.
 */
const tapField = (screen: OpenedScreen, placeholder: string) =>
  screen.tap(
    [...screen.root.querySelectorAll(`[placeholder="${placeholder}"]`)].find(
      field => !field.closest('[inert], [style*="display: none"]'),
    )!,
  )

/**
 * The label picks the field among the visible ones and also names the file. The file is handed
 * over last, after the tap that asks for one.
 */
async function addPicture(screen: OpenedScreen, label: string) {
  const field = [...screen.root.querySelectorAll('.pictures')].find(
    one => !one.closest('[inert]') && one.textContent!.includes(label),
  )!
  await screen.tap(field.querySelector('.add')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], `${label}.png`, { type: 'image/png' }))
}

test('drivers are filed one after the other, each with their own papers, whatever happens to the answer', async () => {
  let lost = false
  const screen = await openScreen('/pages/addaMerchant/addHireMerchants', {
    as: 'driver',
    answer(response, path) {
      // Only the first filing loses its answer; the correction later on gets through normally.
      if (lost || !path.endsWith('/submitMerchant')) return response
      lost = true
      throw new TypeError('Failed to fetch')
    },
  })
  const { drivers, merchants } = merchantsOf(screen.backend)
  // The wait lets the saved step close before the next one is tapped.
  async function complete(step: string, pictures: string[], fields: Record<string, string> = {}) {
    await screen.tap(step)
    for (const picture of pictures) await addPicture(screen, picture)
    for (const [field, text] of Object.entries(fields)) await screen.type(field, text)
    await screen.tap('保存')
    await screen.wait(900)
  }
  // The parameter is named after the field's label, so the shorthand property passes label and
  // text at once.
  const identify = (联系人: string) =>
    complete('身份认证', ['人像面', '国徽面'], { 联系人, 联系电话: '13912345678' })

  await identify('罗师傅')
  await complete('驾驶证', ['驾驶证'], { 驾龄: '12' })
  await complete('行驶证', ['行驶证'])
  await complete('服务监督卡', ['服务监督卡'])
  await screen.tap('提交审核')
  expect(screen.text).toContain('请先完成“车辆照片”')
  // Only "· d1001" is typed, yet the record must hold 湘A·D1001: the form supplies the area and
  // turns the letter into a capital.
  await complete('车辆照片', Array(4).fill('车辆照片'), { 车牌号: '· d1001' })
  await screen.tap('接单城市')
  await screen.tap('株洲市')
  await screen.tap('提交审核')
  expect(screen.text).toContain('申请已提交')
  const first = drivers.at(-1)!
  // Each stored name contains a running number. The five single pictures get 1, 3, 5, 7 and 9 in
  // the order of upload, so a picture saved under the wrong paper is noticed.
  const upload = (number: number) => expect.stringContaining(`gys-${number}-`)
  const papers = {
    contacts: '罗师傅',
    cityName: '株洲市',
    carNo: '湘A·D1001',
    IDCard_Back: upload(1),
    IDCard_Front: upload(3),
    driverCard: upload(5),
    carCard: upload(7),
    serviceSuperviseCard: upload(9),
  }
  expect(first).toMatchObject(papers)
  // New applications stand at the front of their list, whereas new drivers are added at the end of
  // theirs.
  const [application] = merchants
  expect(application).toMatchObject({ source: 3, driverId: first.driverId })

  // Another one is begun. Meanwhile the first is rejected and corrected.
  expect(screen.text).not.toContain('株洲市')
  await identify('唐师傅')
  application!.status = '拒绝'
  await screen.tap('入驻记录')
  await screen.tap('1.湘A·D1001')
  await complete('驾驶证', [], { 驾龄: '13' })
  await screen.tap('提交审核')
  // Back to the second driver's form, which was left half finished. The age 2 must go to that
  // driver, and the 13 must stay with the first.
  await goBack()
  await screen.settle()
  await complete('驾驶证', ['驾驶证'], { 驾龄: '2' })
  expect(first).toMatchObject({ ...papers, driverAge: '13' })
  expect(drivers.at(-1)).toMatchObject({ contacts: '唐师傅', driverAge: '2' })
  expect(application!.status).toBe('待处理')
})

test("what was typed into a driver's step outlives the first save of another step, but not the application", async () => {
  const form = '/pages/addaMerchant/addHireMerchants'
  const screen = await openScreen(form, { as: 'driver' })
  await screen.tap('身份认证')
  // At this point the driver has no id, so the draft's key has none either. Saving another step
  // creates the record, and the text must still be found under the key with the id.
  await screen.type('联系人', '罗师傅')
  await goBack()
  await screen.settle()
  await screen.tap('行驶证')
  await addPicture(screen, '行驶证')
  await screen.tap('保存')
  await screen.wait(900)
  await screen.tap('身份认证')
  expect(screen.text).toContain('继续填写')
  await screen.tap('继续填写')

  const { add, drivers } = merchantsOf(screen.backend)
  const { ccno } = screen.backend.member('driver')
  // Files the application for this driver behind the page's back. The reopened form then begins a
  // new one, which must not offer the old text.
  add({ type: 3, driverId: drivers.at(-1)!.driverId }, ccno)
  await openPage(form)
  await screen.settle()
  await screen.tap('身份认证')
  expect(screen.text).not.toContain('继续填写')
})
