import * as services from './requests'

/*
 * The services for the paths that no document names. Only `assumedCalls.ts` files take them: the real services may not
 * know these paths for months, and then say no more than that the feature isn't open yet.
 */

export const assumed = (service: services.Service) => service.with({ assumed: true })

/** For reads whose place shows that they failed, on a screen that works all the same. */
export const SILENT = { refused: false, offline: false } as const

export const storeService = assumed(services.storeService)
export const storeCalls = assumed(services.storeCalls)
export const reportService = assumed(services.reportService)
export const reportCalls = assumed(services.reportCalls)
export const memberService = assumed(services.memberService)
export const procedures = assumed(services.procedures)
