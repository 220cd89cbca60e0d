import '../../platform/buffer';
import iconv from 'iconv-lite';
import { type BaseCommand, commands, type Encoding } from 'receiptline';
import { ACCENTS, isAccented, KOREAN, THAI } from './knownSigns';

const CHINESE = 'gb18030';
const CYRILLIC = 'cp866';
/** Ends the mode in which two bytes are one sign. */
const CHINESE_OFF = '\x1c.';

const knows = (encoding: Encoding, sign: string) =>
  sign === '?' || iconv.encode(sign, encoding).toString('latin1') !== '?';

/** Letters that fonts join to words, such as Thai, Georgian and Arabic ones. But for the Thai, only pictures have them. */
export const JOINED = '[\\u0530-\\u10ff\\u1780-\\u17ff]';
const isJoined = new RegExp(JOINED);

/** Chinese printers have some letters twice: as wide as their own signs, and like plain Latin ones. */
function encodingOf(sign: string, own: Encoding): Encoding {
  if (/\p{Script=Cyrillic}/u.test(sign)) return CYRILLIC;
  if (KOREAN.test(sign)) return 'ksc5601';
  if (THAI.test(sign)) return 'tis620';
  if (isAccented(sign) || isJoined.test(sign)) return ACCENTS;
  return knows(own, sign) ? own : CHINESE;
}

/** A text cut where it changes between the paper's own letters and others. */
function runsOf(text: string, own: Encoding) {
  const runs: { run: string; encoding: Encoding }[] = [];
  for (const sign of text) {
    const encoding = encodingOf(sign, own);
    const last = runs.at(-1);
    if (last?.encoding === encoding) last.run += sign;
    else runs.push({ run: sign, encoding });
  }
  return runs;
}

/** Shop, goods and colours keep their Chinese, Korean or Russian names on any paper. */
export function mixedText(name: 'generic' | 'svg' | 'text'): BaseCommand {
  const plain: BaseCommand = commands[name];
  return {
    ...plain,
    measureText: (text, own) =>
      runsOf(text, own).reduce(
        (width, { run, encoding }) => width + plain.measureText(run, encoding),
        0,
      ),
    arrayFrom: (text, own) =>
      runsOf(text, own).flatMap(({ run, encoding }) => plain.arrayFrom(run, encoding)),
    ...(name === 'generic' && {
      text(this: BaseCommand, text: string, own: Encoding) {
        return runsOf(text, own)
          .map(({ run, encoding }) => CHINESE_OFF + plain.text.call(this, run, encoding))
          .join('');
      },
    }),
  };
}
