import { masked, toast } from '@/common/feedback'
import type { Position } from './position'
import { wechatAllowed } from './wechatAllowed'

/** Shows a place on WeChat's own map, from where the user finds the way. */
export async function openWechatMap({ lon, lat }: Position, name: string, address: string) {
  const wechat = await masked('加载中', () => wechatAllowed(['openLocation']))
  const fail = () => toast('地图没有打开，请稍后再试')
  if (!wechat) return fail()
  wechat.openLocation({ latitude: lat, longitude: lon, name, address, scale: 15, fail })
}
