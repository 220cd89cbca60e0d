import '../../platform/buffer';
import iconv from 'iconv-lite';
import { type BaseCommand, commands, type Encoding } from 'receiptline';

const CHINESE_ON = '\x1bt\x00\x1c&';
const CHINESE_OFF = '\x1c.';

const isOwn = (sign: string, encoding: Encoding) =>
  sign === '?' || iconv.encode(sign, encoding).toString('latin1') !== '?';

/** A text cut where it changes between the paper's own letters and Chinese ones. */
function runsOf(text: string, encoding: Encoding) {
  const runs: { run: string; isForeign: boolean }[] = [];
  for (const sign of text) {
    const isForeign = !isOwn(sign, encoding);
    const last = runs.at(-1);
    if (last?.isForeign === isForeign) last.run += sign;
    else runs.push({ run: sign, isForeign });
  }
  return runs;
}

/** Shop, goods and colours keep their Chinese names on a Thai or Korean paper. */
export function mixedText(name: 'generic' | 'svg', encoding: Encoding): BaseCommand {
  const plain: BaseCommand = commands[name];
  return {
    ...plain,
    measureText: (text, own) =>
      runsOf(text, encoding).reduce(
        (width, { run, isForeign }) =>
          width + (isForeign ? 2 * Array.from(run).length : plain.measureText(run, own)),
        0,
      ),
    arrayFrom: (text, own) =>
      runsOf(text, encoding).flatMap(({ run, isForeign }) =>
        isForeign ? Array.from(run) : plain.arrayFrom(run, own),
      ),
    ...(name === 'generic' && {
      text(this: BaseCommand, text: string, own: Encoding) {
        return runsOf(text, encoding)
          .map(({ run, isForeign }) =>
            isForeign
              ? CHINESE_ON + iconv.encode(run, 'gb18030').toString('latin1') + CHINESE_OFF
              : plain.text.call(this, run, own),
          )
          .join('');
      },
    }),
  };
}
