import { Share } from '@capacitor/share'
import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { toast } from '@/common/feedback'
import type { ShareCard } from '../share'
import { isCancelled, meetWechat } from './wechatApp'

export { prepareShare, type ShareCard, shareGuide } from '../share'

/** A chat, not the timeline. */
const CHAT = 0

/** Hands the card to a WeChat chat; without WeChat the phone's own sheet offers what else there is. */
export async function share({ title, text, link, picture }: ShareCard) {
  const card = { title, description: text, link, thumbUrl: picture }
  const shared = (await canWechat())
    ? CapacitorWechat.share({ scene: CHAT, type: 'link', ...card })
    : Share.share({ title, text, url: link })
  await shared.catch((problem: Error) => {
    if (isCancelled(problem)) return
    console.warn('share', problem)
    toast('分享失败，请稍后再试')
  })
}

const canWechat = () =>
  meetWechat()
    .then(() => CapacitorWechat.isInstalled())
    .then(
      ({ installed }) => installed,
      () => false,
    )
