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
  const found = await screens.get(name)?.()
  if (found) keepScreen(name, found.default)
  return found
}
