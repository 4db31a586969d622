/** What stands for an emoji in the text of a message, and how the phone draws it. */
export const emojiList = [
  { alt: '[微笑]', url: '🙂' },
  { alt: '[大笑]', url: '😄' },
  { alt: '[笑哭]', url: '😂' },
  { alt: '[爱心]', url: '❤️' },
  { alt: '[流泪]', url: '😭' },
  { alt: '[尴尬]', url: '😅' },
  { alt: '[疑问]', url: '🤔' },
  { alt: '[生气]', url: '😠' },
  { alt: '[强]', url: '👍' },
  { alt: '[弱]', url: '👎' },
  { alt: '[抱拳]', url: '🙏' },
  { alt: '[OK]', url: '👌' },
  { alt: '[鼓掌]', url: '👏' },
  { alt: '[握手]', url: '🤝' },
  { alt: '[玫瑰]', url: '🌹' },
  { alt: '[礼物]', url: '🎁' },
  { alt: '[蔬菜]', url: '🥬' },
  { alt: '[水果]', url: '🍎' },
]

const drawn = new Map(emojiList.map(({ alt, url }) => [alt, url]))

/** A code that nobody knows stays as it was typed. */
export const replaceEmoji = (text: string) =>
  text.replace(/\[[^[\]()|]+\]/g, code => drawn.get(code) ?? code)
