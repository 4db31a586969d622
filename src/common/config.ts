/**
 * Addresses and constants of the platform, fixed when the module loads. Hosts and keys are settings
 * of the build (README); without them the web version calls the host that it came from. Each is read by its
 * whole name: otherwise all that the build machine knows would be in the build.
 */
const setting = (value?: string) => value ?? ''

const ownRoot = `${location.origin}/`
const host = setting(import.meta.env.VITE_HOST) || ownRoot
const pictureHost = setting(import.meta.env.VITE_PICTURE_HOST) || ownRoot
const testHost =
  setting(import.meta.env.VITE_TEST_HOST) || `${location.protocol}//${location.hostname}`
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
export const videoService = setting(import.meta.env.VITE_VIDEO_SERVICE) || pictureHost
export const xiazaidizhi = pictureHost

export const sid = '430100'
/** The product's slogan; the maker sets the words. */
export const slogan = setting(import.meta.env.VITE_SLOGAN) || '新鲜好货，准时到店'
/** The shop and the class whose goods bring an order up to its least amount. */
export const makeUpShop = setting(import.meta.env.VITE_MAKE_UP_SHOP) || '537'
export const makeUpClass = setting(import.meta.env.VITE_MAKE_UP_CLASS) || '94'
/** The three wholesale markets, as the report service names them. */
export const markets = (
  setting(import.meta.env.VITE_MARKETS) || '一号市场,二号市场,三号市场'
).split(',')
/** The platform that prices are compared with. */
export const rival = setting(import.meta.env.VITE_RIVAL) || '同行'
/** What the packages for phones are numbered by, too. */
export { version } from '../../package.json'

export const gouwucheshuliang = 0

/** Where pages of the web version live; links that leave the app start here. */
export const webRoot = test ? `${testHost}:8000/` : host
/** Links to goods, shops and friends' payments name the test deployment without a port. */
export const goodsRoot = test ? `${testHost}/` : host

const { userAgent } = navigator
const device = /Android [\d.]+|(?:iPhone )?OS [\d_]+/.exec(userAgent)?.[0] ?? userAgent
export const systemVersion = device.replaceAll('_', '.')
/** The platform name sent at login: only the packaged apps have one. */
export const xitong = ({ android: 'Android', ios: 'IOS' } as Record<string, string>)[
  setting(import.meta.env.VITE_PLATFORM)
]
export const configPath = 'vlmconfig.json'

// Settings of the services around the platform.
export const baseUrl_dev = setting(import.meta.env.VITE_DEV_HOST) || baseUrl
export const gzhAppid = setting(import.meta.env.VITE_GZH_APPID)
export const alipayAppid = setting(import.meta.env.VITE_ALIPAY_APPID)
export const androidPackage = setting(import.meta.env.VITE_ANDROID_PACKAGE)
/** How the packaged apps are known to WeChat and to the push service. */
export const wechatAppid = setting(import.meta.env.VITE_WECHAT_APPID)
export const miniProgramId = setting(import.meta.env.VITE_MINI_PROGRAM)
export const wechatUniversalLink = setting(import.meta.env.VITE_WECHAT_UNIVERSAL_LINK)
export const pushAppKey = setting(import.meta.env.VITE_PUSH_APP_KEY)
/** The newest version of the app for Android. */
export const appPackage = setting(import.meta.env.VITE_APP_PACKAGE) || `${xiazaidizhi}velmora.apk`
export const amapKey = setting(import.meta.env.VITE_AMAP_KEY)
/** Names positions and finds places; in development the stand-ins do. */
export const mapService = import.meta.env.DEV ? `${ownRoot}amap/` : 'https://restapi.amap.com/'
/** Traces parcels; in development the stand-ins do. */
export const parcelService = setting(import.meta.env.VITE_PARCEL_SERVICE) || host
export const logisticsToken = setting(import.meta.env.VITE_LOGISTICS_TOKEN)
/** The text-to-speech service; without it the device speaks by itself. */
export const speechService = setting(import.meta.env.VITE_SPEECH_SERVICE)
/** The maker's own lines on the about page: website registration and company. */
export const registration = setting(import.meta.env.VITE_REGISTRATION)
export const company = setting(import.meta.env.VITE_COMPANY)
export const hotline = setting(import.meta.env.VITE_HOTLINE)
/** Map tiles as `https://…/{z}/{x}/{y}`; without it maps show markers and lines on plain ground. */
export const mapTiles = setting(import.meta.env.VITE_MAP_TILES)
/** The page that offers the app, if there is one. */
export const appPage = setting(import.meta.env.VITE_DOWNLOAD_PAGE)
/** What receipts invite to: that page or the web version, and a way to reach the platform's people. */
export const downloadPage = appPage || webRoot
export const contactPage = setting(import.meta.env.VITE_CONTACT_PAGE)
