/*
 * Keeps a list of people with the goods tags that they print labels for, and answers the calls
 * that show and change it. Tags are reached through the class tree, from a merchant's big classes
 * to the small ones and the tags below those. Listing people remembers the merchant and can add
 * its staff, so it has to come before selectZlByRy, which names no merchant, and before tags are
 * saved for staff not listed yet.
 */
import type { Platform } from '../../platform'
import { idsOf } from '../../records/cart'
import { classTreeOf } from '../../records/classTree'
import { merchantsOf } from '../../records/merchants'

/** For which goods each supplier and each member of a merchant's staff prints labels. */
export default function labelStaff(platform: Platform) {
  const tree = classTreeOf(platform)
  const merchants = merchantsOf(platform)
  const SUPPLIERS = 1
  const people = [
    { ryId: 2004, ryName: '农家禽蛋', kind: 1, zl: [11101, 11102] },
    { ryId: 2003, ryName: '王记豆制品', kind: 1, zl: [] },
    { ryId: 5111, ryName: '打标员 小周', kind: 2, zl: [11101] },
    { ryId: 5112, ryName: '打标员 小唐', kind: 2, zl: [] },
  ].map(one => ({ ...one, zl: one.zl as number[] }))

  /** Small classes, and the tags below them. */
  const smallOf = (shid: unknown) => tree.bigOf(shid).flatMap(({ rid }) => tree.below(rid))
  // A small class without tags gets one made up from its id, so that it can be chosen too: class
  // 111 gives 11101.
  const subOf = (xlId: number) => {
    const tags = tree.below(xlId)
    return (tags.length ? tags : [{ rid: xlId * 100 + 1, TEXT: `${tree.nameOf(xlId)}散货` }]).map(
      ({ rid, TEXT }) => ({ zlId: rid, zlName: TEXT }),
    )
  }
  const groupsOf = (zl: number[], shid: unknown) =>
    smallOf(shid)
      .map(({ rid, TEXT }) => ({
        xl: TEXT,
        zlList: subOf(rid).filter(({ zlId }) => zl.includes(zlId)),
      }))
      .filter(({ zlList }) => zlList.length)
  /** Whoever works for a merchant prints its labels, too, from the day on which they join. */
  function staffOf(shid: unknown) {
    const { detail } = merchants.merchants.find(one => one.merchantId === Number(shid)) ?? {}
    const joined = platform.members.filter(({ ccno }) =>
      detail?.merchantRys.some(({ id }: { id: string }) => id === ccno),
    )
    return joined.map(({ memberId, uname }) => {
      const known = people.find(({ ryId }) => ryId === memberId)
      const one = known ?? { ryId: memberId, ryName: uname, kind: 3, zl: [] }
      // New staff go into people itself, so that tags saved for them later are found again. Kind 3
      // keeps them out of the lists of merchants they do not work for.
      if (!known) people.push(one)
      return one
    })
  }
  let merchant: unknown
  // The tags written above just tell who starts with some; the ids are replaced here by those of
  // merchant 2001. The entry at place 0 gets the small classes 0 and 1, the one at place 2 gets 2
  // and 3.
  for (const [place, one] of people.entries())
    if (one.zl.length)
      one.zl = smallOf(2001)
        .slice(place, place + 2)
        .flatMap(({ rid }) => subOf(rid).map(({ zlId }) => zlId))

  platform.on('directPrintingMerchants/selectShRyXx', ({ data }) => {
    merchant = data.shId
    const listed =
      Number(data.zt) === SUPPLIERS
        ? people.filter(({ kind }) => kind === 1)
        : [...people.filter(({ kind }) => kind === 2), ...staffOf(data.shId)]
    return listed.map(({ ryId, ryName, zl }) => ({ ryId, ryName, xlList: groupsOf(zl, data.shId) }))
  })
  platform.on('directPrintingMerchants/selectShXl', ({ data }) =>
    smallOf(data.shId).map(({ rid, TEXT }) => ({ xlId: rid, xlName: TEXT })),
  )
  platform.on('directPrintingMerchants/selectShZl', ({ data }) =>
    smallOf(data.shId)
      .filter(({ rid }) => rid === Number(data.xlId))
      .flatMap(({ rid }) => subOf(rid)),
  )
  platform.on('directPrintingMerchants/selectZlByRy', ({ data }) =>
    groupsOf(people.find(({ ryId }) => ryId === Number(data.ryId))?.zl ?? [], merchant),
  )
  platform.on('directPrintingMerchants/savePersonnelPermissions', ({ data }) => {
    // With shId -1 the person is named by ryid; otherwise shId itself is taken as the ryId. Saved
    // tags replace the old ones, and an unknown id changes nothing.
    const id = Number(data.shId) === -1 ? data.ryid : data.shId
    const person = people.find(({ ryId }) => ryId === Number(id))
    if (person) person.zl = idsOf(data.zl)
  })
}
