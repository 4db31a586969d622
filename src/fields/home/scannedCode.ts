import { url_2, webRoot } from '@/common/config'

export const linkQuery = (link: string): Record<string, string | undefined> =>
  Object.fromEntries(new URLSearchParams(link.slice(link.indexOf('?') + 1)))

/** Members' codes lead to the home page of the web version, on whichever host they were made. */
export const isMemberCode = (link: string) => link.includes('#/pages/index/index_xinban?')

/** What merchants show to be paid leads to the checkout. */
export const isCollectionCode = (link: string) => link.includes('#/pages/selfshouyin/selfshouyin?')

export const JOIN_COMPANY = '/pages/management/addcompany'

/** Anyone can print a link that looks like one of ours. */
export const isInvitation = (link: string) =>
  [webRoot, url_2].some(root => link.startsWith(`${root}#${JOIN_COMPANY}?`))
