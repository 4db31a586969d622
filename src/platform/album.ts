/** Saves a picture where the user finds it again: in a browser, among the downloads. */
export async function saveToAlbum(picture: Blob, name = 'Velmora.png'): Promise<boolean> {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(picture)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  return true
}
