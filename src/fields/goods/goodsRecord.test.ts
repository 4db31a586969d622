/*
 * Checks the rules for the fields of a goods without any screen: which problem is reported first,
 * what form values take when they are sent, and how rows are sorted. The tables on problems change
 * a few fields of one complete draft, `filled`, so a message can only stem from that change. Other
 * tests turn stored values into sent ones, or send a range through both directions and compare it
 * with the start.
 */
import { expect, test } from 'vitest'
import { fillingOf, missingName, savedAttribute } from './attributes'
import {
  emptyDraft,
  goodsFields,
  goodsProblem,
  newGoodsProblems,
  type StoredGoods,
  storedFields,
  tagsOf,
} from './goodsRecord'
import { orderBy } from './shelf'
import { newSpecs, newSpecsProblem } from './specPrices'

const node = (rid: number) => ({ rid, TEXT: String(rid) })
/**
 * Passes every test under `terms`: its grade is in the list and its name does not contain 一级.
 * `isjinhuo` stays empty, which matters only when the industry flag is given.
 */
const filled = {
  ...emptyDraft(),
  cpmc: '上海青',
  path: [node(11), node(110)],
  brand: { ID: 511, TEXT: '无品牌名称' },
  pinji: 2471,
  bzq: '3',
  zl: '1',
  zdkc: '5',
  lcsx: 1497,
  sfcz: 100,
  model: { ID: 1, TEXT: '1斤' },
}
const terms = { grades: [{ id: 2471, text: '一级' }], keepsStock: 100 }

test.each([
  [{}, undefined],
  [{ path: [node(11)] }, '请选择分类'],
  [{ cpmc: '一级上海青', bzq: '' }, '商品名称不能包含品级名称'],
  [{ pinji: 2499 }, '请选择品级'],
  [{ bzq: '-1' }, '保质期不能为负数或为0'],
  [{ model: undefined, zl: '' }, '请选择正确规格型号'],
  [{ zdkc: '0' }, '最低库存不能为负数或为0'],
])('a new goods with %o: %s', (change, problem) => {
  // Relies on the order in which problems are added. With 一级上海青 and an empty `bzq` both fields
  // fail, but the name is tested earlier and stands first.
  expect(Object.values(newGoodsProblems({ ...filled, ...change }, terms))[0]).toBe(problem)
})

// `terms` says 100 in every row, yet a least stock of 0 passes in the second: here the editor's
// own `keepsStock` decides. The same flag also lifts the question about weighing.
test.each([
  [{ zdkc: '0' }, { keepsStock: true }, '请填写最低库存且不能小于0'],
  [{ zdkc: '0' }, {}, undefined],
  [{ sfcz: '' }, {}, '请选择是否称重'],
  [{ sfcz: '' }, { keepsStock: true }, undefined],
  [{ model: undefined }, {}, undefined],
  [{ model: undefined }, { needsModel: true }, '请选择正确规格型号'],
  [{ bzq: '0' }, {}, '请填写保质期且不能小于0'],
  [{ bzq: '0' }, { brief: true }, '请填写保质期'],
])('a stored goods with %o, its editor asking for %o: %s', (change, asked, problem) => {
  expect(goodsProblem({ ...filled, ...change }, terms, asked)).toBe(problem)
})

// The deepest tag that is not 0 wins, and without one the small class does: 1101 above a 0 gives
// 1101.
test.each([
  [{}, 110],
  [{ bq1id: 0, bq2id: 0 }, 110],
  [{ bq1id: 1101, bq2id: 0 }, 1101],
  [{ bq1id: 1101, bq2id: 11_011 }, 11_011],
])('a goods with the tags %o goes back below class %i', (tags, lastdj) => {
  const goods = { dlid: 11, xlid: 110, cpjc: '上海青', ...tags } as StoredGoods
  expect(storedFields(goods)).toMatchObject({ lastdj, cpmc: '上海青', dlid: 11, xlid: 110 })
})

