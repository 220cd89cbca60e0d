import { searchable } from '../../../src/core/texts/searchable';

/** How a text is spoken, without the tones. */
export function syllables(text: string, pattern: 'pinyin' | 'first' = 'pinyin') {
  const { pinyin }: typeof import('pinyin-pro') = require('pinyin-pro');
  return pinyin(text, { pattern, toneType: 'none', type: 'array' });
}

/** How a name is found: by the first letters of what is Chinese, and else as it is searched for. */
export const initials = (text: unknown) => syllables(searchable(text), 'first').join('');
