import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { findMemberCode, type MemberCode, type MemberProfile } from '@/common/member'
import { isRepeated, REPEATED, tellBelow } from '@/common/requests'
import { isAsked } from './unasked'

/** The service issues a code once in a few seconds. */
const PAUSE = 3000

/** The code that a member shows at a till; whoever is none has no code. */
export function useMemberCode() {
  const code = shallowRef<MemberCode>()
  /** None has come: whoever stands at a till asks for it once more. */
  const failed = ref(false)
  let owner: MemberProfile['memberId'] | undefined
  let again: ReturnType<typeof setTimeout>
  onBeforeUnmount(() => clearTimeout(again))

  async function load(member?: MemberProfile, hears = isAsked()) {
    clearTimeout(again)
    failed.value = false
    // Nobody shows the code of whoever was here before.
    if (member?.memberId !== owner) code.value = undefined
    owner = member?.memberId
    try {
      const found = member?.memberId
        ? await findMemberCode(member, { unsaid: REPEATED })
        : undefined
      if (member?.memberId === owner) code.value = found
    } catch (problem) {
      if (hears) tellBelow(problem)
      if (member?.memberId !== owner) return
      if (isRepeated(problem)) again = setTimeout(load, PAUSE, member, hears)
      else failed.value = true
    }
  }
  return { code, failed, load }
}
