import { pinyin } from 'pinyin-pro';
import { searchable } from '../../../src/core/texts/searchable';

/** How a name is found: by the first letters of what is Chinese, and else as it is searched for. */
export const initials = (text: unknown) =>
  searchable(pinyin(String(text), { pattern: 'first', toneType: 'none', type: 'array' }).join(''));

/** How it is spoken, without the tones. */
export const syllables = (text: string) => pinyin(text, { toneType: 'none', type: 'array' });
