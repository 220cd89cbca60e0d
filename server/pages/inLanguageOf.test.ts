import { expect, test } from 'vitest';
import { inLanguageOf } from './inLanguageOf';

test.each([
  ['en', '发给1位客户，共1条短信', 'To 1 customer, as 1 text message'],
  ['en', '发给2位客户，共3条短信', 'To 2 customers, as 3 text messages'],
  ['en', '剩余1条', '1 is left'],
  ['en', '1条短信，0.1元', '1 text message for ¥0.10'],
  ['en', '短信余额不足，本次需要1条', 'This takes 1 text message, more than are left'],
  ['es-ES,es;q=0.9', '剩3次', 'Quedan 3 usos'],
  ['es', '等级', 'Nivel'],
  [
    'ru',
    '已领取2张优惠券，结账时报手机号即可使用',
    'Вы получили 2 купона. Назовите свой номер при оплате',
  ],
  ['ja', '供应商：', '仕入先：'],
  ['ka', '帮助中心', 'დახმარება'],
  ['th', '在线客服', 'แชตช่วยเหลือ'],
  ['zh-TW', '帮助中心', '幫助中心'],
  ['fr', '帮助中心', 'Help'],
])('in %s, %s', (language, chinese, said) => {
  expect(inLanguageOf(language, `<p>${chinese}</p>`)).toBe(`<p>${said}</p>`);
});
