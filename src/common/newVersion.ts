import { updateApp } from '@/platform/upgrade'
import { version, xitong } from './config'
import { confirm, toast } from './feedback'
import { memberService } from './requests'
import { getStored, setStored } from './storage'

/** The version that the platform wants to be used. */
export const wantedVersion = async (settings = {}) =>
  (await memberService.get<{ version: string }>('getversion', {}, { needsData: true, ...settings }))
    .data.version

/** Resolves whether the user agreed. */
export async function offerUpdate(wanted: string) {
  const wording = { title: '当前有新版本可以更新', confirm: '立即更新', cancel: '暂不更新' }
  if (!(await confirm(`${version} → ${wanted}`, wording))) return false
  toast('正在后台更新...')
  updateApp()
  return true
}

const DECLINED = 'declinedVersion'

/** The packaged apps offer each newer version once by themselves; a browser has the newest. */
export async function lookForUpdate() {
  if (!xitong) return
  const wanted = await wantedVersion({ expired: 'refusal', refused: false, offline: false })
  if (!isNewer(wanted) || getStored(DECLINED) === wanted) return
  if (!(await offerUpdate(wanted))) setStored(DECLINED, wanted)
}

const isNewer = (wanted: string) => wanted.localeCompare(version, undefined, { numeric: true }) > 0
