/** A numbered place in the warehouse. */
export interface Place {
  wzhId: number
  wzh: string
}
