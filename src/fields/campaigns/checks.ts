/*
 * Decides whether a campaign draft may be published, and words the question put to the merchant
 * before it is. validate_all walks chain in order and stops at the first check that returns a
 * text, while a check that gathers several objections hands back the last of them through last.
 * Times travel as text and are parsed for each comparison. Apart from endOfDays, which rewrites
 * the form it is given, nothing here changes the draft.
 */
import { dateText, toDate } from '@/common/period'
import { farPrice, firstLines, givenAway, warnedQuestion } from '@/common/slips'
import { spaced } from '@/common/spaced'
import { type CampaignForm, type CampaignRow, duration, formOf, RANGE } from './creation'
import type { InvitedMerchantEntry } from './invited'

export interface Draft {
  /** The minute when the form was opened: for an hour a start since then may have come while it was filled in. */
  opened?: string
  /** The campaign type's name. */
  type: string
  form: CampaignForm
  rows: readonly CampaignRow[]
  invited: readonly InvitedMerchantEntry[]
}

/**
 * Strict, so two equal times are not before one another: a coupon that runs out at the very end of
 * its campaign is accepted.
 */
const isBefore = (one: string, other: string) => toDate(one).getTime() < toDate(other).getTime()
const now = () => dateText(new Date(), 'yyyy-MM-dd HH:mm:ss')
/**
 * A blank counts as 0 and a missing value as NaN, so both fail just as zero, negative numbers and
 * words do.
 */
const isPositive = (value: unknown) => Number(value) > 0

/** Each check says one thing: of all that it objects to, the last. */
const last = (problems: (string | false | undefined)[]) => problems.filter(Boolean).at(-1)

/**
 * The presence of a key, not its value, makes it required: a row of goods without 拼团人数 isn't asked
 * for it, but one that holds it blank is.
 */
const needed = ['价格', '满', '减', '使用范围', '拼团人数', '过期时间'] as const
const amounts: readonly string[] = ['价格', '满', '减', '拼团人数']
const validate_require = ({ rows }: Draft) =>
  last(
    rows.flatMap(row => [
      ...needed
        .filter(key => key in row)
        .map(key => (amounts.includes(key) ? !isPositive(row[key]) : !row[key]) && `请设置${key}`),
      '减' in row && Number(row.减) > Number(row.满) && '满减规则错误',
    ]),
  )

/** 0.95 is meant as 9.5 折, and would take more than nine tenths off. */
const validate_discounts = ({ type, form }: Draft) =>
  type === '打折商品' &&
  !(Number(form.打折) > 1 && Number(form.打折) < 10) &&
  '请设置1到10之间的折扣，例如 9.5'

/**
 * The rule of a coupon stands in the form, not in rows, so validate_require never sees it. With 满
 * 20 and 减 30 the text is 请设置满减规则错误; if 券有效时间 is blank as well, that later entry wins.
 */
function validate_packet({ type, form }: Draft) {
  if (type !== '领券红包') return
  const { 满, 减, 最低金额, 最高金额, 单个金额, 券有效时间 } = form
  // Blanks turn into 0 here, which the tests for a missing amount rely on.
  const [least, most] = [Number(最低金额), Number(最高金额)]
  const amount =
    form.红包类型 === RANGE
      ? [
          !least && '最低金额',
          !most && '最高金额',
          (least < 0 || most < 0) && '最低/高金额只能为正',
          least > most && '最低金额不能大于最高金额',
        ]
      : [!isPositive(单个金额) && '单个金额']
  const problem = last([
    !isPositive(form.券红包个数) && '券红包个数',
    !isPositive(满) && '满',
    !isPositive(减) && '减',
    Number(减) > Number(满) && '满减规则错误',
    ...amount,
    !券有效时间 && '券有效时间',
    券有效时间 && isBefore(券有效时间, form.活动时间[1]) && '券有效时间必须大于活动时间',
  ])
  // Without the guard a sound packet would yield "请设置undefined" and be refused.
  return problem && `请设置${problem}`
}

/**
 * An invited merchant counts as one product here, however long its list; the later entries then
 * insist that the list isn't empty. One own row and nobody invited makes 1, which is refused.
 */
