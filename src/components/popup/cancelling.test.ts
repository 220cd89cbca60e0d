import { afterAll, expect, test, vi } from 'vitest';
import { type TextKey, t, updateLanguage } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import zhHansCn from '../../resource/texts/zhHansCn';
import { Alert } from './Alert';
import { asyncConfirmAlert } from './asyncConfirmAlert';

vi.spyOn(keyboard, 'dismiss').mockReturnValue(undefined);
const shown = vi.spyOn(Alert, 'alert').mockReturnValue({ close: async () => undefined });

const LANGUAGES = ['zh-Hans-CN', 'zh-Hant-CN', 'en', 'es', 'ja', 'ka', 'ru', 'th'];
/** What is pressed before. */
const DEEDS = ['voidBill', 'cancelBill', 'cancellation'] as const;
const QUESTIONS = (Object.keys(zhHansCn) as TextKey[]).filter((key) =>
  /作废.*吗？|取消后快递/.test(zhHansCn[key]),
);

afterAll(() => updateLanguage('zh-Hans-CN'));

test.each(LANGUAGES)('in %s "cancel" never keeps what is to be cancelled', async (language) => {
  await updateLanguage(language);
  const has = (text: string) => text.toLowerCase().includes(t('cancel').slice(0, 5).toLowerCase());
  const isPressed = DEEDS.some((deed) => has(t(deed)));
  const mistaken = QUESTIONS.filter((key) => {
    asyncConfirmAlert({ message: t(key), showCancelBtn: true });
    const [refusal] = shown.mock.lastCall?.[0].buttons ?? [];
    return refusal?.text === t('cancel') && (isPressed || has(t(key)));
  });
  expect(QUESTIONS.length).toBeGreaterThan(7);
  expect(mistaken.map((key) => t(key))).toEqual([]);

  asyncConfirmAlert({ message: '?', confirmBtnTxt: t('cancellation'), showCancelBtn: true });
  const [no, yes] = shown.mock.lastCall?.[0].buttons ?? [];
  expect([no.text === yes.text, yes.text]).toEqual([false, t('cancellation')]);
});
