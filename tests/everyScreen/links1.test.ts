/*
 * Calls `followsLinks` with 0 on load; its three siblings pass 1 to 3.
 */
import { followsLinks } from './links'

followsLinks(0)
