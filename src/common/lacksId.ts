/**
 * For the checks of an action that can't do without an id, which a service may call otherwise: sent without it, it
 * would do nothing and read as done.
 */
export const lacksId = (...ids: unknown[]) =>
  ids.some(id => (id ?? '') === '') && '没有收到编号，不能继续'
