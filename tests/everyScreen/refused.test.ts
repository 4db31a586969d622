import { beforeAll, expect } from 'vitest'
import { asksItself, findBehind, opensEveryScreen } from './open'

const refuse = () => Response.json({ code: 500, msg: '服务繁忙', data: null })

beforeAll(findBehind)

/** Nobody knows whether there is nothing. What was not chosen or handed over is missing all the same. */
const NOTHING = /(没有|暂无)(?!选择|这个|取得|要显示)/
/** Their services refuse where there is nothing. */
const REFUSED_IS_NOTHING = /待付款的收银单|物流信息/

opensEveryScreen('refusals', refuse, screen => {
  const { root } = screen
  const states = [...root.querySelectorAll('.state h2')].map(({ textContent }) => textContent!)
  const untrue = states.filter(text => NOTHING.test(text) && !REFUSED_IS_NOTHING.test(text))
  if (asksItself(screen)) expect(untrue).toEqual([])
})
