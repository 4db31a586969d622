import { watch } from 'vue'
import { handlePushMessage } from '@/app/pushHandler'
import { eventBus, pageEvents } from '@/common/events'
import { afterQuestion, confirm, feedback, isAtWork, masked, toast } from '@/common/feedback'
import { checkOpenGPSService, erciLoaction, getDefaultLocation } from '@/common/location'
import { relaunch, tabPages, topPage } from '@/common/navigation'
import { lookForUpdate } from '@/common/newVersion'
import { worksInChosen } from '@/common/offlineStores'
import { findMemberStores } from '@/common/ownStore'
import { forNotice } from '@/common/patiently'
import { readWhole } from '@/common/requests'
import { startAsks } from '@/common/startAnswers'
import { getStored, setStored } from '@/common/storage'
import { tabBar } from '@/common/tabBar'
import { silently } from '@/components/unasked'
import { addressNotices, registerPush } from '@/platform/push'
import { speak } from '@/platform/speak'
import { resetStore, state } from '@/state'
import { beginVisit, session } from '@/state/session'
import { getGunangGaoTowe, getguanggao } from './adverts'
import {
  chaxunDibuhondianxinxi,
  findCartStyles,
  getCustomerFlag,
  getNoReadMessage,
  getuserinfo,
  getXuanfuchuang,
  getYonghuXuanze,
  huoqugongyingshang,
  nameMerchant,
} from './member'
import { getdacheorderdetail, RIDE_PAGE } from './ride'
import { huoqushoujixinxi, huoquuuid, loginByCache } from './signIn'
import * as sockets from './sockets'

let pushRegistrations = 0

/** What any screen may ask of the running app. */
export const application = {
  globalData: {
    /** Screens of every field send the user's own token. */
    get Authorization() {
      return session.token
    },
  },

  /** Requests run side by side, and none that fails stops the start. */
  onLaunch() {
    eventBus.on('zhuangtai', followLogin)
    setStored('tishi', [])
    setStored('tishi2', [])
    followLogin()
    if (session.token) {
      // Whoever has chosen today where to work stays there, though they are a member of another store.
      const stores = getYonghuXuanze(worksInChosen)
      // A screen that has opened meanwhile still names the store before.
      startAsks(findMemberStores, stores).finally(() => pageEvents.emit('storeChosen'))
      getXuanfuchuang(startAsks(findCartStyles))
    }
    application.getNotifation()
    lookForUpdate().catch(console.warn)
    console.log('进入应用')
  },

  /** From here on the platform's notices reach this device. */
  async getNotifation() {
    setStored('notifyId', ++pushRegistrations)
    try {
      const cid = await registerPush(handlePushMessage)
      if (cid) setStored('cid', cid)
    } catch (problem) {
      toast(`第${pushRegistrations}次获取到cid的值失败${(problem as Error).message}`)
    }
  },

  loginByCache,
  huoqushoujixinxi,
  huoquuuid,
  getuserinfo,
  getXuanfuchuang,
  getYonghuXuanze,
  getCustomerFlag,
  getNoReadMessage,
  chaxunDibuhondianxinxi,
  huoqugongyingshang,
  getguanggao,
  getGunangGaoTowe,
  checkOpenGPSService,
  erciLoaction,
  getDefaultLocation,

  connectSockets() {
    application.connectall()
    application.connectliaotian()
    sockets.renewSockets()
  },
  connectall: () => sockets.connectall(application.callbackfn),
  connectliaotian: sockets.connectliaotian,
  connectdache: sockets.connectdache,
  closedache: sockets.closedache,
  closeSockets: sockets.closeSockets,
  sendliaotian: sockets.sendliaotian,
  renewliaotian: sockets.renewliaotian,
  getdacheorderdetail,
  speaking2: speak,

  /** A frame of the store socket. */
  callbackfn({ data }: { data: string }) {
    const frame = readFrame(data)
    const { type, describe, message } = frame
    pageEvents.emit('storeframe', frame)
    // A screen that announces its own frames has taken the speaking over.
    if (frame.announced) return
    if (type === 2005 || type === 2007) speak(describe ?? '')
    if (type !== 2009) return
    const { handler, takeTaxiOrderId, extOrderId } = message?.order ?? {}
    if (Number(handler) === 6 || !takeTaxiOrderId || isRideShown()) return
    afterQuestion(() => showRide(takeTaxiOrderId, extOrderId), isAtWork)
  },

  tbaStyleLightackGround() {
    tabBar.look = 'light'
  },
  tbaStyleWhitebackGround() {
    tabBar.look = 'white'
  },
  tbaStyleRedbackGround() {
    tabBar.look = 'red'
  },
}

/** The ride page follows its ride itself. */
const isRideShown = () => topPage.value?.address === RIDE_PAGE
let isRideComing = false
/** Once, however many changes come until its page is here. */
function showRide(...ride: Parameters<typeof getdacheorderdetail>) {
  if (isRideComing || isRideShown()) return
  isRideComing = true
  silently(() => getdacheorderdetail(...ride)).finally(() => {
    isRideComing = false
  })
}

