import { bigClasses, EVERYTHING, smallClasses } from './goods'
import type { Goods } from './shop'

const grades = ['精选', '普通', '通货']
/** Grades are numbered below their big class. */
export const gradesOf = (bigClass: number) =>
  grades.map((name, place) => ({ id: bigClass * 100 + place + 1, name }))

/** The grade that the name of a goods ends with, 普通 unless it does. */
export function gradeOf({ bigClass, name }: Pick<Goods, 'bigClass' | 'name'>) {
  const own = gradesOf(bigClass)
  return own.find(grade => name.endsWith(` ${grade.name}`)) ?? own[1]!
}

/** The big classes that have excluded small classes or grades, with these. */
export const excludedClasses = (small: Set<number>, grades: Set<number>) =>
  bigClasses
    .filter(({ id }) => id !== EVERYTHING)
    .map(big => ({
      big_type_id: big.id,
      big_type_name: big.text,
      children: [
        ...smallClasses(big.id)
          .filter(({ id }) => small.has(id))
          .map(({ id, text }) => ({ small_type_id: id, small_type_name: text })),
        ...gradesOf(big.id)
          .filter(({ id }) => grades.has(id))
          .map(({ id, name }) => ({ small_type_id: id, small_type_name: name })),
      ],
    }))
    .filter(({ children }) => children.length)

/** What buyers can't report as sold cheaper elsewhere: specs, small classes and grades. */
export const exclusions = () => ({
  goods: new Set<number>([100_020]),
  smallClasses: new Set<number>([113]),
  grades: new Set<number>(),
})
