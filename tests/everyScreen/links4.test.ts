/*
 * Calls `followsLinks` with 3, the highest of the four files' numbers, counted from 0.
 */
import { followsLinks } from './links'

followsLinks(3)
