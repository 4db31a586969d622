import { baseScImgUrl, videoService } from './config'
import { call } from './requests'

const kinds = {
  img: { path: 'upload/img_file', name: 'img_name' },
  /** A picture of which the small form is wanted. */
  icon: { path: 'upload/img_file', name: 'img_icon_name' },
  voice: { path: 'upload/voice_file', name: 'voice_name' },
  /** Product videos have a service of their own, outside of the platform: the login is not for it. */
  video: { path: 'upload/video_file', name: 'video_name', service: videoService, anonymous: true },
  word: { path: 'upload/word_file', name: 'word_name' },
} as const

interface Kind {
  path: string
  name: string
  service?: string
  anonymous?: boolean
}

/**
 * Stores one file and resolves the name it got; `use` tells the service what it is for, `wishes` what
 * else it should heed. Pictures are shown at `baseImgUrl` + name.
 */
export async function upload(
  file: Blob,
  use = '',
  kind: keyof typeof kinds = 'img',
  wishes: Record<string, string | number> = {},
) {
  const form = new FormData()
  form.append('file', file, file instanceof File ? file.name : 'picture.jpg')
  if (use) form.append('type', use)
  for (const [name, value] of Object.entries(wishes)) form.append(name, String(value))
  const { path, name, service = baseScImgUrl, anonymous }: Kind = kinds[kind]
  const stored = (reply: { code: number; data?: unknown }) =>
    Number(reply.code) === 200 && Boolean((reply.data as Record<string, string>[])?.[0]?.[name])
  const isPicture = kind === 'img' || kind === 'icon'
  const { data } = await call<Record<string, string>[]>(`${service}${path}`, form, {
    success: stored,
    anonymous,
    expired: 'refusal',
    // A large file over a slow line may take its time; a picture holds its page that long.
    timeout: isPicture ? 120_000 : 600_000,
  })
  return data[0]![name]!
}
