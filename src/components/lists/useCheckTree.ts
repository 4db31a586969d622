import { computed, ref, watch } from 'vue'
import { confirm, toast } from '@/common/feedback'
import { lacksId } from '@/common/lacksId'
import { spaced } from '@/common/spaced'
import { unwrapped } from '../unwrapped'
import { typed } from '../useFresh'
import { type Readable, readAgain } from '../useLoad'
import { keyOfEach } from './rowKeys'

type Key = string | number

/** Not ticked, partly (something below it is), ticked. */
type TickState = 0 | 1 | 2

export interface TreeNode<Entry> {
  key: Key
  text: string
  level: number
  parent?: TreeNode<Entry>
  children: TreeNode<Entry>[]
  /** Can't be ticked by hand. */
  disabled: boolean
  entry: Entry
}

interface Settings<Entry> {
  /** The fields of an entry; those below it stand in `children`. */
  key?: keyof Entry & string
  text?: keyof Entry & string
  /** Holds the entry's first tick, as the service keeps it. */
  ticked?: keyof Entry & string
  /** One entry is chosen in place of many. */
  one?: boolean
  /** Of those, only the ones without others below. */
  leavesOnly?: boolean
  /** A tick counts for its own entry alone. */
  strict?: boolean
  /** What was ticked for the chosen entry and is unsaved: another one is chosen only after a question. */
  unsaved?: () => boolean
}

/** Before ticks go because those of another one come. */
export const unsavedQuestion = (name: string) =>
  `为“${name}”勾选的内容还没有保存，换一个后要重新勾选。继续吗？`

/**
 * A tree of entries to tick, drawn by `CheckTree`: a tick takes along all that lies below, and what
 * lies above shows how much of it is ticked. New entries bring their own first ticks; the one that is
 * chosen stays so, as long as it is among them.
 */
