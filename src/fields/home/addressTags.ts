/**
 * The address tags to choose from, each number with its label.
 */
export const addressTags = [
  { value: 30417, text: '家' },
  { value: 30418, text: '公司' },
  { value: 30419, text: '学校' },
]
