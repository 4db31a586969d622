import { Share } from '@capacitor/share'
import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { miniProgramId } from '@/common/config'
import { toast } from '@/common/feedback'
import type { ShareCard, ShareTarget } from '../share'
import { answerOf } from './otherApp'
import { isCancelled, meetWechat } from './wechatApp'

export { prepareShare, type ShareCard, type ShareTarget, shareGuide } from '../share'

/** How WeChat names where a card goes; the timeline shows no text below the title. */
const scenes: Record<ShareTarget, number> = { chat: 0, timeline: 1 }

/** Hands the card to WeChat; without it the phone's own sheet offers what else there is. */
export async function share(
  { title, text, link, picture, miniProgram }: ShareCard,
  target: ShareTarget = 'chat',
) {
  const description = target === 'chat' ? text : ''
  const card = { title, description, link }
  const page =
    miniProgram && miniProgramId && target === 'chat'
      ? {
          type: 'miniprogram' as const,
          miniProgramUsername: miniProgramId,
          miniProgramPath: miniProgram,
          miniProgramType: 0,
        }
      : { type: 'link' as const }
  const toWechat = (thumbUrl?: string) =>
    answerOf(
      CapacitorWechat.share({ scene: scenes[target], ...card, ...page, thumbUrl }),
      undefined,
    )
  const shared = (await canWechat())
    ? toWechat(picture || undefined).catch((problem: Error) => {
        // A picture that can't be fetched doesn't keep the card back.
        if (!picture || isCancelled(problem)) throw problem
        return toWechat()
      })
    : Share.share({ title, text, url: link })
  return shared.then(
    () => true,
    (problem: Error) => {
      if (!isCancelled(problem)) {
        console.warn('share', problem)
        toast('分享失败，请稍后再试')
      }
      return false
    },
  )
}

const canWechat = () =>
  meetWechat()
    .then(() => CapacitorWechat.isInstalled())
    .then(
      ({ installed }) => installed,
      () => false,
    )
