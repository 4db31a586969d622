import { divide } from '@/common/amount'
import { openPage } from '@/common/navigation'
import type { PriceLine } from './pricing'

/** What one spec costs in each self-service store. */
export function openStorePrices(line: PriceLine) {
  const { name, mfname, cphtid, mcid, shid, state, bili, jishu, saved, jdmaijia, shbutie } = line
  openPage('/pages/daodainjia/daodainjia', {
    name,
    mfname,
    cphtid,
    mcid,
    shid,
    state,
    bili,
    jishu,
    // What is being typed is not its price yet.
    jsj: divide(saved, jishu),
    maijia: jdmaijia ?? '',
    shbutie: shbutie ?? '',
  })
}
