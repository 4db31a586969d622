import { opensEveryScreen } from './open'

/** Services send `null` or nothing where a list could be. */
opensEveryScreen('replies that lack their data', async response => {
  const reply = await response
    .clone()
    .json()
    .catch(() => undefined)
  if (Array.isArray(reply)) return Response.json([])
  return reply ? Response.json({ code: reply.code, msg: reply.msg }) : response
})
