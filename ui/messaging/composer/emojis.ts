import data from 'emojibase-data/zh/data.json';

interface Emoji {
  emoji: string;
  /** The emoji's Chinese name. */
  label: string;
}

interface Entry extends Emoji {
  group?: number;
  version: number;
}

/** The latest supported emoji version: Windows 10 shows newer ones as empty boxes. */
const LATEST = 13;

const groups: [name: string, ...parts: number[]][] = [
  ['笑脸', 0],
  ['人物', 1],
  ['动物与自然', 3],
  ['食物', 4],
  ['旅行', 5],
  ['活动', 6],
  ['物品', 7],
  ['符号', 8, 9],
];

/** Windows has no glyphs for country flags. */
const isCountry = (emoji: string) => /^\p{RI}|\u{E007F}$/u.test(emoji);

export const emojiGroups: { name: string; emojis: Emoji[] }[] = groups.map(([name, ...parts]) => ({
  name,
  emojis: (data as Entry[]).filter(
    ({ emoji, group = -1, version }) => parts.includes(group) && version <= LATEST && !isCountry(emoji),
  ),
}));
