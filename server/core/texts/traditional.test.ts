import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import iconv from 'iconv-lite';
import { expect, test } from 'vitest';
import en from '../../pages/words/en';
import zh from '../../print/words/zh';
import { ENGLISH } from './english';
import { traditional } from './traditional';
import { WORDS } from './words';

const PAGES = join(__dirname, '../../pages');
const pages = readdirSync(PAGES).filter((file) => file.endsWith('.html'));

test.each([
  ['the server', Object.keys({ ...ENGLISH, ...WORDS, ...en }).join('\n')],
  ['papers', Object.values(zh).join('\n')],
  ...pages.map((file) => [file, readFileSync(join(PAGES, file), 'utf8')]),
])(
  'no sign of %s is one that Taiwan doesn’t have, and no word stands there twice',
  (_place, text) => {
    const signs = traditional(text).match(/\p{Script=Han}/gu) ?? [];
    const isKnown = (sign: string) => iconv.encode(sign, 'big5').toString('latin1') !== '?';
    expect([...new Set(signs)].filter((sign) => !isKnown(sign))).toEqual([]);
    expect(traditional(text).match(/(\p{Script=Han}{2,})\1/gu)).toBeNull();
  },
);
