import { openPage } from '@/common/navigation'
import { memberService } from '@/common/requests'
import type { FunctionNode } from '@/components/mix-tree.vue'
import { useAction } from '@/components/useAction'

export type { FunctionNode }

/** One of the merchants that the user acts for. */
export interface Merchant {
  merchantId: string | number
  merchant: string
  industryId?: string | number
  industryName?: string
  /** The organisation that a further branch joins. */
  organizeId?: string | number
}

/** The menu of this app, among the menus that roles grant. */
export const MENU = { groupType: 30018 }
export const NO_SERVICE = '无法连接到服务,请检查网络或稍后再试'

/** These screens show every refusal as the service words it, an expired login included. */
export const menuService = memberService.with({ expired: 'refusal', offline: NO_SERVICE })

const OTHERS = '其他功能'
const isSection = ({ children }: FunctionNode) => Boolean(children?.length)

/**
 * What a group of the menu shows: its sections, then the functions that stand in none. A group
 * without any sections is one flat list, and one without functions shows itself.
 */
export function sectionsOf(
  nodes: FunctionNode[] | null | undefined,
  group?: FunctionNode,
): FunctionNode[] {
  if (!nodes?.length) return group ? [group] : []
  if (!nodes.some(isSection)) return nodes
  const named = nodes.filter(node => isSection(node) && node.name !== OTHERS)
  const others = nodes.flatMap(node => {
    if (node.name === OTHERS) return node.children ?? []
    return isSection(node) ? [] : [node]
  })
  if (!others.length) return named
  return [...named, { id: '120130', name: OTHERS, component: '', children: others }]
}

/** What functions do that their names don't tell apart, by their panel. */
const hints: Record<string, string> = {
  bendianbuhuo: '按天订货',
  dianbuhuo: '按货架订货',
  tiyandianbuhuo: '选品订货、调回',
  tiyandianshouhuo: '逐件收货',
  shouhuoshouhou: '按任务签收',
  Inventorypandian: '点数、报损',
}
export const hintOf = ({ component }: { component?: string | null }) => hints[component ?? '']

/** Functions that are pages of their own; all others are panels of the workspace. */
const pages: Record<string, string> = {
  xiugaixinxi: '/pages/my/xiugaixinxi',
  myOrders: '/pages/myOrders/myOrders',
  dingdan_new: '/pages/myOrders/myOrders',
  xiugaixinxiNew: '/pages/xiugaixinxiNew/xiugaixinxiNew',
  jinhuodan: '/pages/jinhuodan/jinhuodan?hyid=1',
  shouhoufuwu: '/pages/index/shouhoufuwu',
}

export const isPage = (component: string) => component in pages

/** Opens a function. The first of quick taps counts. */
export const openFunction = useAction({
  mask: '',
  message: false,
  async call({ id, component, name }: FunctionNode) {
    if (!component) return
    if (isPage(component)) return openPage(pages[component]!)
    return openPage('/pages/jinhuodan/yemian', { componentDetail: { id, component, name } })
  },
})
