import { computed, inject, ref, watch } from 'vue'
import { switchTab } from '@/common/navigation'
import { CallError, isRepeated, rideService, storeService, tellBelow } from '@/common/requests'
import { setStored } from '@/common/storage'
import { tabBar } from '@/common/tabBar'
import { usePosition } from '@/components/lists/usePosition'
import { answered, useLoad } from '@/components/useLoad'
import { openScreen, useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import {
  type FunctionNode,
  MENU,
  type Merchant,
  menuService,
  NO_SERVICE,
  sectionsOf,
} from './functions'

interface SaleData {
  todaySales?: string | number
  pendingOrders?: string | number
  shortGoods?: string | number
}

const manners = { expired: 'refusal', offline: NO_SERVICE } as const
const stores = storeService.with(manners)

/** What the services tab knows: the function menu, and the merchant that the user acts for. */
export function useServices() {
  const { visible } = inject(openScreen)!
  const groups = ref<FunctionNode[]>([])
  /** Rights change, and the groups with them. */
  const group = usePosition(
    () => groups.value,
    ({ id }) => id,
  )
  async function loadGroups() {
    const { data } = await menuService.post<FunctionNode[]>('member/menuList', MENU)
    groups.value = data ?? []
  }

  const often = useLoad(
    async () => (await menuService.form<FunctionNode[]>('member/commonFunctions', MENU)).data,
    [],
  )

  /** The groups are asked for again with their sections, but not by whoever leafs through them. */
  let isLeafing = false
  const sections = useLoad(async (_, isAsked) => {
    // The sections of the old menu are better than none.
    const problem = isLeafing ? undefined : await loadGroups().catch(problem => problem)
    if (isAsked && !isRepeated(problem)) tellBelow(problem)
    isLeafing = false
    const chosen = groups.value[group.value]
    const { data } = await menuService
      .form<FunctionNode[]>('member/menuDetail', { functionId: chosen?.id ?? '', ...MENU })
      .catch(problem => {
        // Whoever has gone on keeps what they have opened.
        if (visible.value) leaveWhenExpired(problem)
        throw problem
      })
    // Nobody knows yet whether there are any.
    if (problem && !chosen && !data?.length) throw problem
    // These stand above them.
    await answered(often)
    return sectionsOf(data, chosen)
  }, [])
  watch(group, () => {
    isLeafing = groups.value.length > 0
    sections.restart()
  })

  // Another merchant's are asked for anew, from nothing.
  const business = useLoad(
    async () =>
      (await stores.form<Merchant[]>('/business/selectInformation', { shId: session.shid })).data,
    [],
  )
  const sales = useLoad<SaleData | null>(
    async () =>
      (await menuService.form<SaleData>('member/merchantSaleData', { merchantId: session.shid }))
        .data,
    null,
  )
  const report = useLoad(
    async () =>
      (
        await rideService.get<{ name: string; value: string }[]>(
          'storedealermanage/getmerchantbusinessreport',
          { supplierId: session.shid },
          { ...manners, refused: false },
        )
      ).data,
    [],
  )

  useScreen().readOnReturn(() => {
    sections.reload()
    often.reload()
  })

  return {
    groups,
    group,
    sections,
    often,
    merchant: computed(() => business.value[0]),
    sales,
    report,
  }
}

/** Without a login there are no services, and no tab for them. */
function leaveWhenExpired(problem: unknown) {
  if (problem instanceof CallError && [401, 402].includes(Number(problem.reply?.code))) {
    setStored('customerFlag', 100)
    tabBar.services = false
    switchTab('/pages/my/my')
  }
}
