import { getStored, setStored } from './storage'

/**
 * Text files private to the app. The web version keeps them in its own storage; there is no way to
 * them from outside the app.
 */
const place = (name: string) => `file:${name}`

export async function readFile(name: string): Promise<string> {
  const text = getStored(place(name))
  if (text === undefined) setStored(place(name), '')
  console.log('文件读取成功')
  return text ?? ''
}

/** Writes a value as JSON, one member a line and without indentation. */
export async function writeFile(name: string, value: unknown): Promise<true> {
  setStored(place(name), JSON.stringify(value, null, 1).replace(/\n +/g, '\n'))
  console.log('文件写入成功')
  return true
}
