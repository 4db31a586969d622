// What stands beside a label is what it names. Which fields go with a label is learnt from all other sources, and from
// names that spell it (`khmc`, `kehumingcheng`: 客户名称).
import ts from 'typescript'
import { parse } from 'vue/compiler-sfc'
import { importsOf, report, sources } from './sources.mjs'

/** What the services name otherwise than they mean it, and words that only read like a label. */
const KNOWN = [
  '优惠券 ptj_je',
  '实付 zfje',
  '工资 应发工资',
  '时间 统计日期',
  '天数 wxdts',
  '优惠券、红包 可用劵数量',
  '搜索 bm',
  '删除规格 line',
  '确定删除卖法 card',
]

const HAN = /\p{Script=Han}/gu
/** money(row.price), row.price ?? '', price: calls and texts are no fields. */
const PATH = /(?<![\p{L}\w.])[\p{L}_][\p{L}\w]*(?:(?:\(\))?[?!]?\.[\p{L}\w]+)*(?![\p{L}\w]*\()/gu
function pathsOf(code) {
  const bare = code.replace(/'[^']*'|`[^`]*`|\.value\b|^\(?[\w{}, ]+\)? => /g, '')
  const paths = bare.match(PATH) ?? []
  const ofRecords = paths.filter(path => path.includes('.'))
  return ofRecords.length ? ofRecords : paths
}
/** The last word before a value: "共3种，单价：￥". */
const labelIn = text => /([\p{Script=Han}（）]+)[：:￥¥\s]+$/u.exec(text)?.[1]

const pairs = []
/** The fields of each type that a source declares. */
const types = new Map()

/** Texts and values in turns: what follows a value without a word of its own belongs to the same label. */
function pairUp(parts, near, add) {
  let label
  let fields = []
  for (const { text, code } of parts) {
    if (code) fields.push(...pathsOf(code))
    else if (text.trim()) {
      add(label, fields, near)
      label = labelIn(text)
      fields = []
    }
  }
  add(label, fields, near)
}

const isWord = node => ts.isStringLiteral(node) && node.text.search(HAN) >= 0
function readScript(code, declared, add) {
  const visit = node => {
    const list = ts.findAncestor(node.parent, ts.isArrayLiteralExpression) ?? node
    const setting = (...names) =>
      node.properties?.find(one => names.includes(one.name?.text))?.initializer
    // ['客户名称', row.khmc], [row.khmc, '客户名称'], { title: '客户名称', value: 'khmc' }
    const elements = ts.isArrayLiteralExpression(node) ? node.elements : []
    const isPair =
      elements.length > 1 && elements.length < 4 && elements.filter(isWord).length === 1
    const [one, other] = isPair ? elements : [setting('title', 'label', 'text'), setting('value')]
    const addPair = (label, value) => {
      const paths = ts.isStringLiteral(value) ? [value.text] : pathsOf(value.getText())
      if (ts.isStringLiteral(label)) add(label.text, paths, list)
    }
    if (one && other) addPair(one, other)
    if (isPair) addPair(other, one)
    // { 客户名称: row.khmc }
    if (ts.isPropertyAssignment(node))
      add(node.name.text, pathsOf(node.initializer.getText()), node.parent)
    if (ts.isTemplateExpression(node))
      pairUp(
        [
          node.head,
          ...node.templateSpans.flatMap(one => [{ code: one.expression.getText() }, one.literal]),
        ],
        list,
        add,
      )
    if (ts.isInterfaceDeclaration(node) || ts.isTypeLiteralNode(node))
      declared.push(node.members.flatMap(({ name }) => name?.text ?? []))
    ts.forEachChild(node, visit)
  }
  visit(ts.createSourceFile('', code, ts.ScriptTarget.Latest, true))
}

const VALUES = ['model', 'value', 'model-value', 'amount', 'text']
function readTemplate(root, add) {
  /** Of the element around, and what it reads so far: `<dt>单价</dt><dd>￥{{ row.price }}</dd>`. */
  const partsOf = (node, parent) => {
    if (node.type === 2) return [{ text: node.content }]
    if (node.type === 5) return [{ code: node.content.loc.source }]
    const setting = (...names) =>
      node.props?.find(one => names.includes(one.arg?.content ?? one.name))
    const label = setting('label', 'title', 'aria-label', 'placeholder')?.value?.content
    const value = setting(...VALUES)?.exp?.loc.source
    const parts = (node.children ?? []).flatMap(child => partsOf(child, node))
    if (label) {
      add(
        label,
        value ? pathsOf(value) : parts.flatMap(({ code }) => (code ? pathsOf(code) : [])),
        parent,
      )
      return []
    }
    if (value) return [{ code: value }]
    if (/^(dt|dd|span|small|b|strong)$/.test(node.tag))
      return parts.map(({ text, code }) => (code ? { code } : { text: `${text} ` }))
    pairUp(parts, parent, add)
    return []
  }
  partsOf(root)
}

for (const [file, text] of sources) {
  if (file.endsWith('.test.ts')) continue
  const declared = []
  types.set(file, declared)
  const add = (label, paths, near) => {
    const [path, ...others] = new Set(paths.map(one => one.replace(/[?!()]/g, '')))
    const field = path?.split('.').at(-1)
    if (label?.search(HAN) >= 0 && field && !others.length)
      pairs.push({ label, path, field, file, near })
  }
  const { scriptSetup, template } = file.endsWith('.vue')
    ? parse(text, { sourceMap: false }).descriptor
    : {}
  readScript(scriptSetup?.content ?? text, declared, add)
  if (template?.ast) readTemplate(template.ast, add)
}

const once = make => {
  const made = new Map()
  return (...from) => {
    const key = from.join()
    if (!made.has(key)) made.set(key, make(...from))
    return made.get(key)
  }
}

/** The first character of each letter's, in the order of their sounds. */
const FIRST = [...'阿八嚓咑妸发旮哈丌咔垃呣拏噢妑七呥仨他穵夕丫帀']
const { compare } = new Intl.Collator('zh-Hans-CN-u-co-pinyin')
const letterOf = once(
  sign => 'abcdefghjklmnopqrstwxyz'[FIRST.findLastIndex(first => compare(first, sign) <= 0)],
)
const SOUND = '(h?[aeiou][a-z]{0,4})?'
/** How much of a label its field spells, in letters or whole sounds. */
const spelt = once((label, field) => {
  const letters = label.match(HAN).map(letterOf)
  const count = letters.length
  for (let length = count; length > 1; length--)
    for (let from = 0; from + length <= count; from++) {
      const sounds = letters.slice(from, from + length).join(SOUND) + SOUND
      const isSpelt = () => new RegExp(`^${sounds}(id|name|type|je|sl)?$`, 'i').test(field)
      if (field.toLowerCase().startsWith(letters[from]) && isSpelt()) return length / count
    }
  return 0
})

const signsOf = once(label => [...new Set(label.match(HAN))])
const partsOf = once(field => field.split(/(?=[A-Z])|_/).map(part => part.toLowerCase()))
const alike = (some, others) =>
  (2 * some.filter(one => others.includes(one)).length) / (some.length + others.length)

const withPart = new Map()
for (const pair of pairs)
  for (const part of partsOf(pair.field)) {
    if (!withPart.has(part)) withPart.set(part, [])
    withPart.get(part).push(pair)
  }

/** From 0 to 1: how well a label goes with a field, as other sources have it. */
const fits = once((label, field, file) => {
  // Named as it is shown.
  if (field.search(HAN) >= 0) return alike(signsOf(label), signsOf(field))
  const parts = partsOf(field)
  let best = spelt(label, field)
  for (const other of parts.flatMap(part => withPart.get(part) ?? [])) {
    if (other.file === file) continue
    const weight = other.field === field ? 1 : 0.8 * alike(parts, partsOf(other.field))
    if (weight > best) best = Math.max(best, weight * alike(signsOf(label), signsOf(other.label)))
  }
  return best
})

const problems = []
const ofFile = new Map()
for (const { file, label, path, field, near } of pairs) {
  const beside = importsOf(file).flatMap(one => [one, `${one}.ts`, `${one}/index.ts`])
  const record = [file, ...beside]
    .flatMap(one => types.get(one) ?? [])
    .find(one => one.includes(field))
  if (KNOWN.includes(`${label} ${field}`)) continue
  const suits = name => fits(label, name, file)
  const place = `${file}: ${label} stands beside ${field}`

  const better = suits(field) <= 0.3 && record?.find(name => suits(name) >= 0.7)
  if (better) problems.push(`${place}, though the record has ${better}`)

  const others = ofFile.get(file) ?? []
  const isBeside = one => (record ? record.includes(one.field) : one.near === near)
  ofFile.set(file, [...others, { label, path, field, near }])
  const twin = path.includes('.') && others.find(one => one.path === path && one.near === near)
  if (twin && !alike(signsOf(twin.label), signsOf(label)))
    problems.push(`${place}, and so does ${twin.label}`)
  for (const other of others.filter(isBeside)) {
    const gain = suits(other.field) - suits(field)
    const otherGain = fits(other.label, field, file) - fits(other.label, other.field, file)
    if (Math.min(gain, otherGain) > 0.1)
      problems.push(`${place}, and ${other.label} beside ${other.field}: they look swapped`)
  }
}

report(problems)
