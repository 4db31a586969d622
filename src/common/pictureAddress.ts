import { baseImgUrl } from './config'

/** Services name people's pictures by a stored name or by a whole address. */
export const pictureAddress = (picture: string) =>
  /^(https?:|data:|\/)/.test(picture) ? picture : baseImgUrl + picture
