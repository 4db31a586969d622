/*
 * Reads and writes job posts, which lie among a merchant's goods. `jobPosts` lists the goods,
 * drops those with a price, reads the rest one by one through `jobPost` and keeps those whose
 * urgency has a known name. An editor starts from `emptyJob` or `jobPost`, asks `jobProblem` what
 * is lacking and sends the draft with `saveJob`. The shop comes from the session, so that has to
 * be set before listing or saving.
 */
import type { Amount } from '@/common/amount'
import type { GoodsClass } from '@/common/goodsClasses'
import { storeService } from '@/common/requests'
import { isOn } from '@/fields/goods'
import { session } from '@/state/session'
import { operatorTags, URGENCIES } from './operatorTags'
import { recordsOf } from './serviceItems'

interface JobTag {
  tagName: string
  tagId: string | number
}
/** A job post as its editor holds it; the goods service keeps it as a goods of the merchant. */
interface JobDraft {
  name: string
  path: GoodsClass[]
  urgency: string | number
  tags: JobTag[]
  /** In thousands, from and to. */
  salary?: [number, number]
  description: string
}
/**
 * A function rather than a constant, so that no two drafts share their `path` and `tags` arrays.
 */
export const emptyJob = (): JobDraft => ({
  name: '',
  path: [],
  urgency: '',
  tags: [],
  description: '',
})

/**
 * For a job, `zdkc` holds the lower end of the salary and `maxInventory` the upper one.
 */
interface StoredJob {
  cpjc: string
  dlid: string | number
  dlmc: string
  xlid: string | number
  xlmc: string
  lcsx: string | number
  customTagMaps?: { customTagName: string; customTagId: string | number }[] | null
  zdkc: Amount
  maxInventory: Amount
  productDescription?: string
}
/**
 * Gives undefined when the answer has no list or an empty one. A class without an id is left out
 * of `path`, and a salary with either end zero or unreadable counts as not chosen.
 */
export async function jobPost(cpid: string): Promise<JobDraft | undefined> {
  const { list } = await storeService.form('goods/check', { cpid })
  const job = (list as StoredJob[] | null)?.[0]
  return (
    job && {
      name: job.cpjc ?? '',
      path: [
        { rid: job.dlid, TEXT: job.dlmc },
        { rid: job.xlid, TEXT: job.xlmc },
      ].filter(({ rid }) => rid),
      urgency: job.lcsx,
      tags: (job.customTagMaps ?? []).map(({ customTagName, customTagId }) => ({
        tagName: customTagName,
        tagId: customTagId,
      })),
      salary:
        Number(job.zdkc) && Number(job.maxInventory)
          ? [Number(job.zdkc), Math.trunc(Number(job.maxInventory))]
          : undefined,
      description: job.productDescription ?? '',
    }
  )
}

/**
 * [3, 5] becomes "3K-5K"; a post without a salary gives undefined.
 */
export const salaryText = (salary: JobDraft['salary']) =>
  salary?.map(value => `${value}K`).join('-')

/** What is told of a post's urgency, and whether people can apply. */
export interface JobPost extends JobDraft {
  id: string
  /**
   * The name of the tag whose id is in `urgency`.
   */
  urgent: string
  open: boolean
}
interface GoodsRow {
  mcid: string | number
  state: string | number
  list?: { spjg?: Amount }[] | null
}
/**
 * One price above zero is enough; goods without a price list count as unpriced.
 */
const isPriced = ({ list }: GoodsRow) => list?.some(({ spjg }) => Number(spjg) > 0)
/**
 * One page is asked for, so this bounds the goods that are looked through, priced ones included.
 */
const MOST = 10_000

/**
 * The merchant's posts: all, the open (1) or the closed (2) ones, or a single one. They stand among its
 * goods, which have prices; a post has its urgency instead.
 */
export async function jobPosts({ state = '', id = '' }, isAsked: boolean): Promise<JobPost[]> {
  const [kinds, { pageInfo }] = await Promise.all([
    operatorTags(URGENCIES, '急招'),
    storeService.form('business/list', {
      shid: session.shid,
      pageNum: 1,
      pageSize: MOST,
      keys: '',
      state,
      mcid: id,
      ...(id ? { changxian: 1, date: '' } : { changxian: '', date: 1 }),
    }),
  ])
  const rows = ((pageInfo?.list ?? []) as GoodsRow[]).filter(row => !isPriced(row))
  // Ids may come as numbers or strings, hence the string keys. The map also gives the ids to read
  // below, without duplicates.
  const states = new Map(rows.map(row => [String(row.mcid), isOn(row.state)]))
  const names = new Map(kinds.map(kind => [String(kind.targetId), kind.targetName]))
  // Gives a list of one or none, so that `flat` drops goods that can't be read or whose urgency is
  // not among the names.
  const read = async (key: string) => {
    const post = await jobPost(key)
    const urgent = names.get(String(post?.urgency))
    return post && urgent ? [{ ...post, id: key, urgent, open: states.get(key)! }] : []
  }
  const posts = await recordsOf([...states.keys()], read, isAsked)
  return posts.flat()
}

/**
 * Gives the first message that applies, in this order, or undefined for a complete draft: a blank
 * name together with missing tags reports the name.
 */
export const jobProblem = ({ urgency, name, tags, salary, description }: JobDraft) =>
  (
    [
      [!urgency, '请选择是否急招'],
      [!name.trim(), '请填写岗位名称'],
      [!tags.length, '请填写标签'],
      [!salary, '请选择薪资范围'],
      [!description.trim(), '请填写职位描述'],
    ] as const
  ).find(([failed]) => failed)?.[1]

/**
 * An id decides between changing and inserting. The smaller class goes out twice, as `xlid` and
 * `lastdj`, and the tags go as the whole list of ids, so one that is missing from the draft is
 * missing from the request.
 */
export const saveJob = (
  { name, path, urgency, tags, salary, description }: JobDraft,
  id?: string,
) =>
  storeService.form(
    id ? 'goods/updatedefultproduct' : 'goods/insertdefault',
    {
      ...(id && { cpid: id }),
      shid: session.shid,
      cpmc: name.trim(),
      ppid: -1,
      lcsx: urgency,
      dlid: path[0]?.rid,
      xlid: path[1]?.rid,
      lastdj: path[1]?.rid,
      customTags: tags.map(({ tagId }) => tagId),
      minWage: salary?.[0],
      maxWage: salary?.[1],
      productDescription: description,
    },
    id ? {} : { once: name.trim() },
  )

/** Without a mask: the tap that leaves the field may be one on another button. */
export const createTag = async (val: string, [big, small]: readonly GoodsClass[]) =>
  (
    await storeService.form<JobTag>(
      'goods/operatortag',
      { categoryId: big?.rid, subcategoryId: small?.rid, targetType: '500', val },
      { needsData: true },
    )
  ).data
