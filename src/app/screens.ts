import type { Component } from 'vue'

export type ScreenLoader = () => Promise<{ default: Component }>

const pageFiles = import.meta.glob<{ default: Component }>('../*/pages/**/*.vue')
const panelFiles = import.meta.glob<{ default: Component }>('../*/panels/**/*.vue')

/** A page answers to its file: src/<field>/pages/my/my.vue is /pages/my/my. */
const pages = new Map(
  Object.entries(pageFiles).map(([file, load]) => [file.replace(/^.*?(?=\/pages\/)/, ''), load]),
)
/** A panel's name is its file's. */
const panels = new Map(
  Object.entries(panelFiles).map(([file, load]) => [file.slice(file.lastIndexOf('/') + 1), load]),
)

export const pageAt = (address: string): ScreenLoader | undefined => pages.get(`${address}.vue`)
export const panelNamed = (name: string): ScreenLoader | undefined => panels.get(`${name}.vue`)

/** Screens whose code is here: they open without a moment of emptiness. */
const arrived = new Map<ScreenLoader, Component>()
export const arrivedScreen = (load: ScreenLoader) => arrived.get(load)
export const keepScreen = (load: ScreenLoader, screen: Component) => arrived.set(load, screen)
