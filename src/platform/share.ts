import { ref } from 'vue'
import { confirm, toast } from '@/common/feedback'
import { pageAddress } from '@/common/navigation'
import { type WechatLeave, wechatLeave } from '@/common/sharing'
import { runtime } from './runtime'
import { configure, type WechatScript, wechatScript } from './wechatScript'

export interface ShareCard {
  title: string
  text: string
  link: string
  picture: string
  /** The page of the platform's mini program that the packaged apps share in its place. */
  miniProgram?: string
}

/** Where a card goes in WeChat. */
export type ShareTarget = 'chat' | 'timeline'

/** The user is shown where WeChat's own menu is; DeviceHost does so. */
export const shareGuide = ref(false)

/**
 * Hands a link card to another app. Inside WeChat only its own menu can do that: the card is made
 * ready for it. Outside the app the user chooses the target there. Answers false where the card has surely not left.
 */
export async function share(card: ShareCard, _target?: ShareTarget) {
  if (runtime() === 'browser') return shareFromBrowser(card)
  const isReady = Boolean(await prepareShare(card))
  if (isReady) shareGuide.value = true
  return isReady
}

let newest: ShareCard | undefined

/** Only makes the card ready for WeChat's own menu; `quiet` where nobody has asked for it yet. */
export async function prepareShare(card: ShareCard, quiet = false) {
  newest = card
  const fail = () => {
    if (!quiet) toast(FAILED)
  }
  const wechat = await wechatScript()
  if (!wechat) return fail()
  if (runtime() !== 'wechat') offerInMiniProgram(wechat, card)
  else {
    const leave = await wechatLeave(quiet)
    // Another page may have been opened meanwhile.
    if (newest === card) offerInWechat(wechat, card, leave, fail)
  }
  return true
}

const FAILED = '分享失败，请稍后再试'

async function shareFromBrowser(card: ShareCard) {
  // Backing out is no failure.
  const isOver = (problem: Error) => problem.name === 'AbortError'
  const sent = await handOver(card).then(
    () => true,
    problem => (isOver(problem) ? false : undefined),
  )
  if (sent !== undefined) return sent
  // Browsers share only at a tap, and the last one is too long ago when the link took its time.
  if (!(await confirm(card.title, { title: '链接已准备好', confirm: '分享' }))) return false
  return handOver(card).then(
    () => true,
    problem => {
      if (!isOver(problem)) toast(FAILED)
      return false
    },
  )
}

async function handOver({ title, text, link }: ShareCard) {
  if (navigator.share) return navigator.share({ title, text, url: link })
  await navigator.clipboard.writeText(link)
  toast('链接已复制，粘贴给好友即可')
}

function offerInWechat(
  wechat: WechatScript,
  { title, text, link, picture }: ShareCard,
  leave: WechatLeave,
  fail: () => void,
) {
  const card = { title, desc: text, link, imgUrl: picture }
  configure(wechat, leave, ['updateAppMessageShareData', 'updateTimelineShareData'])
  wechat.ready(() => {
    wechat.updateAppMessageShareData(card)
    wechat.updateTimelineShareData(card)
  })
  wechat.error(fail)
}

/** The mini program shares the page that its web view shows, in the words that it was sent. */
function offerInMiniProgram(wechat: WechatScript, { title, link, picture }: ShareCard) {
  const page = link.indexOf('#/')
  // A link that leads out of the app, as to a file, is no page that the web view could show; a page without a card of
  // its own keeps its address.
  if (page >= 0 && link !== location.href) {
    const [address, search] = link.slice(page).split('?') as [string, string?]
    const query = Object.fromEntries(new URLSearchParams(search))
    const named = pageAddress(address, { ...query, img: picture, mcname: title })
    history.replaceState(history.state, '', named)
  }
  wechat.miniProgram.postMessage({ data: { title, imageUrl: picture, shareUrl: link } })
}
