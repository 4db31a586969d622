/**
 * A form for something new stays filled once it is saved: who corrects a price there and saves again would create a
 * second one. Its action asks `question` first and calls `add` when it is done.
 */
export function useCreated(nameOf: () => string) {
  const created = new Set<string>()
  const name = () => nameOf().trim()
  return {
    add: () => created.add(name()),
    question: () =>
      created.has(name())
        ? `“${name()}”刚才已经新建好了，再保存会多出一个同名的。要更正，请到列表里修改。仍要再建一个吗？`
        : '',
  }
}
