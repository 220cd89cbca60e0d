import { pinyin } from 'pinyin-pro';

/** The first letters by which a Chinese name is found. */
export const initials = (text: unknown) =>
  pinyin(String(text), { pattern: 'first', toneType: 'none', type: 'array' })
    .join('')
    .toLowerCase();

/** How it is spoken, without the tones. */
export const syllables = (text: string) => pinyin(text, { toneType: 'none', type: 'array' });
