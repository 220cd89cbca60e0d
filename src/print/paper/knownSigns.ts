import '../../platform/buffer';
import iconv from 'iconv-lite';

const WORDS: Record<string, string> = {
  ß: 'ss',
  æ: 'ae',
  Æ: 'AE',
  ø: 'o',
  Ø: 'O',
  '™': 'TM',
  '®': '(R)',
  '©': '(C)',
};

const MISSING = '□';

const isKnown = (sign: string, encodings: string[]) =>
  encodings.some((encoding) => {
    const bytes = iconv.encode(sign, encoding);
    return bytes.length <= 2 && bytes.toString('latin1') !== '?';
  });

/** Printers have characters of two bytes at most; of others the plain letter, or one sign that can be seen. */
export const knownSigns = (text: string, ownEncoding: string) =>
  text.replace(/[\u0080-\u{10ffff}]/gu, (sign) => {
    if (isKnown(sign, ['gb18030', ownEncoding])) return sign;
    const plain = sign.normalize('NFD').replace(/\p{M}/gu, '');
    return WORDS[sign] ?? (/^[\x20-\x7e]+$/.test(plain) ? plain : MISSING);
  });
