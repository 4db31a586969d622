/** A file as plugins take it: as text. */
export const asDataUrl = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

export const asBase64 = async (file: Blob) => (await asDataUrl(file)).replace(/^[^,]*,/, '')