function validate_package({ type, form, rows, invited }: Draft) {
  if (type !== '套餐专区') return
  return last([
    !form.套餐名称 && '请设置套餐名称',
    !rows.length && '请设置套餐产品',
    rows.length + invited.length <= 1 && '产品总数不能小于2',
    ...invited.map(({ shanghu }) => !shanghu && '请选择商户'),
    ...invited.map(({ list }) => !list.length && '请选择受邀商户的商品'),
    ...invited.map(({ list }) => list.some(({ 价格 }) => !isPositive(价格)) && '请设置价格'),
  ])
}

const validate_yushou = ({ type, rows }: Draft) =>
  type === '预售产品' &&
  last(
    rows.flatMap(({ 发货时间 }) => [
      !发货时间 && '请设置发货时间',
      发货时间 && isBefore(发货时间, now()) && '发货时间不能早于今天',
    ]),
  )

/** A day that is named as an end counts to its last second. */
const wholeDay = (time: string) => time.replace('00:00:00', '23:59:59')

const HOUR = 3_600_000
export function timeProblem({ form, opened = now() }: Draft) {
  const [start, named] = form.活动时间
  const end = wholeDay(named)
  // At 10:00 a form opened at 09:55 may still start at 09:55; one opened at 08:30 is measured
  // against 10:00.
  const isRecent = Date.now() - toDate(opened).getTime() <= HOUR
  if (!duration(form.活动时间)) return '请选择活动时间'
  if (isBefore(start, isRecent ? opened : now())) return '活动开始时间不能早于现在'
  if (isBefore(end, now())) return '活动结束时间不能早于现在'
  // Equal times are refused too, but a start at 11:00 with an end named 00:00:00 of the same day
  // passes, because end has become 23:59:59.
  return !isBefore(start, end) && '活动结束时间必须晚于开始时间'
}

/** In order; the first text that comes out is what the merchant reads. */
const chain: ((draft: Draft) => string | false | undefined)[] = [
  timeProblem,
  ({ form, rows }) =>
    rows.some(({ 过期时间 }) => 过期时间 && isBefore(过期时间, form.活动时间[1])) &&
    '过期时间不能早于活动结束时间',
  ({ type, rows }) => !rows.length && !['领券红包', '打折商品'].includes(type) && '请添加商品',
  validate_require,
  validate_discounts,
  validate_packet,
  validate_package,
  ({ type, form }) => type === '限时秒抢' && !form.秒抢时间段 && '请选择秒抢时间段',
  ({ type, rows }) =>
    type === '几元专区' && rows.some(({ 活动总价 }) => !活动总价) && '请选择活动总价',
  validate_yushou,
]

/** What keeps a campaign from being published. */
export function validate_all(draft: Draft) {
  for (const check of chain) {
    const problem = check(draft)
    if (problem) return problem
  }
}

/**
 * Changes the form in place. A second call does no harm, since 23:59:59 no longer matches, and an
 * end at another hour stays as it is.
 */
export function endOfDays(form: CampaignForm) {
  form.券有效时间 = wholeDay(form.券有效时间)
  form.活动时间[1] = wholeDay(form.活动时间[1])
}

/**
 * The form goes through formOf so that what was typed for another type raises no warning.
 */
const slips = ({ type, form, rows, invited }: Draft) => [
  ...[...rows, ...invited.flatMap(({ list }) => list)].flatMap(({ 商品, 价格 }) =>
    商品 ? farPrice(spaced(商品.item.mcname, 商品.item2.guige), 商品.item2.smzj, 价格) : [],
  ),
  ...[formOf(type, form), ...rows].flatMap(({ 满, 减 }) => givenAway(满, 减)),
]

function question({ type, rows, form }: Draft) {
  if (type === '临期活动' && rows.some(row => !row.开启限购))
    return '该活动没有设限购，点【发布】该活动生效，请确认是否发布?'
  // Goods may just have been forgotten.
  const whole =
    type === '打折商品' && !rows.length && `没有选商品，店内全部商品打${form.打折}折。\n`
  return `${whole || ''}是否确定添加活动?`
}
export const confirmation = (draft: Draft) =>
  warnedQuestion(firstLines(slips(draft)), question(draft))
