import { saveFile } from './files'

/** Saves a picture where the user finds it again: in a browser, among the downloads. */
export async function saveToAlbum(picture: Blob, name = 'Velmora.png'): Promise<boolean> {
  saveFile(picture, name)
  return true
}
