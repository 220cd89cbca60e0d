import { foundPieces } from './foundPieces';
import { Validators } from './Validators';

function isNull(value: unknown): value is null | undefined | '' {
  return value === undefined || value === null || value === '';
}

/** Cuts a text into the parts that match a search word and the rest. */
const highLightFunc = (
  texts: (string | null | undefined)[],
  tokens: (string | null | undefined)[],
) => foundPieces(texts.join(' '), tokens as string[]);

let pinyin: typeof import('pinyin-pro') | undefined;

/** Its dictionary is large and only searches need it, so it isn't part of the first download. */
async function loadPinyin(): Promise<void> {
  pinyin ??= await import('pinyin-pro');
}

/** The part of a name whose pinyin the search text spells: "nz" finds "牛仔" in "牛仔裤". */
function pyMatchFunc(name: string, searchText: string): string {
  if (!pinyin) {
    loadPinyin();
    return '';
  }
  const places = searchText ? pinyin.match(name, searchText, { continuous: true }) : null;
  return places?.map((place) => name[place]).join('') ?? '';
}

const firstKey = Date.now().toString(36);
let keyCount = 0;

function getUniqueKey(): string {
  keyCount += 1;
  return `${firstKey}-${keyCount}`;
}

function getUrlParams(url: string): Record<string, string> {
  const query = url.slice(url.lastIndexOf('?') + 1).split('#')[0];
  return Object.fromEntries(new URLSearchParams(query));
}

/** The bill that a supplier's QR code names, or nothing for any other code. */
function getBillParamsByUrl(text: string): Record<string, string> | undefined {
  const pairs = text
    .slice(text.lastIndexOf('?') + 1)
    .split('&')
    .map((pair) => pair.split('='))
    .filter((pair) => pair.length === 2);
  const params = Object.fromEntries(pairs);
  return params.sn && params.epid && params.billid ? params : undefined;
}

export const TextUtl = {
  isNull,
  highLightFunc,
  loadPinyin,
  pyMatchFunc,
  getUniqueKey,
  hasEmoji: Validators.hasEmoji,
  containsChinese: (text: string) => /\p{Script=Han}/u.test(text),
  filterSpaceChar: (text: string) => text.replace(/\s/g, ''),
  getUrlParams,
  getBillParamsByUrl,
};
