/**
 * The tags to choose from for an address, each with its id.
 */
export const addressTags = [
  { tagId: 30417, text: '家' },
  { tagId: 30418, text: '公司' },
  { tagId: 30419, text: '学校' },
]
