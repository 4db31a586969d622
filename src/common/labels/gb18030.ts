let codes: Map<string, number> | undefined

/** All characters of two bytes, which are those that a printer's font can draw, from the decoder. */
function readCodes() {
  const pairs: number[] = []
  for (let code = 0x8140; code < 0xff00; code++) if ((code & 0xff) >= 0x40) pairs.push(code)
  const bytes = pairs.flatMap(code => [code >> 8, code & 0xff, 0x0a])
  const characters = new TextDecoder('gb18030').decode(new Uint8Array(bytes)).split('\n')
  return new Map(pairs.map((code, index) => [characters[index]!, code]))
}

/** A text in the encoding of Chinese label printers. What their font lacks becomes a question mark. */
export function gb18030(text: string) {
  codes ??= readCodes()
  const bytes = Array.from(text, character => {
    const code = character < '\x80' ? character.charCodeAt(0) : (codes!.get(character) ?? 0x3f)
    return code < 0x100 ? [code] : [code >> 8, code & 0xff]
  })
  return new Uint8Array(bytes.flat())
}
