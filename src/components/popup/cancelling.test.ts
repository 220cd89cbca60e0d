import { afterAll, expect, test, vi } from 'vitest';
import { type TextKey, t, updateLanguage } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import zhHansCn from '../../resource/texts/zhHansCn';
import { Alert } from './Alert';
import { asyncConfirmAlert } from './asyncConfirmAlert';

vi.spyOn(keyboard, 'dismiss').mockReturnValue(undefined);
const shown = vi.spyOn(Alert, 'alert').mockReturnValue({ close: async () => undefined });

const LANGUAGES = ['zh-Hans-CN', 'zh-Hant-CN', 'en', 'es', 'ja', 'ka', 'ru', 'th'];
/** What is pressed, and what is asked then. */
const STEPS: [deeds: TextKey[], questions: TextKey[]][] = [
  [
    ['voidBill', 'cancelBill', 'cancellation'],
    (Object.keys(zhHansCn) as TextKey[]).filter((key) => /作废.*吗？/.test(zhHansCn[key])),
  ],
  [['cancelParcel'], ['cancelParcelSure']],
  [
    ['cancelAuth', 'giveUpLogin'],
    ['isNeedCancelAuth', 'cancelStaffAuth'],
  ],
  [['unsubscribeReceipts'], ['cancelReceiptSupplier']],
];

afterAll(() => updateLanguage('zh-Hans-CN'));

test.each(LANGUAGES)('in %s "cancel" never keeps what is to be cancelled', async (language) => {
  await updateLanguage(language);
  const has = (text: string) => text.toLowerCase().includes(t('cancel').slice(0, 5).toLowerCase());
  const mistaken = STEPS.flatMap(([deeds, questions]) =>
    questions.filter((key) => {
      asyncConfirmAlert({ message: t(key), showCancelBtn: true });
      const [refusal] = shown.mock.lastCall?.[0].buttons ?? [];
      return refusal?.text === t('cancel') && [...deeds, key].some((said) => has(t(said)));
    }),
  );
  expect(STEPS[0][1].length).toBeGreaterThan(6);
  expect(mistaken.map((key) => t(key))).toEqual([]);

  asyncConfirmAlert({ message: '?', confirmBtnTxt: t('cancellation'), showCancelBtn: true });
  const [no, yes] = shown.mock.lastCall?.[0].buttons ?? [];
  expect([no.text === yes.text, yes.text]).toEqual([false, t('cancellation')]);
});
