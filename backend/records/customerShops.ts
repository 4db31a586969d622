import { shiftDays, today } from '@/common/period'
import { refuse } from '../calls'
import type { Platform } from '../platform'
import type { Order } from './shop'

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
4014 企业地址 罗记砂锅粥, 罗姐, 13900004014, , 430104, 岳麓区尖山路 21 号, 门口, AM:09:00-12:00, ,
4021 企业地址 蒸浏记(望城坡店), 浏老板, 13900004021, 112.911 28.208, 430104, 岳麓区望城坡路 12 号, 门口, AM:09:00-12:00, 卷闸门旁的小门，按铃,
4022 企业地址 学府食堂二楼, 易经理, 13900004022, 112.898 28.2015, 430104, 岳麓区枫林三路 99 号, 冷库, AM:09:00-12:00, 登记后从南门进，货梯到二楼,
4023 企业地址 徐记小炒, 徐师傅, 13900004023, 113.0301 28.2044, 430102, 芙蓉区古汉路 9 号, 厨房, AM:09:00-12:00, ,
4024 企业地址 湘春路饭堂, 黎姐, , 112.9838 28.2133, 430105, 开福区湘春路 52 号, 门口, AM:09:00-12:00, ,
4025 企业地址 书院路煲仔饭, 邹老板, 13900004025, 112.9741 28.1702, 430103, 天心区书院路 88 号, 厨房, AM:09:00-12:00, ,
4026 企业地址 四方坪饺子馆, 郭姐, 13900004026, 113.0017 28.2311, 430105, 开福区四方坪路 8 号, 门口, AM:09:00-12:00, ,`

/** Nobody of the sales staff looks after them. */
const unclaimed = [4021, 4022, 4023, 4024, 4025]
/** A colleague has taken this one over. */
const taken = 4026

/** Their positions have been checked. */
const locked = [4002, 4003, 4011, 4021, 4022, 4023, 4024, 4025, 4026]
const SALES = 'VM100007'
/** The newest customers, with their number of days. */
const newest: Record<number, number> = { 4021: 2, 4022: 5, 4023: 9, 4024: 16, 4026: 24 }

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
        dpmc: dpmc!,
        lxr: lxr!,
        lxdh: lxdh!,
        shdz: shdz!,
        jd,
        wd,
        cfwz: cfwz!,
        pssj: pssj!,
        zdmj: zdmj!,
        mtz: mtz!,
        shenid: 430000,
        shiid: 430100,
        xid: Number(xid),
        htid: Number(htid),
        dprid: Number(htid) + 3000,
        kind: kind as CustomerShop['kind'],
        gender: isPrivate ? '708' : '',
        khlx: isPrivate ? '家庭' : '餐馆',
        htsj: shiftDays(today(), -(newest[Number(htid)] ?? 279)),
        ryId: unclaimed.includes(Number(htid)) ? '' : Number(htid) === taken ? 'VM100009' : SALES,
        tkdid: 0,
        lockedAt: locked.includes(Number(htid)) ? `${shiftDays(today(), -20)} 15:20:00` : '',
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
  const currentOf = (memberId: number) =>
    find(bindings.find(one => one.memberId === memberId && one.current)?.htid)
  return {
    shops,
    bindings,
    find,
    /** The place for which a member orders now. */
    currentOf,
    /** Who gets what is given to a place: whoever orders for it now, or, without an account, the place itself. */
    receiversOf(htid: number) {
      const members = bindings.filter(one => one.current && one.htid === htid)
      return members.length ? members.map(({ memberId }) => memberId) : [htid]
    },
    /** The place for which an order was placed. */
    placedFor: ({ htid, memberId }: Pick<Order, 'htid' | 'memberId'>) =>
      find(htid) ?? currentOf(memberId),
    /** Refuses what is asked for somebody else's shop. */
    checkOwn(memberId: number, htid: unknown) {
      if (!bindings.some(one => one.memberId === memberId && one.htid === Number(htid)))
        refuse('这不是您的店铺')
    },
  }
}

/** Everybody whom the platform delivers to. */
export const customerShopsOf = (platform: Platform) => platform.keep(makeCustomerShops)
