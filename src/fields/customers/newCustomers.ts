/** A shop that orders here since a short time, and what sales staff did for it. */
export interface NewCustomer {
  htid: number
  cgname: string
  address: string
  lxr: string
  tel: string
  baifangren: string
  baifangshijian: string
  baifangcount: number
  lastXiadanshijian: string
}
