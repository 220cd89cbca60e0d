import '../platform/buffer';
import iconv from 'iconv-lite';
import { transform } from 'receiptline';
import { KOREAN_ON } from './labels/labelText';
import { knownSigns } from './paper/knownSigns';
import { readMarkup } from './paper/markup';
import { mixedText } from './paper/mixedText';

export const gb18030 = (text: string): Uint8Array =>
  iconv.encode(knownSigns(text, 'gb18030'), 'gb18030');

/** The line after its command has Korean letters. */
const KOREAN_LINES = new RegExp(`(${KOREAN_ON}\r\n.*\r\n)`);

/** Label commands as printers take them. */
export const labelBytes = (text: string): Uint8Array =>
  Uint8Array.from(
    text
      .split(KOREAN_LINES)
      .flatMap((part, place) => [...(place % 2 ? iconv.encode(part, 'ksc5601') : gb18030(part))]),
  );

/** Papers that come out one by one, with a pause in which they are torn off. */
export interface Papers {
  /** Printer commands as Base64. */
  commands: string[];
  pauseSeconds: number;
}

/** Turns the print server's markup into the commands of receipt printers. */
export const BillPrintParser = {
  /** All of it as Base64, and the same paper by paper. */
  async parseXml(markup: string): Promise<[string, Papers]> {
    const { papers, printer, pause } = readMarkup(markup);
    const command = mixedText('generic');
    // The library gives a character for each byte.
    const bytes = papers.map((paper) => transform(paper, { ...printer, command }));
    return [btoa(bytes.join('')), { commands: bytes.map(btoa), pauseSeconds: pause }];
  },
};
