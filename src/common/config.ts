/**
 * Addresses and constants of the platform, fixed when the module loads. Hosts and keys are settings
 * of the build (README); without them the web version calls the host that it came from.
 */
const setting = (name: string): string => import.meta.env[`VITE_${name}`] ?? ''

const ownRoot = `${location.origin}/`
const host = setting('HOST') || ownRoot
const pictureHost = setting('PICTURE_HOST') || ownRoot
const testHost = setting('TEST_HOST') || `${location.protocol}//${location.hostname}`
const test = Boolean(import.meta.env.MY_TEST)

const socket = (address: string) => address.replace(/^http/, 'ws')
const service = (prefix: string, port: number) =>
  test ? `${testHost}:${port}/` : `${host}${prefix}`

export const baseUrl = service('vlm-ecology-store/', 8005)
export const zhifu = baseUrl
export const baseUrl_2 = service('vlm-ecology-report/', 8004)
export const baseUrl_pc = `${host}vlm-ecology-report/`
export const url_2 = service('', 8003)
export const dazheUrl = service('', 8006)

export const websocket = socket(url_2)
export const websocket1 = socket(baseUrl)
export const websocket2 = socket(baseUrl_2)
export const dachewebsocket = socket(dazheUrl).replace(/\/$/, '')

export const baseImgUrl = `${pictureHost}Corvid/`
export const baseImgUrl2 = pictureHost
export const baseImgUrl3 = baseImgUrl
export const baseScImgUrl = pictureHost
export const videoService = setting('VIDEO_SERVICE') || pictureHost
export const xiazaidizhi = pictureHost

export const sid = '430100'
/** The product's slogan; the maker sets the words. */
export const slogan = setting('SLOGAN') || '新鲜好货，准时到店'
/** The shop and the class whose goods bring an order up to its least amount. */
export const makeUpShop = setting('MAKE_UP_SHOP') || '537'
export const makeUpClass = setting('MAKE_UP_CLASS') || '94'
/** The three wholesale markets, as the report service names them. */
export const markets = (setting('MARKETS') || '一号市场,二号市场,三号市场').split(',')
/** The platform that prices are compared with. */
export const rival = setting('RIVAL') || '同行'
export const version = '8.1.521'
export const gouwucheshuliang = 0

/** Where pages of the web version live; links that leave the app start here. */
export const webRoot = test ? `${testHost}:8000/` : host
/** Links to goods name the test deployment without a port. */
export const goodsRoot = test ? `${testHost}/` : host

const { userAgent } = navigator
const device = /Android [\d.]+|(?:iPhone )?OS [\d_]+/.exec(userAgent)?.[0] ?? userAgent
export const systemVersion = device.replaceAll('_', '.')
/** The platform name sent at login: only the packaged apps have one. */
export const xitong = ({ android: 'Android', ios: 'IOS' } as Record<string, string>)[
  setting('PLATFORM')
]
export const configPath = 'vlmconfig.json'

// Settings of the services around the platform.
export const baseUrl_dev = setting('DEV_HOST') || baseUrl
export const gzhAppid = setting('GZH_APPID')
export const alipayAppid = setting('ALIPAY_APPID')
export const androidPackage = setting('ANDROID_PACKAGE')
/** How the packaged apps are known to WeChat and to the push service. */
export const wechatAppid = setting('WECHAT_APPID')
export const miniProgramId = setting('MINI_PROGRAM')
export const wechatUniversalLink = setting('WECHAT_UNIVERSAL_LINK')
export const pushAppKey = setting('PUSH_APP_KEY')
/** The newest version of the app for Android. */
export const appPackage = setting('APP_PACKAGE') || `${xiazaidizhi}velmora.apk`
export const amapKey = setting('AMAP_KEY')
/** Names positions and finds places; in development the stand-ins do. */
export const mapService = import.meta.env.DEV ? `${ownRoot}amap/` : 'https://restapi.amap.com/'
/** Traces parcels; in development the stand-ins do. */
export const parcelService = setting('PARCEL_SERVICE') || host
export const logisticsToken = setting('LOGISTICS_TOKEN')
/** The text-to-speech service; without it the device speaks by itself. */
export const speechService = setting('SPEECH_SERVICE')
/** The maker's own lines on the about page: website registration and company. */
export const registration = setting('REGISTRATION')
export const company = setting('COMPANY')
export const hotline = setting('HOTLINE')
/** Map tiles as `https://…/{z}/{x}/{y}`; without it maps show markers and lines on plain ground. */
export const mapTiles = setting('MAP_TILES')
/** The page that offers the app, if there is one. */
export const appPage = setting('DOWNLOAD_PAGE')
/** What receipts invite to: that page or the web version, and a way to reach the platform's people. */
export const downloadPage = appPage || webRoot
export const contactPage = setting('CONTACT_PAGE')
