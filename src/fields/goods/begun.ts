import { either } from '@/common/feedback'

/** What a form has created in a try that then failed, and its name: another try goes on with it. */
export interface Begun {
  made?: string
  madeAs?: string
}

/** The next one is often typed over the one before, which it must not replace. Answers whether the form may go. */
export function mayBeNext(begun: Begun, name: string) {
  const { made, madeAs } = begun
  if (!made || !madeAs || madeAs === name.trim()) return
  const question = `“${madeAs}”没有建完，已留在列表里。“${name.trim()}”是另外新建的，还是“${madeAs}”改了名称？`
  return either(question, { confirm: '另外新建', cancel: '只是改名' }).then(isNext => {
    if (isNext) begun.made = undefined
    return isNext !== undefined
  })
}
