import { masked, toast } from '@/common/feedback'
import { CallError, isUnanswered } from '@/common/requests'

/**
 * Stores pictures one after the other. One that is refused is left out and told; the others stay. The page is held:
 * without it no record would get them.
 */
export async function storePictures(
  pictures: readonly File[],
  store: (picture: File) => Promise<unknown>,
  stored = '上传成功',
) {
  let missing = pictures.length
  const work = async () => {
    for (const picture of pictures) {
      try {
        await store(picture)
        missing--
      } catch (problem) {
        if (!(problem instanceof CallError)) throw problem
        // Without a network the others would fail as well.
        if (isUnanswered(problem)) break
      }
    }
  }
  await masked('加载中', work, true)
  if (!missing) toast(stored)
  // Of a single one the call has told already.
  else if (pictures.length > 1) toast(`有 ${missing} 张图片没有上传成功，请重新添加`)
}
