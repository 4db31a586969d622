import type { Amount } from '@/common/amount'

export interface PackageInvitation {
  activityId: number
  /** Joined by ","; they may repeat, and names may be empty. */
  inviteMerchantId: string
  inviteMerchantName: string
  masterMerchantName: string
  inviteStatus: number
  inviteStatusName: string
  startTime: string
  endTime: string
  activityDuration: Amount
  inviteProductNum: Amount
}

/** What joined text names, each once. */
export const distinct = (text: string | null | undefined) => [
  ...new Set(
    String(text ?? '')
      .split(',')
      .filter(Boolean),
  ),
]

/** The answers to a goods of an invitation, as the service numbers them. */
export const answers: Record<number, string> = {
  30142: '同意活动价',
  30143: '维持原价',
  30144: '自定义',
}
export const OWN_PRICE = 30144
/** An invitation, or one of its goods, that waits for an answer. */
export const isWaiting = ({ inviteStatus }: { inviteStatus?: number }) =>
  Number(inviteStatus) === 30134

const looks: Record<number, 'primary' | 'success' | 'danger'> = {
  30130: 'primary',
  30134: 'primary',
  30135: 'success',
  30136: 'danger',
  30137: 'danger',
}
export const statusLook = (status: number | string) => looks[Number(status)]
