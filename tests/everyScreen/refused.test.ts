import { opensEveryScreen } from './open'

opensEveryScreen('refusals', () => Response.json({ code: 500, msg: '服务繁忙', data: null }))
