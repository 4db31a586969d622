import type { Platform } from '../platform'

/** Where a member's goods go: a shop, or a private address. */
export interface CustomerShop {
  /** The contract, by which every service knows the shop. */
  htid: number
  dprid: number
  kind: '企业地址' | '个人地址'
  dpmc: string
  lxr: string
  lxdh: string
  gender: string
  shdz: string
  jd: number | ''
  wd: number | ''
  shenid: number | ''
  shiid: number | ''
  xid: number | ''
  cfwz: string
  pssj: string
  zdmj: string
  mtz: string
  /** What kind of customer it is, and since when there is a contract. */
  khlx: string
  htsj: string
  /** The member number of the salesperson who looks after it, "" for nobody. */
  ryId: string
  /** Where the driver stops for it, 0 while that is open. */
  tkdid: number
  /** Since when its position counts as checked, and who has said so. */
  lockedAt: string
  lockedBy: string
}

/** The member sees the shop in the list of their own; one of these is current. */
export interface Binding {
  id: number
  memberId: number
  htid: number
  current: boolean
}

/** "number kind name, contact, telephone, position, county, address, where the goods go, when, how it is found, picture" */
const demo = `
4001 企业地址 湘味小馆(麓谷店), 刘姐, 13800000001, 112.881 28.212, 430104, 岳麓区麓谷大道 27 号 湘味小馆(麓谷店), 后门冷柜, AM:09:00-12:00, 麓谷大道加油站旁边的巷子进来，第二个铁门, 🏮
4002 企业地址 辣妹子家常菜, 辣妹子, 13900001002, 113.006 28.178, 430106, 雨花区曙光中路 118 号, 后门, AM:09:00-12:00, 从小区东门进，右转第二家,
4003 企业地址 老长沙米粉, 周师傅, 13900001003, 112.97 28.19, 430103, 天心区坡子街 5 号, 厨房, AM:09:00-12:00, 步行街不能停车，停在西侧,
4004 企业地址 江边鱼庄, 江老板, 13900001004, 112.965 28.235, 430105, 开福区湘江中路 310 号, 负一楼冷库, PM:13:00-18:00, 后厨在负一楼,
4011 企业地址 湘味小馆(五一店), 刘勇, 13800001101, 112.9765 28.1948, 430103, 天心区黄兴中路 88 号 负一楼 B12, 厨房, PM:13:00-18:00, 货梯在东侧，报店名放行,
4012 个人地址 陈静, 陈静, 13800000002, 112.9836 28.2041, 430105, 开福区林语路 88 号 河畔花园 3 栋 1204, 门口鞋柜, 1, ,
4013 企业地址 老街牛肉粉(洞井店), 周师傅, 13900004013, 113.0162 28.1018, 430106, 雨花区洞井路 45 号, 门口, AM:09:00-12:00, ,
4014 企业地址 罗记砂锅粥, 罗姐, 13900004014, , 430104, 岳麓区尖山路 21 号, 门口, AM:09:00-12:00, ,`

/** Their positions have been checked. */
const locked = [4002, 4003, 4011]

const demoCustomerShops = (): CustomerShop[] =>
  demo
    .trim()
    .split('\n')
    .map(line => {
      const [title, lxr, lxdh, position, xid, shdz, cfwz, pssj, zdmj, mtz] = line.split(/, ?/)
      const [, htid, kind, dpmc] = /^(\d+) (\S+) (.+)$/.exec(title!)!
      const [jd = '', wd = ''] = position ? position.split(' ').map(Number) : []
      const isPrivate = kind === '个人地址'
      return {
        ...{ dpmc: dpmc!, lxr: lxr!, lxdh: lxdh!, shdz: shdz!, jd, wd },
        ...{ cfwz: cfwz!, pssj: pssj!, zdmj: zdmj!, mtz: mtz! },
        ...{ shenid: 430000, shiid: 430100, xid: Number(xid) },
        htid: Number(htid),
        dprid: Number(htid) + 3000,
        kind: kind as CustomerShop['kind'],
        gender: isPrivate ? '708' : '',
        khlx: isPrivate ? '家庭' : '餐馆',
        htsj: '2026-03-18',
        ryId: 'VM100007',
        tkdid: 0,
        lockedAt: locked.includes(Number(htid)) ? '2026-12-02 15:20:00' : '',
        lockedBy: locked.includes(Number(htid)) ? '运营经理 何岚' : '',
      }
    })

const demoBindings = (): Binding[] => [
  { id: 801, memberId: 1001, htid: 4001, current: true },
  { id: 802, memberId: 1001, htid: 4011, current: false },
  { id: 803, memberId: 1001, htid: 4012, current: false },
  { id: 804, memberId: 1002, htid: 4012, current: true },
  { id: 805, memberId: 1009, htid: 4011, current: true },
  { id: 806, memberId: 1009, htid: 4013, current: false },
]

function makeCustomerShops() {
  const shops = demoCustomerShops()
  const bindings = demoBindings()
  const find = (htid: unknown) => shops.find(one => one.htid === Number(htid))
  return {
    shops,
    bindings,
    find,
    /** The place for which a member orders now. */
    currentOf: (memberId: number) =>
      find(bindings.find(one => one.memberId === memberId && one.current)?.htid),
  }
}

/** Everybody whom the platform delivers to. */
export const customerShopsOf = (platform: Platform) => platform.keep(makeCustomerShops)
