/*
 * Answers the organisation screens: permission groups, the functions they hold, roles, role
 * members, the function menu, settlement price rules and report shares. Groups, roles and menu
 * nodes come from the shared records and are changed in place, while the price rules and report
 * shares live in this closure. Control runs from a member to roles, from a role to linked groups
 * and from a group to function ids, and the trees report how far each node is ticked. Handlers
 * look up their target and check it before changing anything, relying on refuse to end the call.
 * Changes to a member's roles must be followed by employ, which derives the employed flag from
 * them.
 */
import { needs, type Platform, paged, refuse } from '../../platform'
import { bigClasses, smallClasses } from '../../records/goods'
import {
  businessTypes,
  type FunctionNode,
  functionNode,
  type PermissionGroup,
  rightsOf,
} from '../../records/rights'

/**
 * A missing value gives an empty list and blank parts are dropped, so "4,,7" gives "4" and "7".
 * The parts stay strings, so callers that compare with numeric ids must convert them.
 */
const idsOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

/** Functions in groups, groups in roles, roles of members, and who builds the menu itself. */
export default function rights(platform: Platform) {
  const records = rightsOf(platform)
  const { groups, roles, group, role, heldBy } = records
  const memberOf = (ccno: unknown) =>
    platform.members.find(member => member.ccno === ccno) ?? refuse('没有这个会员')

  /** Buyers and merchants come first; whoever has another role works for the platform. */
  const outsiders = roles.slice(0, 3)
  // Works the flag out afresh from all roles, so it must run after the member lists have changed.
  // The id has to belong to an existing member. The outsider roles are compared as objects, so
  // renaming or removing a role doesn't shift which ones count.
  function employ(memberId: number) {
    const member = platform.members.find(one => one.memberId === memberId)!
    member.employed = roles.some(one => !outsiders.includes(one) && one.members.includes(memberId))
  }

  /** Ticked, not, or in part, as all that lies below is. What came later below a held one isn't held with it. */
  function stateOf(isHeld: boolean, below: number[]) {
    // A leaf has only its own holding to go by, so it is 2 or 0 and never 1.
    if (!below.length) return isHeld ? 2 : 0
    // Children decide before the node itself: with states 2 and 2 below, it counts as ticked even
    // when it isn't held.
    if (below.every(state => state === 2)) return 2
    // A held node over 2 and 0 gives 1, and so does one over 0 and 0. A node that isn't held gives
    // 1 over 0 and 1, but 0 over 0 and 0.
    return isHeld || below.some(Boolean) ? 1 : 0
  }

  interface GroupNode {
    id: number
    name: string
    children: GroupNode[]
  }
  // Groups are stored flat and point to their parent by pid. Each level collects the groups that
  // name the given pid, and 0 stands above the top ones.
  const below = (pid: number): GroupNode[] =>
    groups.filter(one => one.pid === pid).map(({ id, name }) => ({ id, name, children: below(id) }))
  // Returns the trimmed name; a missing name or one of spaces alone is refused.
  const hasName = (name: unknown) =>
    String(name ?? '').trim() ? String(name).trim() : refuse('请输入名称')

  platform.on('group/tree', () => below(0))
  platform.on('group/add', ({ data }) => {
    needs(data, 'flid')
    // A negative parent becomes 0, which means the top level and is not looked up. Any other
    // parent goes through group first, so that a child isn't added below an unknown one.
    const pid = Math.max(0, Number(data.sjid))
    if (pid) group(pid)
    const id = Math.max(...groups.map(one => one.id)) + 1
    groups.push({ id, pid, name: hasName(data.username), functions: new Set() })
  })
  platform.on('group/updateGroupName', ({ data }) => {
    group(data.id).name = hasName(data.name)
  })
  platform.on('group/delete', ({ data }) => {
    // Both checks come before the removal: a group with children would leave them without a
    // parent, and one linked to a role would leave the role pointing at nothing.
    const gone = group(data.id)
    if (groups.some(({ pid }) => pid === gone.id)) refuse('请先删除下级权限组')
    if (roles.some(one => one.groups.includes(gone.id))) refuse('权限组已关联角色')
    groups.splice(groups.indexOf(gone), 1)
  })
  // The link between role and group has no record of its own, so its id is built from both: role 3
  // and group 12 give 3012. This can be undone only while group ids stay below 1000.
  platform.on('group/qljs', ({ data }) =>
    roles
      .filter(one => one.groups.includes(Number(data.zid)))
      .map(({ c1, roleName }) => ({ id: c1 * 1000 + Number(data.zid), roleId: c1, roleName })),
  )
  platform.on('group/deleteRole', ({ data }) => {
    // Takes the link id apart again: 3012 gives role 3 and group 12. Only the link goes; the group
    // and the role stay.
    const [roleId, groupId] = [Math.floor(data.glid / 1000), data.glid % 1000]
    role(roleId).groups = role(roleId).groups.filter(id => id !== groupId)
  })

  // Keeps just the nodes without children, at whatever depth, in menu order.
  const leaves = (nodes: FunctionNode[]): FunctionNode[] =>
    nodes.flatMap(node => (node.children.length ? leaves(node.children) : [node]))
  // Lists every node, each parent ahead of what lies below it.
  const allOf = (nodes: FunctionNode[]): FunctionNode[] =>
    nodes.flatMap(node => [node, ...allOf(node.children)])
  platform.on('group/qxmx', async ({ data }) => {
    const roots = await records.functions()
    const held = heldBy(group(data.zid))
    return leaves(roots)
      .filter(({ id }) => held.has(id))
      .map(({ id, name }) => ({ functionId: id, functionName: name }))
  })
  platform.on('group/list', async ({ data }) => {
    const roots = await records.functions()
    const held = heldBy(group(data.groupId))
    const withStates = (nodes: FunctionNode[]): (FunctionNode & { status: number })[] =>
      nodes.map(node => {
        // The children are worked out first, because the state of a node depends on theirs.
        const children = withStates(node.children)
        const states = children.map(child => child.status)
        return { ...node, children, status: stateOf(held.has(node.id), states) }
      })
    const nodes = withStates(roots)
    // The two answers differ in shape. With nothing held the nodes keep id and name; otherwise the
    // top nodes carry functionId and functionName instead, while the nodes below them keep id and
    // name.
    if (!held.size) return [[], nodes]
    const renamed = nodes.map(({ id, name, ...node }) => ({
      ...node,
      functionId: id,
      functionName: name,
    }))
    return [[...held].map(functionId => ({ groupId: data.groupId, functionId })), renamed]
  })
  platform.on('group/addgroupfunction', async ({ data }) => {
    // Ids that aren't in the menu are dropped silently. The new set replaces the old one, so
    // functions left out of the request are lost and an empty list clears the group.
    const known = new Set(allOf(await records.functions()).map(({ id }) => id))
    group(data.groupId).functions = new Set(idsOf(data.functionIds).filter(id => known.has(id)))
  })

  const rolesOf = (type: number) => roles.filter(({ dictId }) => dictId === type)
  platform.on('role/tree', () => ({
    dictVoList: businessTypes.map(type => ({
      ...type,
      roleList: rolesOf(type.id).map(({ c1, roleName, dictId }) => ({ c1, roleName, dictId })),
    })),
  }))
  platform.on('role/disablegrouping', () =>
    roles.map(({ c1, roleName }) => ({ roleId: c1, roleName })),
  )
  platform.on('role/add', ({ data }) => {
    const type = businessTypes.find(({ id }) => id === Number(data.belongBunsiness))
    if (!type) refuse('没有这个业务类型')
    if (roles.some(({ roleName }) => roleName === data.roleName)) refuse('角色名称已存在')
    // One above the highest id in use, so 1, 2 and 5 give 6 and gaps aren't filled.
    const c1 = Math.max(...roles.map(one => one.c1)) + 1
    roles.push({ c1, roleName: hasName(data.roleName), dictId: type!.id, groups: [], members: [] })
  })
  platform.on('role/update', ({ data }) => {
    role(data.roleId).roleName = hasName(data.roleName)
  })
  platform.on('role/delete', ({ data }) => {
    const gone = role(data.roleId)
    // Since a role must be empty before it goes, no member's employed flag needs working out again
    // here.
    if (gone.members.length) refuse('角色下还有人员')
    roles.splice(roles.indexOf(gone), 1)
  })
  // The rows follow the order of the groups, not the order in which they were linked to the role.
  const groupRows = ({ c1 }: { c1: number }) =>
    groups.filter(({ id }) => role(c1).groups.includes(id))
  platform.on('role/group/tree', ({ data }) =>
    groupRows(role(data.roleId)).map(({ id, name }) => ({ id, groupName: name })),
  )
  // Each row id joins role and member: role 4 and member 1007 give 41007. The keyword is sought in
  // name and phone joined together, and a missing one matches everybody.
  platform.on('role/member/list', ({ data }) =>
    platform.members
      .filter(({ memberId }) => role(data.roleId).members.includes(memberId))
      .filter(({ uname, phone }) => `${uname}${phone}`.includes(data.keyword ?? ''))
      .map(({ memberId, uname, phone, ccno }) => ({
        id: Number(data.roleId) * 10_000 + memberId,
        uname,
        phone,
        ccno,
      })),
  )
  platform.on('role/member/delete', ({ data }) => {
    if (!idsOf(data.ids).length) refuse('请选择人员')
    for (const id of idsOf(data.ids).map(Number)) {
      // Undoes the row id: 41007 gives role 4 and member 1007, which holds while member ids stay
      // below 10000.
      const one = role(Math.floor(id / 10_000))
      one.members = one.members.filter(memberId => memberId !== id % 10_000)
      // Runs after the member has left the list; any earlier and the role being removed would
      // still count.
      employ(id % 10_000)
    }
  })
  platform.on('group/treeall', ({ data }) => {
    needs(data, 'businessType')
    const { groups: linked } = role(data.roleId)
    // Like the menu tree, but over the groups linked to a role. The account and the set of
    // functions are stripped from each node, and the name is given under two keys.
    const tree = (pid: number): (PermissionGroup & { checkedStatus: number })[] =>
      groups
        .filter(one => one.pid === pid)
        .map(({ account: _, functions: __, name, ...one }) => {
          const children = tree(one.id)
          const states = children.map(child => child.checkedStatus)
          const checkedStatus = stateOf(linked.includes(one.id), states)
          return { ...one, name, groupName: name, children, checkedStatus }
        })
    // Starts below the requested parent, so the caller can fetch a part of the tree; 0 gives the
    // whole.
    return tree(Number(data.parentId))
  })
  platform.on('role/addgroup', ({ data }) => {
    // Replaces all links of the role, so groups left out of the list are unlinked.
    role(data.roleId).groups = idsOf(data.groupIds).map(Number)
  })

  platform.on('member/list', ({ data }) =>
    platform.members
      .filter(({ phone, uname }) => `${phone}${uname}`.includes(data.keyword ?? ''))
      .map(({ phone, ccno, uname }) => ({ phone, ccno, uname })),
  )
  platform.on('member/role/list', ({ data }) => {
    const { memberId } = memberOf(data.ccno)
    // Uses the same scale as the trees, though a member either has a role or hasn't, so 1 doesn't
    // occur.
    return roles.map(({ c1, roleName, members }) => ({
      roleId: c1,
      roleName,
      status: members.includes(memberId) ? 2 : 0,
    }))
  })
  platform.on('member/connect/role', ({ data }) => {
    const { memberId } = memberOf(data.ccno)
    const wanted = idsOf(data.roleIds).map(Number)
    for (const one of roles) {
      // The request names the complete set of roles. Taking the member out of each role before
      // adding it back prevents duplicates and also drops the roles no longer wanted.
      one.members = one.members.filter(id => id !== memberId)
      if (wanted.includes(one.c1)) one.members.push(memberId)
    }
    employ(memberId)
  })

  /** The menu itself: its nodes by id, with the list that each stands in. */
  async function place(id: unknown) {
    // Searches depth first and returns the list along with the node, because deleting and sorting
    // have to change that list in place.
    const find = (
      siblings: FunctionNode[],
    ): { node: FunctionNode; siblings: FunctionNode[] } | undefined => {
      const node = siblings.find(one => one.id === String(id))
      if (node) return { node, siblings }
      for (const { children } of siblings) {
        const found = find(children)
        if (found) return found
      }
    }
    return find(await records.functions()) ?? refuse('没有这个功能节点')
  }
  // Shared by all additions, so that generated ids don't repeat one another.
  let added = 0
  platform.on('function/tree', () => records.functions())
  platform.on('function/add', async ({ data }) => {
    const { node } = await place(data.parentId)
    const { label, component, iconName, code } = data
    const taken = allOf(await records.functions()).map(({ id }) => id)
    // The component names the node, or else the code does. If neither is given or the name is
    // already an id in the menu, a generated one such as n-1 is used, as ids must stay unique for
    // place to find the right node.
    const named = component || code
    const id = named && !taken.includes(named) ? named : `n-${++added}`
    // The sort value is read before the push, so a third child gets 2 and stands last.
    node.children.push(
      functionNode(id, hasName(label), component, {
        ...(iconName && { iconName }),
        code: code ?? '',
        parentId: node.id,
        sort: node.children.length,
      }),
    )
  })
  platform.on('function/update', async ({ data }) => {
    const { node } = await place(data.id)
    const { label, component, iconName, code } = data
    // The icon is changed only together with the component: an icon sent without one is ignored.
    // The id stays as it was, even if the component it was taken from changes.
    Object.assign(node, {
      name: hasName(label),
      ...(component !== undefined && { component, iconName }),
    })
    if (code !== undefined) node.code = code
  })
  platform.on('function/delete', async ({ data }) => {
    const { node, siblings } = await place(data.id)
    // Everything below the node goes with it.
    siblings.splice(siblings.indexOf(node), 1)
  })
  platform.on('function/sort', async ({ data }) => {
    const { node, siblings } = await place(data.id)
    const from = siblings.indexOf(node)
    const to = from + Number(data.step)
    // Outside the list there is no sibling, so a step past either end is refused before anything
    // moves.
    if (!siblings[to]) refuse('已经到头了')
    siblings.splice(from, 1)
    // The target index also fits the shortened list: moving b one step in a, b, c leaves a, c, and
    // inserting at 2 gives a, c, b.
    siblings.splice(to, 0, node)
    // All siblings are renumbered from 0, which also closes gaps left by earlier deletions.
    for (const [sort, one] of siblings.entries()) one.sort = sort
  })

  // Who sees the settlement prices of which classes.
  const classes = bigClasses.flatMap(({ id, text }) => {
    // Big classes without small ones are left out, since rules refer to small classes.
    const subclasses = smallClasses(id).map(one => ({ id: one.id, name: one.text }))
    return subclasses.length ? [{ id, name: text, subclasses }] : []
  })
  // In a rule, -1 stands for all classes; other ids are looked up among the small ones.
  const className = (id: number) =>
    id === -1
      ? '全部品类'
      : classes.flatMap(({ subclasses }) => subclasses).find(one => one.id === id)?.name
  const persons = platform.members.filter(({ customerFlag }) => customerFlag === 101)
  let rules = [
    { id: 1, permit: 1, persons: [1007, 1009], classes: [-1] },
    { id: 2, permit: 0, persons: [1008], classes: [110, 111] },
  ]
  const detail = (id: unknown) =>
    rules.find(rule => rule.id === Number(id)) ?? refuse('没有这条规则')
  // Expands the stored ids into names. Each person in a rule must be a known member, or the lookup
  // fails.
  const shown = (rule: (typeof rules)[number]) => ({
    id: rule.id,
    permit: rule.permit,
    userDetails: rule.persons.map(id => ({
      detailId: id,
      detailName: platform.members.find(({ memberId }) => memberId === id)!.uname,
    })),
    categoryDetails: rule.classes.map(id => ({ detailId: id, detailName: className(id) })),
  })
  const on: Platform['on'] = (path, handler) => platform.on(`settlementprice/${path}`, handler)
  on('powers', () => rules.map(shown))
  on('searchclass', ({ data }) => {
    needs(data, 'settlementPriceId')
    return classes
      .filter(({ name }) => name.includes(data.search))
      .filter(({ id }) => !data.broadClassId || id === Number(data.broadClassId))
  })
  on('searchuser', ({ data }) => {
    needs(data, 'broadClassId', 'settlementPriceId')
    return persons
      .filter(({ uname }) => uname.includes(data.search))
      .map(({ memberId, uname }) => ({ personId: memberId, personName: uname }))
  })
  on('details', ({ data }) => shown(detail(data.id)))
  on('operator', ({ data }) => {
    if (!data.personalIds?.length) refuse('请选择人员')
    // A new rule starts as a draft outside the list. The 0 in the maximum gives it id 1 when no
    // rules are left.
    const rule = data.id
      ? detail(data.id)
      : { id: Math.max(0, ...rules.map(({ id }) => id)) + 1, permit: 0, persons: [], classes: [] }
    Object.assign(rule, {
      permit: Number(data.permit),
      persons: data.personalIds.map(Number),
      classes: data.subclasses.map(Number),
    })
    // An existing rule was changed in place, so only a new one is added.
    if (!rules.includes(rule)) rules.push(rule)
  })
  on('remove', ({ data }) => {
    const gone = detail(data.id)
    rules = rules.filter(rule => rule !== gone)
  })

  // Whose reports show which classes of goods, and the share that the person is paid.
  const reporters = new Map([
    [1007, new Map([[11, 3]])],
    [
      1008,
      new Map([
        [12, 0],
        [13, 0],
      ]),
    ],
  ])
  const report: Platform['on'] = (path, handler) => platform.on(`reportpower/${path}`, handler)
  report('people', () =>
    [...reporters.keys()].map(id => ({
      peopleId: id,
      peopleName: platform.members.find(({ memberId }) => memberId === id)!.uname,
    })),
  )
  const itemsOf = (id: unknown) => reporters.get(Number(id)) ?? refuse('没有这个员工')
  // The share is part of the label: 3 appends " 3%" to the class name, while 0 leaves the name
  // alone.
  report('items', ({ data }) =>
    [...itemsOf(data.peopleId)].map(([dlId, rebate]) => ({
      dlId,
      dlName: `${bigClasses.find(({ id }) => id === dlId)!.text}${rebate ? ` ${rebate}%` : ''}`,
    })),
  )
  report('classes', ({ data }) => {
    const found = bigClasses.filter(({ text }) => text.includes(data.keyword ?? ''))
    return paged(found, data).map(({ id, text }) => ({ dlId: id, dlname: text }))
  })
  report('add', ({ data }) => {
    const person =
      platform.members.find(({ phone }) => phone === data.phone) ?? refuse('没有这个员工')
    const items = reporters.get(person.memberId) ?? new Map<number, number>()
    // Without a rebate a class keeps its present share. If the person has class 11 at 3, adding 11
    // and 12 leaves 11 at 3 and gives 12 a share of 0. What isn't a number also becomes 0.
    for (const id of idsOf(data.dlIds).map(Number))
      items.set(id, Number(data.rebate ?? items.get(id)) || 0)
    reporters.set(person.memberId, items)
  })
  report('delete', ({ data }) => {
    // With a class only that entry goes, and the person stays listed even when none remain;
    // without one the whole person is removed.
    if (data.dlId) itemsOf(data.peopleId).delete(Number(data.dlId))
    else reporters.delete(Number(data.peopleId))
  })
}
