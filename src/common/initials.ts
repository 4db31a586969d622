const letters = 'ABCDEFGHJKLMNOPQRSTWXYZ'
/** The first character of each letter, in the order of the pinyin. */
const firsts = '阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥撒它挖夕丫匝'
export const byPinyin = new Intl.Collator('zh-Hans-u-co-pinyin')

/** Names whose first character reads otherwise elsewhere. */
const special: [RegExp, string][] = [
  [/^长|^重庆/, 'C'],
  [/^厦门/, 'X'],
]

/** The letter under which a place is looked for. */
export const initialOf = (name: string | null) =>
  special.find(([names]) => names.test(name ?? ''))?.[1] ??
  letters[
    [...firsts].filter(first => byPinyin.compare(first, String(name ?? '')[0] ?? '') <= 0).length -
      1
  ] ??
  '#'
