import { either, masked, toast } from '@/common/feedback'
import { CallError, isUnanswered, refusalsOf, tell } from '@/common/requests'

/** Choosers also offer other files; some name no type for a picture. */
export const isTaken = ({ type, size }: File, types?: readonly string[]) =>
  size > 0 &&
  (types ? types.some(kind => type === `image/${kind}`) : !type || type.startsWith('image/'))

/**
 * Stores files one after the other. One that is refused is left out and told; the others stay, and those that got no
 * answer can be sent once there is a signal. The page is held: without it no record would get them. Answers the
 * refusals; nothing if the user has given some up.
 */
export async function storeFiles(
  files: readonly File[],
  store: (file: File) => Promise<unknown>,
  called = '张图片',
) {
  let waiting = files
  const refusals: CallError[] = []
  const work = async () => {
    for (const file of waiting) {
      try {
        await store(file)
      } catch (problem) {
        if (!(problem instanceof CallError)) throw problem
        // Without a network the others would fail as well.
        if (isUnanswered(problem)) return tell(problem)
        refusals.push(problem)
      }
      waiting = waiting.slice(1)
    }
  }
  // What the camera has taken for this record is nowhere else.
  const again = { confirm: '重新上传', cancel: '不要了' }
  do await masked('加载中', work, true)
  while (
    waiting.length &&
    (await either(`${waiting.length} ${called}还没有上传，有信号后再试`, again)) !== false
  )
  return waiting.length ? undefined : refusals
}

/** The same for the pictures among the chosen files. */
export async function storePictures(
  chosen: readonly File[],
  store: (picture: File) => Promise<unknown>,
  stored = '上传成功',
  types?: readonly string[],
) {
  const pictures = chosen.filter(file => isTaken(file, types))
  const wanted = types ? `只支持 ${types.join('、')} 图片` : '不是图片或空的文件没有添加'
  const leftOut = pictures.length < chosen.length && wanted
  if (leftOut) toast(leftOut)
  if (!pictures.length) return
  const refusals = await storeFiles(pictures, store)
  if (!refusals) return
  const lacking = `有 ${refusals.length} 张图片没有上传成功，请重新添加${refusalsOf(refusals)}`
  if (!refusals.length) toast(leftOut || stored)
  else if (pictures.length > 1) toast(lacking, 4000)
  else tell(refusals[0])
}
