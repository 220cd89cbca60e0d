import { expect, test } from 'vitest';
import { Validators } from './Validators';

const emojiKeycap = '1\uFE0F\u20E3';

test.each<[keyof typeof Validators, string | number, unknown]>([
  ['isPhoneNumber', '13800138000', true],
  ['isPhoneNumber', '23800138000', false],
  ['isPhoneNumber', '138001380001', false],
  ['getRealPhone', '138-0013 8000', '13800138000'],
  ['getRealPhone', '+86 13800138000', '13800138000'],
  ['getRealPhone', '8613800138000', '13800138000'],
  ['getRealPhone', '0086 138 0013 8000', '13800138000'],
  ['getRealPhone', '013800138000', '13800138000'],
  ['getRealPhone', '086 138 0013 8000', '13800138000'],
  ['getRealPhone', '+86 0138 0013 8000', '13800138000'],
  ['getRealPhone', '00 1 380 013 8000', '+13800138000'],
  ['getRealPhone', '010-1234 5678', '01012345678'],
  ['getRealPhone', '00995 599 12-34-56', '+995599123456'],
  ['getRealPhone', '+00 86 138 0013 8000', '13800138000'],
  ['getRealPhone', '+00995 599 12-34-56', '+995599123456'],
  ['getRealPhone', '138001380001', '138001380001'],
  ['getRealPhone', '+995 599 12-34-56', '+995599123456'],
  ['getRealPhone', '+49 151 23456789', '+4915123456789'],
  ['getRealPhone', '+7 (903) 123-45-67', '+79031234567'],
  ['getRealPhone', '(555) 123.4567', '5551234567'],
  ['getRealPhone', '+44 (0)20/7946 0018', '+442079460018'],
  ['getRealPhone', '\u202a+995\u00a0599\u2011123\u2011456\u202c', '+995599123456'],
  ['getRealPhone', '１３８００１３８０００', '13800138000'],
  ['isAnyPhone', '+447700900555', true],
  ['isAnyPhone', '1234', false],
  ['isPhoneValid', '+86 138-0013-8000', true],
  ['isPhoneValid', '138001380001', false],
  ['isNumberOrChar', '', false],
  ['isPureNumber', '', true],
  ['isPureNumber', '１２', false],
  ['isNumberAndWord', 'a1', true],
  ['isNumberAndWord', 'abc', false],
  ['isNumberAndWord', 'a1_', false],
  ['isEmpty', '   ', true],
  ['isIDCard', '11010519491231002x', true],
  ['isIDCard', '1101051949123100', false],
  ['isMoneyOnLimited', 100_000_000, true],
  ['isMoneyOnLimited', '-100000000.01', false],
  ['isMoneyOnLimited', '12元', true],
  ['isMoneyOnLimited', '元', false],
  ['isAccountPwd', 'abc12', false],
  ['isAccountPwd', 'abcdefgh12345678', true],
  ['isAccountPwd', 'abc_123', false],
  ['isUrl', 'https://shop.example.com/a b/c.html', true],
  ['isUrl', 'shop.example', true],
  ['isUrl', 'https://SHOP.example.com', false],
  ['isUrl', 'ftp://example.com', false],
  ['isUrl', 'example.com/?a=1', false],
  ['hasSpecialChar', 'A&B', true],
  ['hasSpecialChar', 'A\n\tB', false],
  ['hasSpecialChar', 'A\u0007B', true],
  ['hasEmoji', '小红👗', true],
  ['hasEmoji', emojiKeycap, true],
  ['hasEmoji', 'Summer 🪭', true],
  ['hasEmoji', '2026 #1 *', false],
])('%s(%j) is %j', (name, value, expected) => {
  expect(Validators[name](value as never)).toBe(expected);
});

test('a long text that is no address is refused at once', () => {
  const start = process.cpuUsage();
  expect(Validators.isUrl(`${'a.'.repeat(50_000)}!`)).toBe(false);
  expect(Validators.isUrl(`${'a'.repeat(100_000)}`)).toBe(false);
  expect(process.cpuUsage(start).user).toBeLessThan(200_000);
});

test('a number without end is read like any other', () => {
  const endless = '1'.repeat(200_000);
  expect(Validators.getRealPhone(endless)).toBe(endless);
});
