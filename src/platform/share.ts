import { confirm, toast } from '@/common/feedback'
import { pageAddress } from '@/common/navigation'
import { type WechatLeave, wechatLeave } from '@/common/sharing'
import { runtime } from './runtime'

export interface ShareCard {
  title: string
  text: string
  link: string
  picture: string
}

/** The script interface that WeChat offers to pages inside it. */
interface WechatScript {
  config(settings: object): void
  ready(run: () => void): void
  error(run: (problem: { errMsg: string }) => void): void
  updateAppMessageShareData(card: object): void
  updateTimelineShareData(card: object): void
  miniProgram: { postMessage(message: object): void; navigateTo(page: { url: string }): void }
}
declare global {
  interface Window {
    wx?: WechatScript
  }
}

/**
 * Hands a link card to another app. Inside WeChat only its own menu can do that: the card is made
 * ready for it, and the answer is true, for the user has to be shown that menu.
 */
export async function share(card: ShareCard) {
  const place = runtime()
  if (place === 'browser') await shareFromBrowser(card)
  else if (place === 'wechat') offerInWechat(card, await wechatLeave())
  else offerInMiniProgram(card)
  return place !== 'browser'
}

async function shareFromBrowser(card: ShareCard) {
  // Backing out is no failure.
  const isOver = (problem: Error) => problem.name === 'AbortError'
  if (await handOver(card).then(() => true, isOver)) return
  // Browsers share only at a tap, and the last one is too long ago when the link took its time.
  if (!(await confirm('分享链接已经准备好', { confirm: '分享' }))) return
  await handOver(card).catch(problem => isOver(problem) || toast('分享失败，请稍后再试'))
}

async function handOver({ title, text, link }: ShareCard) {
  if (navigator.share) return navigator.share({ title, text, url: link })
  await navigator.clipboard.writeText(link)
  toast('链接已复制，粘贴给好友即可')
}

function offerInWechat({ title, text, link, picture }: ShareCard, leave: WechatLeave) {
  const { wx } = window
  if (!wx) return
  const card = { title, desc: text, link, imgUrl: picture }
  wx.config({
    debug: false,
    appId: leave.appid,
    timestamp: leave.timestamp,
    nonceStr: leave.nonceStr,
    signature: leave.sign,
    jsApiList: ['updateAppMessageShareData', 'updateTimelineShareData'],
  })
  wx.ready(() => {
    wx.updateAppMessageShareData(card)
    wx.updateTimelineShareData(card)
  })
  wx.error(({ errMsg }) => toast(errMsg))
}

/** The mini program shares the page that its web view shows, in the words that it was sent. */
function offerInMiniProgram({ title, link, picture }: ShareCard) {
  const [address, search] = link.slice(link.indexOf('#')).split('?') as [string, string?]
  const query = { ...Object.fromEntries(new URLSearchParams(search)), img: picture, mcname: title }
  history.replaceState(history.state, '', pageAddress(address, query))
  window.wx?.miniProgram.postMessage({ data: { title, imageUrl: picture, shareUrl: link } })
}
