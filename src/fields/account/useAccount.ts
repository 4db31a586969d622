import { computed, ref } from 'vue'
import { application } from '@/app/application'
import { silent } from '@/app/member'
import { eventBus, pageEvents } from '@/common/events'
import { remark } from '@/common/feedback'
import { type CallError, storeService } from '@/common/requests'
import { toldAtStart } from '@/common/startAnswers'
import { getStored, setStored } from '@/common/storage'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { type MemberInfo, session } from '@/state/session'

/** Who is signed in, as the settings show it, and whether goods show their logistics fee. */
export function useAccount() {
  const account = useLoad<MemberInfo>(async (_, isAsked) => {
    try {
      return (await toldAtStart(application.getuserinfo)) ?? {}
    } catch (problem) {
      const { reply } = problem as CallError
      // Without a network, what is known already still holds.
      if (!reply) return session.info
      if (isAsked) remark(reply.msg)
      return {}
    }
  }, session.info)
  const hascookie = computed(() => Boolean(account.value.ccno))

  const isGuest = computed(() => !hascookie.value && account.state !== 'loading')

  // Whoever wants to sign out doesn't wait long for what stands above.
  const patience = { ...silent, timeout: 3000 }
  const feeOffer = useLoad(
    async () => Number((await storeService.form('web/wuliu', {}, patience)).data) > 0,
    false,
  )
  const feeShown = ref(Boolean(getStored('wuliuban')))

  const { listen } = useScreen()
  listen(eventBus, 'bianhua', account.follow)
  listen(pageEvents, 'get-name', account.follow)

  function showFee(shown: boolean) {
    feeShown.value = shown
    setStored('wuliuban', shown)
    eventBus.emit('wuliuban', shown)
  }

  return { account, hascookie, isGuest, feeOffer, feeShown, showFee }
}
