import type { Component } from 'vue'

/** Screens whose code is here: they open without a moment of emptiness. */
const arrived = new Map<string, Component>()
export const arrivedScreen = (name: string) => arrived.get(name)
export const keepScreen = (name: string, screen: Component) => arrived.set(name, screen)

/** The names of hundreds of screens are no matter of the first page; they follow it. */
export const fetchNames = () => import('./everyScreen')

/** What an address or a panel's name stands for; undefined when nothing is built under it. */
export async function findScreen(name: string) {
  const { screens } = await fetchNames()
  // The function menu gives some panels with a folder; their own name comes last.
  const own = name.startsWith('/') ? name : name.slice(name.lastIndexOf('/') + 1)
  const found = await screens.get(own)?.()
  if (found) keepScreen(name, found.default)
  return found
}
