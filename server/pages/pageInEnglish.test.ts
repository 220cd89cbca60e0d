import { expect, test } from 'vitest';
import { inLanguageOf } from './pageInEnglish';

test.each([
  ['发给1位客户，共1条短信', 'To 1 customer, as 1 text message'],
  ['发给2位客户，共3条短信', 'To 2 customers, as 3 text messages'],
  ['剩余1条', '1 is left'],
  ['1条短信，0.1元', '1 text message for ¥0.10'],
  ['短信余额不足，本次需要1条', 'This takes 1 text message, more than are left'],
])('%s', (chinese, english) => {
  expect(inLanguageOf('en', `<p>${chinese}</p>`)).toBe(`<p>${english}</p>`);
});
