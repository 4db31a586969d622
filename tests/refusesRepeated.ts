import { vi } from 'vitest'

/** Once the app has started, each login asks who has signed in: services refuse the same question at once. */
export function refusesRepeated() {
  let asked = 0
  return async (response: Response, path: string) => {
    if (path.endsWith('/getAccessToken')) await vi.advanceTimersByTimeAsync(3000)
    if (!path.endsWith('member/info')) return response
    const isRepeated = Date.now() - asked < 1000
    asked = Date.now()
    if (isRepeated)
      return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！', data: null })
    for (let task = 0; task < 50; task++) await new Promise(resolve => setImmediate(resolve))
    return response
  }
}
