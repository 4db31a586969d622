import { openPage } from './navigation'

/** The platform's service numbers. */
export const contactService = () =>
  openPage('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'zixun', name: '联系客服' },
  })
