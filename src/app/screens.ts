import lists from 'virtual:screens'
import type { Component } from 'vue'

/** Screens whose code is here: they open without a moment of emptiness. */
const arrived = new Map<string, Component>()
export const arrivedScreen = (name: string) => arrived.get(name)
export const keepScreen = (name: string, screen: Component) => arrived.set(name, screen)

/** The first page needs the list of its own letter only; the others follow it. */
export const fetchNames = () => Promise.all(Object.values(lists).map(list => list()))

/**
 * A page answers to its file: src/fields/<field>/pages/my/my.vue is /pages/my/my. A panel's name is its
 * file's; a page that is a panel as well stands in its list under both.
 */
const nameOf = (file: string) =>
  (/\/pages\/.+(?=\.vue)/.exec(file) ?? /[^/]+(?=\.vue)/.exec(file))?.[0]

/** What an address or a panel's name stands for; undefined when nothing is built under it. */
export async function findScreen(name: string) {
  const last = name.slice(name.lastIndexOf('/') + 1)
  // The function menu gives some panels with a folder; their own name comes last.
  const own = name.startsWith('/') ? name : last
  const { default: files = {} } = (await lists[last.charAt(0).toLowerCase()]?.()) ?? {}
  const [, load] = Object.entries(files).find(([file]) => nameOf(file) === own) ?? []
  const found = await load?.()
  if (found) keepScreen(name, found.default)
  return found
}