/** Screens hear these as `storeframe`, and set `announced` on those that they speak of themselves. */
export interface Frame {
  type?: number
  announced?: boolean
  describe?: string
  message?: { order?: { handler: number; takeTaxiOrderId: string; extOrderId: string } }
}

function readFrame(text: string): Frame {
  const frame: Frame = readWhole(text)
  return { ...frame, type: Number(frame.type) }
}

let followed: number | undefined
/** Sockets, member record and tabs belong to a login: each new one brings its own. */
function followLogin() {
  if (followed !== session.visit) tabBar.badges = {}
  followed = session.visit
  tabBar.services = session.customerFlag === 101
  if (!session.token) {
    addressNotices()
    return sockets.closeSockets()
  }
  application.connectSockets()
  // Who has not been signed in can't be signed out either.
  startAsks(getuserinfo, getuserinfo(session.info.ccno ? 'login' : 'refusal')).finally(() =>
    addressNotices(session.info.ccno),
  )
  getCustomerFlag()
  startAsks(getNoReadMessage)
  startAsks(chaxunDibuhondianxinxi)
  getguanggao()
}

/** The visit in which somebody has signed out in another window, until the user here has read of it. */
let signedOutIn: number | undefined

/** Somebody has signed in in another window, and this one, which still shows what was `former`'s, waits for their name. */
let waiting: { former: string; ends(): void } | undefined
/**
 * Whoever taps here would act for somebody who has just signed in there, on the screens of the person before: they wait
 * for the name. Who has none by the end is a guest.
 */
async function staysNameless() {
  if (!state.acting || waiting) return false
  const { ccno: former } = state.acting
  const stopAsking = watch(
    () => feedback.question,
    question => question?.answer(),
    { immediate: true },
  )
  let isNameless = true
  // A screen that is read again here may learn it first.
  const stopHearing = pageEvents.on('memberKnown', followOtherWindow)
  const over = () => {
    waiting = undefined
    stopHearing()
    stopAsking()
  }
  const name = new Promise<void>(resolve => {
    const ends = () => {
      isNameless = false
      over()
      resolve()
    }
    waiting = { former, ends }
    setTimeout(resolve, 10_000)
  })
  async function wait() {
    await name
    // That window may be closed by now, or its answer was lost.
    if (isNameless) await forNotice(() => getuserinfo())
  }
  await masked('正在切换账号', wait, true)
  if (isNameless) over()
  return isNameless
}

/**
 * The windows of a browser share one login. What stands in this one belongs to whoever was here before, and
 * would be saved for whoever has signed in in another one, or for nobody.
 */
async function followOtherWindow() {
  const { ccno, uname } = session.info
  const former = waiting?.former ?? state.acting?.ccno
  if (ccno || !session.token) waiting?.ends()
  // A new login has a name a moment later.
  if (!ccno && session.token && !(await staysNameless())) return
  // The same person's login may have been renewed there: the former one opens no more sockets.
  if (ccno === former) return session.token && application.connectSockets()
  const isTold = state.acting || signedOutIn === session.visit
  beginVisit()
  if (isTold) {
    const { visit } = session
    if (!ccno) signedOutIn = visit
    resetStore()
    await relaunch(ccno ? tabPages[0]! : '/pages/login/login')
    if (visit !== session.visit) return
    // What was asked of whoever was here before is over, an older notice as well.
    feedback.question?.answer()
    const text = ccno
      ? `另一个窗口登录了${uname ?? ''}的账号，这里也换成了这个账号，从首页重新开始。`
      : '另一个窗口退出了登录，这里也已退出。'
    confirm(text, { confirm: '知道了', cancel: '' }).then(() => {
      if (signedOutIn === visit) signedOutIn = undefined
    })
  }
  eventBus.emit('zhuangtai', getStored('guoqi'))
  // The other window may not know it yet.
  if (ccno) huoqugongyingshang()
  pageEvents.emit('arcBlazer', 100)
}
addEventListener('storage', ({ key }) => ['info', 'cookie'].includes(key!) && followOtherWindow())

// The tab 消息 counts what arrives, whatever page is shown.
pageEvents.on('liaotiandata', ({ data }: { data: string }) => {
  if (readFrame(data).type === 2003) getNoReadMessage()
})
pageEvents.on('memberSocketOpened', (again: boolean) => again && getNoReadMessage())

addEventListener('online', sockets.wakeSockets)
document.addEventListener('visibilitychange', () => {
  sockets.wakeSockets()
  // Meanwhile much may have happened, on the user's other phone too.
  if (!document.hidden && session.token) {
    getNoReadMessage()
    chaxunDibuhondianxinxi()
    // Somebody may have been employed, or no longer is. A merchant that is known stays: forms may be filled for it.
    getCustomerFlag(session.customerFlag).then(() => {
      if (session.customerFlag === 101 && !session.shid) return nameMerchant()
    })
    pageEvents.emit('appShown')
  }
})
