/*
 * Reads, checks, saves and deletes the service hotlines through storeCalls. A form starts from
 * emptyHotline or from hotline, hotlineProblem tells whether it is complete, and saveHotline sends
 * it under the names that the service expects.
 */
import { patiently } from '@/common/patiently'
import { storeCalls } from '@/common/requests'

/** A number that customers call, and when. */
export interface ServiceHotline {
  id: string | number
  paixu: string
  lxr: string
  lxdh: string
  starttime: string
  endtime: string
}
/**
 * The times already span the day, so hotlineProblem passes them untouched.
 */
export const emptyHotline = (): ServiceHotline => ({
  id: '',
  paixu: '',
  lxr: '',
  lxdh: '',
  starttime: '00:00',
  endtime: '23:59',
})

/**
 * Either code counts as success, as a number or as text.
 */
const READ = { success: ({ code }: { code: number }) => [100, 200].includes(Number(code)) }
export async function hotlines() {
  const { data } = await storeCalls.post<ServiceHotline[] | null>(
    '/fuwudianhua/listdianhua',
    undefined,
    READ,
  )
  return data ?? []
}
/** It is read for its form, and again before that is saved. */
export async function hotline(id: ServiceHotline['id']) {
  const settings = { ...READ, needsData: true }
  const path = '/fuwudianhua/dianhuaxinxi'
  return (await patiently(() => storeCalls.form<ServiceHotline>(path, { id }, settings))).data
}
export const deleteHotline = (id: ServiceHotline['id']) =>
  storeCalls.form('/fuwudianhua/deldianhua', { id }, READ)

/**
 * Gives the message to show, or false if all is filled in; spaces alone count as missing.
 */
export const hotlineProblem = ({ paixu, lxr, lxdh, starttime, endtime }: ServiceHotline) =>
  [paixu, lxr, lxdh, starttime, endtime].some(text => !String(text ?? '').trim()) &&
  '请填写完整信息'
/**
 * The id decides between changing and inserting, and is sent only for a change. Only an insert
 * gets a `once` key, made of name and number.
 */
export const saveHotline = ({ id, paixu, lxr, lxdh, starttime, endtime }: ServiceHotline) =>
  storeCalls.post(
    `/fuwudianhua/${id ? 'xiugai' : 'insert'}dianhua`,
    {
      paixu,
      mingcheng: lxr,
      dianhua: lxdh,
      kaishishijian: starttime,
      jieshushijian: endtime,
      ...(id && { id }),
    },
    { once: id ? undefined : `${lxr} ${lxdh}` },
  )