test.each([
  [1, 'cab'],
  [2, 'bac'],
  [3, 'bca'],
  [4, 'acb'],
  [5, 'cba'],
  [6, 'abc'],
])('in order %i stand %s', (sort, names) => {
  // Figures are mixed text and numbers on purpose. By price, descending, 12, 10 and 9.5 give b, c,
  // a, whereas comparing text would put 9.5 first. Infinity must sort as the largest stock.
  const rows = [
    { name: 'a', time: '2026-12-20', price: '9.5', stock: 2 },
    { name: 'b', time: '2026-12-02', price: '12', stock: '11' },
    { name: 'c', time: '2026-12-22', price: 10, stock: Number.POSITIVE_INFINITY },
  ]
  const order = orderBy<(typeof rows)[number]>(({ time, price, stock }) => [time, price, stock])
  expect(rows.sort(order(sort)).map(({ name }) => name)).toEqual([...names])
})

test('a class without grades needs none, a supplier without a stock no least one', () => {
  const open = { grades: [], keepsStock: 101 }
  const draft = { ...filled, pinji: '', zdkc: '' }
  expect(newGoodsProblems(draft, open)).toEqual({})
  // Empty inputs become 0 where nothing is asked. The brand keeps its number 511, but the text
  // 无品牌名称 travels as an empty name.
  expect(goodsFields(draft, open)).toMatchObject({ pinji: 0, zdkc: 0, ppid: 511, ppmc: '' })
})

// 0 says that 无 was chosen, an empty text that there was nothing to choose. For 11, 110 with tags
// below 110, a 0 is added and the rest filled up to three.
test.each([
  ['no tags to choose', [11, 110], [], ['', '', '']],
  ['无', [11, 110], [110], [0, '', '']],
  ['a tag, and 无 below it', [11, 110, 1101], [110, 1101], [1101, 0, '']],
  ['three tags', [11, 110, 1101, 11_011, 110_111], [110], [1101, 11_011, 110_111]],
])('the tags that travel for %s', (_, path, withTags, tags) => {
  expect(tagsOf(path.map(node), ({ rid }) => withTags.includes(Number(rid)))).toEqual(tags)
})

// A wholly empty spec is no problem. The second row lacks its type as well, but the prices are
// tested first.
test.each([
  ['', '', '', '', undefined],
  ['', '5', '', '', '请填写正确原价'],
  ['1', '5', '0', '12', '请填写正确结算价'],
  ['', '5', '10', '12', '请选择规格类型'],
  ['1', '5', '10', '12', undefined],
])('a spec %s with %s units at %s and %s: %s', (ggid, kucun, hyMoney, fhyMoney, problem) => {
  expect(newSpecsProblem([{ ggid, kucun, hyMoney, fhyMoney }])).toBe(problem)
})

test('small specs travel in the small unit, big ones in the big one, empty ones not at all', () => {
  const spec = { kucun: '1', hyMoney: '2', fhyMoney: '3' }
  const specs = [
    { ...spec, ggid: 1 },
    { ggid: '', kucun: '', hyMoney: '', fhyMoney: '' },
    { ...spec, ggid: 2 },
  ]
  const sent = newSpecs(specs, { bigUnit: '箱', smallUnit: '斤' }, 2001)
  expect(sent.map(({ mflx, danwei }) => [mflx, danwei])).toEqual([
    [1, '斤'],
    [2, '箱'],
  ])
})

// The hyphen is both separator and minus sign, so -18--5 must split into -18 and -5. A half-filled
// range survives the round trip but still counts as missing.
test.each(['10-20', '-18--5', '5-'])('the range %s comes back as it was', text => {
  const base = { xlshuxingid: 1, shuxingid: 3, shuxingname: '温度', tianxietype: 3 }
  const filling = fillingOf({ ...base, xuanzhongshuxing: text })
  const row = { ...base, filling }
  expect(savedAttribute(row, 1).shuxingzhi).toBe(text)
  expect(missingName([row])).toBe(text === '5-' ? '温度' : undefined)
})
