/**
 * Pairs the list path with the set path, per kind of agent.
 */
export const shopAgents = { list: 'kefu/getkefu', set: 'kefu/addkefu' }
export const platformAgents = {
  list: 'platform/customerService/list',
  set: 'platform/customerService/setting',
}
