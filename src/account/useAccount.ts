/*
 * Gives a settings screen its account data and the switch for the logistics fee. It starts from
 * what the session and storage hold, then two calls that nobody awaits refresh it, and two events
 * repeat the account call.
 */
import { ref } from 'vue'
import { application } from '@/app/application'
import { eventBus, pageEvents } from '@/common/events'
import { toast } from '@/common/feedback'
import { type CallError, storeService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { useScreen } from '@/components/useScreen'
import { type MemberInfo, session } from '@/store/session'

/** Who is signed in, as the settings show it, and whether goods show their logistics fee. */
export function useAccount() {
  const info = ref<MemberInfo>(session.info)
  const hascookie = ref(session.token !== '')
  const feeOffered = ref(false)
  const feeShown = ref(Boolean(getStored('wuliuban')))

  async function load() {
    try {
      info.value = await application.getuserinfo()
      hascookie.value = true
    } catch (problem) {
      // Without a reply nothing is known about the login, so the shown account stays. Only an
      // answered refusal empties it.
      const { reply } = problem as CallError
      if (!reply) return
      toast(reply.msg)
      info.value = {}
      hascookie.value = false
    }
  }

  async function loadOffer() {
    const { data } = await storeService.form<number>(
      'web/wuliu',
      {},
      { refused: false, offline: false, expired: 'refusal' },
    )
    feeOffered.value = Number(data) > 0
  }

  load()
  loadOffer()
  const { listen } = useScreen()
  listen(eventBus, 'bianhua', load)
  listen(pageEvents, 'get-name', load)

  // Stored for the next start and emitted for screens already open; both are needed for the switch
  // to show everywhere.
  function showFee(shown: boolean) {
    feeShown.value = shown
    setStored('wuliuban', shown)
    eventBus.emit('wuliuban', shown)
  }

  return { info, hascookie, feeOffered, feeShown, showFee }
}
