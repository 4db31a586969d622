/*
 * Keeps the recruitment teams in memory and serves their list, new teams and members, states and
 * bank details. People come from a fixed roster, and join turns one into a team member with a
 * number of its own and empty bank fields. Both ways of adding go through chosen, which refuses
 * when a selected person already has a team, so a person is in one team at most.
 */
import { done, needs, type Platform, refuse } from '../../platform'

/**
 * Ids follow the position, 311 to 314, and teams store them as their state, so a new entry belongs
 * at the end.
 */
const attributes = ['正式', '预备', '申请', '取消'].map((text, index) => ({
  id: 311 + index,
  text,
}))

/**
 * Both ids come from the position: the third person has n112 7103 and n15137id 8103.
 */
const people = ['彭宇', '沈佳', '龙涛', '易欣', '邓凯', '唐敏', '罗洁', '肖航'].map(
  (ryname, index) => ({
    n112: 7101 + index,
    n15137id: 8101 + index,
    ryname,
    rydh: `1380731${String(2001 + index * 37)}`,
  }),
)

/**
 * One person's place in a team. n000149id identifies the membership, while person points to the
 * shared roster entry; sqName is empty or the name of the member they were added under.
 */
interface TeamMember {
  n000149id: number
  person: (typeof people)[number]
  sqName: string
  bankName: string
  bankNo: string
  bankSkr: string
  banklhno: string
}

const noCard = { bankName: '', bankNo: '', bankSkr: '', banklhno: '' }

/** The teams that win merchants for the platform. */
export default function recruitmentTeams(platform: Platform) {
  // One counter numbers both members and teams. The five starting members use 901 to 905, so the
  // first new team gets 906 and its first member 907.
  let next = 901
  const join = (person: TeamMember['person'], sqName = ''): TeamMember => ({
    n000149id: next++,
    person,
    sqName,
    ...noCard,
  })
  const teams = [
    {
      tdid: 61,
      tdname: '岳麓招商一队',
      state: 311,
      list: people.slice(0, 3).map(one => join(one)),
    },
    { tdid: 62, tdname: '雨花招商队', state: 312, list: people.slice(3, 5).map(one => join(one)) },
  ]
  // The first member of each starting team keeps an empty sqName, and the others carry that
  // member's name.
  for (const { list } of teams)
    for (const member of list.slice(1)) member.sqName = list[0]!.person.ryname
  Object.assign(teams[0]!.list[0]!, {
    bankName: '中国建设银行长沙麓谷支行',
    bankNo: '6217002920100012345',
    bankSkr: '彭宇',
    banklhno: '105551001234',
  })
  const members = () => teams.flatMap(({ list }) => list)

  function chosen(data: Record<string, string>) {
    const [ids, numbers] = [data.n15137!, data.n112!].map(text => text.split(',').map(Number))
    // A person must appear in both lists, but the two are not paired by position.
    const found = people.filter(
      ({ n15137id, n112 }) => ids!.includes(n15137id) && numbers!.includes(n112),
    )
    if (!found.length) refuse('请选择人员')
    // Compares by object identity, which works because join stores the roster object itself and
    // not a copy.
    const taken = members().find(({ person }) => found.includes(person))
    if (taken) refuse(`${taken.person.ryname}已在其他团队`)
    return found
  }

  platform.on('zhaoshang/tongji', () => ({
    data1: teams.map(({ tdid, tdname, state, list }) => ({
      tdid,
      tdname,
      tdryshu: list.length,
      stataname: attributes.find(({ id }) => id === state)?.text ?? '',
      list: list.map(({ person, ...member }) => ({
        ...member,
        ryname: person.ryname,
        rydh: person.rydh,
      })),
    })),
    data2: attributes,
  }))
  platform.on('zhaoshang/listrenyuan', ({ data }) => {
    needs(data, 'type')
    return people.filter(({ ryname, rydh }) => `${ryname}${rydh}`.includes(data.keys))
  })
  platform.on('zhaoshang/listShouQuanRenList', ({ data }) => {
    needs(data, 'n112', 'n15137')
    // An unknown team gives an empty list rather than a refusal.
    return (teams.find(({ tdid }) => tdid === Number(data.tdid))?.list ?? []).map(
      ({ n000149id, person }) => ({ n000149id, ryname: person.ryname }),
    )
  })
  platform.on('zhaoshang/addTuandui', ({ data }) => {
    needs(data, 'tdid')
    const found = chosen(data)
    const tdname = `${found[0]!.ryname}招商队`
    teams.push({ tdid: next++, tdname, state: 313, list: found.map(one => join(one)) })
    return done('添加成功')
  })
  platform.on('zhaoshang/addTuanduiren', ({ data }) => {
    const by = members().find(({ n000149id }) => n000149id === Number(data.n0000149id))
    // If the member wasn't found, no team matches and the request is refused, so by is certain to
    // be set below.
    const team = teams.find(({ list }) => by && list.includes(by)) ?? refuse('请先选择授权人')
    // chosen runs before the push, so a refusal leaves the team as it was.
    team.list.push(...chosen(data).map(one => join(one, by!.person.ryname)))
    return done('添加成功')
  })
  platform.on('zhaoshang/updateTuanduishuxing', ({ data }) => {
    const team = teams.find(({ tdid }) => tdid === Number(data.n0000148)) ?? refuse('没有这个团队')
    team.state = Number(data.type)
    return done('修改成功')
  })
  platform.on('zhaoshang/updateTuanduiBank', ({ data }) => {
    needs(data, 'n15137id')
    const member = members().find(({ n000149id }) => n000149id === Number(data.n000149id))
    // Picking out the four fields keeps other request values, such as the ids, off the member.
    const { bankName, bankNo, bankSkr, banklhno } = data
    Object.assign(member ?? refuse('没有这个人员'), { bankName, bankNo, bankSkr, banklhno })
    return done('保存成功')
  })
}
