/*
 * Calls `followsLinks` with 1, a number no sibling file passes.
 */
import { followsLinks } from './links'

followsLinks(1)
