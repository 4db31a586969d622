/** Made by tools/vite/screenNames.ts: the screens' files, in a list for each letter that they begin with. */
declare module 'virtual:screens' {
  type Screen = { default: import('vue').Component }
  type List = { default: Record<string, () => Promise<Screen>> }
  const lists: Record<string, () => Promise<List>>
  export default lists
}
