import { readPrivate, writePrivate } from '@/platform/privateFiles'

/** Text files private to the app. There is no way to them from outside. */
export async function readFile(name: string): Promise<string> {
  const text = await readPrivate(name)
  if (text === undefined) await writePrivate(name, '')
  console.log('文件读取成功')
  return text ?? ''
}

/** Writes a value as JSON, one member a line and without indentation. */
export async function writeFile(name: string, value: unknown): Promise<true> {
  await writePrivate(name, JSON.stringify(value, null, 1).replace(/\n +/g, '\n'))
  console.log('文件写入成功')
  return true
}
