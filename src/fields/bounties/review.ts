/*
 * Maps 1471 to success, 1472 to danger, and others or none to warning.
 */
import { INVALID, VALID } from './bounties'

export const stateLook = (state?: number | string) =>
  (({ [VALID]: 'success', [INVALID]: 'danger' }) as const)[Number(state)] ?? 'warning'
