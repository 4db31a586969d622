/*
 * Checks which number of deposits `optionsToChange` asks for, given the cart, the remembered
 * choices and the newly added buckets.
 */
import { expect, test } from 'vitest'
import { optionsToChange } from './waterOptions'

const [SMALL, LARGE, DEPOSIT] = [1, 5, 30]
/**
 * The id doubles as the size: 1 makes a line of "1桶", 5 one of "5桶".
 */
const line = (cphtid: number, sl: number) => ({ gwcid: cphtid, cphtid, sl, norms: `${cphtid}桶` })

// With 2 small buckets and 3 deposits one is too many, so 2 remain. The large size has the free
// choice 0 and claims none.
test.each([
  ['a bucket was removed', { small: 2, deposits: 3 }, { small: DEPOSIT }, 0, 2],
  ['the last one was, and the others are the buyer’s own', { small: 0, deposits: 1 }, {}, 0, 0],
  ['a bucket was added', { small: 3, deposits: 2 }, { small: DEPOSIT }, 1, 3],
  ['a deposit was taken out on purpose', { small: 3, deposits: 2 }, { small: DEPOSIT }, 0, 2],
  ['nobody knows what goes with the size', { small: 1, deposits: 3 }, {}, 0, 1],
])('how many deposits a cart should hold: %s', (_, held, choice: { small?: number }, more, num) => {
  const lines = [line(SMALL, held.small), line(LARGE, 1), line(DEPOSIT, held.deposits)]
  const choices = new Map([[LARGE, { 空桶押金: 0 }]])
  if (choice.small) choices.set(SMALL, { 空桶押金: choice.small })
  const changes = optionsToChange(
    { 空桶押金: [DEPOSIT] },
    lines,
    id => choices.get(id),
    ({ cphtid }) => (cphtid === SMALL ? more : 0),
  )
  expect(changes).toEqual(num === held.deposits ? [] : [{ cphtid: DEPOSIT, num }])
})
