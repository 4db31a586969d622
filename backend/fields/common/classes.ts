/*
 * Reads and edits the tree of goods classes, which all handlers share through `classTreeOf`.
 * Answers are wrapped in `body` with a code and message of their own.
 */
import { body, type Platform, refuse } from '../../platform'
import { classTreeOf } from '../../records/classTree'

/** The classes of goods as editors choose them, and the tags that merchants add. */
export default function classes(platform: Platform) {
  const tree = classTreeOf(platform)

  platform.on('goods/pinlei', ({ data }) => {
    const big = tree.bigOf(data.shid)
    return body({
      code: 200,
      msg: '',
      list: [...big, ...big.flatMap(({ rid }) => tree.below(rid))],
    })
  })
  // A parent id that is missing, zero or not a number gives an empty list instead of a search in
  // the tree.
  platform.on(
    'goods/ziji',
    ({ data }) =>
      body({ code: 200, msg: '', list: Number(data.fjid) ? tree.below(Number(data.fjid)) : [] }),
    { open: true },
  )
  // Spaces around a name are cut off, and a name of nothing else is refused before the tree
  // changes.
  const named = (name: unknown) => String(name ?? '').trim() || refuse('请输入标签名称')
  platform.on('goods/addFenlei', ({ data }) => {
    if (tree.below(Number(data.pid)).some(({ TEXT }) => TEXT === data.name)) refuse('该标签已存在')
    tree.add(Number(data.pid), named(data.name))
    return body({ code: 200, msg: '新增成功' })
  })
  platform.on('goods/updateFenlei', ({ data }) => {
    tree.rename(Number(data.id), named(data.name))
    return body({ code: 200, msg: '修改成功' })
  })
}
