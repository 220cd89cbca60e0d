import { expect, test } from 'vitest';
import { t } from '../../core/texts/i18n';
import { checkRules, type InputRule } from './checkRules';

const digits = { pattern: /^\d+$/, message: '只能输入数字' };
const filled = { pattern: /./, validateEmpty: true, message: '不能为空' };

test.each<[string, string, InputRule[] | undefined, string]>([
  ['no rules accept everything', 'x', undefined, ''],
  ['an empty value passes', '', [digits], ''],
  ['a rule can ask for a value', '', [digits, filled], '不能为空'],
  ['only the first broken rule speaks', 'abc', [digits, { pattern: /^x/ }], '只能输入数字'],
  ['a message can name the value', 'abc', [{ ...digits, message: (v) => `${v}有误` }], 'abc有误'],
  ['a rule without a message', 'abc', [{ pattern: /^x/ }], t('inputCheckError')],
  [
    'a validator goes before the pattern and may take its time',
    'abc',
    [{ ...digits, validator: async (value) => ({ valid: value === 'abc' }) }],
    '',
  ],
  [
    'the message of the validator goes first',
    '12',
    [{ ...digits, validator: () => ({ message: '已被使用' }) }],
    '已被使用',
  ],
])('%s', async (_reason, value, rules, expected) => {
  expect(await checkRules(value, rules)).toBe(expected);
});
