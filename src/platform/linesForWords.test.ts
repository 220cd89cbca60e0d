import { expect, test } from 'vitest';
import { linesForWords } from './linesForWords';

test.each([
  ['a single word keeps to its line', 'Сообщения', 1],
  ['two may stand below one another', 'Mensajes enviados', 2],
  ['Chinese has no blanks', '短信营销', 3],
  ['nor has Thai', 'ข้อความที่ส่ง', 3],
])('%s', (_reason, text, lines) => {
  expect(linesForWords(text, 3)).toBe(lines);
});
