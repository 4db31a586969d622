/*
 * Turns a small text table into cooperation requests and lets staff handle them once. The parsed
 * list lives in the closure of cooperation, so a handled request moves between the tabs on the
 * next read.
 */
import { dateText, shiftDays, today } from '../../../src/common/period'
import { done, type Platform, refuse } from '../../platform'

const PENDING = 101
const HANDLED = 100

/** "name phone, kind, remark, explanation once it was handled" */
const demo = `
黄建国 13907310021, 供应商入驻, 浏阳自种蔬菜，每天可供 2 吨，想了解入驻条件和结算周期。
谭丽 13873155208, 自助店加盟, 雨花区有 60 平临街门面，想开自助生鲜店。
何志强 13787210366, 司机配送, 有 4.2 米冷藏车一台，熟悉长沙县线路。
欧阳敏 13974922817, 单位食堂采购, 300 人食堂，想先试送一周。, 已约周三上门看食堂，先送三天样品。
周伟 13677318890, 供应商入驻, 益阳鲜鱼直供。, 资料不全，已请对方补食品经营许可证。
刘芳 , 意见建议, 希望增加晚上 9 点后的配送。, `

export default function cooperation(platform: Platform) {
  const requests = demo
    .trim()
    .split('\n')
    .map((line, index) => {
      // Only the ASCII comma separates fields, so the full-width commas inside remarks survive.
      // The space is optional because trim strips it from the end of the last line.
      const [who, type, beizhu, chuli] = line.split(/, ?/)
      const [name, phone = ''] = who!.split(' ')
      // An empty explanation still counts as handled; only a line without a fourth field is
      // pending.
      const handled = chuli !== undefined
      // Index 2 gets id 503 and the time 07:12:00 two days ago. The single-digit hour and minute
      // patterns suit up to ten lines.
      return {
        id: 501 + index,
        name,
        phone,
        type,
        beizhu,
        time: `${shiftDays(today(), -index)} 0${9 - index}:1${index}:00`,
        ischuli: handled ? HANDLED : PENDING,
        chuliren: handled ? '运营经理 何岚' : '',
        chuliTime: handled ? `${shiftDays(today(), -index)} 16:30:00` : '',
        chuli: chuli ?? '',
      }
    })
  // An empty type means no filter, which gives the 全部 tab its total.
  const inState = (type: unknown) =>
    requests.filter(({ ischuli }) => !type || ischuli === Number(type))

  platform.on('cooperate/GetCooperateType', () =>
    [
      ['全部', ''],
      ['已处理', HANDLED],
      ['待处理', PENDING],
    ].map(([typeName, type]) => ({
      typeName,
      number: inState(type).length,
      typeID: String(type),
    })),
  )
  platform.on('cooperate/GetCooperate', ({ data }) => inState(data.type))
  platform.on('cooperate/UpdateCooperate', ({ data, member }) => {
    const request = requests.find(({ id }) => id === Number(data.id))
    // Unknown and already handled requests are both refused, so the first explanation is kept.
    if (request?.ischuli !== PENDING) return refuse('该申请已处理')
    const chuliTime = dateText(new Date(), 'yyyy-MM-dd HH:mm:ss')
    Object.assign(request, {
      ischuli: HANDLED,
      chuliren: member.uname,
      chuliTime,
      chuli: data.beizhu,
    })
    return done('处理成功')
  })
}
