/*
 * Keeps the platform's banner pictures and slogans in one in-memory list and lets callers query,
 * add, change and delete them. Both kinds share the list and are told apart by type. One display
 * interval applies to all of them and is copied into each row when queried.
 */
import { needs, type Platform, refuse } from '../../platform'

const PICTURE = 30194
const SLOGAN = 30193

/**
 * ggcanshuId is the key by which updates and deletions find an advert. ggneirongId is derived from
 * it and not looked up here.
 */
interface Advert {
  ggcanshuId: number
  ggneirongId: number
  type: number
  neirong: string
  shuoming: string
  qiyongState: number
}

/** The platform's own adverts: banner pictures and scrolling slogans. */
export default function adverts(platform: Platform) {
  let interval = 5
  let lastId = 7000
  // The two ids of an advert lie 1000 apart: the first gets 7001 and 8001. An advert starts with
  // state 100 unless told otherwise.
  const create = (type: number, neirong: string, shuoming = '', qiyongState = 100): Advert => {
    lastId++
    return { ggcanshuId: lastId, ggneirongId: lastId + 1000, type, neirong, shuoming, qiyongState }
  }
  let rows = [
    create(SLOGAN, '21:00 前下单，明早送到店'),
    create(SLOGAN, '每天 5 点现采叶菜'),
    create(SLOGAN, '新会员首单减 10 元', '', 101),
    create(PICTURE, '🥬 当天采摘的叶菜，明早到店', '叶菜专场'),
    create(PICTURE, '🐟 活鱼现杀，冰鲜配送', '水产专场'),
    create(PICTURE, '🧧 礼盒预订', '预订已结束', 101),
  ]

  platform.on('advertisementSet/query', ({ data }) =>
    rows
      .filter(({ type }) => type === Number(data.type))
      .filter(({ qiyongState }) => !data.state || qiyongState === Number(data.state))
      .map(row => ({ ...row, isQiyong: row.qiyongState, shengxiaoshu: interval })),
  )
  platform.on('advertisementSet/update', ({ data }) => {
    needs(data, 'ggneirongId', 'type')
    const row = rows.find(({ ggcanshuId }) => ggcanshuId === Number(data.ggcanshuId))
    // The return tells the type checker that row exists from here on.
    if (!row) return refuse('该广告已删除')
    // Tests for the key and not the value, so content that was sent empty still replaces the old
    // text.
    row.neirong = 'content' in data ? data.content : data.neirong
    row.shuoming = data.shuoming ?? row.shuoming
    row.qiyongState = Number(data.qiyongState)
  })
  platform.on('advertisement/add', ({ data }) => {
    if (!data.content) refuse('请输入广告内容')
    // Newest first, which is also the order a query returns.
    rows = [create(Number(data.type), data.content, data.imgDescription), ...rows]
  })
  platform.on('advertisement/delete', ({ data }) => {
    // An id that matches nothing leaves the list as it was, without a refusal.
    rows = rows.filter(({ ggcanshuId }) => ggcanshuId !== Number(data.advertisementId))
  })
  platform.on('advertisementSet/shengxiaoshu', ({ data }) => {
    interval = Number(data.shengxiaoshu)
  })
}
