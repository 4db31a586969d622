import { shallowRef } from 'vue'
import { xitong } from '@/common/config'
import { confirm } from '@/common/feedback'
import { type PermissionAnswer, permission } from '@/platform/permission'
import { openSettings } from '@/platform/settings'

const storage = {
  kind: '存储/照片',
  title: 'Velmora对存储空间/照片权限申请说明',
  content:
    '便于您使用该功能发送或者上传您的照片/图片及用于分享、与客服沟通等场景中读取和写入相册和文件内容。',
}

const permissions = {
  WRITE_EXTERNAL_STORAGE: storage,
  READ_EXTERNAL_STORAGE: storage,
  READ_MEDIA_IMAGES: storage,
  CAMERA: {
    kind: '相机',
    title: 'Velmora对相机权限申请说明',
    content: '便于您使用该功能发送或者上传您的照片/图片及用于分享、扫码、与客服沟通等场景。',
  },
  RECORD_AUDIO: {
    kind: '麦克风',
    title: 'Velmora对麦克风权限申请说明',
    content: '便于您使用该功能发送或者录制音频,与商家或者客服沟通等场景录制声音',
  },
  ACCESS_FINE_LOCATION: {
    kind: '地理位置',
    title: 'Velmora对地理位置权限申请说明',
    content: 'Velmora应用程序可以提供基于位置的服务、定位导航、修改和添加地址、附近搜索等功能。',
  },
  CALL_PHONE: {
    kind: '拨打/管理电话',
    title: 'Velmora拨打/管理电话权限申请说明',
    content: '便于您使用该功能联系商家、司机或者商家、司机与您联系等场景。',
  },
}

export type Permission = keyof typeof permissions

/** Why the app needs what the system is asking the user for; DeviceHost draws it. */
export const explanation = shallowRef<{ title: string; content: string } | null>(null)

/** Asks the system; while its question waits for the user, the app says why it needs the permission. */
export async function askSystem(name: Permission, patience: number): Promise<PermissionAnswer> {
  const own = permissions[name]
  let waiting: ReturnType<typeof setTimeout> | undefined
  // What is settled is answered at once, without a question to explain.
  const explain = () => {
    waiting = setTimeout(() => {
      explanation.value = own
    }, patience)
  }
  try {
    return await permission(name, explain)
  } catch (problem) {
    console.warn(name, problem)
    return -1
  } finally {
    clearTimeout(waiting)
    setTimeout(() => {
      if (explanation.value === own) explanation.value = null
    }, 600)
  }
}

/** What to tell the user after a refusal for ever. */
export function refusal(name: Permission) {
  const { kind } = permissions[name]
  const use = name === 'ACCESS_FINE_LOCATION' ? '来查看位置、距离、定位等' : ''
  return `您拒绝了Velmora访问您的${kind}将不能正常使用${kind}功能${use}。\n\n您可以在点击去设置通过应用权限 --> 开启${kind}权限来恢复功能`
}

/** Resolves whether the user went to the app's settings. */
export async function offerSettings(message: string, title: string) {
  const agreed = await confirm(message, { title, confirm: '去设置' })
  if (agreed) openSettings('app')
  return agreed
}

/**
 * Screens go on only when this resolves 1; the user has then been told all there is to say. What is read again by
 * itself, and nobody `isAsked` for, explains no refusal.
 */
export async function requestPermissions(
  name: Permission,
  isAsked = true,
): Promise<PermissionAnswer> {
  // iOS asks by itself, as browsers do.
  if (xitong === 'IOS') return 1
  const answer = await askSystem(name, 600)
  if (answer === -1 && isAsked) offerSettings(refusal(name), '提示')
  return answer
}
