import { expect, test } from 'vitest'
import { pickupCode, shortAddress } from './pickups'

test.each([
  ['湖南省长沙市岳麓区夏市街 8 号', '岳麓区夏市街 8 号'],
  ['广东省广州市天河区', '广东省广州市天河区'],
  ['开福区林语路', '开福区林语路'],
])('%s', (address, short) => {
  expect(shortAddress(address)).toBe(short)
})
test.each([
  ['a,77', { orderId: '77' }],
  ['orderId=77&offlineStoreId=6001', { orderId: '77', storeId: '6001' }],
  ['orderId=77', { orderId: '77' }],
  ['77', { orderId: '77' }],
])('%s', (text, named) => {
  expect(pickupCode(text)).toEqual(named)
})
