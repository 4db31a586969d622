/*
 * Calls `followsLinks` with 2; Vitest can run separate files in parallel.
 */
import { followsLinks } from './links'

followsLinks(2)
