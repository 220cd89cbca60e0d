import { expect, test } from 'vitest';
import { labelCommands } from './labels';

const DRAWN = `
        ##
        ##
        ##

        ##
        ##
 #########

    ###
  #######
 ###   ###
 ##     ##
  ###   ##
  ###   ##
 ##     ##
 ##     ##
 ##     ##
 ##     ##
 ##     ##
`;

test('label printers, which have no Thai letters, get their dots, and print the rest themselves', () => {
  const label = { texts: ['กี่ ฿99 衬衫'], count: 1 };
  const commands = labelCommands(label, { width: 40, high: 30 }, 'EN');
  const [word, , rest] = [...commands.matchAll(/^(?:EG|TEXT) .*/gm)].map(([line]) => line.trim());
  expect(rest).toBe('TEXT 24 0 48 12 99 衬衫');
  const [, dots] = /^EG 2 24 12 12 (.*)/.exec(word) ?? [];
  const rows = dots.match(/.{4}/g)?.map((row) => {
    const bits = Number.parseInt(row, 16).toString(2).padStart(16, '0');
    return bits.replaceAll('0', ' ').replaceAll('1', '#').trimEnd();
  });
  expect(rows?.join('\n').trimEnd()).toBe(DRAWN.slice(1, -1));
});
