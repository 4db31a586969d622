/*
 * Lets staff correct a shop's details and check off the address changes kept in the shared
 * records. Both go through addressChangesOf, whose changes array is read for counts and lists and
 * edited in place.
 */
import { done, type Platform, refuse } from '../../platform'
import { addressChangesOf, CHECKED, UNCHECKED } from '../../records/addressChanges'

export default function addressChanges(platform: Platform) {
  const { changes, correct } = addressChangesOf(platform)

  // Staff correct a shop.
  const kept = 'dpmc lxr lxdh xid shdz jd wd zdmj cfwz pssj mtz'.split(' ')
  platform.on('web/myhome/profile/info/update1', ({ data }) => {
    if (!data.dpmc) refuse('请填写店铺名称')
    // Only the names in kept are passed on, so other request fields cannot reach the shop. A kept
    // field missing from the request is passed as undefined.
    correct(data.htid, Object.fromEntries(kept.map(name => [name, data[name]])))
    return done('修改成功')
  })

  platform.on('addressupdaterecord/selectbt', () =>
    [
      { statusId: UNCHECKED, statusName: '未核对' },
      { statusId: CHECKED, statusName: '已核对' },
    ].map(tab => ({ ...tab, num: changes.filter(({ status }) => status === tab.statusId).length })),
  )
  platform.on('addressupdaterecord/selectrecord', ({ data }) =>
    changes.filter(
      change =>
        change.status === Number(data.status) &&
        `${change.bm}${change.ghdz}`.includes(data.keyWord),
    ),
  )
  platform.on('addressupdaterecord/hedui', ({ data }) => {
    const change = changes.find(({ recordId }) => recordId === Number(data.recordId))
    // An unknown record is refused too, since its status is undefined.
    if (change?.status !== UNCHECKED) refuse('该记录已核对')
    else change.status = CHECKED
  })
}
