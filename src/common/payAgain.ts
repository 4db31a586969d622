import { confirm } from './feedback'

/** Asked while nobody knows how the last payment has ended; `look` says where it could be seen. */
export const mayPayAgain = (look = '', when = '上一次') =>
  confirm(`${when}付款还没有结果，再付可能会重复扣款。${look}确定没有付过，再继续。`, {
    confirm: '没有付过',
  })
