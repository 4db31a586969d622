import { tabPages } from '@/common/navigation'
import { everyAction } from './actions'
import { names } from './open'

/** Some pages are opened by links from outside, too. */
const pages = names.filter(name => name.startsWith('/') && !tabPages.includes(name))
everyAction(pages.map(page => [page, 'manager']))
