import { beforeAll, expect } from 'vitest'
import { openScreen } from '../screen'
import { opensEveryScreen } from './open'

const refuse = () => Response.json({ code: 500, msg: '服务繁忙', data: null })

/** What the tab bar's pages ask for behind every screen. */
let behind: string[]
beforeAll(async () => {
  const { sent } = await openScreen('/pages/caozuoshuomin/caozuoshuomin', { answer: refuse })
  behind = sent.map(({ path }) => path)
})

/** Nobody knows whether there is nothing. What was not chosen or handed over is missing all the same. */
const NOTHING = /(没有|暂无)(?!选择|这个|取得|要显示)/
/** Their services refuse where there is nothing. */
const REFUSED_IS_NOTHING = /待付款的收银单|物流信息/

opensEveryScreen('refusals', refuse, ({ sent, root }) => {
  const asked = sent.some(({ path }) => !behind.includes(path))
  const states = [...root.querySelectorAll('.state h2')].map(({ textContent }) => textContent!)
  const untrue = states.filter(text => NOTHING.test(text) && !REFUSED_IS_NOTHING.test(text))
  if (asked) expect(untrue).toEqual([])
})
