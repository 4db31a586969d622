import { divide } from '@/common/amount'
import { openPage } from '@/common/navigation'
import type { PriceLine } from './pricing'

/** What one spec costs in each self-service store. */
export function openStorePrices(line: PriceLine) {
  const { name, mfname, cphtid, mcid, shid, state, bili, jishu, saved, savedRival, shbutie } = line
  openPage('/pages/daodainjia/daodainjia', {
    name,
    mfname,
    cphtid,
    mcid,
    shid,
    state,
    bili,
    jishu,
    // What is being typed is neither its price yet nor the competitor's.
    jsj: divide(saved, jishu),
    maijia: savedRival ?? '',
    shbutie: shbutie ?? '',
  })
}