export function useCheckTree<Entry extends object>(
  entries: () => readonly Entry[] | null | undefined,
  settings: Settings<Entry> = {},
) {
  const { key = 'id', text = 'name', ticked, one = false, leavesOnly, strict, unsaved } = settings
  const read = (entry: Entry, field: string) => entry[field as keyof Entry]
  const keyOf = keyOfEach((entry: Entry) => read(entry, key) as Key)
  const problemOf = ({ entry }: TreeNode<Entry>) => lacksId(read(entry, key))

  function nodesOf(list: readonly Entry[], parent?: TreeNode<Entry>): TreeNode<Entry>[] {
    return list.map(entry => {
      const below = (read(entry, 'children') ?? []) as Entry[]
      const node: TreeNode<Entry> = {
        key: keyOf(entry),
        text: String(read(entry, text) ?? ''),
        level: parent ? parent.level + 1 : 0,
        parent,
        children: [],
        disabled: Boolean(read(entry, 'disabled')) || Boolean(one && leavesOnly && below.length),
        entry,
      }
      node.children = nodesOf(below, node)
      return node
    })
  }
  const withBelow = (node: TreeNode<Entry>): TreeNode<Entry>[] => [
    node,
    ...node.children.flatMap(withBelow),
  ]
  const nodes = computed(() => nodesOf(entries() ?? []).flatMap(withBelow))

  const states = ref(new Map<Key, TickState>())
  const stateOf = (node: TreeNode<Entry>) => states.value.get(node.key) ?? 0

  function* above(node: TreeNode<Entry>) {
    for (let next = node.parent; next; next = next.parent) yield next
  }
  const firstState = ({ entry }: TreeNode<Entry>) => {
    const state = Number(ticked && read(entry, ticked))
    return (state === 1 || state === 2 ? state : 0) as TickState
  }
  const joined = ([first = 0, ...others]: TickState[]): TickState =>
    others.every(state => state === first) ? first : 1

  /** What the user has unticked since the entries came. */
  const givenUp = ref(new Set<Key>())
  /** What was changed when the entries could last not be read: it may be saved, and taking it back is a change, too. */
  const unsure = ref(new Set<Key>())
  const isChanged = (node: TreeNode<Entry>) =>
    stateOf(node) !== firstState(node) || unsure.value.has(node.key)
  /** It came with more of a tick than what lies below it gives: it is held whatever becomes of that. */
  const isHeldItself = (node: TreeNode<Entry>) =>
    node.children.length > 0 &&
    firstState(node) > joined(node.children.map(firstState)) &&
    !givenUp.value.has(node.key)
  const ofChildren = (node: TreeNode<Entry>): TickState =>
    joined(node.children.map(stateOf)) || (isHeldItself(node) ? 1 : 0)

  function choose(node: TreeNode<Entry>) {
    const chosen = stateOf(node) === 2
    states.value = new Map()
    if (chosen) return
    for (const parent of above(node)) states.value.set(parent.key, 1)
    states.value.set(node.key, 2)
  }
  const chosenNode = computed(() => nodes.value.find(node => stateOf(node) === 2))
  const chosenName = computed(() => {
    const { text, parent } = chosenNode.value ?? {}
    const isShared = nodes.value.filter(node => node.text === text).length > 1
    return spaced(text, isShared && parent?.text)
  })
  async function chooseAnother(node: TreeNode<Entry>) {
    if (!unsaved?.() || (await confirm(unsavedQuestion(chosenName.value)))) choose(node)
  }
  function tick(node: TreeNode<Entry>) {
    const next = stateOf(node) === 2 ? 0 : 2
    for (const { key } of strict ? [node] : withBelow(node)) {
      states.value.set(key, next)
      if (next) givenUp.value.delete(key)
      else givenUp.value.add(key)
    }
    if (strict) return
    for (const parent of above(node))
      if (!parent.disabled) states.value.set(parent.key, ofChildren(parent))
  }

  const folded = ref(new Set<Key>())
  watch(
    nodes,
    all => {
      const chosen = one && !ticked ? all.find(node => stateOf(node) === 2) : undefined
      states.value = new Map(all.map(node => [node.key, firstState(node)]))
      givenUp.value = new Set()
      unsure.value = new Set()
      if (chosen) choose(chosen)
    },
    { immediate: true, flush: 'sync' },
  )

  const having = (state: TickState) =>
    computed(() =>
      nodes.value.filter(node => stateOf(node) === state && !problemOf(node)).map(({ key }) => key),
    )

  return unwrapped({
    one,
    /** What can be seen, from the top down. */
    shown: computed(() =>
      nodes.value.filter(node => ![...above(node)].some(({ key }) => folded.value.has(key))),
    ),
    stateOf,
    isFolded: ({ key }: TreeNode<Entry>) => folded.value.has(key),
    fold({ key }: TreeNode<Entry>) {
      if (!folded.value.delete(key)) folded.value.add(key)
    },
    toggle(node: TreeNode<Entry>) {
      if (node.disabled) return
      // A heading may have none: what is ticked then lies below it.
      const problem = (one || strict || !node.children.length) && problemOf(node)
      if (problem) toast(problem)
      else if (one) chooseAnother(node)
      else typed(tick(node))
    },
    /** The keys of all that is ticked, in the order of the tree; and of what is ticked in part. */
    ticked: having(2),
    partly: having(1),
    /** What is saved: the ticked ones, and those that are held though something below them isn't. */
    held: computed(() =>
      nodes.value
        .filter(node => stateOf(node) === 2 || (stateOf(node) === 1 && isHeldItself(node)))
        .filter(node => !problemOf(node))
        .map(({ key }) => key),
    ),
    /** Something was ticked or unticked since the entries came. */
    changed: computed(() => nodes.value.some(isChanged)),
    /** The ticked entry, where one is chosen. */
    chosen: computed(() => chosenNode.value?.entry),
    /** What it is called away from the tree: each branch may have one of that name. */
    chosenName,
    /**
     * Before all ticks are sent, which would undo a colleague's: the entries as they are by now, with what
     * the user has changed on top. Answers whether they could be read.
     */
    async catchUp(entriesLoad: Readable) {
      const changed = new Map(
        nodes.value
          .filter(isChanged)
          .map(node => [
            node.key,
            { state: stateOf(node), alone: strict || !node.children.length },
          ]),
      )
      const unticked = nodes.value.filter(
        node => (firstState(node) || unsure.value.has(node.key)) && givenUp.value.has(node.key),
      )
      const isHere = await readAgain(entriesLoad)
      if (!isHere) unsure.value = new Set(changed.keys())
      givenUp.value = new Set(unticked.map(({ key }) => key))
      // From the lowest up: what has others below follows from them, some of which may be new.
      const toFollow = new Set(changed.keys())
      for (const node of [...nodes.value].reverse()) {
        if (!toFollow.has(node.key)) continue
        const own = changed.get(node.key)
        if (own && (own.alone || node.disabled || !node.children.length))
          states.value.set(node.key, own.state)
        else if (!node.disabled) states.value.set(node.key, ofChildren(node))
        if (node.parent && !strict) toFollow.add(node.parent.key)
      }
      return isHere
    },
    /** Ticks every entry or none. */
    setAll(on: boolean) {
      states.value = typed(new Map(nodes.value.map(({ key }) => [key, on ? 2 : 0])))
      givenUp.value = new Set(on ? [] : nodes.value.map(({ key }) => key))
    },
  })
}

export type CheckedTree<Entry extends object> = ReturnType<typeof useCheckTree<Entry>>
