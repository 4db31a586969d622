import type { Component } from 'vue'

type Screen = { default: Component }
type Screens = Record<string, () => Promise<Screen>>

const pages = import.meta.glob('../fields/*/pages/**/*.vue') as Screens
const panels = import.meta.glob('../fields/*/panels/**/*.vue') as Screens

const named = (files: typeof pages, folder: RegExp) =>
  Object.entries(files).map(
    ([file, load]) => [file.replace(folder, '').slice(0, -4), load] as const,
  )

/**
 * A page answers to its file: src/fields/<field>/pages/my/my.vue is /pages/my/my. A panel's name is its
 * file's.
 */
export const screens = new Map([...named(pages, /^.*?(?=\/pages\/)/), ...named(panels, /^.*\//)])
