import { expect, test } from 'vitest'
import { ref } from 'vue'
import { type PriceLine, priceLine, usePriceEdits } from './pricing'

test('a typed price outlasts a reload, which brings what a colleague has changed beside it', () => {
  const edits = usePriceEdits()
  const read = (jdmaijia: number) =>
    priceLine({ cphtid: 1, jishu: 5, jiesuanjia: 20, jdmaijia, bili: 10 } as PriceLine)
  const lines = ref([read(6)])
  edits.keepIn(() => lines.value)
  edits.settle(lines.value[0]!, 25)
  lines.value = [read(7)]
  expect(lines.value).toMatchObject([{ jiesuanjia: 25, jdmaijia: 7 }])
  expect([...edits.changed.values()]).toMatchObject([{ jiesuanjia: 25, jdmaijia: 7 }])
})
